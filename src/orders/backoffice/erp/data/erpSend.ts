import { useQuery, useQueryClient } from '@tanstack/react-query';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { ErpSendSettings } from '../rules/sendSettings';

export type SendReply = { ok: boolean; error?: string; results?: { success: boolean }[] };

const SENT_HEADS = ['erp-export-log', 'exportable-orders', 'pedidos'];

async function sendOrders(orderIds: readonly string[]): Promise<SendReply> {
  const reply = await callFunction<SendReply>('export-erp-mobiletec', {
    mode: 'manual',
    pedido_ids: orderIds,
  });
  if (!reply?.ok) throw new Error(reply?.error || 'Falha no envio');
  return reply;
}

export function useSendErpExport() {
  const queryClient = useQueryClient();
  return useWrite({
    write: async (orderIds: readonly string[]) => {
      try {
        return await sendOrders(orderIds);
      } catch (error) {
        // Only the answer may have been lost: the list has to show what went.
        for (const head of SENT_HEADS) void queryClient.invalidateQueries({ queryKey: [head] });
        throw error;
      }
    },
    success: ({ results = [] }) => {
      const sent = results.filter(({ success }) => success).length;
      const failed = results.length - sent;
      return {
        title: `Envio concluído: ${sent} ok / ${failed} erro`,
        variant: failed > 0 ? 'destructive' : 'default',
      };
    },
    failureTitle: 'Falha no envio',
    refreshes: SENT_HEADS,
  });
}

const LOG_REFRESH_MS = 15_000;

export const useErpExportLog = (limit = 50) =>
  useQuery({
    queryKey: ['erp-export-log', limit],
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

/** Only for the administrator's form: the token never stays on the device. */
export const useErpApiToken = () =>
  useQuery({
    queryKey: ['erp-api-token'],
    meta: { secret: true },
    gcTime: 0,
    staleTime: 0,
    queryFn: async (): Promise<string | null> => {
      const [row] = dataOrThrow(await supabase.rpc('get_empresa_credenciais')) ?? [];
      return row?.erp_api_token ?? null;
    },
  });

export const useSaveErpSendSettings = () =>
  useWrite({
    write: async ({ id, settings }: { id: string; settings: ErpSendSettings }) => {
      dataOrThrow(
        await supabase
          .from('empresa_configuracoes')
          .update(settings as Update<'empresa_configuracoes'>)
          .eq('id', id)
          .select('id')
          .single(),
      );
    },
    success: 'Configuração de agendamento salva',
    failureTitle: 'Erro ao salvar',
    refreshes: ['empresa-configuracoes-public', 'empresa-configuracoes-admin', 'erp-api-token'],
  });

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
