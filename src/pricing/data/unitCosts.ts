/*
 * Keeps the unit cost of each product as dated snapshots of which the active ones count. Saving a
 * cost switches the previous ones off before it writes the new one, and switches them on again if
 * the new one is refused. Seeding gives a first cost to products without any, in batches.
 * `fetchActiveCosts` and `tenantOrThrow` also serve the generation and recalculation of price
 * tables.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { firstCosts, type UnitCostParts } from '../rules/unitCost';
import { inBatches, useProgress } from './inBatches';

/**
 * Narrows the type as well as checking: reads simply wait for a tenant through `enabled`, but a
 * write can be started before there is one and must then fail before it touches a row.
 */
export const tenantOrThrow = (tenantId: string | null): string => {
  if (!tenantId) throw new Error('Tenant não encontrado');
  return tenantId;
};

/** Newest first. */
export const fetchActiveCosts = (tenantId: string) =>
  fetchAllPages(
    (first, last) =>
      supabase
        .from('pricing_ctu_snapshot')
        .select('*')
        .eq('tenant_id', tenantId)
        .eq('ativo', true)
        .order('data_calculo', { ascending: false })
        .order('id')
        .range(first, last),
    { parallel: true },
  );

export function usePricingCtuSnapshots() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-ctu-snapshots', tenantId],
    meta: { keptOnDevice: false },
    reads: ['pricing_ctu_snapshot'],
    enabled: Boolean(tenantId),
    queryFn: () => fetchActiveCosts(tenantId as string),
  });
}

export function usePricingCtuLatest(productId: string | null) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-ctu-latest', tenantId, productId],
    meta: { keptOnDevice: false },
    reads: ['pricing_ctu_snapshot'],
    enabled: Boolean(tenantId && productId),
    // Several snapshots can be active at once, and `maybeSingle` alone would answer that with an
    // error. Ordering by date and cutting to one row picks the newest, and a product without a
    // cost gives null.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pricing_ctu_snapshot')
          .select('*')
          .eq('produto_id', productId as string)
          .eq('ativo', true)
          .order('data_calculo', { ascending: false })
          .order('id')
          .limit(1)
          .maybeSingle(),
      ),
  });
}

type NewCost = UnitCostParts & { produto_id: string; ctu: number };

export function useSavePricingCtu() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (cost: NewCost) => {
      const tenant_id = tenantOrThrow(tenantId);
      // Matches only rows that are still active, so `replaced` holds exactly those switched off
      // now. 'any' is passed because a product may have no cost yet, and an empty result is then
      // no failure.
      const replaced = await changeRows(
        supabase
          .from('pricing_ctu_snapshot')
          .update({ ativo: false })
          .match({ tenant_id, produto_id: cost.produto_id, ativo: true })
          .select('id'),
        'any',
      );
      // The result is kept unopened here. Throwing at once would skip the step below that brings
      // the old cost back.
      const saved = await supabase
        .from('pricing_ctu_snapshot')
        .upsert(
          { ...cost, tenant_id, ativo: true, data_calculo: new Date().toISOString() },
          { onConflict: 'tenant_id,produto_id,data_calculo' },
        )
        .select('id');
      // A refused cost must not leave the product without any.
      if (saved.error && replaced.length > 0) {
        // Restores by id and not by product, otherwise snapshots retired long ago would become
        // active again.
        const ids = replaced.map(({ id }) => id);
        await changeRows(
          supabase.from('pricing_ctu_snapshot').update({ ativo: true }).in('id', ids).select('id'),
          ids.length,
        );
      }
      // Only now is the refusal thrown, with the old costs back in place. If restoring them fails,
      // that error is thrown instead and this line is not reached.
      dataOrThrow(saved);
    },
    success: 'CTU salvo com sucesso',
    failure: 'Erro ao salvar CTU',
    changes: ['pricing_ctu_snapshot'],
  });
}

type SeededProduct = { id: string; custo: number | null; preco_base: number | null };

/** A first cost for every product without one. Started again after a failure, it goes on where it ended. */
export function useBulkSeedPricingCtu() {
  const tenantId = useTenantId();
  const { progress, tracked } = useProgress();
  const seed = useWrite({
    write: (products: SeededProduct[]) =>
      tracked(async (onProgress) => {
        const tenant_id = tenantOrThrow(tenantId);
        // Read afresh on each run. Products seeded by an earlier, broken run are found here as
        // covered, which is how a restart goes on without giving them a second cost.
        const covered = new Set((await fetchActiveCosts(tenant_id)).map(({ produto_id }) => produto_id));
        const costs = firstCosts(products, covered);
        // Taken once, so all batches of a run carry the same moment.
        const data_calculo = new Date().toISOString();
        // Each batch is one insert and is stored whole or not at all. Of 250 costs with the second
        // batch refused, 100 stay saved, and the next run finds those covered and has 150 left.
        await inBatches(
          costs,
          async (batch) =>
            dataOrThrow(
              await supabase
                .from('pricing_ctu_snapshot')
                .insert(batch.map((cost) => ({ ...cost, tenant_id, ativo: true, data_calculo })))
                .select('id'),
            ),
          onProgress,
        );
        // `created` counts the costs that `firstCosts` returned, which need not be as many as the
        // products passed in.
        return { created: costs.length, skipped: covered.size };
      }),
    success: ({ created }) => `CTU gerado para ${created} produtos`,
    failure: 'Erro ao gerar CTU',
    changes: ['pricing_ctu_snapshot'],
  });
  return { ...seed, progress };
}
