/*
 * The activities screen, which shows the same filtered rows as a table or as a calendar. The
 * server filters by state; the type and the search text then narrow the fetched rows in memory.
 * Ticking, editing and deleting are gathered in `deeds`, which the calendar cards receive whole
 * and the table columns call on. One dialog serves both creating and editing, and `edit` prepares
 * it for either.
 */
import { ActionIcon, Button, Checkbox } from '@mantine/core';
import { IconActivity, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { newestOf } from '@/kit/records/useDialogForm';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { textFinder } from '@/shared/text';
import { CrmPage } from '../../../core/components/CrmPage';
import { crmActivityTypes } from '../../../core/rules/vocabulary';
import { ActivitiesCalendar } from '../components/ActivitiesCalendar';
import { type ActivityDeeds, ActivityType } from '../components/ActivityCard';
import { ActivityFormDialog } from '../components/ActivityFormDialog';
import {
  type Activity,
  type ActivityState,
  useCompleteActivity,
  useCrmActivities,
  useDeleteActivity,
} from '../data/activities';
import type { ActivityForm } from '../rules/activities';

type View = 'list' | 'calendar';
const views: { value: View; label: string }[] = [
  { value: 'list', label: 'Lista' },
  { value: 'calendar', label: 'Calendário' },
];
const states = [
  { value: 'all', label: 'Todos' },
  { value: 'pending', label: 'Pendentes' },
  { value: 'completed', label: 'Concluídas' },
];
/**
 * 'all' is a value of this screen only: the filter below lets every type through for it.
 */
const types = [{ value: 'all', label: 'Todos os tipos' }, ...crmActivityTypes];
const nothing = { icon: IconActivity, title: 'Nenhuma atividade encontrada' };

export function CrmActivitiesPage() {
  const [view, setView] = useAddressParam<View>('visao', 'list');
  // The screen begins with pending activities, so a completed one shows only after the filter is
  // changed.
  const [state, setState] = useAddressParam<ActivityState>('status', 'pending');
  const [type, setType] = useAddressParam<string>('tipo', 'all');
  const [search, setSearch] = useAddressSearch();
  // A change of state asks for another list, while a change of type or search works on the rows
  // already here.
  const activities = useCrmActivities(state);
  // While this write is pending, its variables tell isDone which row was ticked and to what, so
  // that row alone shows the wanted state.
  const complete = useCompleteActivity();
  const remove = useDeleteActivity();
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState<Activity | null>(null);
  const [start, setStart] = useState<Partial<ActivityForm>>({});
  // The finder is rebuilt only when the rows or the type change. Typing in the search field just
  // calls it again with the new text.
  const find = useMemo(
    () =>
      textFinder(
        activities.data?.filter((activity) => type === 'all' || activity.type === type) ?? [],
        ({ title }) => title,
      ),
    [activities.data, type],
  );
  const found = find(search);

  // Null opens the dialog for a new activity. The start is set on each call, and its empty default
  // matters: after a new activity begun from a calendar day, the plain "Nova Atividade" button
  // must not inherit that day.
  function edit(activity: Activity | null, due_date = '') {
    setEditing(activity);
    setStart({ due_date });
    setOpen(true);
  }
  const deeds: ActivityDeeds = {
    onComplete: ({ id }, isDone) => complete.mutate({ id, isDone }),
    onEdit: edit,
    // Nothing is removed until the user has confirmed. Table and calendar both come through here,
    // so neither can skip the question.
    onDelete: async ({ id }) => {
      const isSure = await confirmDeletion({
        title: 'Tem certeza que deseja excluir esta atividade?',
      });
      if (isSure) remove.mutate(id);
    },
  };
  // The tick stands at once, not only when the answer has come.
  const isDone = ({ id, completed_at }: Activity) =>
    complete.isPending && complete.variables.id === id ? complete.variables.isDone : completed_at !== null;

  const columns: TableColumn<Activity>[] = [
    {
      key: 'feita',
      title: 'Feita',
      width: 70,
      onPhone: 'line',
      // The click is stopped here because a click on the row opens the edit dialog; without this,
      // ticking would open it as well. The tick itself is handled by onChange, which is not
      // affected.
      cell: (activity) => (
        <Checkbox
          aria-label={`Concluir ${activity.title}`}
          display="inline-block"
          style={{ verticalAlign: 'middle' }}
          checked={isDone(activity)}
          onClick={(event) => event.stopPropagation()}
          onChange={({ currentTarget }) => deeds.onComplete(activity, currentTarget.checked)}
        />
      ),
    },
    {
      key: 'titulo',
      title: 'Título',
      isMain: true,
      onPhone: 'title',
      sortBy: ({ title }) => title,
      // The line through the title uses the same isDone as the checkbox, so the two change
      // together.
      cell: (activity) =>
        isDone(activity) ? <s className={parts.quiet}>{activity.title}</s> : activity.title,
    },
    { key: 'tipo', title: 'Tipo', cell: (activity) => <ActivityType type={activity.type} /> },
    {
      key: 'data',
      title: 'Data/Hora',
      // Sorts by the stored moment, not by the text in the cell, which leads with the day and
      // month.
      sortBy: ({ due_date }) => due_date,
      // The stored moment is split into a short date and a time; an activity without one shows a
      // dash.
      cell: ({ due_date }) => (due_date ? `${formatDayMonth(due_date)} ${formatTime(due_date)}` : '-'),
    },
    { key: 'contato', title: 'Contato', cell: ({ contact }) => contact?.name || contact?.phone || '-' },
    { key: 'oportunidade', title: 'Oportunidade', cell: ({ opportunity }) => opportunity?.title ?? '-' },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      cell: (activity) => (
        <span className={parts.line} style={{ gap: 0, justifyContent: 'flex-end' }}>
          <ActionIcon aria-label={`Editar ${activity.title}`} onClick={() => edit(activity)}>
            <IconPencil size={19} aria-hidden />
          </ActionIcon>
          <ActionIcon aria-label={`Excluir ${activity.title}`} onClick={() => deeds.onDelete(activity)}>
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </span>
      ),
    },
  ];

  // Only the list can count as empty. The calendar is drawn even without activities, since its
  // days are also where new ones are begun: choosing 2026-03-10 opens the dialog with
  // '2026-03-10T09:00'. The dialog stays mounted outside QueryState, so the state of the list does
  // not take it away, and newestOf is given the current rows along with the one that was clicked.
  return (
    <CrmPage
      title="Atividades"
      subtitle="Gerencie suas tarefas e atividades"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Nova Atividade
        </Button>
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar atividades..." />}
    >
      <div className={parts.toolbar}>
        <SegmentedFilter label="Visão" options={views} value={view} onChange={setView} />
        <SelectField
          label="Tipo"
          hideLabel
          options={types}
          value={type}
          onChange={(next) => setType(next ?? 'all')}
        />
        <SegmentedFilter
          label="Status"
          options={states}
          value={state}
          onChange={(next) => setState(next as ActivityState)}
        />
      </div>
      <QueryState query={activities} isEmpty={() => view === 'list' && found.length === 0} empty={nothing}>
        {() =>
          view === 'list' ? (
            <DataTable
              label="Atividades"
              columns={columns}
              rows={found}
              rowKey={({ id }) => id}
              onRowClick={edit}
            />
          ) : (
            <ActivitiesCalendar activities={found} onNew={(day) => edit(null, `${day}T09:00`)} {...deeds} />
          )
        }
      </QueryState>
      <ActivityFormDialog
        open={open}
        onOpenChange={setOpen}
        activity={newestOf(activities.data, editing)}
        start={start}
      />
    </CrmPage>
  );
}
