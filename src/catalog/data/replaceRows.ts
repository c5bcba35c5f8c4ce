import { dataOrThrow, supabase } from '@/backend/client';
import { fetchInChunks } from '@/shared/chunks';
import { newId } from '@/shared/ids';

/** Each table of parts, with its owner's table and the column that names the owner. */
const OWNERS = {
  combos_itens: ['combos', 'combo_id'],
  combos_grupo_produtos: ['combos_grupo', 'combo_grupo_id'],
  combos_mix_bonus_elegiveis: ['combos_mix_bonus', 'combo_id'],
  combos_mix_bonus_faixas: ['combos_mix_bonus', 'combo_id'],
  mix_ideal_tipo_cliente: ['tipos_cliente', 'tipo_cliente_id'],
} as const;

/**
 * Gives an owner a new set of rows. They take the places of the old ones, so that a set whose answer gets lost is
 * not there twice; what is left over goes last, so that a failure on the way never leaves the owner without any.
 * Rows that bring an id of their own are new ones, to be completed by `addParts` before the old ones go.
 */
export async function replaceRows(
  table: keyof typeof OWNERS,
  ownerId: string,
  rows: readonly object[],
  addParts?: () => Promise<void>,
) {
  const [ownerTable, ownerColumn] = OWNERS[table];
  // One pair of tables stands in for all: the client cannot follow tables chosen by a variable.
  const stored = () => supabase.from(table as 'combos_itens');
  // Read through their owner as the editors do: in the same order, and with no limit on rows.
  const owner = dataOrThrow(
    await supabase
      .from(ownerTable as 'combos')
      .select(`parts:${table as 'combos_itens'}(id)`)
      .eq('id', ownerId)
      .single(),
  );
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
    async (ids) => dataOrThrow(await stored().delete().in('id', ids).select('id')),
  );
}

/** Emptied texts and dates are stored as no value. */
export const emptyAsNull = <T extends object>(fields: T): T =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value === '' ? null : value])) as T;
