import { dataOrThrow, supabase } from './client';
import type { Json } from './types';

const MOST_ATTEMPTS = 4;
/** The backend's code for a save that somebody else has overtaken. */
const OVERTAKEN = 'PT409';

type Answer<Data> = PromiseLike<{ data: Data; error: { message: string; code?: string } | null }>;

type OwnedRows = { table: string; column: string; owner: string };

/** New rows in the place of an owner's old ones, all or none; with a `version` only while it still holds. */
export const replaceOwned = (
  { table, column, owner }: OwnedRows,
  lines: readonly object[],
  version?: string,
) =>
  supabase.rpc('trocar_linhas', {
    p_tabela: table,
    p_coluna: column,
    p_dono: owner,
    p_linhas: lines as Json,
    p_versao: version,
  });

type Save<Value, Data> = {
  /** The rows by which the backend sees that somebody else has saved: every save must change them. */
  rows: OwnedRows;
  /** What the user had before him, and what he has made of it. */
  seen: Value;
  mine: Value;
  read: () => Promise<Value>;
  merge: (seen: Value, mine: Value, now: Value) => Promise<Value>;
  /** Hands `version` to a procedure that writes only while it still holds. */
  write: (merged: Value, version: string) => Answer<Data>;
};

/**
 * For lists, and whatever else is not written by `updateRow`: brings the user's changes over what is stored by now. Where
 * a colleague saves in that very moment nothing is written, and what he has saved is merged as well.
 */
export async function saveOverNewest<Value, Data>({
  rows,
  read,
  merge,
  write,
  ...given
}: Save<Value, Data>): Promise<{ saved: Value; answer: NonNullable<Data> }> {
  let { seen, mine } = given;
  for (let attempt = 1; ; attempt++) {
    // Before the read: a version that is too old costs another round, one that is too new a colleague's work.
    const version = dataOrThrow(
      await supabase.rpc('versao_das_linhas', {
        p_tabela: rows.table,
        p_coluna: rows.column,
        p_dono: rows.owner,
      }),
    );
    const now = await read();
    const merged = await merge(seen, mine, now);
    const answer = await write(merged, version);
    if (answer.error?.code !== OVERTAKEN || attempt === MOST_ATTEMPTS)
      return { saved: merged, answer: dataOrThrow(answer) };
    seen = now;
    mine = merged;
  }
}
