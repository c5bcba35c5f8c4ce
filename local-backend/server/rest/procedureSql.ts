/*
 * Resolves a call to a database procedure by its argument names and writes it as SQL.
 * `findProcedure` settles on one overload or throws, and `callSource` turns that overload into two
 * fragments, the call and the source it reads from, which belong in the same statement. Argument
 * values land in the `ReadSql` handed in, so the statement has to be sent with that object's list.
 */
import type { Catalog, Procedure } from './catalog';
import type { ReadSql } from './readSql';
import { RequestError } from './requestError';
import { quoteName } from './sql';

/** The overload that takes exactly these arguments, those with a default being free to stay out. */
export function findProcedure(catalog: Catalog, name: string, given: string[]): Procedure {
  // With overloads `f(a)` and `f(a, b)` where `b` has a default, giving just `a` fits both and
  // ends in the 300 below.
  const fitting = (catalog.procedures.get(name) ?? []).filter(
    ({ parameters }) =>
      given.every((argument) => parameters.some((parameter) => parameter.name === argument)) &&
      parameters.every((parameter) => !parameter.isRequired || given.includes(parameter.name)),
  );
  if (fitting.length === 1) return fitting[0]!;
  const signature = given.length > 0 ? `public.${name}(${given.join(', ')})` : `public.${name}`;
  if (fitting.length > 1) {
    throw new RequestError(
      300,
      'PGRST203',
      `Could not choose the best candidate function between several of the name ${signature}`,
    );
  }
  throw new RequestError(
    404,
    'PGRST202',
    `Could not find the function ${signature}${given.length > 0 ? '' : ' without parameters'} in the schema cache`,
    {
      details: `Searched for the function ${signature} in the schema 'public', but no matches were found in the schema cache.`,
    },
  );
}

/** The call as something to select from; in an address all arguments are texts, in a body they are JSON. */
export function callSource(
  sql: ReadSql,
  { name, parameters }: Procedure,
  given: Record<string, unknown>,
  areTexts: boolean,
): { call: string; from: string } {
  // `hasOwn` keeps inherited names such as `toString` from counting as given.
  const used = parameters.filter((parameter) => Object.hasOwn(given, parameter.name));
  const value = ({ name: parameter, type }: (typeof used)[number]) =>
    areTexts ? sql.values.addAs(String(given[parameter]), type) : `given.${quoteName(parameter)}`;
  const list = used.map((parameter) => `${quoteName(parameter.name)} => ${value(parameter)}`);
  const call = `public.${quoteName(name)}(${list.join(', ')})`;
  // An empty `select` yields one row without columns, so the call still runs once.
  if (areTexts || used.length === 0) return { call, from: '(select) given' };
  // `jsonb_to_record` needs the column types spelled out.
  const definitions = used.map((parameter) => `${quoteName(parameter.name)} ${parameter.type}`);
  const body = sql.values.addAs(JSON.stringify(given), 'jsonb');
  return { call, from: `jsonb_to_record(${body}) as given(${definitions.join(', ')})` };
}
