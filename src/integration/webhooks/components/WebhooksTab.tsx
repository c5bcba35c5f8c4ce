/*
 * Lists the company's webhooks and leads to everything that can be done with one: create, edit,
 * delete, or read its log. Two dialogs stand beside the table and are steered by state held here.
 * The form dialog needs both a flag and a webhook, while the log dialog needs the webhook alone.
 * Writes go through the data hooks, and the table draws whatever the list query holds.
 */
import { ActionIcon, Badge, Button, Group } from '@mantine/core';
import { IconHistory, IconPencil, IconPlus, IconTrash, IconWebhook } from '@tabler/icons-react';
import { useState } from 'react';
import { LastStatus } from '@/integration/components/LastStatus';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { newestOf } from '@/kit/records/useDialogForm';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';
import { readAnew } from '@/shared/queryLike';
import { useDeleteWebhook, useWebhooks } from '../data/webhooks';
import type { Webhook } from '../rules/webhook';
import { WebhookReceptions } from './WebhookReceptions';
import { WebhookSourceDialog } from './WebhookSourceDialog';

/** The addresses to which outside systems send records, and what has come in. */
export function WebhooksTab() {
  const webhooks = useWebhooks();
  const remove = useDeleteWebhook();
  // Kept apart from `edited`, because null there means a new webhook and so cannot also mean a
  // closed dialog.
  const [open, setOpen] = useState(false);
  const [edited, setEdited] = useState<Webhook | null>(null);
  // Null closes the log dialog, so no separate flag is needed.
  const [logged, setLogged] = useState<Webhook | null>(null);

  // Opens the form for the given webhook, or a blank one for null.
  function edit(webhook: Webhook | null) {
    // An existing webhook is read again as its form opens, since the row in the list may be older
    // than what is stored. The dialog gets its webhook through `newestOf`, from the query's data
    // and the row clicked.
    if (webhook) readAnew(webhooks);
    setEdited(webhook);
    setOpen(true);
  }
  // Nothing is deleted until the question is answered with yes. The name is there for the
  // question, the id for the deletion.
  async function askToDelete({ id, nome }: Webhook) {
    const isSure = await confirmDeletion({
      title: 'Excluir webhook?',
      message: `O endereço e o token de "${nome}" deixam de funcionar.`,
    });
    if (isSure) remove.mutate(id);
  }
  // Serves both the toolbar and the empty list, which differ in the label alone.
  const newButton = (label: string) => (
    <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
      {label}
    </Button>
  );
  // The visible titles repeat on every row, so each accessible name adds the webhook's own: a
  // screen reader hears which one a button would edit or delete.
  const deeds = (webhook: Webhook) => (
    <Group gap={0} justify="flex-end" wrap="nowrap">
      <ActionIcon
        title="Ver logs de recebimento"
        aria-label={`Ver logs de recebimento de ${webhook.nome}`}
        onClick={() => setLogged(webhook)}
      >
        <IconHistory size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon title="Editar" aria-label={`Editar ${webhook.nome}`} onClick={() => edit(webhook)}>
        <IconPencil size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon
        title="Excluir"
        aria-label={`Excluir ${webhook.nome}`}
        color="red"
        onClick={() => askToDelete(webhook)}
      >
        <IconTrash size={18} aria-hidden />
      </ActionIcon>
    </Group>
  );

  return (
    <>
      <div className={parts.toolbar} data-spread>
        <p className={parts.quiet}>Receba dados via POST de sistemas externos (ERPs, CRMs, etc.)</p>
        {newButton('Novo Webhook')}
      </div>
      <QueryState
        query={webhooks}
        empty={{
          icon: IconWebhook,
          title: 'Nenhum webhook configurado',
          actions: newButton('Criar primeiro webhook'),
        }}
      >
        {(rows) => (
          <DataTable
            label="Webhooks"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
              {
                key: 'destino',
                title: 'Tabela Destino',
                // A webhook may be stored without a target table and then shows a dash.
                // `tt="none"` keeps the table's name in its own letters, as a badge would
                // otherwise set it in capitals.
                cell: ({ target_table }) => (
                  <Badge variant="light" tt="none">
                    {target_table ?? '-'}
                  </Badge>
                ),
              },
              {
                key: 'ultimo',
                title: 'Último Recebimento',
                // Null until something has come in, hence "Nunca" in place of a date.
                cell: ({ last_received_at: at }) =>
                  at ? `${formatDayMonth(at)} ${formatTime(at)}` : 'Nunca',
              },
              {
                key: 'total',
                title: 'Total Registros',
                align: 'right',
                cell: ({ total_records_received }) => formatNumber(total_records_received),
              },
              {
                key: 'status',
                title: 'Status',
                cell: ({ last_received_status }) => <LastStatus status={last_received_status} />,
              },
              { key: 'acoes', title: 'Ações', align: 'right', onPhone: 'corner', cell: deeds },
            ]}
          />
        )}
      </QueryState>
      <WebhookSourceDialog open={open} onOpenChange={setOpen} webhook={newestOf(webhooks.data, edited)} />
      <WebhookReceptions webhook={logged} onClose={() => setLogged(null)} />
    </>
  );
}
