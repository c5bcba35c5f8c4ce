import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { fetchInChunks } from '@/shared/chunks';

type ChildTable =
  'combos_itens' | 'combos_grupo_produtos' | 'combos_mix_bonus_elegiveis' | 'combos_mix_bonus_faixas';

/**
 * Gives an owner a new set of rows. The old ones go last and by their ids, so that a failure on the way never
 * leaves the owner without any; saving again then removes what the failed attempt left over.
 */
export async function replaceRows(
  table: ChildTable,
  ownerColumn: string,
  ownerId: string,
  insertNew: () => Promise<void>,
) {
  // The column belongs to the table that the caller names; the client cannot check the pair.
  const rows = () => supabase.from(table as 'combos_itens');
  const old = await fetchAllPages((first, last) =>
    rows()
      .select('id')
      .eq(ownerColumn as 'combo_id', ownerId)
      .order('id')
      .range(first, last),
  );
  await insertNew();
  await fetchInChunks(
    old.map(({ id }) => id),
    async (ids) => dataOrThrow(await rows().delete().in('id', ids).select('id')),
  );
}

/** Nothing to insert is nothing to ask for. */
export async function insertRows(table: string, rows: readonly object[]) {
  if (rows.length > 0)
    dataOrThrow(
      await supabase
        .from(table as 'combos_itens')
        .insert(rows as never)
        .select('id'),
    );
}

/** Emptied texts and dates are stored as no value. */
export const emptyAsNull = <T extends object>(fields: T): T =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value === '' ? null : value])) as T;
