import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { overNewestLines } from '@/backend/overNewest';
import { changeRows } from '@/backend/rowWrites';
import { fetchInChunks } from '@/shared/chunks';
import { newId } from '@/shared/ids';

/** Each table of parts, with its owner's table, the column that names the owner, and what tells one part from another. */
const OWNERS = {
  combos_itens: ['combos', 'combo_id', 'produto_id'],
  combos_grupo_produtos: ['combos_grupo', 'combo_grupo_id', 'produto_id'],
  combos_mix_bonus_elegiveis: ['combos_mix_bonus', 'combo_id', 'produto_id'],
  combos_mix_bonus_faixas: ['combos_mix_bonus', 'combo_id', 'qtd_venda_minima'],
  mix_ideal_tipo_cliente: ['tipos_cliente', 'tipo_cliente_id', 'linha_produto_id'],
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

/**
 * Gives an owner a new set of rows. They take the places of the old ones, so that a set whose answer gets lost is
 * not there twice; what is left over goes last, so that a failure on the way never leaves the owner without any.
 * Rows that bring an id of their own are new ones, to be completed by `addParts` before the old ones go.
 * With the rows that the user had `seen`, what others have added, changed or taken out since then stays so. Gives the
 * set as it is now.
 */
export async function replaceRows<Part extends object>(
  table: keyof typeof OWNERS,
  ownerId: string,
  given: readonly Part[],
  { seen, addParts }: { seen?: readonly Part[]; addParts?: () => Promise<void> } = {},
): Promise<readonly Part[]> {
  const [ownerTable, ownerColumn, key] = OWNERS[table];
  // One pair of tables stands in for all: the client cannot follow tables chosen by a variable.
  const stored = () => supabase.from(table as 'combos_itens');
  // Read through their owner as the editors do: in the same order, and with no limit on rows.
  const owner = dataOrThrow(
    await supabase
      .from(ownerTable as 'combos')
      .select(`parts:${table as 'combos_itens'}(*)`)
      .eq('id', ownerId)
      .single(),
  );
  const columns = Object.keys(given[0] ?? seen?.[0] ?? {});
  const now = owner.parts.map((part) =>
    Object.fromEntries(columns.map((name) => [name, part[name as 'id']])),
  ) as Part[];
  const rows = seen
    ? await overNewestLines(seen, given, now, (part) => part[key as keyof Part], nameOfPart)
    : given;
  const written = rows.map((row, place) => ({
    id: owner.parts[place]?.id ?? newId(),
    [ownerColumn]: ownerId,
    ...row,
  }));
  if (written.length > 0)
    dataOrThrow(
      await stored()
        .upsert(written as never)
        .select('id'),
    );
  await addParts?.();
  const kept = new Set(written.map(({ id }) => id));
  await fetchInChunks(
    owner.parts.map(({ id }) => id).filter((id) => !kept.has(id)),
    (ids) => changeRows(stored().delete().in('id', ids).select('id'), ids.length),
  );
  return rows;
}

/** Emptied texts and dates are stored as no value. */
export const emptyAsNull = <T extends object>(fields: T): T => ({
  // What `changedColumns` has sent along stays.
  ...fields,
  ...Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value === '' ? null : value])),
});
