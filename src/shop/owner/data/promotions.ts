/*
 * Holds the shop owner's reads and writes for markup rules, coupons, campaigns and combos, plus
 * the category and product group lists. Most of it is a query or a single-row write per table.
 * Combos differ, because a combo and its lines form one unit: a save goes through the
 * salvar_combo_vitrine procedure, and a change to a stored combo is first merged with what the
 * database holds by then. For that merge, stored lines are brought into the same shape as the
 * owner's own lines.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { dataOrThrow, supabase } from '@/backend/client';
import { overNewestLines, overNewestRecord } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { saveOverNewest } from '@/backend/saveOverNewest';
import type { Json, Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { seenWith } from '@/shared/changedColumns';
import { draftLines, individualSum, lineColumns } from '../rules/combo';

export type MarkupRuleRow = Row<'vitrine_regras_markup'>;
export type Coupon = Row<'vitrine_cupons'>;
export type CampaignRow = Row<'vitrine_campanhas'>;
export type ComboLine = Row<'vitrine_combo_itens'>;
export type Combo = Row<'vitrine_combos'> & { vitrine_combo_itens: ComboLine[] };

/**
 * The highest prioridade comes first, and id settles ties, so rules of equal priority keep the
 * same order from one read to the next. It is a plain function, so the rules can also be fetched
 * outside a component.
 */
export const fetchMarkupRules = async (vitrineId: string): Promise<MarkupRuleRow[]> =>
  dataOrThrow(
    await supabase
      .from('vitrine_regras_markup')
      .select('*')
      .eq('vitrine_id', vitrineId)
      .order('prioridade', { ascending: false })
      .order('id'),
  );

/**
 * Here the lowest ordem comes first, the other way round from the markup rules, again with id to
 * settle ties.
 */
export const fetchCampaigns = async (vitrineId: string): Promise<CampaignRow[]> =>
  dataOrThrow(
    await supabase
      .from('vitrine_campanhas')
      .select('*')
      .eq('vitrine_id', vitrineId)
      .order('ordem')
      .order('id'),
  );

export const useMarkupRules = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-regras-markup', vitrineId],
    reads: ['vitrine_regras_markup'],
    queryFn: () => fetchMarkupRules(vitrineId),
  });

export const useCampaigns = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-campanhas', vitrineId],
    reads: ['vitrine_campanhas'],
    queryFn: () => fetchCampaigns(vitrineId),
  });

export const useCoupons = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-cupons', vitrineId],
    reads: ['vitrine_cupons'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vitrine_cupons')
          .select('*')
          .eq('vitrine_id', vitrineId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });

export const useCombos = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-combos', vitrineId],
    reads: ['vitrine_combos', 'vitrine_combo_itens'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vitrine_combos')
          .select('*, vitrine_combo_itens(*)')
          .eq('vitrine_id', vitrineId)
          .order('created_at', { ascending: false })
          .order('id'),
      ) as Combo[],
  });

/** Categories of what comes from other suppliers. */
export const useShopCategories = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-categorias', vitrineId],
    reads: ['vitrine_categorias'],
    // Switched-off categories are left out, and only id and nome are fetched, so these rows are
    // not full table rows.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vitrine_categorias')
          .select('id, nome')
          .eq('vitrine_id', vitrineId)
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
  });

/**
 * Neither the key nor the filter names a shop: the query asks for every active group the signed-in
 * user may read.
 */
export const useProductGroups = () =>
  useQuery({
    queryKey: ['vitrine-grupos-produtos'],
    reads: ['grupos_produtos'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('grupos_produtos').select('id, nome').eq('ativo', true).order('nome').order('id'),
      ),
  });

export const markupRuleWrites = tableWrites('vitrine_regras_markup', {
  create: { success: 'Regra criada!', failure: 'Erro' },
  update: { success: 'Regra atualizada!', failure: 'Erro' },
  remove: { success: 'Regra removida', failure: 'Erro ao remover regra' },
});
export const couponWrites = tableWrites('vitrine_cupons', {
  create: { success: 'Cupom criado!', failure: 'Erro' },
  update: { success: 'Cupom atualizado!', failure: 'Erro' },
  remove: { success: 'Cupom removido', failure: 'Erro ao remover cupom' },
});
export const campaignWrites = tableWrites('vitrine_campanhas', {
  create: { success: 'Campanha criada!', failure: 'Erro' },
  update: { success: 'Campanha atualizada!', failure: 'Erro' },
  remove: { success: 'Campanha removida', failure: 'Erro ao remover campanha' },
});
export const useDeleteCombo = () =>
  useWrite({
    write: (id: string) => deleteRow('vitrine_combos', id),
    success: { title: 'Combo removido' },
    failureTitle: 'Erro ao remover combo',
    changes: ['vitrine_combos'],
  });

export type SwitchedTable =
  'vitrine_regras_markup' | 'vitrine_cupons' | 'vitrine_combos' | 'vitrine_campanhas';

/** Rules and promotions are switched on and off in their lists. */
export const useSwitchPromotion = (table: SwitchedTable) =>
  useWrite({
    // Only ativo is sent, so the other columns of the row keep what they hold.
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow(table, id, { ativo }),
    failureTitle: 'Erro ao atualizar',
    changes: [table],
  });

export type ComboColumns = Pick<
  Row<'vitrine_combos'>,
  'nome' | 'descricao' | 'preco_combo' | 'preco_original' | 'imagem_url' | 'data_inicio' | 'data_fim'
>;
/**
 * A line without id and ordem: its place in the list is carried by its position in the array
 * alone.
 */
type SavedLine = ReturnType<typeof lineColumns>;
type ComboSave = {
  id: string;
  /** Of a stored combo only what was changed. */
  combo: Partial<Omit<ComboColumns, 'preco_original'>> & { vitrine_id?: string };
  lines: readonly SavedLine[];
  /** The lines of a stored combo before they were changed. */
  seenLines: readonly SavedLine[] | null;
  /** What the products cost one by one. */
  sold: readonly { id: string; preco: number }[];
};

/**
 * Tells which product a line is for. lineColumns fills at most one of the two ids, so the order of
 * the check decides nothing for lines made by it; a line without a product gives null.
 */
const goodOf = ({ produto_interno_id, produto_externo_id }: SavedLine) =>
  produto_interno_id ?? produto_externo_id;

type ComboContent = { combo: ComboSave['combo']; lines: readonly SavedLine[] };

/**
 * Reads a combo as it is stored now, in the shape that writeCombo takes. draftLines sorts the
 * lines by ordem and lineColumns then drops their ids, so they can be compared with the lines the
 * owner is saving.
 */
async function fetchComboContent(id: string): Promise<ComboContent> {
  // maybeSingle gives null rather than an error when no row matches; the combo then becomes an
  // empty record with no lines.
  const stored = dataOrThrow(
    await supabase.from('vitrine_combos').select('*, vitrine_combo_itens(*)').eq('id', id).maybeSingle(),
  ) as Combo | null;
  // One that is gone is refused when it is written.
  const { vitrine_combo_itens: lines = [], ...combo } = stored ?? {};
  return { combo, lines: draftLines(lines).map(lineColumns) };
}

/**
 * Sends the combo and its lines in one procedure call. preco_original is worked out from the very
 * lines being sent, and stands after the spread so that it replaces any value read from the
 * database. Two of a product at 10 and one at 25 give 45. Prices come from the caller's sold list
 * even after a merge, and a product missing from it adds 0.
 */
const writeCombo = ({ id, sold }: ComboSave, { combo, lines }: ComboContent, p_versao?: string) => {
  const goods = lines.map((line) => ({ good: goodOf(line), quantidade: line.quantidade }));
  return supabase.rpc('salvar_combo_vitrine', {
    p_id: id,
    p_combo: { ...combo, preco_original: individualSum(goods, sold) } as Json,
    p_itens: lines as unknown as Json,
    p_versao,
  });
};

/** A combo with its lines, whole or not at all. */
export const useSaveCombo = () =>
  useWrite({
    // Null seenLines marks a new combo, which is written straight away with no version. An empty
    // array is truthy, so a stored combo that had no lines still takes the merging path.
    write: async (given: ComboSave) => {
      const { id, combo, lines, seenLines } = given;
      if (!seenLines) {
        dataOrThrow(await writeCombo(given, given));
        return;
      }
      // Three states meet here: what the owner saw, what the owner wants, and what is stored now.
      // Where seenWith has nothing for this combo, an empty record stands for the seen columns.
      await saveOverNewest<ComboContent, unknown>({
        rows: { table: 'vitrine_combo_itens', column: 'combo_id', owner: id },
        seen: { combo: seenWith(combo)?.values ?? {}, lines: seenLines },
        mine: { combo, lines },
        read: () => fetchComboContent(id),
        // Columns and lines are merged separately. The lines carry no ids at this point, so goodOf
        // is passed along to identify them by product.
        merge: async (seen, mine, now) => ({
          combo: await overNewestRecord(seen.combo, mine.combo, now.combo),
          lines: await overNewestLines(seen.lines, mine.lines, now.lines, goodOf),
        }),
        // The merged content is written rather than the given one, while id and sold still come
        // from the given save. The version goes along as p_versao.
        write: (content, version) => writeCombo(given, content, version),
      });
    },
    // The same test as in the write picks the title, so the message matches the path that was
    // taken.
    success: (_, { seenLines }) => ({ title: seenLines ? 'Combo atualizado!' : 'Combo criado!' }),
    failureTitle: 'Erro',
    changes: ['salvar_combo_vitrine'],
  });
