/*
 * Lists the tenant's REST sources and starts what can be done with each: test, queue, copy, edit
 * and delete. A single dialog serves new, copied and stored sources; `edit` decides what it shows
 * by setting the source, an optional test result and the open flag together. Testing a row opens
 * that dialog with the report once an answer has come. Synchronising only puts a job into the
 * queue, whose state then comes back through getJobForSource and shows on the row's button.
 */
import { ActionIcon, Badge, Button, Group } from '@mantine/core';
import {
  IconApi,
  IconClock,
  IconCopy,
  IconHourglass,
  IconPencil,
  IconPlugConnected,
  IconPlus,
  IconRefresh,
  IconTrash,
} from '@tabler/icons-react';
import { useState } from 'react';
import { LastStatus } from '@/integration/components/LastStatus';
import { scheduleBadge } from '@/integration/rules/schedule';
import { useSyncQueue } from '@/integration/runs/data/syncQueue';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { readAnew } from '@/shared/queryLike';
import { type ApiTestResult, useApiSources, useDeleteApiSource, useTestApi } from '../data/apiSources';
import { type ApiSource, apiSourceForm, cloneOf, isReadyToSync } from '../rules/apiSource';
import { ApiSourceDialog } from './ApiSourceDialog';
import styles from './api.module.css';

/** The company's REST sources: tried, mapped, put on a schedule or into the queue. */
export function ApiSourcesTab() {
  const sources = useApiSources();
  const remove = useDeleteApiSource();
  // One mutation serves all rows and is separate from the dialog's own, so a test started in the
  // dialog doesn't turn the buttons in the list.
  const test = useTestApi();
  const { enqueue, getJobForSource } = useSyncQueue();
  const [open, setOpen] = useState(false);
  // Holds what the dialog was opened with: a row, a copy without an id, or null for a new source.
  // Closing changes only `open`, so this stays until the next call of `edit`. A row missing from
  // the list falls back to this value.
  const [edited, setEdited] = useState<Partial<ApiSource> | null>(null);
  const [result, setResult] = useState<ApiTestResult | null>(null);
  // The dialog follows its row, also where a run or somebody else changes it meanwhile.
  const current = edited?.id ? (sources.data?.find(({ id }) => id === edited.id) ?? edited) : edited;

  // Only a stored row is worth reading again; a copy or a new source has nothing on the server
  // yet. The result is set on every call, so that a plain edit clears the report which an earlier
  // test of a row left behind.
  function edit(source: Partial<ApiSource> | null, found: ApiTestResult | null = null) {
    if (source?.id) readAnew(sources);
    setResult(found);
    setEdited(source);
    setOpen(true);
  }
  // Tests the values of the row as the list has them. Any answer opens the dialog, even one with
  // status 401, since that is a result too; a call that fails gives null and opens nothing.
  async function tryRow(source: ApiSource) {
    const found = await test.mutateAsync(apiSourceForm(source)).catch(() => null);
    if (found) edit(source, found);
  }

  // Deletes only after the question was answered with yes. The name in the message tells the user
  // which of the rows is meant.
  async function askToDelete({ id, nome }: ApiSource) {
    const isSure = await confirmDeletion({ title: 'Excluir fonte API?', message: nome });
    if (isSure) remove.mutate(id);
  }

  // Used in the toolbar and again where the list is empty; null makes the dialog start with a
  // blank form.
  const newButton = (label: string) => (
    <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
      {label}
    </Button>
  );
  // Fills the actions column of a row. A source with a job in the queue can't be queued again: its
  // button turns into a yellow hourglass and is disabled. The button is also disabled while any
  // enqueue request is pending, which covers a second click before the job is known, and while
  // isReadyToSync says no. An empty target_table is left out of the job instead of being sent as
  // an empty value.
  const deeds = (source: ApiSource) => {
    const isQueued = getJobForSource(source.id) !== undefined;
    const { id, nome, target_table } = source;
    return (
      <Group gap={0} justify="flex-end" wrap="nowrap">
        <ActionIcon
          title="Testar chamada API"
          aria-label={`Testar chamada API de ${nome}`}
          loading={test.isPending && test.variables?.nome === nome}
          onClick={() => tryRow(source)}
        >
          <IconPlugConnected size={18} aria-hidden />
        </ActionIcon>
        <ActionIcon
          title={isQueued ? 'Já está na fila' : 'Sincronizar'}
          aria-label={`${isQueued ? 'Já está na fila' : 'Sincronizar'}: ${nome}`}
          color={isQueued ? 'yellow' : 'green'}
          disabled={isQueued || enqueue.isPending || !isReadyToSync(source)}
          onClick={() =>
            enqueue.mutate({
              source_type: 'api',
              source_id: id,
              source_name: nome,
              ...(target_table && { target_table }),
            })
          }
        >
          {isQueued ? <IconHourglass size={18} aria-hidden /> : <IconRefresh size={18} aria-hidden />}
        </ActionIcon>
        <ActionIcon title="Clonar" aria-label={`Clonar ${nome}`} onClick={() => edit(cloneOf(source))}>
          <IconCopy size={18} aria-hidden />
        </ActionIcon>
        <ActionIcon title="Editar" aria-label={`Editar ${nome}`} onClick={() => edit(source)}>
          <IconPencil size={18} aria-hidden />
        </ActionIcon>
        <ActionIcon
          title="Excluir"
          aria-label={`Excluir ${nome}`}
          color="red"
          onClick={() => askToDelete(source)}
        >
          <IconTrash size={18} aria-hidden />
        </ActionIcon>
      </Group>
    );
  };

  // The dialog stands outside QueryState, so it isn't tied to the rows being shown: the first
  // source can be created from the empty list, and reading the list again doesn't take the
  // dialog's input away.
  return (
    <>
      <div className={parts.toolbar} data-spread>
        <p className={parts.quiet}>Configure endpoints REST para importar dados de APIs externas</p>
        {newButton('Nova Fonte API')}
      </div>
      <QueryState
        query={sources}
        empty={{
          icon: IconApi,
          title: 'Nenhuma fonte de API configurada',
          actions: newButton('Criar primeira fonte'),
        }}
      >
        {(rows) => (
          <DataTable
            label="Fontes de API"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              {
                key: 'nome',
                title: 'Nome',
                width: '18%',
                onPhone: 'title',
                cell: ({ nome }) => <Cut text={nome} />,
              },
              {
                key: 'url',
                title: 'URL',
                width: '22%',
                onPhone: 'wide',
                cell: ({ url }) => <Cut text={url} isCode />,
              },
              {
                key: 'destino',
                title: 'Destino',
                width: '14%',
                cell: ({ target_table }) => (
                  <Badge variant="light" tt="none">
                    {target_table || '-'}
                  </Badge>
                ),
              },
              {
                key: 'sync',
                title: 'Sync',
                width: '10%',
                // A source that has never run has no time to format, so the missing value is
                // caught before the date functions see it.
                cell: ({ last_sync_at }) =>
                  last_sync_at ? `${formatDayMonth(last_sync_at)} ${formatTime(last_sync_at)}` : 'Nunca',
              },
              {
                key: 'agenda',
                title: 'Agenda',
                width: '12%',
                cell: (source) => <ScheduleBadge text={scheduleBadge(source, 'Sem')} />,
              },
              {
                key: 'status',
                title: 'Status',
                width: '9%',
                cell: ({ last_sync_status }) => <LastStatus status={last_sync_status} />,
              },
              { key: 'acoes', title: 'Ações', width: '15%', align: 'right', onPhone: 'wide', cell: deeds },
            ]}
          />
        )}
      </QueryState>
      <ApiSourceDialog open={open} onOpenChange={setOpen} source={current} firstResult={result} />
    </>
  );
}

/**
 * The title repeats the whole text, so a name or URL that doesn't fit its column can still be read
 * by pointing at it.
 */
const Cut = ({ text, isCode }: { text: string; isCode?: boolean }) => (
  <span className={`${styles.cut} ${isCode ? styles.code : ''}`} title={text}>
    {text}
  </span>
);

/**
 * Null means there is nothing to put into a badge and gives a dash. The minimum width keeps the
 * badge from shrinking below its text in a narrow column.
 */
const ScheduleBadge = ({ text }: { text: string | null }) =>
  text === null ? (
    '—'
  ) : (
    <Badge variant="light" tt="none" miw="max-content" leftSection={<IconClock size={13} aria-hidden />}>
      {text}
    </Badge>
  );
