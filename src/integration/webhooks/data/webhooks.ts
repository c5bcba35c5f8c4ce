/*
 * Reads and writes webhooks and reads the log of their receptions, as hooks for the screens. Forms
 * are turned into columns by the rules before anything is written, and each write names the
 * webhook table as changed, the same table the list declares that it reads. The log is written
 * elsewhere, so it is fetched again on a timer.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { newWebhookToken, type WebhookForm, webhookColumns } from '../rules/webhook';

const changes = ['webhook_data_sources'] as const;

/** With their tokens, for the administrator who hands them on: nothing of it stays on the device. */
export function useWebhooks() {
  const tenantId = useTenantId();
  // The tenant is part of the key, so one company's list is not shown for another. The query waits
  // until the tenant is known, which is what makes the cast in the filter hold. Ordering by id as
  // well settles ties between equal creation times.
  return useQuery({
    queryKey: ['webhook-data-sources', tenantId],
    reads: ['webhook_data_sources'],
    meta: { secret: true },
    // Receptions move the counters without a word to this screen.
    staleTime: 0,
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('webhook_data_sources')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

type Save = { id: string; form: WebhookForm; seen: WebhookForm | null };

export function useSaveWebhook() {
  const tenantId = useTenantId();
  return useWrite({
    // `seen` decides: with it the row is updated, with null a new one is inserted.
    write: ({ id, form, seen }: Save) => {
      const columns = webhookColumns(form);
      // Both forms pass through `webhookColumns` before they are compared, so a difference that
      // trimming removes, such as 'ERP' against 'ERP ', is no change.
      if (seen)
        return updateRow(
          'webhook_data_sources',
          id,
          changedColumns(webhookColumns(seen), columns) as Update<'webhook_data_sources'>,
        );
      // Needed for an insert alone, where the tenant is written into the row; an update finds its
      // row by id.
      if (!tenantId) throw new Error('Nenhuma empresa selecionada');
      return insertRow('webhook_data_sources', { ...columns, id, tenant_id: tenantId });
    },
    success: 'Webhook salvo com sucesso',
    changes,
  });
}

export const useDeleteWebhook = () =>
  useWrite({
    write: (id: string) => deleteRow('webhook_data_sources', id),
    success: 'Webhook removido',
    changes,
  });

export const useRegenerateWebhookToken = () =>
  useWrite({
    // The new token replaces the old one in the same row, so senders must be given the new one
    // before their posts are accepted again.
    write: (id: string) => updateRow('webhook_data_sources', id, { secret_token: newWebhookToken() }),
    success: 'Token regenerado com sucesso',
    changes,
  });

const LOG_REFRESH_MS = 15_000;

/** The latest of the whole company, whichever webhook they came to. */
export const useWebhookReceptions = () =>
  useQuery({
    queryKey: ['webhook-received-logs'],
    reads: ['webhook_received_logs'],
    meta: { keptOnDevice: false },
    refetchInterval: LOG_REFRESH_MS,
    staleTime: 0,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('webhook_received_logs')
          .select('*')
          .order('received_at', { ascending: false })
          .order('id')
          .limit(50),
      ),
  });
