import { rowsOf } from '@/backend/rowWrites';
import { errorMessageOf, explainFailure, usersOf } from '@/shared/errors';

const NO_ID = '00000000-0000-0000-0000-000000000000';

export type WipeOutcome = { wiped: string[]; failed: { key: string; message: string }[] };

/** Stock is a column of the products: without it they stay. */
const emptied = (key: string) =>
  key === 'estoque'
    ? rowsOf('produtos').update({ estoque_disponivel: 0 }).neq('id', NO_ID)
    : rowsOf(key).delete().neq('id', NO_ID);

async function wipe(key: string): Promise<{ message: string; isHeldBack: boolean } | null> {
  try {
    const { error } = await emptied(key);
    if (error) {
      const users = usersOf(error);
      return {
        message: users ? `mantida, ainda em uso em: ${users}` : explainFailure(error),
        isHeldBack: users !== null,
      };
    }
    if (key === 'estoque') return null;
    // Rows that the caller may not delete are passed over without a word.
    const left = await rowsOf(key).select('id', { count: 'exact', head: true });
    if (left.error) return { message: explainFailure(left.error), isHeldBack: false };
    return left.count
      ? { message: `${left.count} registros não puderam ser apagados: falta permissão`, isHeldBack: false }
      : null;
  } catch (error) {
    return { message: explainFailure(errorMessageOf(error)), isHeldBack: false };
  }
}

/** Empties one table after the other. Those whose rows others still used are tried again once the others are gone. */
export async function wipeTables(keys: readonly string[]): Promise<WipeOutcome> {
  const wiped: string[] = [];
  const failed: WipeOutcome['failed'] = [];
  let left = [...keys];
  while (left.length > 0) {
    const heldBack: WipeOutcome['failed'] = [];
    for (const key of left) {
      const failure = await wipe(key);
      if (!failure) wiped.push(key);
      else (failure.isHeldBack ? heldBack : failed).push({ key, message: failure.message });
    }
    if (heldBack.length === left.length) return { wiped, failed: [...failed, ...heldBack] };
    left = heldBack.map(({ key }) => key);
  }
  return { wiped, failed };
}
