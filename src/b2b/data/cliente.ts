/*
 * Finds out which customer the signed-in person is and reads that customer's record.
 */
import { useIsCliente } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { B2BCliente } from '../rules/order';

/**
 * An id without a row gives null and not an error, so callers have to allow for a missing
 * customer.
 */
export async function fetchB2BCliente(clienteId: string): Promise<B2BCliente | null> {
  return dataOrThrow(
    await supabase
      .from('clientes')
      .select(
        'id, razao_social, nome_fantasia, codigo, tabela_preco_id, condicao_pagamento_id, forma_pagamento_id',
      )
      .eq('id', clienteId)
      .maybeSingle(),
  );
}

/** The guard of the portal lets nobody in without one. */
export const useClienteId = () => useIsCliente().data?.clienteId ?? null;

/**
 * While the id is null nothing is requested, and data stays undefined.
 */
export const useB2BCliente = (clienteId: string | null) =>
  useQuery({
    queryKey: ['cliente-data', clienteId],
    reads: ['clientes'],
    queryFn: () => fetchB2BCliente(clienteId!),
    enabled: clienteId !== null,
  });
