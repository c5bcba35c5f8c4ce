/*
 * Shows one dashboard with its parameters and widgets, and holds the dialogs that change them. The
 * outer component loads the record and deals with a missing one, so that `Dashboard` can rely on
 * having it. Parameter values travel from the bar into `values` and from there through the grid to
 * each widget; they live only as long as this screen. Changes go the other way: a dialog or the
 * grid calls back, a mutation writes, and the dialog closes when the write is done. The grid waits
 * until the parameters have their first values.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import {
  IconAdjustments,
  IconChartBar,
  IconEye,
  IconFileUnknown,
  IconPencil,
  IconPlus,
  IconSettings,
} from '@tabler/icons-react';
import { useState } from 'react';
import type { Insert } from '@/backend/types';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { useStepBack } from '@/kit/dialogs/useStepBack';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { changedColumns } from '@/shared/changedColumns';
import {
  type OpenDashboard,
  useAddParameter,
  useAddWidget,
  useBiDashboard,
  useDeleteParameter,
  useDeleteWidget,
  usePlaceWidget,
  useUpdateParameter,
  useUpdateWidget,
} from '../data/useBiDashboard';
import { useUpdateBiDashboard } from '../data/useBiDashboards';
import type { BiParameterValues } from '../rules/parameters';
import { type BiDashboard, type BiDashboardParameter, type BiWidgetRecord, bottomOf } from '../rules/records';
import { BiDashboardGrid } from './BiDashboardGrid';
import { BiDashboardSettings } from './BiDashboardSettings';
import { BiEditWidgetDialog, type WidgetChanges } from './BiEditWidgetDialog';
import { BiParameterBar } from './BiParameterBar';
import { BiParameterDialog, type ParameterChanges } from './BiParameterDialog';
import { BiWidgetWizard, type NewWidget } from './BiWidgetWizard';

type Props = { dashboardId: string; onBack: () => void; readOnly?: boolean };

export function BiDashboardScreen({ dashboardId, onBack, readOnly = false }: Props) {
  const query = useBiDashboard(dashboardId);
  useStepBack(onBack);
  // The query can succeed and still bring no dashboard, for instance for an id that no longer
  // exists. That is told in a card with a way back, apart from loading and failing, which
  // `QueryState` handles.
  return (
    <QueryState query={query} loading={<PageSpinner />}>
      {({ dashboard, ...content }) =>
        dashboard ? (
          <Dashboard {...content} dashboard={dashboard} onBack={onBack} readOnly={readOnly} />
        ) : (
          <PageFrame>
            <MessageCard
              icon={IconFileUnknown}
              title="Dashboard não encontrado"
              actions={
                <Button variant="default" onClick={onBack}>
                  Voltar
                </Button>
              }
            />
          </PageFrame>
        )
      }
    </QueryState>
  );
}

/**
 * The same content as the query gives, but with a dashboard that is surely there.
 */
type DashboardProps = Omit<OpenDashboard, 'dashboard'> & {
  dashboard: BiDashboard;
  onBack: () => void;
  readOnly: boolean;
};
/** Its place may have changed meanwhile, and is stored with its sides in another order. */
function changesOf({ position, ...widget }: BiWidgetRecord, changes: WidgetChanges) {
  // A position stored as h 4, w 6, x 0, y 2 is compared as x 0, y 2, w 6, h 4. Without this
  // rebuilding, the order of the sides alone could make it count as changed, and saving a new
  // title would write the position too.
  const { x, y, w, h } = position;
  return changedColumns<WidgetChanges>({ ...widget, position: { x, y, w, h } }, changes);
}

/**
 * A single value, so opening one of these closes the other. The dialog for an existing widget is
 * not among them: `editedWidget` opens it.
 */
type Dialog = 'widget' | 'settings' | 'parameter' | null;

function Dashboard({ dashboard, widgets, parameters, onBack, readOnly }: DashboardProps) {
  // The wish to edit and the right to it are kept apart: this starts as `true` even for readers,
  // and `isEditing` below is what the controls must ask.
  const [isEditMode, setIsEditMode] = useState(true);
  // Keyed by the name of the parameter, not by its id.
  const [values, setValues] = useState<BiParameterValues>({});
  const isPhone = useIsPhone();
  const [dialog, setDialog] = useState<Dialog>(null);
  // Both the switch of its dialog and its content: `null` means closed.
  const [editedWidget, setEditedWidget] = useState<BiWidgetRecord | null>(null);
  // Here `null` means a new parameter, not a closed dialog; `dialog` tells whether it is open.
  const [editedParameter, setEditedParameter] = useState<BiDashboardParameter | null>(null);
  const isEditing = isEditMode && !readOnly;
  const close = () => setDialog(null);

  // Callers that need the outcome use `mutateAsync`: dialogs stay open until it is there, and the
  // grid takes a widget back when it rejects. The two deletions use `mutate`, as nothing waits for
  // them.
  const updateDashboard = useUpdateBiDashboard();
  const addWidget = useAddWidget();
  const updateWidget = useUpdateWidget();
  const placeWidget = usePlaceWidget();
  const deleteWidget = useDeleteWidget();
  const addParameter = useAddParameter();
  const updateParameter = useUpdateParameter();
  const deleteParameter = useDeleteParameter();

  // The new widget goes below all others, whatever row the wizard gave it; its column and size
  // stay. `y` must come after the spread, or the wizard's own would win.
  const insertWidget = (widget: NewWidget) =>
    addWidget.mutateAsync({
      ...widget,
      dashboard_id: dashboard.id,
      position: { ...widget.position, y: bottomOf(widgets.map(({ position }) => position)) },
    } as Insert<'bi_widgets'>);

  // Sets the parameter together with the dialog, so that the form never opens on the one edited
  // before. Called from the settings, it replaces them with this dialog.
  function openParameter(parameter: BiDashboardParameter | null) {
    setEditedParameter(parameter);
    setDialog('parameter');
  }
  // An existing parameter sends only the columns that differ, so what someone else changed in the
  // others stays. A new one sends them all, with the dashboard it belongs to.
  const saveParameter = (changes: ParameterChanges) =>
    editedParameter
      ? updateParameter.mutateAsync({
          id: editedParameter.id,
          ...changedColumns<ParameterChanges>(editedParameter, changes),
        })
      : addParameter.mutateAsync({ dashboard_id: dashboard.id, ...changes });

  // Asks whether a name is present, not whether its value is filled: a filter that the user
  // empties later still counts as given, and the grid stays. A text parameter without a default is
  // not waited for, but a date is, even without one. So the bar has to hand in a value for each
  // parameter that this line waits for, or the grid never appears.
  const firstValuesAreMissing = parameters.some(({ name, type, default_value }) => {
    return !(name in values) && (default_value || type === 'date' || type === 'daterange');
  });

  // `false` for readers, so neither place below draws it. On a phone it stands in the page instead
  // of the head.
  const deeds = !readOnly && (
    <Group gap="xs" mb={isPhone ? 'md' : 0}>
      <Button
        variant={isEditMode ? 'filled' : 'default'}
        leftSection={isEditMode ? <IconEye size={18} aria-hidden /> : <IconPencil size={18} aria-hidden />}
        onClick={() => setIsEditMode(!isEditMode)}
      >
        {isEditMode ? 'Visualizar' : 'Editar'}
      </Button>
      {isEditing && (
        <>
          <Button
            variant="default"
            leftSection={<IconPlus size={18} aria-hidden />}
            onClick={() => setDialog('widget')}
          >
            Widget
          </Button>
          <Button
            variant="default"
            leftSection={<IconAdjustments size={18} aria-hidden />}
            onClick={() => openParameter(null)}
          >
            Parâmetro
          </Button>
          <ActionIcon
            variant="default"
            aria-label="Configurações do dashboard"
            onClick={() => setDialog('settings')}
          >
            <IconSettings size={20} aria-hidden />
          </ActionIcon>
        </>
      )}
    </Group>
  );

  // The bar stands outside the condition for the grid, because the values that it hands to
  // `setValues` are what ends the wait.
  return (
    <PageFrame
      title={dashboard.name}
      subtitle={dashboard.description}
      back={onBack}
      actions={!isPhone && deeds}
    >
      {isPhone && deeds}
      {parameters.length > 0 && (
        <BiParameterBar parameters={parameters} values={values} onChange={setValues} />
      )}
      {widgets.length === 0 ? (
        <MessageCard
          icon={IconChartBar}
          title="Nenhum widget adicionado ainda"
          actions={isEditing && <Button onClick={() => setDialog('widget')}>Adicionar Widget</Button>}
        />
      ) : (
        // With its first values at once, no widget asks twice as the dashboard opens.
        !firstValuesAreMissing && (
          <BiDashboardGrid
            widgets={widgets}
            parameterValues={values}
            isEditing={isEditing}
            onUpdatePosition={(id, position) => placeWidget.mutateAsync({ id, position })}
            onEdit={setEditedWidget}
            onDelete={(id) => deleteWidget.mutate(id)}
          />
        )
      )}

      {!readOnly && (
        <>
          <BiWidgetWizard
            opened={dialog === 'widget'}
            onClose={close}
            onAdd={(widget) => closeWhenDone(insertWidget(widget), close)}
          />
          <BiEditWidgetDialog
            widget={editedWidget}
            onClose={() => setEditedWidget(null)}
            onSave={(id, changes) =>
              closeWhenDone(updateWidget.mutateAsync({ id, ...changesOf(editedWidget!, changes) }), () =>
                setEditedWidget(null),
              )
            }
          />
          <BiParameterDialog
            opened={dialog === 'parameter'}
            onClose={close}
            parameter={editedParameter}
            count={parameters.length}
            onSave={(changes) => closeWhenDone(saveParameter(changes), close)}
          />
          <BiDashboardSettings
            opened={dialog === 'settings'}
            onClose={close}
            dashboard={dashboard}
            parameters={parameters}
            onSave={(settings) =>
              closeWhenDone(
                updateDashboard.mutateAsync({ id: dashboard.id, ...settings }).then((isVisible) => {
                  // After a save that leaves nothing for this user to see, the screen is left, and
                  // only then does `close` run. A rejected save skips this step, so the user stays
                  // with the settings.
                  if (!isVisible) onBack();
                }),
                close,
              )
            }
            onAddParameter={() => openParameter(null)}
            onEditParameter={openParameter}
            onDeleteParameter={(id) => deleteParameter.mutate(id)}
          />
        </>
      )}
    </PageFrame>
  );
}
