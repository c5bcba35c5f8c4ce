/*
 * Runs a query that a user typed and returns its rows under distinct column names.
 * `readTypedQuery` replaces the placeholders, has `judgeQuery` examine the statement against the
 * names from `queryableOf`, asks the database for the columns and then for the rows as JSON text.
 * The judged text goes into both statements, so judging has to come first. `explainQueryError`
 * stands apart and turns a thrown error into words.
 */
import type { FunctionContext } from '../../server/functionRoutes';
import { TooSlow } from '../../server/reader';
import { judgeQuery, type Queryable, QueryRefused } from './typedQuery';

export const MOST_ROWS = 10_000;
const MOST_CHARACTERS = 20_000_000;

export async function queryableOf({ asService }: Pick<FunctionContext, 'asService'>): Promise<Queryable> {
  // In Postgres `row.name` can also call a function, so those callable with one argument are
  // gathered too, except immutable built-in ones. One with three parameters, two of them with
  // defaults, counts: 3 - 2 = 1.
  const [names] = await asService<{ tables: string[]; hidden: string[]; functions: string[] }>(
    `with open as (select distinct table_name from private.queryable_columns())
     select (select array_agg(table_name) from open) as tables,
       (select coalesce(array_agg(relname::text), '{}') from pg_class
        where pg_table_is_visible(oid) and relname not in (select table_name from open)) as hidden,
       (select array_agg(distinct proname::text) from pg_proc
        where pronargs > 0 and pronargs - pronargdefaults <= 1
          and (provolatile <> 'i' or pronamespace <> 'pg_catalog'::regnamespace)) as functions`,
  );
  // `array_agg` over no rows is null, which makes an empty set: then no table is open.
  return {
    tables: new Set(names?.tables),
    hidden: new Set(names?.hidden),
    fieldFunctions: new Set(names?.functions),
  };
}

/** The rows as the API would write them. Two columns of one name are told apart: a row would lose one of them. */
export async function readTypedQuery(context: FunctionContext, typed: string, most = MOST_ROWS) {
  const query = await judgeQuery(withoutPlaceholders(typed), await queryableOf(context));
  const startedAt = performance.now();
  // The statement was parsed alone, so that it can't close the bracket; the line break ends a comment in it.
  const names = (await context.asReader(`select * from (${query}\n) answer limit 0`)).columns;
  if (names.length === 0) throw new QueryRefused('A consulta não devolve nenhuma coluna');
  // Columns are renamed by position, because two called "id" would become one key when the JSON is
  // parsed.
  const places = names.map((_, index) => `c${index}`).join(', ');
  // The running sum of lengths only grows, so once it reaches the limit that line and all later
  // ones come as null, and what remains is an unbroken beginning. One row more than wanted is
  // fetched to learn whether others follow.
  const { rows } = await context.asReader(
    `select case when sum(length(line)) over (rows unbounded preceding) < ${MOST_CHARACTERS} then line end
     from (select row_to_json(answer)::text as line from (${query}\n) answer (${places}) limit ${most + 1}) lines`,
  );
  const columns = distinctNames(names);
  // Drops the extra row and the nulls. Fewer lines than rows then means a cut, by number or by
  // size: 10,001 rows for a limit of 10,000 are cut, exactly 10,000 are not.
  const lines = rows.slice(0, most).flatMap(([line]) => (typeof line === 'string' ? [line] : []));
  return {
    columns,
    data: lines.map((line) => {
      const row = JSON.parse(line);
      return Object.fromEntries(columns.map((name, index) => [name, row[`c${index}`]]));
    }),
    count: lines.length,
    is_cut: lines.length < rows.length,
    execution_time_ms: Math.max(1, Math.round(performance.now() - startedAt)),
  };
}

function distinctNames(names: readonly string[]): string[] {
  const taken = new Set<string>();
  return names.map((name) => {
    let free = name;
    // Tries suffixes until one is free, also against names that already look numbered: id, id,
    // id_2 become id, id_2, id_2_2.
    for (let place = 2; taken.has(free); place++) free = `${name}_${place}`;
    taken.add(free);
    return free;
  });
}

/** A query is tried out before its dashboard has values: what is open is nothing, as for a viewer who chose none. */
const withoutPlaceholders = (typed: string) =>
  typed.replace(/{{\w+__has_values}}/g, 'false').replace(/'{{\w+}}'|{{\w+}}/g, 'NULL');

/**
 * Keyed by SQLSTATE; these go before any translation of the message.
 */
const explanations: Record<string, string> = {
  '22012': 'A consulta divide por zero',
  '25006': 'A consulta não pode alterar dados',
  '57014': 'A consulta demorou demais. Limite o período ou agrupe os dados.',
};

/** What analysts meet every day; anything rarer comes in the database's own words. */
const translations: [message: RegExp, told: string][] = [
  [/^column "?([\w.]+)"? does not exist/, 'A coluna "$1" não existe'],
  [
    /^column reference "(.+)" is ambiguous/,
    'A coluna "$1" existe em mais de uma tabela: escreva tabela.coluna',
  ],
  [
    /^(?:missing|invalid reference to) FROM-clause entry for table "(.+)"/,
    'A tabela "$1" não está no FROM com este nome',
  ],
  [
    /^column "(.+)" must appear in the GROUP BY.*/,
    'A coluna "$1" precisa estar no GROUP BY ou dentro de uma função como sum()',
  ],
  [/^invalid input syntax for type (.+?): "(.*)"/, '"$2" não é um valor do tipo $1'],
  [
    /^operator does not exist: (.+)/,
    'Não há como comparar ou calcular $1: converta um dos lados, como em valor::text',
  ],
  [/^function (.+) does not exist/, 'A função $1 não existe para estes tipos'],
  [/^syntax error at or near "(.+)"/, 'Erro de sintaxe perto de "$1"'],
  [/^zero-length delimited identifier.*/, 'Há um nome vazio entre aspas'],
  [/^unterminated quoted (string|identifier).*/, 'Falta fechar as aspas'],
  [/^syntax error at end of input/, 'Erro de sintaxe: a consulta termina antes da hora'],
];

/** Words for whoever typed the query. */
export function explainQueryError(error: unknown): string {
  if (error instanceof TooSlow)
    return 'A consulta levaria tempo demais. Limite o período ou agrupe os dados.';
  const { code, message = '' } = error as { code?: string; message?: string };
  // The first matching pattern wins. Only the matched part is replaced, which is why some patterns
  // end in `.*`: they swallow the English rest. An unknown message passes unchanged, an empty one
  // gives the general sentence.
  const known = translations.find(([pattern]) => pattern.test(message));
  return (
    explanations[code ?? ''] || (known ? message.replace(...known) : message) || 'Erro ao executar query'
  );
}
