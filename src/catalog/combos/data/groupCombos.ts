/*
 * Reads and saves the rows of combos_grupo with their products. The full list pages through the
 * backend, while the list for a customer's context first asks which combos are visible and then
 * fetches their products in chunks. If that listing fails, the device's catalog answers in its
 * place, provided it has something to show. Saving splits the combo's own columns from its
 * products, which replaceRows writes separately.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { seenWith } from '@/shared/changedColumns';
import { fetchInChunks } from '@/shared/chunks';
import { brazilianToday } from '@/shared/validity';
import { replaceRows } from '../../data/replaceRows';
import type { GroupCombo } from '../rules/combo';
import type { GroupEntry } from '../rules/comboDraft';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { comboWrites, type WithId } from './comboWrites';
import { contextArguments, hasBegun, isNotOver, readSavedVisible, useVisibleCombos } from './visibleCombos';

const reads = ['combos_grupo', 'combos_grupo_produtos', 'produtos'] as const;

const PRODUCT_COLUMNS =
  'id, combo_grupo_id, produto_id, operacao, preco_unitario, produtos(id, codigo, nome)';

export const useCombosGrupo = () =>
  useQuery({
    queryKey: ['combos-grupo'],
    reads,
    queryFn: () =>
      fetchAllPages((first, last) =>
        supabase
          .from('combos_grupo')
          .select(`*, combos_grupo_produtos(${PRODUCT_COLUMNS})`)
          .order('nome')
          .order('id')
          .range(first, last),
      ),
  });

/** What the device's catalog shows in that context. */
async function savedVisibleCombos(context: ComboVisibilityContext): Promise<GroupCombo[]> {
  const combos = await readSavedVisible<GroupCombo>('combos_grupo', 'combo_grupo', context);
  // Highest discount first, with a missing one counted as 0: 5, none and 10 come out as 10, 5,
  // none.
  return combos.sort((a, b) => (b.desconto_percentual ?? 0) - (a.desconto_percentual ?? 0));
}

async function fetchVisibleCombos(context: ComboVisibilityContext): Promise<GroupCombo[]> {
  const { data, error } = hasContext(context)
    ? await supabase.rpc('listar_combos_grupo_visiveis', contextArguments(context))
    : await supabase
        .from('combos_grupo')
        .select('*')
        .eq('ativo', true)
        .or(hasBegun(brazilianToday()))
        .or(isNotOver(brazilianToday()))
        .order('desconto_percentual', { ascending: false })
        .order('id');
  // The error is held back at first, so that saved combos can stand in. With none saved it is
  // thrown after all, since an empty list would read as a customer without combos.
  if (error) {
    console.warn('[combos-grupo] falha online, usando espelho local', error);
    const saved = await savedVisibleCombos(context);
    if (saved.length > 0) return saved;
    throw error;
  }
  if (data.length === 0) return [];
  const withProducts = await fetchInChunks(
    data.map((combo) => combo.id),
    async (ids) =>
      dataOrThrow(
        await supabase
          .from('combos_grupo')
          .select(`id, combos_grupo_produtos(${PRODUCT_COLUMNS})`)
          .in('id', ids),
      ),
  );
  // The listing settles the order, and this map only adds the products to it; a combo with no
  // entry gets an empty list.
  const productsOf = new Map(withProducts.map((combo) => [combo.id, combo.combos_grupo_produtos]));
  return data.map((combo) => ({ ...combo, combos_grupo_produtos: productsOf.get(combo.id) ?? [] }));
}

export const useCombosGrupoAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useVisibleCombos(
    { head: 'combos-grupo-ativos', reads, fetchOnline: fetchVisibleCombos, readSaved: savedVisibleCombos },
    context,
    enabled,
  );

/**
 * The editor's entries carry no row ids and travel under produtos, a name that columnsOf has to
 * strip before the combo's row is written.
 */
type Written = Omit<GroupCombo, 'combos_grupo_produtos'> & { produtos: readonly GroupEntry[] };

const writes = comboWrites<Written, WithId & Partial<Written>>({
  table: 'combos_grupo',
  columnsOf: ({ produtos: _, ...columns }) => columns,
  async replaceParts(combo) {
    const seen = seenWith(combo)?.values.produtos as GroupEntry[] | undefined;
    // Products are replaced only when the change brings them: undefined leaves the stored ones
    // alone, while an empty list still goes to replaceRows.
    if (combo.produtos) await replaceRows('combos_grupo_produtos', combo.id, combo.produtos, { seen });
  },
  texts: {
    create: { success: 'Combo por grupo criado com sucesso!', failure: 'Erro ao criar combo por grupo' },
    update: {
      success: 'Combo por grupo atualizado com sucesso!',
      failure: 'Erro ao atualizar combo por grupo',
    },
    remove: { success: 'Combo por grupo excluído com sucesso!', failure: 'Erro ao excluir combo por grupo' },
  },
});
export const useCreateComboGrupo = writes.useCreate;
export const useUpdateComboGrupo = writes.useUpdate;
export const useDeleteComboGrupo = writes.useDelete;
