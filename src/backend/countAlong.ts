import { onFirstUse } from '@/shared/onFirstUse';
import { countOf } from '@/shared/text';

type Counted = PromiseLike<{ count: number | null; error: { message: string } | null }>;

const inWords = onFirstUse(() => new Intl.ListFormat('pt-BR'));

/** "5 mensagens e 1 nota": what a deletion takes along, for its question; empty where there is nothing. */
export async function countAlong(
  kinds: readonly (readonly [rows: Counted, one: string, many: string])[],
): Promise<string> {
  const counted = await Promise.all(
    kinds.map(async ([rows, one, many]) => {
      const { count, error } = await rows;
      if (error) throw new Error(error.message, { cause: error });
      return count ? countOf(count, one, many) : '';
    }),
  );
  return inWords().format(counted.filter(Boolean));
}
