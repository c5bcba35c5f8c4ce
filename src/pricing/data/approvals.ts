/*
 * Lists the approval requests of pricing and settles them, by approval or by rejection. Both write
 * hooks hand `decide` two sets of changes, one for the price table and one for the request, and it
 * applies them in that order once it has seen that the request is still pending. The deciding user
 * and the moment are added to the request there, so the hooks pass only what differs between yes
 * and no.
 */
import { fetchCurrentUserId } from '@/access/data/currentUser';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import type { Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

export type PricingAprovacao = Row<'pricing_aprovacoes'>;

export function usePricingAprovacoes() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-aprovacoes', tenantId],
    reads: ['pricing_aprovacoes'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pricing_aprovacoes')
          .select('*')
          .order('solicitado_em', { ascending: false })
          .order('id'),
      ),
  });
}

/** The table moves first: if that fails, the request is still there to be decided. */
async function decide(id: string, table: Update<'pricing_tabelas'>, request: Update<'pricing_aprovacoes'>) {
  const aprovado_por = await fetchCurrentUserId();
  const { tipo, referencia_id, status } = dataOrThrow(
    await supabase.from('pricing_aprovacoes').select('tipo, referencia_id, status').eq('id', id).single(),
  );
  // Read from the database and not from the list on screen, so a request decided elsewhere since
  // the list was loaded is refused before either row is written.
  if (status !== 'PENDENTE') throw new Error('Esta solicitação já foi decidida.');
  // For any other `tipo` the reference is left alone and just the request is settled.
  if (tipo === 'TABELA_PRECO') await updateRow('pricing_tabelas', referencia_id, table);
  await updateRow('pricing_aprovacoes', id, {
    ...request,
    aprovado_por,
    aprovado_em: new Date().toISOString(),
  });
}

const changes = ['pricing_aprovacoes', 'pricing_tabelas'] as const;

export const useApprovePricingAprovacao = () =>
  useWrite({
    write: ({ aprovacao_id }: { aprovacao_id: string }) =>
      decide(
        aprovacao_id,
        { status: 'APROVADO', aprovado_em: new Date().toISOString() },
        { status: 'APROVADO' },
      ),
    success: 'Solicitação aprovada com sucesso',
    failure: 'Erro ao aprovar',
    changes,
  });

export const useRejectPricingAprovacao = () =>
  useWrite({
    // A rejected table goes back to draft, while the reason is kept on the request and not on the
    // table.
    write: ({ aprovacao_id, motivo }: { aprovacao_id: string; motivo: string }) =>
      decide(aprovacao_id, { status: 'RASCUNHO' }, { status: 'REJEITADO', motivo_rejeicao: motivo }),
    success: 'Solicitação rejeitada',
    failure: 'Erro ao rejeitar',
    changes,
  });
