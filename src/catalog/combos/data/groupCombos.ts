import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { fetchInChunks } from '@/shared/chunks';
import { emptyAsNull, insertRows, replaceRows } from '../../data/replaceRows';
import { utcToday } from '../../rules/validity';
import type { GroupCombo } from '../rules/combo';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { contextArguments, hasBegun, isNotOver, readSavedVisible } from './visibleRows';

const PRODUCT_COLUMNS =
  'id, combo_grupo_id, produto_id, operacao, preco_unitario, produtos(id, codigo, nome)';

export const useCombosGrupo = () =>
  useQuery({
    queryKey: ['combos-grupo'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('combos_grupo')
          .select(`*, combos_grupo_produtos(${PRODUCT_COLUMNS})`)
          .order('nome')
          .order('id'),
      ),
  });

/** What the device's catalog shows in that context. */
async function savedVisibleCombos(context: ComboVisibilityContext): Promise<GroupCombo[]> {
  const combos = await readSavedVisible<GroupCombo>('combos_grupo', 'combo_grupo', context);
  return combos.sort((a, b) => (b.desconto_percentual ?? 0) - (a.desconto_percentual ?? 0));
}

async function fetchVisibleCombos(context: ComboVisibilityContext): Promise<GroupCombo[]> {
  const { data, error } = hasContext(context)
    ? await supabase.rpc('listar_combos_grupo_visiveis', contextArguments(context))
    : await supabase
        .from('combos_grupo')
        .select('*')
        .eq('ativo', true)
        .or(hasBegun(utcToday()))
        .or(isNotOver(utcToday()))
        .order('desconto_percentual', { ascending: false })
        .order('id');
  if (error) {
    console.warn('[combos-grupo] falha online, usando espelho local', error);
    const saved = await savedVisibleCombos(context);
    if (saved.length > 0) return saved;
    throw error;
  }
  const combos = data;
  if (combos.length === 0) return [];
  const withProducts = await fetchInChunks(
    combos.map((combo) => combo.id),
    async (ids) =>
      dataOrThrow(
        await supabase
          .from('combos_grupo')
          .select(`id, combos_grupo_produtos(${PRODUCT_COLUMNS})`)
          .in('id', ids),
      ),
  );
  const productsOf = new Map(withProducts.map((combo) => [combo.id, combo.combos_grupo_produtos]));
  return combos.map((combo) => ({ ...combo, combos_grupo_produtos: productsOf.get(combo.id) ?? [] }));
}

export const useCombosGrupoAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useQuery({
    queryKey: [
      'combos-grupo-ativos',
      context.uf ?? null,
      context.vendedorId ?? null,
      context.clienteId ?? null,
    ],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchVisibleCombos(context),
        () => savedVisibleCombos(context),
      ),
    enabled,
  });

export type GroupComboFields = Pick<
  GroupCombo,
  'codigo' | 'nome' | 'quantidade_minima' | 'desconto_percentual'
> &
  Partial<
    Pick<
      GroupCombo,
      'descricao' | 'quantidade_maxima_item' | 'ativo' | 'permitir_desconto_b2b' | 'data_inicio' | 'data_fim'
    >
  > & {
    produtos: { produto_id: string; operacao?: string | null; preco_unitario?: number | null }[];
  };

const columnsOf = ({ produtos: _, ...fields }: GroupComboFields) => ({
  ...emptyAsNull(fields),
  quantidade_maxima_item: fields.quantidade_maxima_item ?? null,
  ativo: fields.ativo ?? true,
  permitir_desconto_b2b: fields.permitir_desconto_b2b ?? false,
  data_inicio: fields.data_inicio || null,
  data_fim: fields.data_fim || null,
});

const replaceProducts = (comboId: string, products: GroupComboFields['produtos']) =>
  replaceRows('combos_grupo_produtos', 'combo_grupo_id', comboId, () =>
    insertRows(
      'combos_grupo_produtos',
      products.map((product) => ({
        combo_grupo_id: comboId,
        produto_id: product.produto_id,
        operacao: product.operacao || null,
        preco_unitario: product.preco_unitario ?? null,
      })),
    ),
  );

const refreshes = ['combos-grupo', 'combos-grupo-ativos'];

export const useCreateComboGrupo = () =>
  useWrite({
    write: async ({ id, ...fields }: GroupComboFields & { id: string }) => {
      // The same id again after a failure half way: the combo is completed, not made a second time.
      const combo = dataOrThrow(
        await supabase
          .from('combos_grupo')
          .upsert({ id, ...columnsOf(fields) })
          .select()
          .single(),
      );
      await replaceProducts(id, fields.produtos);
      return combo;
    },
    success: 'Combo por grupo criado com sucesso!',
    failure: 'Erro ao criar combo por grupo',
    refreshes,
  });

export const useUpdateComboGrupo = () =>
  useWrite({
    write: async ({ id, ...fields }: GroupComboFields & { id: string }) => {
      await updateRow('combos_grupo', id, columnsOf(fields));
      await replaceProducts(id, fields.produtos);
      return id;
    },
    success: 'Combo por grupo atualizado com sucesso!',
    failure: 'Erro ao atualizar combo por grupo',
    refreshes,
  });

export const useDeleteComboGrupo = () =>
  useWrite({
    write: (id: string) => deleteRow('combos_grupo', id),
    success: 'Combo por grupo excluído com sucesso!',
    failure: 'Erro ao excluir combo por grupo',
    refreshes,
  });
