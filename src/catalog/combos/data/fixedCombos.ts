import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { deleteRow, updateRow } from '@/backend/rowWrites';

import { useWrite } from '@/backend/useWrite';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { fetchInChunks } from '@/shared/chunks';
import { toNumber } from '@/shared/toNumber';
import { emptyAsNull, insertRows, replaceRows } from '../../data/replaceRows';
import { utcToday } from '../../rules/validity';
import {
  type Combo,
  type ComboItem,
  type ComboWithItens,
  comboTotal,
  type StoredComboItem,
} from '../rules/combo';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { contextArguments, hasBegun, isNotOver, readSavedVisible } from './visibleRows';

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
    return (await savedCombos()).sort((a, b) => (a.nome ?? '').localeCompare(b.nome ?? '', 'pt-BR'));
  }
  return dataOrThrow(await supabase.from('combos').select('*').order('nome').order('id'));
}

/** The lines by combo. Read through their combos, so that no limit on rows cuts them and their order stays. */
async function fetchItems(comboIds: string[]): Promise<Map<string, StoredComboItem[]>> {
  const combos = await fetchInChunks(comboIds, async (ids) =>
    dataOrThrow(await supabase.from('combos').select(`id, combos_itens(${ITEM_COLUMNS})`).in('id', ids)),
  );
  return new Map(combos.map(({ id, combos_itens }) => [id, combos_itens]));
}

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
  const combos = dataOrThrow(
    hasContext(context)
      ? await supabase.rpc('listar_combos_visiveis', contextArguments(context))
      : await supabase
          .from('combos')
          .select('*')
          .eq('ativo', true)
          .or(hasBegun(utcToday()))
          .or(isNotOver(utcToday()))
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
    .sort((a, b) => a.nome.localeCompare(b.nome, 'pt-BR'));
}

export const useCombos = () => useQuery({ queryKey: ['combos'], queryFn: fetchCombos });

export const useCombo = (id: string | null) =>
  useQuery({
    queryKey: ['combo', id],
    queryFn: () => (id ? fetchCombo(id) : null),
    enabled: !!id,
  });

export const useCombosAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useQuery({
    queryKey: ['combos-ativos', context.uf ?? null, context.vendedorId ?? null, context.clienteId ?? null],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchVisibleCombos(context),
        () => savedVisibleCombos(context),
      ),
    enabled,
  });

export type ComboItemFields = Pick<ComboItem, 'produto_id' | 'quantidade' | 'preco_unitario'> &
  Partial<Pick<ComboItem, 'unidade_id' | 'operacao_codigo'>>;

export type ComboFields = Pick<Combo, 'codigo' | 'nome'> &
  Partial<Omit<Combo, 'id' | 'codigo' | 'nome' | 'preco_sugerido'>>;

const insertItems = (comboId: string, items: readonly ComboItemFields[]) =>
  insertRows(
    'combos_itens',
    items.map((item) => ({
      combo_id: comboId,
      produto_id: item.produto_id,
      quantidade: item.quantidade,
      preco_unitario: item.preco_unitario,
      unidade_id: item.unidade_id || null,
      operacao_codigo: item.operacao_codigo || null,
    })),
  );

const refreshes = ['combos', 'combos-ativos'];

export async function createCombo({
  itens,
  ...fields
}: ComboFields & { id: string; itens: ComboItemFields[] }): Promise<Combo> {
  // The same id again after a failure half way: the combo is completed, not made a second time.
  const combo = dataOrThrow(
    await supabase
      .from('combos')
      .upsert({
        desconto_percentual: 0,
        ativo: true,
        permitir_desconto_b2b: false,
        ...emptyAsNull(fields),
        preco_sugerido: comboTotal(itens),
      })
      .select()
      .single(),
  );
  await replaceRows('combos_itens', 'combo_id', combo.id, () => insertItems(combo.id, itens));
  return combo;
}

export const useCreateCombo = () =>
  useWrite({
    write: createCombo,
    success: 'Combo criado com sucesso!',
    failure: 'Erro ao criar combo',
    refreshes,
  });

export async function updateCombo({
  id,
  itens,
  ...fields
}: { id: string; itens?: ComboItemFields[] } & Partial<ComboFields>): Promise<string> {
  if (itens) await replaceRows('combos_itens', 'combo_id', id, () => insertItems(id, itens));
  const changes = { ...emptyAsNull(fields), ...(itens && { preco_sugerido: comboTotal(itens) }) };
  await updateRow('combos', id, changes);
  return id;
}

export const useUpdateCombo = () =>
  useWrite({
    write: updateCombo,
    success: 'Combo atualizado com sucesso!',
    failure: 'Erro ao atualizar combo',
    refreshes: [...refreshes, 'combo'],
  });

export const useDeleteCombo = () =>
  useWrite({
    write: (id: string) => deleteRow('combos', id),
    success: 'Combo excluído com sucesso!',
    failure: 'Erro ao excluir combo',
    refreshes,
  });

export const useToggleComboAtivo = () =>
  useWrite({
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow('combos', id, { ativo }),
    success: 'Status do combo atualizado!',
    failure: 'Erro ao alterar status do combo',
    refreshes,
  });
