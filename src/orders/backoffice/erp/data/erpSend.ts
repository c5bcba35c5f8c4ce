/*
 * Hands chosen orders to the backend function that exports them and reads back what became of
 * them. Orders go out by id only. The send reports a change of `erp_export_log`, the table that
 * the log query reads newest first. The other functions read the company's ERP settings, save the
 * schedule and list approved customers still to be exported.
 */
import { saveEmpresaConfig } from '@/access/data/companySettings';
import { useTenantId } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { Json } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { ErpSendSettings } from '../rules/sendSettings';

export type SendReply = { ok: boolean; error?: string; results?: { success: boolean }[] };

/**
 * A missing reply and one with `ok` false both throw, so `useSendErpExport` gets only replies with
 * `ok` true. An empty error text falls back to the general message too, hence `||`.
 */
async function sendOrders(orderIds: readonly string[]): Promise<SendReply> {
  const reply = await callFunction<SendReply>('export-erp-mobiletec', {
    mode: 'manual',
    pedido_ids: orderIds,
  });
  if (!reply?.ok) throw new Error(reply?.error || 'Falha no envio');
  return reply;
}

export function useSendErpExport() {
  return useWrite({
    write: sendOrders,
    // `ok` covers the call, not each order: with three results of which two succeeded, the title
    // says "2 ok / 1 erro" and the variant is destructive. A reply without results counts 0 and 0.
    success: ({ results = [] }) => {
      const sent = results.filter(({ success }) => success).length;
      const failed = results.length - sent;
      return {
        title: `Envio concluído: ${sent} ok / ${failed} erro`,
        variant: failed > 0 ? 'destructive' : 'default',
      };
    },
    failureTitle: 'Falha no envio',
    changes: ['pedidos', 'erp_export_log'],
  });
}

const LOG_REFRESH_MS = 15_000;

export const useErpExportLog = (limit = 50) =>
  useQuery({
    queryKey: ['erp-export-log', limit],
    reads: ['erp_export_log'],
    refetchInterval: LOG_REFRESH_MS,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('erp_export_log')
          .select('*')
          .order('executed_at', { ascending: false })
          .order('id')
          .limit(limit),
      ),
  });

/** The generator's own settings, which only administrators may read. */
export async function fetchErpConfig(): Promise<Json | null> {
  // The call answers with rows, of which the first counts; no row, or one without settings, gives
  // null.
  const [row] = dataOrThrow(await supabase.rpc('get_empresa_credenciais')) ?? [];
  return row?.erp_config ?? null;
}

export function useSaveErpSendSettings() {
  const tenantId = useTenantId();
  return useWrite({
    write: (settings: Partial<ErpSendSettings>) => saveEmpresaConfig(tenantId, settings),
    success: 'Configuração de agendamento salva',
    failureTitle: 'Erro ao salvar',
    changes: ['empresa_configuracoes'],
  });
}

/** Approved customers that the ERP does not know yet. */
export async function fetchApprovedProspectIds(): Promise<string[]> {
  const rows = dataOrThrow(
    await supabase
      .from('clientes_prospeccao')
      .select('id')
      .eq('status', 'aprovado')
      .eq('exportado', false)
      .order('id'),
  );
  return rows.map(({ id }) => id);
}
