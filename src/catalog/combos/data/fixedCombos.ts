/*
 * Reads, lists and saves combos made of fixed lines, each a product with a quantity and a price.
 * Combos and their lines come from the backend in separate requests, or together from the device's
 * catalog, and where lines are needed both paths meet in withItems, which settles the numbers. For
 * the combos on sale, useVisibleCombos is given an online and a saved reader and leaves the choice
 * to fetchOrReadSaved. Saving splits the combo's own columns from its lines, which go to a
 * procedure together with the price computed from them.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import type { Json } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { isOfflineNow } from '@/offline/connection/monitor';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { seenWith } from '@/shared/changedColumns';
import { fetchInChunks } from '@/shared/chunks';
import { compareTexts } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';
import { brazilianToday } from '@/shared/validity';
import { replaceRows } from '../../data/replaceRows';
import {
  type Combo,
  type ComboItem,
  type ComboWithItens,
  comboTotal,
  type StoredComboItem,
} from '../rules/combo';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { comboWrites } from './comboWrites';
import { contextArguments, hasBegun, isNotOver, readSavedVisible, useVisibleCombos } from './visibleCombos';

type SavedCombo = Combo & { combos_itens?: StoredComboItem[] };

const savedCombos = () => readCatalogTable<SavedCombo>('combos');

const ITEM_COLUMNS =
  '*, produto:produtos(id, codigo, nome, preco_base, unidade, estoque_disponivel), unidade:unidades_medida(id, codigo, descricao)';

const toItem = (row: StoredComboItem): ComboItem => ({
  ...row,
  quantidade: toNumber(row.quantidade),
  preco_unitario: toNumber(row.preco_unitario),
});

const withItems = (combo: Combo, items: StoredComboItem[]): ComboWithItens => ({
  ...combo,
  desconto_percentual: toNumber(combo.desconto_percentual),
  preco_sugerido: toNumber(combo.preco_sugerido),
  itens: items.map(toItem),
});

async function fetchCombos(): Promise<Combo[]> {
  if (!navigator.onLine) {
    return (await savedCombos()).sort((a, b) => compareTexts(a.nome ?? '', b.nome ?? ''));
  }
  // Pages are cut by position, so the order has to be total: id settles equal names, without which
  // a row could turn up on two pages or on none.
  return fetchAllPages((first, last) =>
    supabase.from('combos').select('*').order('nome').order('id').range(first, last),
  );
}

/** The lines by combo. Read through their combos, so that the limit on rows counts for each, and their order stays. */
async function fetchItems(comboIds: string[]): Promise<Map<string, StoredComboItem[]>> {
  const combos = await fetchInChunks(comboIds, async (ids) =>
    dataOrThrow(await supabase.from('combos').select(`id, combos_itens(${ITEM_COLUMNS})`).in('id', ids)),
  );
  // Keyed by id, so callers look the lines up and keep the order of their own list, whatever order
  // the chunks answer in.
  return new Map(combos.map(({ id, combos_itens }) => [id, combos_itens]));
}

/** For the editor, which writes all of it back: the device's copy answers only where nothing can be saved anyway. */
export async function fetchCombo(id: string): Promise<ComboWithItens> {
  if (isOfflineNow()) {
    const combo = (await savedCombos()).find((saved) => saved.id === id);
    if (!combo) throw new Error('Combo não disponível offline neste aparelho');
    return withItems(combo, combo.combos_itens ?? []);
  }
  const combo = dataOrThrow(await supabase.from('combos').select('*').eq('id', id).single());
  return withItems(combo, (await fetchItems([id])).get(id) ?? []);
}

async function fetchVisibleCombos(context: ComboVisibilityContext): Promise<ComboWithItens[]> {
  // With a context the procedure does the choosing. Without one the filters do: the two or-groups
  // are joined by "and", so a combo must have begun and must not be over, and one with no dates
  // passes both.
  const combos = dataOrThrow(
    hasContext(context)
      ? await supabase.rpc('listar_combos_visiveis', contextArguments(context))
      : await supabase
          .from('combos')
          .select('*')
          .eq('ativo', true)
          .or(hasBegun(brazilianToday()))
          .or(isNotOver(brazilianToday()))
          .order('nome'),
  );
  if (combos.length === 0) return [];
  const items = await fetchItems(combos.map((combo) => combo.id));
  return combos.map((combo) => withItems(combo, items.get(combo.id) ?? []));
}

async function savedVisibleCombos(context: ComboVisibilityContext): Promise<ComboWithItens[]> {
  const combos = await readSavedVisible<SavedCombo>('combos', 'combo', context);
  return combos
    .map((combo) => withItems(combo, combo.combos_itens ?? []))
    .sort((a, b) => compareTexts(a.nome, b.nome));
}

export const useCombos = () => useQuery({ queryKey: ['combos'], reads: ['combos'], queryFn: fetchCombos });

/**
 * A staleTime of 0 makes a cached combo stale at once, so an editor that opens again asks again
 * instead of settling for an earlier read.
 */
export const useCombo = (id: string | null, enabled = true) =>
  useQuery({
    queryKey: ['combo', id],
    reads: ['combos', 'combos_itens', 'produtos', 'unidades_medida'],
    queryFn: () => (id ? fetchCombo(id) : null),
    enabled: !!id && enabled,
    staleTime: 0,
  });

export const useCombosAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useVisibleCombos(
    {
      head: 'combos-ativos',
      reads: ['combos', 'produtos'],
      fetchOnline: fetchVisibleCombos,
      readSaved: savedVisibleCombos,
    },
    context,
    enabled,
  );

type ItemFields = Pick<ComboItem, 'produto_id' | 'quantidade' | 'preco_unitario'> &
  Partial<Pick<ComboItem, 'unidade_id' | 'operacao_codigo'>>;

/**
 * The caller cannot give preco_sugerido, because saving the lines sends the total computed from
 * them: 2 at 10 and 3 at 5 give 35.
 */
type NewCombo = Pick<Combo, 'id' | 'codigo' | 'nome'> &
  Partial<Omit<Combo, 'id' | 'preco_sugerido'>> & { itens: ItemFields[] };

const writes = comboWrites<NewCombo, Pick<NewCombo, 'id'> & Partial<NewCombo>>({
  table: 'combos',
  // The lines live in a table of their own, so they must not reach the write of the combo's row;
  // replaceParts takes them.
  columnsOf: ({ itens: _, ...columns }) => columns,
  async replaceParts(combo) {
    // A change without itens, such as a new name, leaves the stored lines alone. An empty list is
    // different: it is truthy and goes on to replaceRows.
    if (!combo.itens) return;
    // The wanted lines and those seen earlier both pass through here, so they reach replaceRows in
    // the same shape, with an unset unit or operation as null in both.
    const rowsOf = (itens: readonly ItemFields[]) =>
      itens.map(({ produto_id, quantidade, preco_unitario, unidade_id, operacao_codigo }) => ({
        produto_id,
        quantidade,
        preco_unitario,
        unidade_id: unidade_id || null,
        operacao_codigo: operacao_codigo || null,
      }));
    const seen = seenWith(combo)?.values.itens as ItemFields[] | undefined;
    await replaceRows('combos_itens', combo.id, rowsOf(combo.itens), {
      seen: seen && rowsOf(seen),
      // The price comes from the rows passed in, not from combo.itens, so it fits the lines sent
      // with it even if replaceRows passes on other rows than it was given.
      write: (rows, version) =>
        supabase.rpc('salvar_itens_combo', {
          p_combo_id: combo.id,
          p_itens: rows as unknown as Json,
          p_preco_sugerido: comboTotal(rows),
          p_versao: version,
        }),
    });
  },
  texts: {
    create: { success: 'Combo criado com sucesso!', failure: 'Erro ao criar combo' },
    update: { success: 'Combo atualizado com sucesso!', failure: 'Erro ao atualizar combo' },
    remove: { success: 'Combo excluído com sucesso!', failure: 'Erro ao excluir combo' },
  },
});
export const createCombo = writes.create;
export const updateCombo = writes.update;
export const useCreateCombo = writes.useCreate;
export const useUpdateCombo = writes.useUpdate;
export const useDeleteCombo = writes.useDelete;

export const useToggleComboAtivo = () =>
  useWrite({
    // Sends ativo alone, so that switching a combo on or off cannot write back outdated values of
    // its other columns.
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow('combos', id, { ativo }),
    success: 'Status do combo atualizado!',
    failure: 'Erro ao alterar status do combo',
    changes: ['combos'],
  });
