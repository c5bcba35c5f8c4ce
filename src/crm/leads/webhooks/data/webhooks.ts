/*
 * Reads and writes the webhook integrations of the current CRM company, and reads the log of what
 * each received. Administrators read the full table, others a reduced source, and the address to
 * hand out is built from the id and token of a row. Every write names the webhook table as
 * changed, the same table that the list query declares as read.
 */
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { functionsUrl } from '@/backend/env';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { isCrmAdminRole } from '@/crm/core/rules/memberRoles';
import { changedColumns } from '@/shared/changedColumns';

export type Webhook = Row<'crm_rdstation_webhooks'>;

/** With their tokens for administrators only, and never kept on the device. */
export function useRdStationWebhooks() {
  const companyId = useCrmCompanyId();
  const isAdmin = isCrmAdminRole(useCrmCompany().companyRole);
  // The role is part of the key, so rows with tokens and rows without them are cached apart. Until
  // the company is known its id is empty and no request is sent.
  return useQuery({
    queryKey: ['rd-webhooks', companyId, isAdmin],
    reads: ['crm_rdstation_webhooks'],
    meta: { secret: true },
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          // What the others read lacks the columns that only administrators are shown.
          .from((isAdmin ? 'crm_rdstation_webhooks' : 'crm_rdstation_resumo') as 'crm_rdstation_webhooks')
          .select('*')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/**
 * Needs a row that includes its token, so it is meant for what administrators read. The address
 * changes as soon as the token does.
 */
export const webhookAddress = ({ id, secret_token }: Webhook) =>
  `${functionsUrl}/rdstation-webhook?id=${id}&token=${secret_token}`;

export type WebhookColumns = Pick<Webhook, 'nome' | 'pipeline_stage_id' | 'default_tags' | 'ativo'>;
/**
 * Seen holds the values the form started from, or null for an integration that doesn't exist yet.
 */
type SavedWebhook = { id: string; seen: WebhookColumns | null; columns: WebhookColumns };
const changes = ['crm_rdstation_webhooks'] as const;

export function useSaveRdStationWebhook() {
  const company_id = useCrmCompanyId();
  const { withTenant } = useTenant();
  return useWrite({
    write: async ({ id, seen, columns }: SavedWebhook) => {
      // An empty company id means it hasn't loaded; failing here keeps a row without a company
      // from being inserted.
      if (!company_id) throw new Error('Sem company do CRM');
      // Passes on the difference between what the user saw and what they leave, instead of the
      // whole form.
      if (seen) return updateRow('crm_rdstation_webhooks', id, changedColumns(seen, columns));
      const row = { ...columns, id, company_id };
      return insertRow('crm_rdstation_webhooks', withTenant(row) as typeof row & { tenant_id: string });
    },
    success: 'Webhook salvo',
    failure: '',
    changes,
  });
}

/**
 * Two UUIDs without their hyphens make a token of 64 hexadecimal characters, which need no
 * escaping in an address. It overwrites the old token, so the address has to be pasted again
 * wherever it was used.
 */
export const useRegenerateRdStationWebhookToken = () =>
  useWrite({
    write: (id: string) =>
      updateRow('crm_rdstation_webhooks', id, {
        secret_token: `${crypto.randomUUID()}${crypto.randomUUID()}`.replaceAll('-', ''),
      }),
    success: 'Token regenerado',
    failure: '',
    changes,
  });

export const useDeleteRdStationWebhook = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_rdstation_webhooks', id),
    success: 'Webhook removido',
    failure: '',
    changes,
  });

/**
 * Newest first and at most 50, with the id settling the order of entries of the same moment.
 * Entries are written when leads arrive and not by this screen, so a stale time of 0 has them
 * fetched again whenever the list is opened.
 */
export const useRdStationWebhookLogs = (webhookId: string) =>
  useQuery({
    queryKey: ['rd-webhook-logs', webhookId],
    reads: ['crm_rdstation_webhook_logs'],
    staleTime: 0,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_rdstation_webhook_logs')
          .select('*')
          .eq('webhook_id', webhookId)
          .order('created_at', { ascending: false })
          .order('id')
          .limit(50),
      ),
  });
