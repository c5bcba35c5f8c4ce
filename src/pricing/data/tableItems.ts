/*
 * Reads, edits, deletes and recalculates the items of a price table, and takes a simulated price
 * into one. Both reads go through `fetchItems`, one kept in the cache for editing and one read
 * afresh for deciding. A single edit patches the cached list under the key from `keyOf`.
 * Recalculation joins all items of a table with the tenant's latest costs in memory and sends the
 * new prices back in batches.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';
import { type PriceItemComponents, repricedItem } from '../rules/tableItems';
import { latestCosts } from '../rules/unitCost';
import { inBatches, useProgress } from './inBatches';
import { fetchActiveCosts, tenantOrThrow } from './unitCosts';

/**
 * The components column gets its real shape, and `produto` comes from the join in `fetchItems`.
 * Both arrive by a cast, so a change to the `select` there must be repeated here by hand.
 */
export type PricingItem = Omit<Row<'pricing_tabelas_itens'>, 'componentes_json'> & {
  componentes_json: PriceItemComponents | null;
  produto: { id: string; codigo: string; nome: string } | null;
};

/**
 * Pages are fetched side by side by row range, so the order has to be total. Rows written together
 * may share `created_at`, and without the `id` one of them could land on two pages or on none.
 */
const fetchItems = async (tableId: string) =>
  (await fetchAllPages(
    (first, last) =>
      supabase
        .from('pricing_tabelas_itens')
        .select('*, produto:produtos(id, codigo, nome)')
        .eq('tabela_id', tableId)
        .order('created_at', { ascending: false })
        .order('id')
        .range(first, last),
    { parallel: true },
  )) as PricingItem[];

/**
 * Used by the list query and by the edit that writes into its cache. If the two keys differed, a
 * typed price would be saved but not shown.
 */
const keyOf = (tableId: string | null) => ['pricing-tabela-itens', tableId];

export const usePricingTabelaItens = (tableId: string | null) =>
  useQuery({
    queryKey: keyOf(tableId),
    meta: { keptOnDevice: false },
    reads: ['pricing_tabelas_itens', 'produtos'],
    enabled: Boolean(tableId),
    queryFn: () => fetchItems(tableId as string),
  });

/** For whoever decides about a table: read anew each time, as prices may have been typed a moment ago. */
export const usePricingTabelaItensPreview = (tableId: string | null) =>
  useQuery({
    queryKey: ['pricing-tabela-itens-preview', tableId],
    meta: { keptOnDevice: false },
    reads: ['pricing_tabelas_itens', 'produtos'],
    enabled: Boolean(tableId),
    staleTime: 0,
    gcTime: 0,
    queryFn: () => fetchItems(tableId as string),
  });

type ItemChange = Update<'pricing_tabelas_itens'> & { item_id: string };

/** The changed row takes its place in the list: reading ten thousand again would hold up the next price. */
export function useUpdatePricingTabelaItem(tableId: string | null) {
  const client = useQueryClient();
  return useWrite({
    write: async ({ item_id, ...changes }: ItemChange) => {
      await updateRow('pricing_tabelas_itens', item_id, changes);
      // Runs only after the database has taken the change. The spread keeps the joined `produto`,
      // which the changes do not carry, and with no list in the cache `items` is undefined and
      // nothing is stored.
      client.setQueryData<PricingItem[]>(keyOf(tableId), (items) =>
        items?.map((item) => (item.id === item_id ? ({ ...item, ...changes } as PricingItem) : item)),
      );
    },
    success: 'Item atualizado',
    failure: 'Erro ao atualizar item',
    changes: ['pricing_tabelas_itens'],
  });
}

export const useDeletePricingTabelaItens = () =>
  useWrite({
    write: async ({ tabela_id, item_ids }: { tabela_id: string; item_ids: string[] }) => {
      // The ids of an `in` filter travel in the address of the request, whose length is limited,
      // so long selections are cut into parts. A part that fails ends the loop, and the parts
      // before it stay deleted.
      for (const ids of chunksOf(item_ids, IDS_PER_REQUEST)) {
        // `select` returns the deleted rows, and `changeRows` is given the number of ids that were
        // asked for.
        await changeRows(
          supabase
            .from('pricing_tabelas_itens')
            .delete()
            .eq('tabela_id', tabela_id)
            .in('id', ids)
            .select('id'),
          ids.length,
        );
      }
      return { deleted: item_ids.length };
    },
    success: ({ deleted }) => `${deleted} item(s) removido(s)`,
    failure: 'Erro ao remover itens',
    changes: ['pricing_tabelas_itens'],
  });

/** Every item at today's cost. What a refused request held stays as it was and is not counted. */
export function useRecalculatePricingTabela() {
  const tenantId = useTenantId();
  const { progress, tracked } = useProgress();
  const recalculate = useWrite({
    write: ({ tabela_id }: { tabela_id: string }) =>
      tracked(async (onProgress) => {
        const [items, costs] = await Promise.all([
          fetchItems(tabela_id),
          fetchActiveCosts(tenantOrThrow(tenantId)),
        ]);
        if (items.length === 0) throw new Error('Nenhum item para recalcular');
        const latest = latestCosts(costs);
        // An item whose product has no active cost is left out and keeps its price. It still
        // counts in `total`, so the message can say fewer than all even when no request was
        // refused.
        const repriced = items.flatMap((item) => {
          const cost = latest.get(item.produto_id);
          return cost ? [repricedItem(item, cost)] : [];
        });
        let updated = 0;
        let refusal: unknown = null;
        await inBatches(
          repriced,
          async (batch) => {
            // The error is collected and not thrown, because a throw would make `inBatches` stop
            // and leave the later batches unsent. With 250 items of which 240 have a cost, batches
            // of 100, 100 and 40 go out; if the second is refused, `updated` ends at 100 + 0 + 40
            // and the message reads 140 of 250.
            const { data, error } = await supabase.rpc('reprecificar_itens', { p_itens: batch });
            updated += data ?? 0;
            // `??=` keeps the first refusal; later ones do not replace it.
            refusal ??= error;
          },
          onProgress,
        );
        // A refusal fails the whole run only if no item at all was updated. After a partial
        // success the counts tell the rest.
        if (refusal && updated === 0) throw refusal;
        return { updated, total: items.length };
      }),
    success: ({ updated, total }) => `${updated} de ${total} itens recalculados`,
    failure: 'Erro ao recalcular',
    changes: ['pricing_tabelas_itens', 'reprecificar_itens'],
  });
  return { ...recalculate, progress };
}

type SimulatedItem = {
  tabela_id?: string;
  new_table?: { nome: string; canal: string; vigencia_inicio: string };
  produto_id: string;
  preco_min: number;
  preco_alvo: number;
  mc_min_pct: number;
  mc_alvo_pct: number;
  ctu_snapshot: number;
  componentes_json: PriceItemComponents;
};

export function useAddSimulationToPricingTabela() {
  const tenantId = useTenantId();
  return useWrite({
    write: async ({ tabela_id: chosen, new_table, produto_id, ...prices }: SimulatedItem, ids) => {
      const tenant_id = tenantOrThrow(tenantId);
      // One write may create both a table and an item, and each needs an id; the name passed to
      // `ids` keeps the two apart.
      const created =
        new_table &&
        (await insertRow('pricing_tabelas', {
          id: ids('tabela'),
          tenant_id,
          ...new_table,
          escopo: 'CANAL',
          status: 'RASCUNHO',
          versao: 1,
        }));
      // A newly created table wins over a chosen one. With neither there is nowhere to put the
      // item.
      const tabela_id = created?.id ?? chosen;
      if (!tabela_id) throw new Error('Tabela não especificada');
      // A product stands in a table once, which is also what the upsert of a generation relies on.
      // A table created just above has no items, so the search finds null and the item is
      // inserted.
      const found = dataOrThrow(
        await supabase
          .from('pricing_tabelas_itens')
          .select('id')
          .eq('tabela_id', tabela_id)
          .eq('produto_id', produto_id)
          .maybeSingle(),
      );
      // Only the prices, the cost and the components are replaced; table, product and id of the
      // item stay.
      if (found) await updateRow('pricing_tabelas_itens', found.id, prices);
      else
        await insertRow('pricing_tabelas_itens', { id: ids(), tenant_id, tabela_id, produto_id, ...prices });
      return { updated: found !== null };
    },
    success: ({ updated }) => (updated ? 'Item atualizado na tabela' : 'Item adicionado à tabela'),
    failure: 'Erro ao adicionar item',
    changes: ['pricing_tabelas', 'pricing_tabelas_itens'],
  });
}
