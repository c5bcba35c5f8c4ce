/*
 * Lists the dashboards as cards and, for those who may edit, creates and deletes them. The query
 * and both writes come from `useBiDashboards`; this component holds only the state of the creation
 * dialog. Opening is left to the parent, which gets the id through `onOpenDashboard`. Without
 * `canEdit` the same list serves as a gallery: the texts change, the create buttons go, and the
 * menu keeps a single entry.
 */
import { Button, Stack, Switch, Textarea, TextInput } from '@mantine/core';
import { IconEye, IconLayoutDashboard, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { formatDateTime } from '@/shared/dates';
import { useBiDashboards } from '../data/useBiDashboards';
import type { BiDashboard } from '../rules/records';
import styles from './BiDashboardList.module.css';

/**
 * `canEdit` decides only what is offered here. The screen that opens has a switch of its own, so a
 * parent that wants reading only must tell both.
 */
type Props = { onOpenDashboard: (id: string) => void; canEdit?: boolean };

/**
 * Serves as the first state, as the state after a creation and, through `typeof`, as the type of
 * the form. A new field has to be added here to be accepted by `change`.
 */
const blank = { name: '', description: '', is_public: false };

export function BiDashboardList({ onOpenDashboard, canEdit = true }: Props) {
  const { query, create, remove } = useBiDashboards();
  const [isCreating, setIsCreating] = useState(false);
  // Kept while the dialog is closed, until a dashboard was made of it.
  const [form, setForm] = useState(blank);
  // Merges into the newest state, so two changes in a row don't overwrite each other, and a field
  // names only itself.
  const change = (changes: Partial<typeof blank>) => setForm((before) => ({ ...before, ...changes }));

  // The question names the dashboard, since the menu that led here has closed by then. Nothing is
  // removed until the answer is yes.
  async function askAndRemove({ id, name }: BiDashboard) {
    const isSure = await confirmDeletion({
      title: 'Excluir Dashboard',
      message: `Tem certeza que deseja excluir este dashboard? Esta ação não pode ser desfeita. Todos os widgets associados também serão removidos. (${name})`,
    });
    // Nobody waits for the end of it, hence `mutate`: unlike `mutateAsync` it gives no promise
    // whose rejection would have to be caught.
    if (isSure) remove.mutate(id);
  }

  // Used in the page head and again in the empty list, each with its own text. Without `canEdit`
  // it gives `false`, which React draws as nothing.
  const createButton = (text: string) =>
    canEdit && (
      <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
        {text}
      </Button>
    );

  // Closing the dialog over a half-filled form loses nothing, because `form` lives in this
  // component and not in the dialog; so `changed` can stay `false`. The form is lost only when the
  // list itself is left. A name made of blanks alone keeps the submit button off.
  return (
    <PageFrame
      title={canEdit ? 'Meus Dashboards' : 'Dashboards'}
      subtitle={canEdit ? 'Crie e gerencie seus painéis de análise' : 'Visualize os painéis de análise'}
      actions={createButton('Novo Dashboard')}
    >
      <QueryState
        query={query}
        empty={{
          icon: IconLayoutDashboard,
          title: `Nenhum dashboard ${canEdit ? 'criado' : 'disponível'}`,
          text: canEdit
            ? 'Crie seu primeiro dashboard para visualizar seus dados'
            : 'Não há dashboards públicos disponíveis',
          actions: createButton('Criar Dashboard'),
        }}
      >
        {(dashboards) => (
          <ul className={styles.cards}>
            {dashboards.map((dashboard) => {
              // The card, "Abrir" and "Editar" all lead here, as a dashboard is edited on its own
              // screen and not in the list.
              const open = () => onOpenDashboard(dashboard.id);
              return (
                <li key={dashboard.id} className={styles.card}>
                  <button type="button" className={styles.open} onClick={open}>
                    <span className={styles.name}>
                      <IconLayoutDashboard size={20} aria-hidden />
                      <strong>{dashboard.name}</strong>
                    </span>
                    {dashboard.description && <span className={styles.text}>{dashboard.description}</span>}
                    <span className={styles.foot}>
                      <StatusPill
                        size="sm"
                        tone={dashboard.is_public ? 'success' : 'neutral'}
                        label={dashboard.is_public ? 'Público' : 'Privado'}
                      />
                      {formatDateTime(dashboard.updated_at)}
                    </span>
                  </button>
                  <div className={styles.menu}>
                    <RowMenu
                      label={`Ações de ${dashboard.name}`}
                      items={
                        canEdit
                          ? [
                              { label: 'Abrir', icon: IconEye, onClick: open },
                              { label: 'Editar', icon: IconPencil, onClick: open },
                              {
                                label: 'Excluir',
                                icon: IconTrash,
                                danger: true,
                                // The handler expects no promise, so `void` marks that this one is
                                // left to itself.
                                onClick: () => void askAndRemove(dashboard),
                              },
                            ]
                          : [{ label: 'Visualizar', icon: IconEye, onClick: open }]
                      }
                    />
                  </div>
                </li>
              );
            })}
          </ul>
        )}
      </QueryState>

      <FormDialog
        opened={isCreating}
        onClose={() => setIsCreating(false)}
        title="Novo Dashboard"
        changed={false}
        submitLabel="Criar Dashboard"
        submitDisabled={!form.name.trim()}
        onSubmit={() =>
          closeWhenDone(create.mutateAsync(form), () => {
            // Both steps wait for the creation: closing earlier would hide a failure, and emptying
            // earlier would lose what was typed.
            setIsCreating(false);
            setForm(blank);
          })
        }
      >
        <Stack>
          <TextInput
            label="Nome"
            placeholder="Dashboard de Vendas"
            value={form.name}
            onChange={(event) => change({ name: event.currentTarget.value })}
          />
          <Textarea
            label="Descrição (opcional)"
            placeholder="Descrição do dashboard..."
            rows={3}
            value={form.description}
            onChange={(event) => change({ description: event.currentTarget.value })}
          />
          <Switch
            label="Tornar público (outros usuários podem ver)"
            checked={form.is_public}
            onChange={(event) => change({ is_public: event.currentTarget.checked })}
          />
        </Stack>
      </FormDialog>
    </PageFrame>
  );
}
