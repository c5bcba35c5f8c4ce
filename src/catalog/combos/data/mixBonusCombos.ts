/*
 * Reads and saves combos in which buying enough of the eligible products earns a bonus by tiers.
 * Reads get the eligible products, tiers and tier items nested in the combo and pass them through
 * normalizeComboMixBonus, which settles the numbers and sorts the tiers. Saving goes the other
 * way: columnsOf leaves the combo's own columns, and replaceParts writes the eligible products and
 * after them the tiers. Tiers edited from a known earlier state are merged with the stored ones
 * through saveOverNewest; others are written outright.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { overNewestLines } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { saveOverNewest } from '@/backend/saveOverNewest';
import { seenWith } from '@/shared/changedColumns';
import { fetchInChunks } from '@/shared/chunks';
import { newId } from '@/shared/ids';
import { compareTexts } from '@/shared/text';
import { brazilianToday } from '@/shared/validity';
import { replaceRows } from '../../data/replaceRows';
import { type BonusTier, type MixBonusCombo, normalizeComboMixBonus } from '../rules/combo';
import { type ComboVisibilityContext, hasContext } from '../rules/visibility';
import { comboWrites, type WithId } from './comboWrites';
import { contextArguments, hasBegun, isNotOver, readSavedVisible, useVisibleCombos } from './visibleCombos';

const COLUMNS = `*, combos_mix_bonus_elegiveis(id, produto_id, produto:produtos(id, codigo, nome)),
  combos_mix_bonus_faixas(id, qtd_venda_minima, qtd_bonus_maxima,
    combos_mix_bonus_faixa_itens(id, produto_id, preco_unitario, produto:produtos(id, codigo, nome)))`;

type Stored = Parameters<typeof normalizeComboMixBonus>[0];
/**
 * The cast only tells the compiler the nested shape that COLUMNS asks for. Nothing is checked at
 * run time, so a change to COLUMNS has to be followed in the stored type.
 */
const normalized = (rows: unknown) => (rows as Stored[]).map(normalizeComboMixBonus);

const reads = [
  'combos_mix_bonus',
  'combos_mix_bonus_elegiveis',
  'combos_mix_bonus_faixas',
  'combos_mix_bonus_faixa_itens',
  'produtos',
] as const;

const allColumns = () => supabase.from('combos_mix_bonus').select(COLUMNS);

export const useCombosMixBonus = () =>
  useQuery({
    queryKey: ['combos-mix-bonus'],
    reads,
    queryFn: async () =>
      normalized(
        await fetchAllPages((first, last) => allColumns().order('nome').order('id').range(first, last)),
      ),
  });

async function fetchVisibleCombos(context: ComboVisibilityContext): Promise<MixBonusCombo[]> {
  if (!hasContext(context)) {
    return normalized(
      dataOrThrow(
        await allColumns()
          .eq('ativo', true)
          .or(hasBegun(brazilianToday()))
          .or(isNotOver(brazilianToday()))
          .order('nome'),
      ),
    );
  }
  const visible = dataOrThrow(
    await supabase.rpc('listar_combos_mix_bonus_visiveis', contextArguments(context)),
  );
  if (visible.length === 0) return [];
  // The procedure's answer serves only for its ids; the combos with all their parts are then read
  // through COLUMNS, in chunks.
  const ids = visible.map(({ id }) => id);
  return normalized(
    await fetchInChunks(ids, async (part) => dataOrThrow(await allColumns().in('id', part).order('nome'))),
  );
}

async function savedVisibleCombos(context: ComboVisibilityContext): Promise<MixBonusCombo[]> {
  const combos = await readSavedVisible<Stored>('combos_mix_bonus', 'combo_mix_bonus', context);
  return normalized(combos).sort((a, b) => compareTexts(a.nome, b.nome));
}

export const useCombosMixBonusAtivos = (context: ComboVisibilityContext, enabled = true) =>
  useVisibleCombos(
    {
      head: 'combos-mix-bonus-ativos',
      reads,
      fetchOnline: fetchVisibleCombos,
      readSaved: savedVisibleCombos,
    },
    context,
    enabled,
  );

type Written = Omit<MixBonusCombo, 'elegiveis' | 'faixas'> & {
  produtos_elegiveis_ids: readonly string[];
  faixas: readonly BonusTier[];
};
type Changes = WithId & Partial<Written>;

/** What a tier says, without the ids of its rows. */
const tiersOf = (tiers: readonly BonusTier[]) =>
  tiers.map(({ qtd_venda_minima, qtd_bonus_maxima, itens }) => ({
    qtd_venda_minima,
    qtd_bonus_maxima,
    itens: itens.map(({ produto_id, preco_unitario }) => ({ produto_id, preco_unitario })),
  }));

type Tiers = ReturnType<typeof tiersOf>;

/**
 * Ids are made anew on each write, because tiersOf has dropped the old ones; nothing may rely on a
 * tier's id outlasting a save.
 */
const writeTiers = (p_combo_id: string, tiers: Tiers, p_versao?: string) =>
  supabase.rpc('salvar_faixas_combo', {
    p_combo_id,
    p_faixas: tiers.map((tier) => ({ ...tier, id: newId() })),
    p_versao,
  });

/**
 * Parts missing from the change stay as stored. The eligible products come first, and an error
 * there ends the save before the tiers are touched.
 */
async function replaceParts(combo: Changes) {
  const { id, produtos_elegiveis_ids, faixas } = combo;
  const seen = seenWith(combo)?.values as Partial<Written> | undefined;
  const goods = (ids: readonly string[]) => ids.map((produto_id) => ({ produto_id }));
  if (produtos_elegiveis_ids) {
    await replaceRows('combos_mix_bonus_elegiveis', id, goods(produtos_elegiveis_ids), {
      seen: seen?.produtos_elegiveis_ids && goods(seen.produtos_elegiveis_ids),
    });
  }
  if (!faixas) return;
  // Without tiers seen earlier there is nothing to merge against, so these are written as they are
  // and without a version.
  if (!seen?.faixas) {
    dataOrThrow(await writeTiers(id, tiersOf(faixas)));
    return;
  }
  await saveOverNewest({
    rows: { table: 'combos_mix_bonus_faixas', column: 'combo_id', owner: id },
    seen: tiersOf(seen.faixas),
    mine: tiersOf(faixas),
    // Stored tiers pass through the same steps as the edited ones, so their numbers and fields
    // match and a differing row id does not look like a change.
    read: async () => {
      const [now] = normalized([dataOrThrow(await allColumns().eq('id', id).single())]);
      return tiersOf(now?.faixas ?? []);
    },
    // A tier is recognised by its minimum quantity. If the tier of 50 only raises its bonus from 4
    // to 6, it is matched with the stored tier of 50; moved to 60, it has a different key.
    // Minimums must therefore not repeat within a list.
    merge: (before, mine, now) => overNewestLines(before, mine, now, (tier) => tier.qtd_venda_minima),
    write: (tiers, version) => writeTiers(id, tiers, version),
  });
}

const writes = comboWrites<Written, Changes>({
  table: 'combos_mix_bonus',
  columnsOf: ({ produtos_elegiveis_ids: _, faixas: __, ...columns }) => columns,
  replaceParts,
  texts: {
    create: { success: 'Combo Mix Bonificação criado!', failure: 'Erro ao criar combo' },
    update: { success: 'Combo atualizado!', failure: 'Erro ao atualizar combo' },
    remove: { success: 'Combo excluído.', failure: 'Erro ao excluir' },
  },
});
export const useCreateComboMixBonus = writes.useCreate;
export const useUpdateComboMixBonus = writes.useUpdate;
export const useDeleteComboMixBonus = writes.useDelete;
