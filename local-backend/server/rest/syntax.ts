/*
 * Parses the query parameters of an address into a tree of reads, without knowing the tables.
 * `parseAddress` first reads `select`, which creates the embedded reads, then hands the other
 * parameters to the read their dotted name leads to. The parsers share a cursor that moves forward
 * through one text and throws a `RequestError` with the position where it got stuck. Whether
 * columns, relationships and operators exist is left to the code that builds SQL from the tree.
 */
import { RequestError } from './requestError';

/** A column, or a place inside its JSON: `dados->endereco->>cidade`. */
export type ColumnRef = { name: string; path: { key: string; asText: boolean }[] };

export type Embed = {
  /** The related table, the column that points to it, or the name of the constraint. */
  target: string;
  /**
   * The key in the resulting JSON; equal to `target` if the request names none.
   */
  alias: string;
  /**
   * A column or constraint name after `!`, needed when several foreign keys fit.
   */
  hint?: string;
  /**
   * Drops parent rows that have no matching related row.
   */
  isInner: boolean;
  /**
   * Puts the related row's columns into the parent instead of nesting them.
   */
  isSpread: boolean;
  read: Read;
};

export type SelectItem =
  | { kind: 'all' }
  | { kind: 'column'; column: ColumnRef; alias: string; cast?: string }
  | { kind: 'count'; alias: string }
  | { kind: 'embed'; embed: Embed };

export type Test = {
  kind: 'test';
  not: boolean;
  column: ColumnRef;
  /**
   * Any lowercase word gets through the parser; unknown ones are refused when the SQL is built.
   */
  operator: string;
  /** `any` or `all` for a list of patterns, the language for a text search. */
  modifier?: string;
  /**
   * Still raw text: for `in` it includes the parentheses, which `parseList` takes apart later.
   */
  value: string;
};
export type Condition = Test | { kind: 'and' | 'or'; not: boolean; conditions: Condition[] };

export type OrderItem = {
  column: ColumnRef;
  /** Orders the rows by a column of the one row embedded under this name. */
  embed?: string;
  isDescending: boolean;
  nulls?: 'first' | 'last';
};

/** What is asked of one table: the root of a request or an embedded read. */
export type Read = {
  select: SelectItem[];
  conditions: Condition[];
  order: OrderItem[];
  limit?: number;
  offset?: number;
};

/**
 * Makes new arrays on each call, because `parseAddress` fills the read afterwards.
 */
const emptyRead = (select: SelectItem[]): Read => ({ select, conditions: [], order: [] });

/**
 * Returns the embeds themselves, not copies: `parseAddress` changes them through this list, and
 * `ReadSql` finds them again by identity.
 */
export function embedsOf(read: Read): Embed[] {
  return read.select.flatMap((item) => (item.kind === 'embed' ? [item.embed] : []));
}

/** Walks through a text; every part of the address has the same small alphabet. */
class Cursor {
  private at = 0;
  private readonly text: string;
  private readonly subject: string;

  constructor(text: string, subject: string) {
    this.text = text;
    this.subject = subject;
  }

  get isAtEnd() {
    return this.at >= this.text.length;
  }

  peek(expected: string): boolean {
    return this.text.startsWith(expected, this.at);
  }

  take(expected: string): boolean {
    if (!this.peek(expected)) return false;
    this.at += expected.length;
    return true;
  }

  expect(expected: string): void {
    if (!this.take(expected)) this.fail(`"${expected}"`);
  }

  /**
   * Patterns need the `y` flag: without it a match could lie further on, and `at` would advance by
   * the wrong amount. Setting `lastIndex` first lets one pattern object be used again and again.
   */
  match(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.text);
    if (found) this.at += found[0].length;
    return found;
  }

  spaces(): void {
    this.match(/\s*/y);
  }

  /**
   * Null means no quoted text stands here, whereas `""` gives an empty string, so callers must
   * compare with null rather than test for truth.
   */
  quoted(): string | null {
    const found = this.match(/"((?:[^"\\]|\\.)*)"/sy);
    return found ? found[1]!.replace(/\\(.)/gs, '$1') : null;
  }

  name(): string {
    this.spaces();
    // An unquoted name ends at a separator or an arrow, but a lone hyphen belongs to it: `a-b->c`
    // yields `a-b`. A name containing a point or comma has to be quoted.
    const name = this.quoted() ?? this.match(/(?:(?!->|::)[^.,:!()"])+/y)?.[0].trim();
    if (!name) this.fail('a name');
    return name!;
  }

  jsonPath(): ColumnRef['path'] {
    const path: ColumnRef['path'] = [];
    while (this.peek('->')) {
      // `->>` is tried first, since `->` is its beginning and would leave a stray `>` behind.
      const asText = this.take('->>');
      if (!asText) this.expect('->');
      path.push({ key: this.name(), asText });
    }
    return path;
  }

  column(): ColumnRef {
    return { name: this.name(), path: this.jsonPath() };
  }

  /**
   * Positions are told counting from 1.
   */
  fail(expected: string): never {
    throw new RequestError(400, 'PGRST100', `"failed to parse ${this.subject} (${this.text})"`, {
      details: `expected ${expected} at position ${this.at + 1}`,
    });
  }
}

export function parseRead(select: string | null): Read {
  if (!select?.trim()) return emptyRead([{ kind: 'all' }]);
  const cursor = new Cursor(select, 'select parameter');
  const items = selectItems(cursor);
  // The list stops at the first thing it cannot read, such as a stray `)`, so reaching the end has
  // to be checked here.
  if (!cursor.isAtEnd) cursor.fail('a comma or the end');
  return emptyRead(items);
}

function selectItems(cursor: Cursor): SelectItem[] {
  const items: SelectItem[] = [];
  do {
    cursor.spaces();
    // Allows an empty list, as in `itens()`, and a comma after the last item.
    if (cursor.isAtEnd || cursor.peek(')')) break;
    items.push(selectItem(cursor));
    cursor.spaces();
  } while (cursor.take(','));
  return items;
}

function selectItem(cursor: Cursor): SelectItem {
  if (cursor.take('*')) return { kind: 'all' };
  const isSpread = cursor.take('...');
  let name = cursor.name();
  let alias: string | undefined;
  // A double colon is a cast, so `preco::text` must not be read as the alias `preco`.
  if (!cursor.peek('::') && cursor.take(':')) {
    alias = name;
    name = cursor.name();
  }

  let hint: string | undefined;
  let isInner = false;
  while (cursor.take('!')) {
    const word = cursor.name();
    // `left` is the default and needs no mark; any other word is a hint.
    if (word === 'inner') isInner = true;
    else if (word !== 'left') hint = word;
  }
  if (cursor.take('(')) {
    const items = selectItems(cursor);
    cursor.expect(')');
    // Only empty parentheses make it a count; `count(id)` is an embed named `count`.
    if (name === 'count' && items.length === 0) return { kind: 'count', alias: alias ?? name };
    const embed = { target: name, alias: alias ?? name, hint, isInner, isSpread, read: emptyRead(items) };
    return { kind: 'embed', embed };
  }
  if (isSpread || hint || isInner) cursor.fail('"("');
  if (cursor.peek('.')) {
    throw new RequestError(400, 'PGRST123', 'Use of aggregate functions is not allowed');
  }

  const path = cursor.jsonPath();
  // The cast is written into the SQL as it stands, so only a single word with an optional `[]` is
  // accepted. `varchar(10)` stops at the parenthesis, which the caller then refuses.
  const cast = cursor.take('::') ? cursor.match(/[a-z_][a-z0-9_]*(\[\])?/iy)?.[0] : undefined;
  // A JSON path is named after its last key: `dados->endereco->>cidade` comes out as `cidade`.
  return { kind: 'column', column: { name, path }, alias: alias ?? path.at(-1)?.key ?? name, cast };
}

export function parseOrder(text: string): OrderItem[] {
  const cursor = new Cursor(text, 'order');
  const items: OrderItem[] = [];
  do {
    let column = cursor.column();
    let embed: string | undefined;
    // Only the parenthesis shows that the name just read was an embed: `produto(nome).desc` orders
    // by `nome` of `produto`.
    if (cursor.take('(')) {
      embed = column.name;
      column = cursor.column();
      cursor.expect(')');
    }
    const direction = cursor.match(/\.(asc|desc)/y)?.[1];
    const nulls = cursor.match(/\.nulls(first|last)/y)?.[1] as OrderItem['nulls'];
    items.push({ column, embed, isDescending: direction === 'desc', nulls });
  } while (cursor.take(','));
  if (!cursor.isAtEnd) cursor.fail('asc, desc, nullsfirst or nullslast');
  return items;
}

/**
 * For `not.like(any).{a*,b*}` the groups are `not.`, `like` and `any`, and the value starts after
 * the last point matched.
 */
const operatorPattern = /(not\.)?([a-z]+)(?:\(([a-z_]+)\))?\./y;

/** The part of `nome=ilike.*silva*` after the equals sign: everything after the operator is the value. */
export function parseTest(column: ColumnRef, text: string): Test {
  const cursor = new Cursor(text, 'filter');
  const found = cursor.match(operatorPattern);
  if (!found) cursor.fail('an operator and a point');
  const [all, not, operator, modifier] = found!;
  return {
    kind: 'test',
    not: Boolean(not),
    column,
    operator: operator!,
    modifier,
    value: text.slice(all.length),
  };
}

/** The list of an `or` or `and`, nested as deep as one likes: `(a.eq.1,and(b.is.null,c.gt.2))`. */
export function parseLogic(kind: 'and' | 'or', not: boolean, text: string): Condition {
  const cursor = new Cursor(text, 'logic tree');
  const conditions = logicList(cursor);
  if (!cursor.isAtEnd) cursor.fail('the end');
  return { kind, not, conditions };
}

function logicList(cursor: Cursor): Condition[] {
  const conditions: Condition[] = [];
  cursor.expect('(');
  do {
    cursor.spaces();
    // The lookahead leaves columns whose names begin with these words alone: in `order.eq.1` no
    // parenthesis follows `or`.
    const group = cursor.match(/(not\.)?(and|or)(?=\()/y);
    if (group) {
      conditions.push({
        kind: group[2] as 'and' | 'or',
        not: Boolean(group[1]),
        conditions: logicList(cursor),
      });
    } else {
      const column = cursor.column();
      cursor.expect('.');
      const found = cursor.match(operatorPattern);
      if (!found) cursor.fail('an operator and a point');
      const [, not, operator, modifier] = found!;
      const value = logicValue(cursor, operator!);
      conditions.push({ kind: 'test', not: Boolean(not), column, operator: operator!, modifier, value });
    }
    cursor.spaces();
  } while (cursor.take(','));
  cursor.expect(')');
  return conditions;
}

/** Inside a list a value ends at the comma, unless it stands in quotes, or is a list itself. */
function logicValue(cursor: Cursor, operator: string): string {
  // The parentheses stay in the value for `parseList`; a `)` inside quotes does not end the list.
  if (operator === 'in') return cursor.match(/\((?:"(?:[^"\\]|\\.)*"|[^")])*\)/sy)?.[0] ?? cursor.fail('"("');
  // Quotes are removed and escapes resolved here: `a.eq."x,y"` has the value `x,y`.
  const quoted = cursor.quoted();
  if (quoted !== null) return quoted;
  if (cursor.peek('{')) return bracedValue(cursor);
  return cursor.match(/[^,)]*/y)![0];
}

/**
 * Copies the text unchanged up to the matching brace. In `{a,{b}}` the depth goes 1, 2, 1, 0.
 * Quoted parts are taken whole, so braces inside them do not count.
 */
function bracedValue(cursor: Cursor): string {
  let text = '';
  let depth = 0;
  do {
    const part = cursor.match(/"(?:[^"\\]|\\.)*"|[{}]|[^"{}]+/sy)?.[0] ?? cursor.fail('"}"');
    if (part === '{') depth++;
    if (part === '}') depth--;
    text += part;
  } while (depth > 0);
  return text;
}

/** `(1,"a, b",c)` as a list of texts. */
export function parseList(text: string): string[] {
  const cursor = new Cursor(text, 'list');
  cursor.expect('(');
  if (cursor.take(')')) return [];
  const values: string[] = [];
  do {
    // Spaces are skipped only in front of a quote: `(1, "a")` gives `a`, but `(1, b)` keeps the
    // space before `b`.
    const quoted = cursor.match(/\s*(?=")/y) ? cursor.quoted() : null;
    values.push(quoted ?? cursor.match(/[^,)]*/y)![0]);
  } while (cursor.take(','));
  cursor.expect(')');
  if (!cursor.isAtEnd) cursor.fail('the end');
  return values;
}

/**
 * Without this exclusion these names would be read as filters on columns.
 */
const ownParameters = new Set(['select', 'columns', 'on_conflict', 'apikey']);

/** Everything that an address asks: what to select, the conditions, the order and the page. */
export function parseAddress(parameters: URLSearchParams, isArgument = (_name: string) => false): Read {
  // Has to come first: the loop looks up embeds that only the select creates, wherever it stands
  // in the address.
  const root = parseRead(parameters.get('select'));
  for (const [key, value] of parameters) {
    if (ownParameters.has(key) || isArgument(key)) continue;
    const { read, name } = placeOf(root, key);
    // A repeated order, limit or offset replaces the earlier one, while repeated filters add up
    // and must all hold.
    if (name === 'order') read.order = parseOrder(value);
    else if (name === 'limit' || name === 'offset') read[name] = wholeNumber(name, value);
    else {
      const logic = /^(not\.)?(and|or)$/.exec(name);
      read.conditions.push(
        logic
          ? parseLogic(logic[2] as 'and' | 'or', Boolean(logic[1]), value)
          : parseTest(new Cursor(name, 'column').column(), value),
      );
    }
  }
  return root;
}

/** `itens.produto.nome` speaks of the column `nome` of what is embedded as `produto` inside `itens`. */
function placeOf(root: Read, key: string): { read: Read; name: string } {
  let read = root;
  let name = key;
  for (;;) {
    const found = /^("(?:[^"\\]|\\.)*"|(?:(?!->)[^."])+)\.(.+)$/s.exec(name);
    // `itens.not.or` stops here with `not.or` for the read of `itens`; otherwise `not` would be
    // looked up as an embed.
    if (!found || /^not\.(and|or)$/.test(name)) return { read, name };
    const embedName = found[1]!.replace(/^"(.*)"$/s, '$1');
    const embeds = embedsOf(read);
    const embed =
      embeds.find(({ alias }) => alias === embedName) ?? embeds.find(({ target }) => target === embedName);
    if (!embed) {
      throw new RequestError(400, 'PGRST108', `'${embedName}' is not an embedded resource in this request`, {
        hint: `Verify that '${embedName}' is included in the 'select' query parameter.`,
      });
    }
    read = embed.read;
    name = found[2]!;
  }
}

function wholeNumber(name: string, value: string): number {
  // Digits only, so an empty value, a sign or a fraction is refused.
  if (!/^\d+$/.test(value)) {
    throw new RequestError(400, 'PGRST100', `"failed to parse ${name} parameter (${value})"`);
  }
  return Number(value);
}
