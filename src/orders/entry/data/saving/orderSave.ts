import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { SEND_LIMIT_MS } from '@/shared/backoff';
import { errorMessageOf } from '@/shared/errors';
import type { VendedorId } from '@/shared/ids';
import type { CreateOrderInput } from '../../rules/saving/orderInput';

export const NO_LINES = 'Não é possível salvar um pedido sem itens. Adicione ao menos um produto.';

export type PostgresError = {
  message: string;
  details?: string | null;
  hint?: string | null;
  code?: string | null;
};

/** A refused save, in the backend's own words. */
export class OrderSaveError extends Error {
  readonly pgDetails: string | null;
  readonly pgHint: string | null;
  readonly pgCode: string | null;

  constructor(error: PostgresError | null, fallback: string) {
    super(error?.message || error?.details || error?.hint || fallback, { cause: error });
    this.pgDetails = error?.details ?? null;
    this.pgHint = error?.hint ?? null;
    this.pgCode = error?.code ?? null;
  }
}

type Answer<Data> = { data: Data | null; error: PostgresError | null };

/** On a line that only seems alive a call would never end, and the salesperson would wait with it. */
export async function answerInTime<Data>(
  call: PromiseLike<Answer<Data>>,
  waitMs = SEND_LIMIT_MS,
): Promise<Answer<Data>> {
  try {
    return await withNetworkTimeout(call, waitMs);
  } catch (error) {
    return { data: null, error: { message: errorMessageOf(error) } };
  }
}

export const LONGEST_LOOKUP_MS = 2_500;

/** A look-up that fails must not take the order away from the salesperson whom the form names. */
export async function responsibleSeller(
  { clientId, vendedorIdOverride }: Pick<CreateOrderInput, 'clientId' | 'vendedorIdOverride'>,
  userId: string | null,
): Promise<VendedorId | null> {
  const { data, error } = await answerInTime(
    supabase.rpc('get_vendedor_responsavel', {
      p_cliente_id: clientId,
      p_user_id: userId,
      p_vendedor_override: vendedorIdOverride ?? null,
    }),
    LONGEST_LOOKUP_MS,
  );
  if (!error) return data as VendedorId | null;
  console.warn('[pedido] vendedor responsável:', error.message);
  return vendedorIdOverride ?? null;
}
