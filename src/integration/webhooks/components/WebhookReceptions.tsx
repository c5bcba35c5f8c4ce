/*
 * Shows in a dialog what one webhook has received. The query brings the company's latest
 * receptions, whichever webhook they came to, so the rows are narrowed here to the chosen one
 * before they are judged empty, searched for deactivations or drawn. The chosen webhook is also
 * what opens the dialog: null keeps it closed.
 */
import { Text } from '@mantine/core';
import { LastStatus } from '@/integration/components/LastStatus';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { formatLogTime } from '@/shared/dates';
import { useWebhookReceptions } from '../data/webhooks';
import type { Webhook } from '../rules/webhook';

/**
 * The inner part is mounted just while a webhook is chosen, so its query and the timed refetch do
 * not run from here behind a closed dialog.
 */
export const WebhookReceptions = ({ webhook, onClose }: { webhook: Webhook | null; onClose: () => void }) => (
  <ViewDialog opened={webhook !== null} onClose={onClose} title="Logs de Recebimento" size="xl">
    {webhook && <Receptions webhookId={webhook.id} />}
  </ViewDialog>
);

/**
 * Joins the table when at least one of the webhook's own rows has a count above zero: counts of 0,
 * 0 and 2 bring the column, 0 and 0 leave it out. It stands outside the column list, so its cell
 * must name its row type itself, and `as const` keeps 'right' a literal type.
 */
const deactivatedColumn = {
  key: 'desativados',
  title: 'Desativados',
  align: 'right',
  cell: ({ records_deactivated }: { records_deactivated: number }) => records_deactivated,
} as const;

function Receptions({ webhookId }: { webhookId: string }) {
  const receptions = useWebhookReceptions();
  // Generic so that the filtered rows keep their full type, from which the cells below read their
  // fields.
  const own = <Reception extends { webhook_source_id: string }>(rows: readonly Reception[]) =>
    rows.filter(({ webhook_source_id }) => webhook_source_id === webhookId);
  return (
    <QueryState
      query={receptions}
      isEmpty={(rows) => own(rows).length === 0}
      empty={{ title: 'Nenhum log encontrado' }}
    >
      {(rows) => (
        <DataTable
          label="Logs de Recebimento"
          rows={own(rows)}
          rowKey={({ id }) => id}
          columns={[
            {
              key: 'data',
              title: 'Data',
              onPhone: 'title',
              cell: ({ received_at }) => formatLogTime(received_at),
            },
            {
              key: 'recebidos',
              title: 'Recebidos',
              align: 'right',
              cell: ({ records_received }) => records_received,
            },
            {
              key: 'inseridos',
              title: 'Inseridos',
              align: 'right',
              cell: ({ records_inserted }) => records_inserted,
            },
            ...(own(rows).some(({ records_deactivated }) => records_deactivated > 0)
              ? [deactivatedColumn]
              : []),
            {
              key: 'erros',
              title: 'Erros',
              align: 'right',
              // Zero stays plain; one error or more turns bold and red.
              cell: ({ records_errors }) => (
                <Text
                  span
                  inherit
                  fw={records_errors > 0 ? 700 : undefined}
                  c={records_errors > 0 ? 'red' : undefined}
                >
                  {records_errors}
                </Text>
              ),
            },
            { key: 'ip', title: 'IP', cell: ({ ip_address }) => <code>{ip_address ?? '-'}</code> },
            {
              key: 'status',
              title: 'Status',
              onPhone: 'corner',
              cell: ({ status }) => <LastStatus status={status} />,
            },
          ]}
        />
      )}
    </QueryState>
  );
}
