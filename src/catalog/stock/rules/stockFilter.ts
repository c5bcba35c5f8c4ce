type Row = { nome: string; grupo_id?: string | null };

/** "all", "sem-grupo" or a group's id. */
export type GroupFilter = string;

const firstLetter = (name: string) => name.charAt(0).toUpperCase();

/** The plain letters with which some product begins; "Água" begins with none of them. */
export const availableLetters = (rows: readonly Row[]) =>
  new Set(rows.map((row) => firstLetter(row.nome ?? '')).filter((letter) => /^[A-Z]$/.test(letter)));

export const filterStock = <T extends Row>(rows: readonly T[], group: GroupFilter, letter: string | null) =>
  rows.filter(
    (row) =>
      (group === 'all' || (group === 'sem-grupo' ? !row.grupo_id : row.grupo_id === group)) &&
      (!letter || firstLetter(row.nome ?? '') === letter),
  );
