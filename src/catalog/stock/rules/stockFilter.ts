type Row = { nome: string; grupo_id?: string | null };

/** "all", "sem-grupo" or a group's id. */
export type GroupFilter = string;

const firstLetter = (name: string) => name.charAt(0).toUpperCase();

/** The plain letters with which some product begins, as one text; "Água" begins with none of them. */
export function availableLetters(rows: readonly Row[]): string {
  // A few dozen signs are turned into capitals, not thousands of names.
  const signs = new Set(rows.map((row) => row.nome?.charAt(0) ?? ''));
  const letters = new Set([...signs].map(firstLetter).filter((letter) => /^[A-Z]$/.test(letter)));
  return [...letters].join('');
}

export const filterStock = <T extends Row>(
  rows: readonly T[],
  group: GroupFilter,
  letter: string | null,
): readonly T[] =>
  group === 'all' && !letter
    ? rows
    : rows.filter(
        (row) =>
          (group === 'all' || (group === 'sem-grupo' ? !row.grupo_id : row.grupo_id === group)) &&
          (!letter || firstLetter(row.nome ?? '') === letter),
      );
