import { useQuery } from '@/backend/queries';
import { newId } from '@/shared/ids';
import { deviceText } from '@/shared/textStorage';
import type { Ordered } from '../rules/cart';
import { signInProof } from './account';
import { callShop } from './callShop';

const keyOf = (customerId: string) => `loja-envio-${customerId}`;

/** An order that was sent and of which nobody knows yet whether it has arrived. */
export const unansweredOrder = (customerId: string) => deviceText.read(keyOf(customerId));

/** False where the other way to learn of its arrival was quicker. */
export function settleOrder(customerId: string, orderId: string): boolean {
  if (unansweredOrder(customerId) !== orderId) return false;
  deviceText.remove(keyOf(customerId));
  return true;
}

export type Coupon = { codigo: string; tipo_desconto: string; valor_desconto: number };

export type Sent = {
  pedido_id?: string;
  itens?: Ordered;
  /** It had arrived before, and what is sent now is something else. */
  outro?: boolean;
  erro?: string;
  sem_sessao?: boolean;
  mudou?: { cupom_recusado: string | null; cupom: Coupon | null };
};

/**
 * The id stays until the order is known to be there, also where the cart changes meanwhile or the page is opened
 * anew: a lost answer never makes two.
 */
export function sendOrder(customerId: string, pedido: object) {
  const id = unansweredOrder(customerId) ?? newId();
  deviceText.write(keyOf(customerId), id);
  return callShop<Sent>('vitrine-orders', { action: 'send', id, sessao: signInProof(), pedido });
}

type Shown = {
  pedido: { id: string; vitrine_itens_pedido: { produto: string; quantidade: number }[] } | null;
};

/** What an unanswered order holds; null as long as it has not arrived. */
export const useArrivedOrder = (orderId: string | null) =>
  useQuery({
    queryKey: ['loja-pedido-enviado', orderId],
    reads: [],
    enabled: orderId !== null,
    staleTime: 0,
    queryFn: async () => {
      const { pedido } = await callShop<Shown>('vitrine-orders', { action: 'show', id: orderId });
      return (
        pedido?.vitrine_itens_pedido.map(({ produto, quantidade }) => ({ id: produto, quantidade })) ?? null
      );
    },
  });
