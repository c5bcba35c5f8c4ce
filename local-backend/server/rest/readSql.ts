/*
 * Builds PostgreSQL statements from parsed requests. Each read gets a scope, with a fresh alias
 * and its relationships resolved, and the select list, conditions and order are written against
 * that scope. Embedded reads go back through `rows`, tied to the alias of their parent, so nesting
 * in the request becomes nested subqueries. Values are gathered in `values` and stand in the text
 * as numbered placeholders, so text and list must travel together. Unknown columns and operators
 * raise a `RequestError` before a statement exists.
 */
import type { Catalog, Table } from './catalog';
import { findRelationship, type Relationship } from './relationships';
import { RequestError } from './requestError';
import { arrayText, quoteName, Values } from './sql';
import {
  type ColumnRef,
  type Condition,
  type Embed,
  embedsOf,
  type OrderItem,
  parseList,
  type Read,
  type Test,
} from './syntax';

/**
 * Longer lists, also embedded ones, are cut, as on a hosted project, so that a read that forgot to page is noticed here.
 */
export const MOST_ROWS = 1000;

/**
 * One read of a table under one alias. The embeds carry their relationship along, so selecting,
 * filtering and ordering agree on the foreign key.
 */
type Scope = { table: Table; alias: string; embeds: EmbedScope[] };
type EmbedScope = { embed: Embed; relationship: Relationship };

const comparisons = new Map(
  Object.entries({
    eq: '=',
    neq: '<>',
    gt: '>',
    gte: '>=',
    lt: '<',
    lte: '<=',
    like: 'like',
    ilike: 'ilike',
    match: '~',
    imatch: '~*',
    isdistinct: 'is distinct from',
    cs: '@>',
    cd: '<@',
    ov: '&&',
    sl: '<<',
    sr: '>>',
    nxr: '&<',
    nxl: '&>',
    adj: '-|-',
  }),
);
/**
 * These take a text on their right side, whatever the type of the column.
 */
const textOperators = new Set(['like', 'ilike', 'match', 'imatch']);
const textSearches = new Map(
  Object.entries({
    fts: 'to_tsquery',
    plfts: 'plainto_tsquery',
    phfts: 'phraseto_tsquery',
    wfts: 'websearch_to_tsquery',
  }),
);
/**
 * The words go into the SQL literally, so a value after `is.` must be found here.
 */
const isWords = new Map(
  Object.entries({
    null: 'is null',
    not_null: 'is not null',
    true: 'is true',
    false: 'is false',
    unknown: 'is unknown',
  }),
);

/** Turns a parsed request into one statement in which PostgreSQL itself builds the JSON. */
export class ReadSql {
  /**
   * A placeholder's number is its position in this list, so fragments of one statement must come
   * from the same instance.
   */
  readonly values = new Values();
  private readonly catalog: Catalog;
  /**
   * Counts on through nested reads, so that a subquery never hides the alias of its parent.
   */
  private lastAlias = 0;

  constructor(catalog: Catalog) {
    this.catalog = catalog;
  }

  /** One row: the page as JSON text in `body`, its length, and how many rows there are without paging. */
  page(read: Read, table: Table, source: string, isCounted = false): string {
    // Page and total are rendered separately, each with its own alias and its own copies of the
    // values: one filter on a counted page takes two placeholders.
    const rows = this.rows(read, table, source);
    const total = isCounted ? `(${this.total(read, table, source)})` : 'null::int';
    return `select coalesce(json_agg(page), '[]')::text as body, count(*)::int as length, ${total} as total from (${rows}) page`;
  }

  /**
   * Limit, offset and order play no part here, but inner embeds do, because `where` adds them.
   */
  total(read: Read, table: Table, source: string): string {
    const scope = this.scope(read, table);
    return `select count(*)::int as total from ${source} as ${scope.alias} where ${this.where(read, scope)}`;
  }

  conditions(conditions: Condition[], table: Table, alias: string): string {
    const scope = { table, alias, embeds: [] };
    return conditions.map((condition) => this.condition(condition, scope)).join(' and ') || 'true';
  }

  /**
   * `link` receives the alias made in here and returns the condition that ties these rows to a
   * parent; a root read has none.
   */
  private rows(read: Read, table: Table, source: string, link?: (alias: string) => string): string {
    const scope = this.scope(read, table);
    const selected: string[] = [];
    // Positions in the select list, counted from 1: `status,count()` gives `group by 1`.
    const grouped: number[] = [];
    const joins: string[] = [];
    let countAlias: string | undefined;
    for (const item of read.select) {
      if (item.kind === 'all') selected.push(`${scope.alias}.*`);
      else if (item.kind === 'count') countAlias = item.alias;
      else if (item.kind === 'embed') {
        const found = scope.embeds.find(({ embed }) => embed === item.embed)!;
        // The joined row refers to the parent's alias, hence lateral. The left join on true keeps
        // a parent without a related row, with nulls in the spread columns.
        if (item.embed.isSpread) {
          const alias = this.newAlias('s');
          joins.push(` left join lateral (${this.spreadRow(found, scope)}) ${alias} on true`);
          selected.push(`${alias}.*`);
        } else if (item.embed.read.select.length > 0) {
          // An embed with empty parentheses adds no column, yet can still filter through `where`.
          selected.push(`${this.embedded(found, scope)} as ${quoteName(item.embed.alias)}`);
        }
      } else if (item.column.name === 'count' && !table.columns.has('count')) countAlias = item.alias;
      else {
        const { sql } = this.column(item.column, scope);
        const value = item.cast ? `cast(${sql} as ${item.cast})` : sql;
        selected.push(`${value} as ${quoteName(item.alias)}`);
        grouped.push(selected.length);
      }
    }
    if (countAlias) selected.push(`count(*) as ${quoteName(countAlias)}`);

    const where = this.where(read, scope);
    // The limit is compared with undefined because a limit of 0 has to be written, while an offset
    // of 0 changes nothing.
    return [
      `select ${selected.join(', ')} from ${source} as ${scope.alias}${joins.join('')}`,
      `where ${link ? `${link(scope.alias)} and ` : ''}${where}`,
      countAlias && grouped.length > 0 ? `group by ${grouped.join(', ')}` : '',
      countAlias ? '' : this.order(read.order, scope),
      read.limit === undefined ? '' : `limit ${read.limit}`,
      read.offset ? `offset ${read.offset}` : '',
    ].join(' ');
  }

  /**
   * Each call draws a new alias, so the same read can appear several times in one statement. An
   * embed without a matching foreign key throws here.
   */
  private scope(read: Read, table: Table): Scope {
    const embeds = embedsOf(read).map((embed) => ({
      embed,
      relationship: findRelationship(this.catalog, table, embed),
    }));
    return { table, alias: this.newAlias('t'), embeds };
  }

  private newAlias(letter: string): string {
    this.lastAlias++;
    return `${letter}${this.lastAlias}`;
  }

  /**
   * Falls back to `true`, so callers can put `where` or `and` in front without checking for an
   * empty list.
   */
  private where(read: Read, scope: Scope): string {
    const tests = read.conditions.map((condition) => this.condition(condition, scope));
    for (const found of scope.embeds) if (found.embed.isInner) tests.push(this.exists(found, scope));
    return tests.join(' and ') || 'true';
  }

  /** Apart from the embedded content: PostgreSQL plans this as a join, and builds content for the page only. */
  private exists({ embed, relationship }: EmbedScope, parent: Scope): string {
    // The embedded read's own conditions and inner embeds are included through `where`, so with
    // `a!inner(b!inner(x))` a parent needs an `a` that itself has a `b`.
    const scope = this.scope(embed.read, relationship.table);
    const where = this.where(embed.read, scope);
    const source = `${sourceOf(relationship.table)} as ${scope.alias}`;
    return `exists (select from ${source} where ${linkOf(relationship, parent.alias, scope.alias)} and ${where})`;
  }

  private embedded({ embed, relationship }: EmbedScope, parent: Scope): string {
    const { table, isToOne } = relationship;
    // Works on a copy, leaving the parsed read as it was. A limit of 20 stays, 5000 becomes 1000,
    // and none at all becomes 1000.
    const read = { ...embed.read, limit: Math.min(embed.read.limit ?? MOST_ROWS, MOST_ROWS) };
    const rows = this.rows(read, table, sourceOf(table), (alias) =>
      linkOf(relationship, parent.alias, alias),
    );
    // Without a related row, a to-one embed is null. For a list `json_agg` would give null too, so
    // it is turned into `[]`.
    return isToOne
      ? `(select row_to_json(r) from (${rows}) r)`
      : `coalesce((select json_agg(r) from (${rows}) r), '[]')`;
  }

  private spreadRow({ embed, relationship }: EmbedScope, parent: Scope): string {
    const { table, isToOne } = relationship;
    // Several related rows would multiply the parent's row in the lateral join.
    if (!isToOne) {
      throw new RequestError(400, 'PGRST119', `A spread operation on '${embed.target}' is not possible`, {
        details: `'${parent.table.name}' and '${embed.target}' do not form a many-to-one or one-to-one relationship`,
      });
    }
    return this.rows(embed.read, table, sourceOf(table), (alias) =>
      linkOf(relationship, parent.alias, alias),
    );
  }

  private order(order: OrderItem[], scope: Scope): string {
    if (order.length === 0) return '';
    const parts = order.map(({ column, embed, isDescending, nulls }) => {
      const value = embed ? this.embeddedValue(embed, column, scope) : this.column(column, scope).sql;
      return `${value}${isDescending ? ' desc' : ''}${nulls ? ` nulls ${nulls}` : ''}`;
    });
    return `order by ${parts.join(', ')}`;
  }

  private embeddedValue(name: string, column: ColumnRef, scope: Scope): string {
    const found = this.embedNamed(name, scope);
    if (!found) {
      throw new RequestError(400, 'PGRST108', `'${name}' is not an embedded resource in this request`, {
        hint: `Verify that '${name}' is included in the 'select' query parameter.`,
      });
    }
    // The value becomes a scalar subquery, which PostgreSQL refuses if it returns more than one
    // row.
    const { table, isToOne } = found.relationship;
    if (!isToOne) {
      throw new RequestError(400, 'PGRST118', `A related order on '${name}' is not possible`, {
        details: `'${scope.table.name}' and '${name}' do not form a many-to-one or one-to-one relationship`,
      });
    }
    const alias = this.newAlias('o');
    const { sql } = this.column(column, { table, alias, embeds: [] });
    return `(select ${sql} from ${sourceOf(table)} as ${alias} where ${linkOf(found.relationship, scope.alias, alias)})`;
  }

  /**
   * The alias is tried first, so a name chosen in the request wins over a table that happens to be
   * called the same.
   */
  private embedNamed(name: string, scope: Scope): EmbedScope | undefined {
    return (
      scope.embeds.find(({ embed }) => embed.alias === name) ??
      scope.embeds.find(({ embed }) => embed.target === name)
    );
  }

  /**
   * The type goes along with the SQL because `test` casts the compared value to it: the column's
   * own type for a plain column, `text` after `->>` and `jsonb` after `->`.
   */
  private column({ name, path }: ColumnRef, { table, alias }: Scope): { sql: string; type: string } {
    const column = table.columns.get(name);
    if (!column) {
      throw new RequestError(400, '42703', `column ${table.name}.${name} does not exist`);
    }
    const plain = `${alias}.${quoteName(name)}`;
    if (path.length === 0) return { sql: plain, type: column.type };
    // The arrows work on JSON only, so other types, such as arrays, are converted first.
    const start = column.type === 'json' || column.type === 'jsonb' ? plain : `to_jsonb(${plain})`;
    const steps = path.map(({ key, asText }) => {
      // A whole number is written as an integer, which PostgreSQL takes as an array index; other
      // keys are sent as values. `dados->itens->0->>nome` becomes `"dados" -> ($1::text) -> (0)
      // ->> ($2::text)`.
      const step = /^-?\d+$/.test(key) ? key : this.values.add(key);
      return `${asText ? '->>' : '->'} (${step})`;
    });
    return { sql: `(${start} ${steps.join(' ')})`, type: path.at(-1)!.asText ? 'text' : 'jsonb' };
  }

  /**
   * Groups recurse and keep their parentheses, so an `or` inside an `and` holds together and `not`
   * covers the whole group.
   */
  private condition(condition: Condition, scope: Scope): string {
    if (condition.kind === 'test') {
      const sql = this.test(condition, scope);
      return condition.not ? `not (${sql})` : sql;
    }
    const parts = condition.conditions.map((part) => this.condition(part, scope));
    return `${condition.not ? 'not ' : ''}(${parts.join(` ${condition.kind} `)})`;
  }

  private test(test: Test, scope: Scope): string {
    const { column, operator, modifier, value } = test;
    if (operator === 'is') {
      const words = isWords.get(value.toLowerCase());
      if (!words) throw unknownOperator(`is.${value}`);
      // A column of this name wins over an embed. For an embed, `is.null` asks for parents without
      // a related row and `is.not_null` for parents with one.
      const embed = scope.table.columns.has(column.name) ? undefined : this.embedNamed(column.name, scope);
      if (embed) return `${words === 'is null' ? 'not ' : ''}${this.exists(embed, scope)}`;
      return `${this.column(column, scope).sql} ${words}`;
    }

    const { sql, type } = this.column(column, scope);
    if (operator === 'in') {
      // The list travels as a single array value: `(1,"a, b")` becomes `{"1","a, b"}`. An empty
      // list becomes `{}`, which matches no row.
      return `${sql} = any (${this.values.addAs(arrayText(parseList(value)), `${type}[]`)})`;
    }
    const search = textSearches.get(operator);
    if (search) {
      // The language is added once, and its placeholder serves both the document and the query, so
      // both are parsed with the same configuration. A `tsvector` column is already parsed and is
      // used as it is.
      const language = modifier ? `${this.values.addAs(modifier, 'regconfig')}, ` : '';
      const words = type === 'tsvector' ? sql : `to_tsvector(${language}${sql})`;
      return `${words} @@ ${search}(${language}${this.values.add(value)})`;
    }
    const comparison = comparisons.get(operator);
    if (!comparison) throw unknownOperator(operator);
    const isText = textOperators.has(operator);
    // `*` is the wildcard in an address. For `match` and `imatch` it stays, being part of the
    // regular expression.
    const pattern = operator === 'like' || operator === 'ilike' ? value.replaceAll('*', '%') : value;
    const valueType = isText ? 'text' : type;
    // Here the value is an array literal: `like(any).{a*,b*}` compares with `{a%,b%}` as `text[]`.
    if (modifier === 'any' || modifier === 'all') {
      return `${sql} ${comparison} ${modifier} (${this.values.addAs(pattern, `${valueType}[]`)})`;
    }
    if (modifier) throw unknownOperator(`${operator}(${modifier})`);
    return `${sql} ${comparison} ${this.values.addAs(pattern, valueType)}`;
  }
}

/**
 * Joins every column pair of the key, since a foreign key may span several columns.
 */
const linkOf = ({ pairs }: Relationship, parentAlias: string, childAlias: string) =>
  pairs
    .map(({ parent, child }) => `${childAlias}.${quoteName(child)} = ${parentAlias}.${quoteName(parent)}`)
    .join(' and ');

export const sourceOf = (table: Table) => `public.${quoteName(table.name)}`;

function unknownOperator(text: string): RequestError {
  return new RequestError(400, 'PGRST100', `"failed to parse filter (${text})"`, {
    details: `unknown operator "${text}"`,
  });
}
