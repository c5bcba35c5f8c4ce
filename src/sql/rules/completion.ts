import type { TableColumn } from './biReply';

const MOST_TABLES = 10;

const sqlKeywordStopList = new Set(
  `where on and or set values into select from join left right inner outer cross full group order having limit offset
  union as in not is null between like exists case when then else end`.split(/\s+/),
);

/** Letters, digits, underscores and dots up to the caret. */
export const wordBefore = (text: string, caret: number) =>
  /[a-z0-9_.]*$/i.exec(text.slice(0, caret))![0].toLowerCase();

export type Wanted =
  { kind: 'columns'; table: string; partial: string } | { kind: 'tables'; names: string[]; partial: string };

/** The last word or comma before the one at the caret, and the clause that both stand in. */
function placeOf(text: string, start: number) {
  const before = text.slice(0, start).toLowerCase();
  const clauses = before.match(
    /\b(select|from|join|on|using|where|by|having|limit|offset|set|values|into|update)\b/g,
  );
  return { last: /([a-z0-9_]+|\S)\s*$/.exec(before)?.[1], clause: clauses?.at(-1) };
}

/** Only there a name is a table's; anywhere else Enter would turn a column or an alias into one. */
const takesTable = ({ last, clause }: ReturnType<typeof placeOf>) =>
  last === undefined ||
  /^(from|join|into|update)$/.test(last) ||
  (last === ',' && /^(from|join)$/.test(clause ?? ''));

/** What may follow at the caret: columns after a table's name or alias and a dot, tables where one can stand. */
export function wantedAt(text: string, caret: number, tables: readonly string[]): Wanted | null {
  const word = wordBefore(text, caret);
  if (!word) return null;
  const dot = word.lastIndexOf('.');
  if (dot > 0) {
    const prefix = word.slice(0, dot);
    const table = tables.find((name) => name.toLowerCase() === prefix) ?? tableOfAlias(text, prefix, tables);
    if (table) return { kind: 'columns', table, partial: word.slice(dot + 1) };
  }
  if (!takesTable(placeOf(text, caret - word.length))) return null;
  // A whole name needs no other in its place.
  if (tables.some((name) => name.toLowerCase() === word)) return null;
  const names = tables.filter((name) => name.toLowerCase().includes(word)).slice(0, MOST_TABLES);
  return { kind: 'tables', names, partial: word };
}

function tableOfAlias(text: string, alias: string, tables: readonly string[]): string | undefined {
  if (!/^\w+$/.test(alias)) return;
  for (const as of ['as\\s+', '']) {
    const places = new RegExp(`(?:\\bfrom|\\bjoin|,)\\s+"?(\\w+)"?\\s+${as}${alias}\\b`, 'g');
    for (const [, name] of text.toLowerCase().matchAll(places)) {
      const table = tables.find((known) => known.toLowerCase() === name);
      if (table && !sqlKeywordStopList.has(name!)) return table;
    }
  }
}

/** None once a whole name stands there: Enter is then meant for the line. */
export function columnsStartingWith(columns: readonly TableColumn[], partial: string): TableColumn[] {
  const found = columns.filter(({ column_name }) => column_name.toLowerCase().startsWith(partial));
  return found.some(({ column_name }) => column_name.length === partial.length) ? [] : found;
}

/** As the database finds it: a name with capitals or signs only between quotes. */
export const quotedName = (name: string) =>
  /^[a-z_][a-z0-9_]*$/.test(name) ? name : `"${name.replaceAll('"', '""')}"`;
