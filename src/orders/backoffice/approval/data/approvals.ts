/*
 * Reads the orders that wait for approval, with their lines, missing FLEX amount and history, and
 * writes the decision about one. `approvePedido` and `rejectPedido` only say what is written; both
 * go through `decide`, which updates the order on condition that it still waits and then records
 * the deed in the history. The hooks wrap them with messages by way of `useDecision`. The update
 * comes before the history entry, so a decision can stand without an entry, and `isUnrecorded`
 * lets a repeated attempt add it.
 */
import { fetchSellerScope, type SellerReader, useSellerReader } from '@/access/data/sellerScope';
import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { recordDeed } from '@/offline/outbox/recordDeed';
import { fetchWithin } from '@/shared/chunks';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import type { HeldLine, HeldOrder } from '../rules/priceApproval';

/**
 * Approval itself sets 'pending', so the status alone does not tell a waiting order from an
 * approved one: each use goes with `aprovado_por` being null.
 */
const WAITING = ['pending', 'pending_approval'];
const DECIDED_ALREADY = 'Este pedido já foi aprovado ou rejeitado por outro usuário.';
/**
 * `useDecision` recognises this case by comparing the text, so the error must carry exactly this
 * constant.
 */
const CHANGED_MEANWHILE = 'O pedido foi alterado enquanto você decidia. Confira-o de novo.';

export async function fetchHeldOrders(reader: SellerReader): Promise<HeldOrder[]> {
  const scope = await fetchSellerScope(reader);
  const orders = await fetchWithin(scope, (sellers) =>
    fetchAllPages((from, to) => {
      const held = supabase
        .from('pedidos')
        .select(
          'id, numero, data_pedido, data_entrega, updated_at, valor_total, valor_bonificacao, observacoes, motivos_espera, cliente:clientes!pedidos_cliente_id_fkey(id, razao_social, nome_fantasia, codigo), vendedor:vendedores!pedidos_vendedor_id_fkey(id, nome)',
        )
        .eq('requer_aprovacao_preco', true)
        .is('aprovado_por', null)
        .in('status', WAITING);
      // Without a list of sellers the query is not narrowed. `id` breaks ties between orders of
      // one date; without it, rows could repeat or go missing between pages.
      return (sellers ? held.in('vendedor_id', sellers) : held)
        .order('data_pedido', { ascending: false })
        .order('id')
        .range(from, to);
    }),
  );
  // Each list of sellers is fetched and sorted by itself, so the joined result has to be sorted
  // again.
  return orders.sort((a, b) => Date.parse(b.data_pedido) - Date.parse(a.data_pedido));
}

/** Orders that wait for somebody to accept their prices, gifts or remarks. */
export function usePedidosPendentesAprovacao() {
  const { isKnown, reader, key, orFailure } = useSellerReader();
  const query = useQuery({
    queryKey: ['pedidos-pendentes-aprovacao', ...key],
    reads: ['clientes', 'hierarquia_comercial', 'pedidos', 'vendedores'],
    enabled: isKnown,
    queryFn: () => fetchHeldOrders(reader),
  });
  return orFailure(query);
}

export const useItensPedidoAprovacao = (pedidoId: string | undefined) =>
  useQuery({
    queryKey: ['itens-pedido-aprovacao', pedidoId],
    reads: ['itens_pedido', 'produtos'],
    enabled: pedidoId !== undefined,
    queryFn: async (): Promise<HeldLine[]> =>
      dataOrThrow(
        await supabase
          .from('itens_pedido')
          .select(
            'id, quantidade, preco_unitario, preco_referencia, percentual_flexibilidade, percentual_desconto, valor_total, is_bonificado, produto:produtos(id, nome, codigo)',
          )
          .eq('pedido_id', pedidoId!)
          .order('created_at')
          .order('id'),
      ),
  });

/** What the salesperson's FLEX budget lacks for the order; 0 when it bears its price cuts. */
export const useFaltaFlex = (pedidoId: string) =>
  useQuery({
    queryKey: ['flex-faltante-pedido', pedidoId],
    reads: ['flex_faltante_pedido'],
    queryFn: async () =>
      Number(dataOrThrow(await supabase.rpc('flex_faltante_pedido', { p_pedido_id: pedidoId }))),
  });

export const useHistoricoAprovacoes = (pedidoId: string | undefined) =>
  useQuery({
    queryKey: ['historico-aprovacoes', pedidoId],
    // Somebody else's decision is heard of by what it does to the order.
    reads: ['historico_aprovacoes', 'pedidos'],
    enabled: pedidoId !== undefined,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('historico_aprovacoes')
          .select('id, usuario_nome, acao, motivo, created_at')
          .eq('pedido_id', pedidoId!)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });

type Actor = { id: string; nome: string };

async function readActor(): Promise<Actor> {
  const { data } = await supabase.auth.getUser();
  if (!data.user) throw new Error('Usuário não autenticado');
  const { id, email } = data.user;
  const profile = dataOrNone(await supabase.from('profiles').select('nome').eq('id', id).maybeSingle());
  return { id, nome: profile?.nome || email || 'Usuário' };
}

/** With `seenAt`, the order's `updated_at` as it was shown, nobody decides about lines that he has not seen. */
export type Decision = { pedidoId: string; motivo: string; seenAt?: string };
/**
 * What sets the two decisions apart. `columns` is a function because the person and the time are
 * known only inside `decide`.
 */
type Written = {
  seenAt: string | undefined;
  acao: 'aprovado' | 'rejeitado';
  motivo: string | null;
  columns: (actor: Actor, now: string) => Update<'pedidos'>;
};

async function reasonForNone(pedidoId: string): Promise<string> {
  const waiting = dataOrThrow(
    await supabase
      .from('pedidos')
      .select('id')
      .eq('id', pedidoId)
      .is('aprovado_por', null)
      .in('status', WAITING),
  );
  // Asked after an update that matched nothing. An order that still waits met every condition but
  // `updated_at`, so it was changed.
  return waiting.length ? CHANGED_MEANWHILE : DECIDED_ALREADY;
}

/** Whether this person's decision arrived although its answer was lost: the history doesn't know it then. */
async function isUnrecorded(pedidoId: string, { acao, seenAt }: Written, actor: Actor): Promise<boolean> {
  const decidedBy = acao === 'aprovado' ? 'aprovado_por' : 'cancelado_por';
  const decided = supabase.from('pedidos').select('id').eq('id', pedidoId).eq(decidedBy, actor.id);
  if (dataOrThrow(await decided).length === 0) return false;
  // An order that was raised after an approval has been decided about before.
  const recorded = supabase.from('historico_aprovacoes').select('id').eq('pedido_id', pedidoId);
  // With `seenAt` only later entries count: for an order approved at 9:00, raised at 10:00 and
  // shown as of 10:00, the 9:00 entry says nothing about this decision.
  return dataOrThrow(await (seenAt ? recorded.gt('created_at', seenAt) : recorded)).length === 0;
}

/** The first decision counts: a later one finds no order left to decide. Gives whether the history knows it, too. */
async function decide(pedidoId: string, decision: Written): Promise<boolean> {
  const { seenAt, acao, motivo, columns } = decision;
  // Read before the update, so that without a signed-in user nothing is written.
  const actor = await readActor();
  try {
    // The conditions are part of the update, so of two people deciding at once only one finds the
    // order; a check beforehand would leave a gap between reading and writing.
    const decided = await changeRows(
      supabase
        .from('pedidos')
        .update(columns(actor, new Date().toISOString()))
        .match({ id: pedidoId, ...(seenAt && { updated_at: seenAt }) })
        .is('aprovado_por', null)
        // Cancelled, or gone on its way in the meantime.
        .in('status', WAITING)
        .select('id'),
      'any',
    );
    // This error also goes through the `catch`: when a first attempt was written but its answer
    // got lost, the second matches no row, yet `isUnrecorded` finds the person's own decision and
    // the history entry is still made.
    if (decided.length === 0) throw new Error(await reasonForNone(pedidoId));
  } catch (failure) {
    if (!(await isUnrecorded(pedidoId, decision, actor))) throw failure;
  }
  return recordDeed('historico_aprovacoes', {
    pedido_id: pedidoId,
    usuario_id: actor.id,
    usuario_nome: actor.nome,
    acao,
    motivo,
  });
}

export const approvePedido = ({ pedidoId, motivo, seenAt }: Decision) =>
  decide(pedidoId, {
    seenAt,
    acao: 'aprovado',
    motivo: motivo || null,
    // Clearing `requer_aprovacao_preco` takes the order off the list of `fetchHeldOrders`. An
    // empty text is written here as it is, while the history gets null.
    columns: (actor, now) => ({
      aprovado_por: actor.id,
      data_aprovacao: now,
      motivo_aprovacao: motivo,
      status: 'pending',
      requer_aprovacao_preco: false,
    }),
  });

export const rejectPedido = ({ pedidoId, motivo, seenAt }: Decision) =>
  decide(pedidoId, {
    seenAt,
    acao: 'rejeitado',
    motivo,
    // The cancelled status alone takes the order off the list. A reason 'Preço baixo' is written
    // as 'Preço rejeitado: Preço baixo', but goes bare to the history.
    columns: (actor, now) => ({
      status: 'cancelled',
      motivo_cancelamento: `Preço rejeitado: ${motivo}`,
      data_cancelamento: now,
      cancelado_por: actor.id,
    }),
  });

type Telling = {
  write: (decision: Decision) => Promise<boolean>;
  log: string;
  failure: string;
  success: string;
};

function useDecision({ write, log, failure, success }: Telling) {
  return useWrite({
    write: async (decision: Decision) => {
      try {
        return await write(decision);
      } catch (error) {
        console.error(log, error);
        const isChanged = errorMessageOf(error) === CHANGED_MEANWHILE;
        notice.error(failure, isChanged ? { description: CHANGED_MEANWHILE } : {});
        // Passed on after the message, so that the mutation fails and `mutateAsync` rejects for
        // the dialog that started it.
        throw error;
      }
    },
    // False means that the decision stands but the history does not know it, so the user still
    // gets a success, with a remark.
    success: (isRecorded) =>
      isRecorded
        ? success
        : { title: success, description: 'A decisão não pôde ser registrada no histórico.' },
    failure: null,
    changes: ['pedidos', 'historico_aprovacoes'],
  });
}

export const useAprovarPedido = () =>
  useDecision({
    write: approvePedido,
    log: 'Error approving order:',
    failure: 'Erro ao aprovar pedido',
    success: 'Pedido aprovado com sucesso!',
  });

export const useRejeitarPedido = () =>
  useDecision({
    write: rejectPedido,
    log: 'Error rejecting order:',
    failure: 'Erro ao rejeitar pedido',
    success: 'Pedido rejeitado',
  });
