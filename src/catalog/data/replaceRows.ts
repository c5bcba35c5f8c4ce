import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { overNewestLines } from '@/backend/overNewest';
import { replaceOwned, saveOverNewest } from '@/backend/saveOverNewest';

/** Each table of parts, with its owner's table, the column that names the owner, and what tells one part from another. */
const OWNERS = {
  combos_itens: ['combos', 'combo_id', 'produto_id'],
  combos_grupo_produtos: ['combos_grupo', 'combo_grupo_id', 'produto_id'],
  combos_mix_bonus_elegiveis: ['combos_mix_bonus', 'combo_id', 'produto_id'],
} as const;

/** For a question about one of several parts. */
export async function nameOfPart(part: { produto_id?: string; linha_produto_id?: string }) {
  const { produto_id, linha_produto_id } = part;
  const named = produto_id
    ? await supabase.from('produtos').select('nome').eq('id', produto_id).maybeSingle()
    : await supabase
        .from('linhas_produto')
        .select('nome')
        .eq('id', linha_produto_id ?? '')
        .maybeSingle();
  return dataOrNone(named)?.nome;
}

type Written = PromiseLike<{ data: unknown; error: { message: string; code?: string } | null }>;

/**
 * Gives an owner a new set of rows, all of them or none. With those that the user had `seen`, what others have added,
 * changed or taken out since then stays so. A set that is written along with something else brings its own `write`.
 */
export async function replaceRows<Part extends object>(
  table: keyof typeof OWNERS,
  ownerId: string,
  given: readonly Part[],
  {
    seen,
    write,
  }: { seen?: readonly Part[]; write?: (rows: readonly Part[], version?: string) => Written } = {},
): Promise<void> {
  const [ownerTable, column, key] = OWNERS[table];
  const rows = { table, column, owner: ownerId };
  const writeParts =
    write ?? ((parts: readonly Part[], version?: string) => replaceOwned(rows, parts, version));
  if (!seen) {
    dataOrThrow(await writeParts(given));
    return;
  }
  const columns = Object.keys(given[0] ?? seen[0] ?? {});
  await saveOverNewest<readonly Part[], unknown>({
    rows,
    seen,
    mine: given,
    read: async () => {
      // Through their owner as the editors do, in the same order; longer lists end at a thousand rows there, too.
      const parts = await fetchAllPages(async (from, to) => {
        const owner = await supabase
          .from(ownerTable as 'combos')
          // One pair of tables stands in for all: the client cannot follow tables chosen by a variable.
          .select(`parts:${table as 'combos_itens'}(*)`)
          .eq('id', ownerId)
          .range(from, to, { referencedTable: 'parts' })
          .single();
        return { data: dataOrThrow(owner).parts, error: null };
      });
      return parts.map(
        (part) => Object.fromEntries(columns.map((name) => [name, part[name as 'id']])) as Part,
      );
    },
    merge: (before, mine, now) =>
      overNewestLines(before, mine, now, (part) => part[key as keyof Part], nameOfPart),
    write: writeParts,
  });
}

/** Emptied texts and dates are stored as no value. */
export const emptyAsNull = <T extends object>(fields: T): T => ({
  // What `changedColumns` has sent along stays.
  ...fields,
  ...Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value === '' ? null : value])),
});
