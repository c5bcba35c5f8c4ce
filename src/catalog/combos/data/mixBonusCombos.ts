import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { fetchInChunks } from '@/shared/chunks';
import { newId } from '@/shared/ids';
import { emptyAsNull, insertRows, replaceRows } from '../../data/replaceRows';
import { utcToday } from '../../rules/validity';
import { type BonusTier, type MixBonusCombo, normalizeComboMixBonus } from '../rules/combo';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { contextArguments, hasBegun, isNotOver, readSavedVisible } from './visibleRows';

const COLUMNS = `*, combos_mix_bonus_elegiveis(id, produto_id, produto:produtos(id, codigo, nome)),
  combos_mix_bonus_faixas(id, qtd_venda_minima, qtd_bonus_maxima,
    combos_mix_bonus_faixa_itens(id, produto_id, preco_unitario, produto:produtos(id, codigo, nome)))`;

type Stored = Parameters<typeof normalizeComboMixBonus>[0];
const normalized = (rows: unknown) => (rows as Stored[]).map(normalizeComboMixBonus);

const allColumns = () => supabase.from('combos_mix_bonus').select(COLUMNS);

export const useCombosMixBonus = () =>
  useQuery({
    queryKey: ['combos-mix-bonus'],
    queryFn: async () => normalized(dataOrThrow(await allColumns().order('nome').order('id'))),
  });

async function fetchVisibleCombos(context: ComboVisibilityContext): Promise<MixBonusCombo[]> {
  if (!hasContext(context)) {
    return normalized(
      dataOrThrow(
        await allColumns().eq('ativo', true).or(hasBegun(utcToday())).or(isNotOver(utcToday())).order('nome'),
      ),
    );
  }
  const visible = dataOrThrow(
    await supabase.rpc('listar_combos_mix_bonus_visiveis', contextArguments(context)),
  );
  if (visible.length === 0) return [];
  const ids = visible.map(({ id }) => id);
  return normalized(
    await fetchInChunks(ids, async (part) => dataOrThrow(await allColumns().in('id', part).order('nome'))),
  );
}

async function savedVisibleCombos(context: ComboVisibilityContext): Promise<MixBonusCombo[]> {
  const combos = await readSavedVisible<Stored>('combos_mix_bonus', 'combo_mix_bonus', context);
  return normalized(combos).sort((a, b) => a.nome.localeCompare(b.nome, 'pt-BR'));
}

export const useCombosMixBonusAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useQuery({
    queryKey: [
      'combos-mix-bonus-ativos',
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

export type MixBonusFields = Pick<MixBonusCombo, 'codigo' | 'nome'> &
  Partial<Pick<MixBonusCombo, 'descricao' | 'operacao' | 'ativo' | 'data_inicio' | 'data_fim'>> & {
    produtos_elegiveis_ids: string[];
    faixas: Pick<BonusTier, 'qtd_venda_minima' | 'qtd_bonus_maxima' | 'itens'>[];
  };

const columnsOf = ({ produtos_elegiveis_ids: _, faixas: __, ...fields }: MixBonusFields) => ({
  ...emptyAsNull(fields),
  operacao: fields.operacao || null,
  ativo: fields.ativo ?? true,
  data_inicio: fields.data_inicio || null,
  data_fim: fields.data_fim || null,
});

async function replaceParts(comboId: string, { produtos_elegiveis_ids, faixas }: MixBonusFields) {
  await replaceRows('combos_mix_bonus_elegiveis', 'combo_id', comboId, () =>
    insertRows(
      'combos_mix_bonus_elegiveis',
      produtos_elegiveis_ids.map((produto_id) => ({ combo_id: comboId, produto_id })),
    ),
  );
  const tiers = faixas.map((tier) => ({ ...tier, id: newId() }));
  await replaceRows('combos_mix_bonus_faixas', 'combo_id', comboId, async () => {
    await insertRows(
      'combos_mix_bonus_faixas',
      tiers.map(({ id, qtd_venda_minima, qtd_bonus_maxima }) => ({
        id,
        combo_id: comboId,
        qtd_venda_minima,
        qtd_bonus_maxima,
      })),
    );
    await insertRows(
      'combos_mix_bonus_faixa_itens',
      tiers.flatMap((tier) =>
        tier.itens.map(({ produto_id, preco_unitario }) => ({
          faixa_id: tier.id,
          produto_id,
          preco_unitario,
        })),
      ),
    );
  });
}

const refreshes = ['combos-mix-bonus', 'combos-mix-bonus-ativos'];

export const useCreateComboMixBonus = () =>
  useWrite({
    write: async ({ id, ...fields }: MixBonusFields & { id: string }) => {
      // The same id again after a failure half way: the combo is completed, not made a second time.
      dataOrThrow(
        await supabase
          .from('combos_mix_bonus')
          .upsert({ id, ...columnsOf(fields) })
          .select('id')
          .single(),
      );
      await replaceParts(id, fields);
      return id;
    },
    success: 'Combo Mix Bonificação criado!',
    failure: 'Erro ao criar combo',
    refreshes,
  });

export const useUpdateComboMixBonus = () =>
  useWrite({
    write: async ({ id, ...fields }: MixBonusFields & { id: string }) => {
      await updateRow('combos_mix_bonus', id, columnsOf(fields));
      await replaceParts(id, fields);
      return id;
    },
    success: 'Combo atualizado!',
    failure: 'Erro ao atualizar combo',
    refreshes,
  });

export const useDeleteComboMixBonus = () =>
  useWrite({
    write: (id: string) => deleteRow('combos_mix_bonus', id),
    success: 'Combo excluído.',
    failure: 'Erro ao excluir',
    refreshes,
  });
