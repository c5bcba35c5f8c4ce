/*
 * Reads, edits and computes pairs of products that go together. The list query names the tables it
 * reads and each write names the table it changes, which is how the two are tied without calling
 * each other. Creating and updating translate a duplicate pair into a readable message. The
 * analysis is separate: it calls a server function and hands the reply to its caller.
 */
import { useMutation } from '@tanstack/react-query';
import { useTenant, useTenantId } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { takenConstraintOf } from '@/shared/errors';
import type { AffinityReply } from '../rules/affinities';

/** Products that are offered together, the strongest first. */
export function useProductAffinities() {
  // The id is part of the query key, so each tenant's list is cached on its own. Until it is known
  // the query stays disabled, which is what the tenantId! in the filter relies on.
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['product-affinities', tenantId],
    reads: ['product_affinity', 'produtos'],
    enabled: Boolean(tenantId),
    // Many pairs can share a score, so id breaks the tie. Without it the order among equals could
    // differ between page requests, and a row might appear twice or not at all. Both product
    // columns point to produtos, so each embedded product names its foreign key to tell the two
    // relations apart.
    queryFn: () =>
      fetchAllPages((from, to) =>
        supabase
          .from('product_affinity')
          .select(
            '*, produto_origem:produtos!product_affinity_produto_origem_id_fkey(id, codigo, nome), produto_destino:produtos!product_affinity_produto_destino_id_fkey(id, codigo, nome)',
          )
          .eq('tenant_id', tenantId!)
          .order('score', { ascending: false })
          .order('id')
          .range(from, to),
      ),
  });
}

/**
 * One row as the query returns it, with both products embedded, so it follows the select text.
 */
export type Affinity = NonNullable<ReturnType<typeof useProductAffinities>['data']>[number];

export type AffinityFields = Pick<
  Insert<'product_affinity'>,
  'produto_origem_id' | 'produto_destino_id' | 'tipo_relacao' | 'score'
>;

/** The database holds each pair once; its own words for that would tell nobody which record is meant. */
const inOwnWords = (error: unknown) => {
  // Throws in both cases, so a catch that uses it never turns a failure into a success. Errors
  // other than a taken constraint pass unchanged, and the database's error is kept as the cause.
  throw takenConstraintOf(error) ? new Error('Esta afinidade já existe', { cause: error }) : error;
};

const changes = ['product_affinity'] as const;
/**
 * A function and not a constant, so each write gets the time at which it runs, in UTC from the
 * user's device.
 */
const now = () => ({ updated_at: new Date().toISOString() });

export function useCreateProductAffinity() {
  const { withTenant } = useTenant();
  return useWrite({
    // The row's id is made before the insert, through ids, and withTenant adds the tenant to the
    // fields.
    write: (fields: AffinityFields, ids) =>
      insertRow(
        'product_affinity',
        withTenant({ id: ids(), ...fields }) as AffinityFields & { id: string },
      ).catch(inOwnWords),
    success: 'Afinidade criada com sucesso',
    changes,
  });
}

export const useUpdateProductAffinity = () =>
  useWrite({
    // The id only selects the row and is kept out of the written columns. now() is spread last, so
    // its updated_at wins. A changed product can collide with an existing pair, hence the same
    // translation as on creation.
    write: ({ id, ...fields }: Partial<AffinityFields> & { id: string }) =>
      updateRow('product_affinity', id, { ...fields, ...now() }).catch(inOwnWords),
    success: 'Afinidade atualizada',
    failure: 'Erro ao atualizar afinidade',
    changes,
  });

export const useDeleteProductAffinity = () =>
  useWrite({
    write: (id: string) => deleteRow('product_affinity', id),
    success: 'Afinidade removida',
    failure: 'Erro ao remover afinidade',
    changes,
  });

export const useToggleProductAffinity = () =>
  useWrite({
    // Only ativo and the time are written, so the pair itself stays as it was and no duplicate
    // message is needed. There is no success text either.
    write: ({ id, ativo }: { id: string; ativo: boolean }) =>
      updateRow('product_affinity', id, { ativo, ...now() }),
    failure: 'Erro ao atualizar afinidade',
    changes,
  });

/**
 * The names are sent unchanged as keys of the request, so renaming one here changes what the
 * server function receives.
 */
type Thresholds = { min_support: number; min_confidence: number; min_co_occurrences: number };

/** Looks through the company's orders for products that are bought together. */
export function useAnalyzeAffinities() {
  const tenantId = useTenantId();
  // A plain mutation, unlike the writes above: it declares no changed tables and shows no message
  // of its own.
  return useMutation({
    mutationFn: (thresholds: Thresholds) => {
      // Throwing here makes the mutation fail before any request is sent.
      if (!tenantId) throw new Error('Tenant não encontrado');
      // limit stands after the spread, so a caller's thresholds cannot replace it.
      return callFunction<AffinityReply>('analyze-affinities', {
        tenant_id: tenantId,
        ...thresholds,
        limit: 100,
      });
    },
  });
}
