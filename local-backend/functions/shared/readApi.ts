/*
 * Reads lists of records from outside APIs whose shape isn't known beforehand. `readApi` signs in
 * once, follows the pages until none is named or one comes empty, and keeps beside the records
 * what each reply says about totals and further pages. Once reading ends, `shortfallOf` weighs
 * those signs against what really came. `tryApi` shares the sign-in and the search for the list,
 * but makes a single data request and reports an error status instead of throwing.
 */
import { formatNumber } from '../../../src/shared/numbers';
import { askOutside, type OutsideAnswer, OutsideFailure } from './askOutside';
import { asColumnValue, type SourceRecord, valueAt } from './importRecords';

export type ApiAddress = {
  url: string;
  method?: string | null;
  headers?: unknown;
  body_template?: string | null;
  auth_type?: string | null;
  auth_config?: unknown;
  response_path?: string | null;
};

const MOST_PAGES = 2_000;
const MOST_RECORDS = 200_000;

const isObject = (value: unknown): value is SourceRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * Null and undefined drop out, or they would be sent as the words "null" and "undefined"; 0 and
 * false stay, as texts. Anything but an object gives no entries.
 */
const textsIn = (value: unknown): { [name: string]: string } =>
  Object.fromEntries(
    Object.entries(isObject(value) ? value : {}).flatMap(([name, text]) =>
      text === null || text === undefined ? [] : [[name, String(text)]],
    ),
  );

/**
 * Undefined marks text that isn't JSON. JSON itself can't yield it, whereas null is a valid reply.
 */
const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/** The list nearest to the top that holds records. */
function findRecords(reply: unknown): { path: string; records: SourceRecord[] } | null {
  // Searches level by level, so `{ data: { items: [{}] }, rows: [{}] }` yields "rows", not
  // "data.items". It reaches three names deep. A list without any object in it is passed over, so
  // an empty list is not detected here.
  let level: [string, unknown][] = [['', reply]];
  for (let depth = 0; depth < 4; depth++) {
    for (const [path, value] of level)
      if (Array.isArray(value) && value.some(isObject)) return { path, records: value.filter(isObject) };
    level = level.flatMap(([path, value]) =>
      isObject(value)
        ? Object.entries(value).map(([name, child]): [string, unknown] => [
            path ? `${path}.${name}` : name,
            child,
          ])
        : [],
    );
  }
  return null;
}

/**
 * Null says that there is no list at the path, an empty array that the list has no records;
 * `readApi` fails on the first and stops paging on the second. Entries that aren't objects are
 * left out.
 */
function recordsAt(reply: unknown, path: string): SourceRecord[] | null {
  const found = path && isObject(reply) ? valueAt(reply, path) : reply;
  return Array.isArray(found) ? found.filter(isObject) : null;
}

/** With the headers that prove who asks; a sign-in comes first where the API wants one. */
async function signIn(source: ApiAddress, publicUrl: string): Promise<{ [name: string]: string }> {
  const config = textsIn(source.auth_config);
  switch (source.auth_type || 'none') {
    case 'none':
      return {};
    case 'bearer':
      return { Authorization: `Bearer ${config.token ?? ''}` };
    case 'basic': {
      const pair = Buffer.from(`${config.username ?? ''}:${config.password ?? ''}`).toString('base64');
      return { Authorization: `Basic ${pair}` };
    }
    case 'api_key':
      return { [config.header_name || 'X-API-Key']: config.key ?? '' };
    case 'login': {
      if (!config.login_url) throw new OutsideFailure('Informe a URL de login');
      const method = config.login_method || 'POST';
      const answer = await askOutside(
        {
          url: config.login_url,
          method,
          headers: { 'Content-Type': 'application/json' },
          body: method === 'GET' ? undefined : config.login_body,
        },
        publicUrl,
      );
      if (answer.status >= 400) throw new OutsideFailure(`O login foi recusado (status ${answer.status})`);
      const reply = parsed(answer.text);
      // Without a path the whole reply must be the token, as a JSON string or number. A reply that
      // isn't JSON is undefined here and fails the check below.
      const token = config.token_path && isObject(reply) ? valueAt(reply, config.token_path) : reply;
      if ((typeof token !== 'string' && typeof token !== 'number') || token === '')
        throw new OutsideFailure('A resposta do login não tem o token no caminho informado');
      if (config.token_type === 'Custom') return { [config.token_header || 'X-Auth-Token']: String(token) };
      return { Authorization: `${config.token_type || 'Bearer'} ${token}` };
    }
    case 'oauth2':
      throw new OutsideFailure('A conexão OAuth 2.0 com a Conta Azul ainda não foi autorizada');
    default:
      throw new OutsideFailure(`Tipo de autenticação desconhecido: ${source.auth_type}`);
  }
}

async function openApi(source: ApiAddress, publicUrl: string) {
  const method = (source.method || 'GET').toUpperCase();
  // A GET carries no body even if a template is set. For other methods the same body goes with
  // each page, since only the address changes between requests.
  const body = method === 'GET' ? undefined : source.body_template || undefined;
  // Later entries win where names are spelled alike: the source's headers may replace the JSON
  // content type, and those of the sign-in replace both. Signing in here, outside the returned
  // function, lets all pages share one login.
  const headers = {
    ...(body && { 'Content-Type': 'application/json' }),
    ...textsIn(source.headers),
    ...(await signIn(source, publicUrl)),
  };
  return (url: string) => askOutside({ url, method, headers, body }, publicUrl);
}

/**
 * Places go before names: any of the names in an earlier place beats all of them in a later one. A
 * null counts as found and ends the search; only undefined is passed over.
 */
const first = (places: unknown[], names: string[]): unknown => {
  for (const place of places)
    if (isObject(place)) for (const name of names) if (place[name] !== undefined) return place[name];
  return undefined;
};

const pagingPlaces = (reply: unknown) =>
  isObject(reply)
    ? [reply, ...['pagination', 'paging', 'paginacao', 'links', '_links', 'meta'].map((name) => reply[name])]
    : [];

/** Where the next page is, as the reply or its headers say it: by an address, or by counting pages. */
export function nextPage(url: string, reply: unknown, headers: Headers): string | null {
  // Picks the address marked as next out of a Link header: `</items?page=1>; rel="prev",
  // </items?page=3>; rel="next"` gives "/items?page=3". It goes before anything that the body
  // names.
  const linked = /<([^>]+)>\s*;[^,]*\brel="?next\b/i.exec(headers.get('link') ?? '')?.[1];
  const places = pagingPlaces(reply);
  const named = first(places, ['next', 'next_page_url', 'next_url', 'nextPage', 'proxima']);
  const address = linked ?? (isObject(named) ? named.href : named);
  // A text from the body counts only if it begins like an address; a cursor such as "abc123" falls
  // through to the counting of pages. Relative ones are resolved against the current page, so
  // "?page=3" keeps its path.
  if (typeof address === 'string' && address && (linked || /^(https?:|[/?])/.test(address)))
    return new URL(address, url).href;

  const next = new URL(url);
  // Changes only the page number and keeps the other parameters, under the name that the address
  // already uses or else "page".
  const turnTo = (page: number) => {
    next.searchParams.set(next.searchParams.has('pagina') ? 'pagina' : 'page', String(page));
    return next.href;
  };
  if (typeof named === 'number') return turnTo(named);
  const page = Number(first(places, ['page', 'current_page', 'currentPage', 'pagina']));
  const pages = Number(
    first(places, ['total_pages', 'totalPages', 'last_page', 'lastPage', 'total_paginas', 'pages']),
  );
  // A missing number is NaN, and comparing with NaN is false, so paging ends unless both are
  // known. Page 2 of 5 leads to 3, page 5 of 5 to null.
  return page < pages ? turnTo(page + 1) : null;
}

/** Names count without their case and signs: `has_more` is `hasMore`. */
const PAGING_PLACE = /^(pagination|paging|paginacao|page|pageinfo|links|meta|metadata|cursors?)$/;
const RECORD_COUNT =
  /^(n?tot(al)?(de)?(records|count|items|itens|elements|results|registros)|recordstotal|quantidadetotal|odatacount)$/;
/** Often those of the page alone: they may tell that records are missing, never that all have come. */
const SOME_COUNT = /^((qtd|quantidade|numero)(de)?(records|items|itens|elements|results|registros)|count)$/;
const PAGE_COUNT =
  /^((n?tot(al)?|qtd|quantidade|numero)(de)?(pages|paginas)|lastpage|ultimapagina|pagecount|pages|paginas)$/;
const HAS_MORE = /^(has(more|next)(pages?|results?)?|more)$/;
const NEXT_MARK = /^(next(page)?(cursor|token|url)?|(odata)?nextlink|proxim[ao](pagina)?)$/;

type Sign = { name: string; value: unknown; isOfPaging: boolean };

/** What a reply says around its list, on the way to it and where it speaks of pages. */
function signsIn(place: unknown, path: readonly string[], isOfPaging = false): Sign[] {
  // Goes down only along the path to the list and into places that speak of paging; other objects
  // are skipped, so that a total inside some unrelated summary isn't taken for a count. With the
  // path "data.items" the fields of the reply, of "data" and of a "meta" in either are read. The
  // flag is set only within paging places.
  return Object.entries(isObject(place) ? place : {}).flatMap(([key, value]) => {
    const name = key.toLowerCase().replace(/[^a-z]/g, '');
    if (!isObject(value)) return [{ name, value, isOfPaging }];
    if (key === path[0]) return signsIn(value, path.slice(1));
    return PAGING_PLACE.test(name) ? signsIn(value, [], true) : [];
  });
}

/** Beside the list a plain "total" may as well be money: then it is what one of the records' fields adds up to. */
const isSumOf = (records: readonly SourceRecord[], total: number) =>
  fieldsOf(records).some((field) => {
    // The tolerance absorbs the rounding of decimal fractions, as in 0.1 + 0.2. Without records
    // there are no fields, so no total passes for a sum.
    const amounts = records.map((record) => Number(asColumnValue(valueAt(record, field), 'numeric')));
    return Math.abs(amounts.reduce((sum, amount) => sum + amount, 0) - total) < 0.01;
  });

type Page = { signs: Sign[]; records: SourceRecord[] };

const fewer = (told: number, given: number, what: string) =>
  `A API informa ${formatNumber(told)} ${what} e entregou ${formatNumber(given)} (${told - given > 1 ? 'faltam' : 'falta'} ${formatNumber(told - given)})`;

/** In words, what the pages speak of and didn't bring; null where they are the whole list. */
function shortfallOf(pages: readonly Page[], records: readonly SourceRecord[]): string | null {
  // Takes the last whole number told on any page, so a later page overrules an earlier one. Null
  // becomes NaN first, since `Number(null)` would be a count of 0.
  const count = (isIt: (sign: Sign, page: Page) => boolean) =>
    pages
      .flatMap((page) =>
        page.signs.filter((sign) => isIt(sign, page)).map(({ value }) => Number(value ?? Number.NaN)),
      )
      .findLast(Number.isInteger);
  // A total equal to the number of records read is taken as a count, even if some field happens to
  // add up to it. Otherwise it is dropped where it is the sum of a field on its own page.
  const plainTotal = count(
    ({ name, value }, page) =>
      name === 'total' && (Number(value) === records.length || !isSumOf(page.records, Number(value))),
  );
  // A sum over all pages shows only here. Say two pages hold two records each, both tell a total
  // of 500, and the amounts add up to 240 and 260: neither page alone gives 500, but the four
  // records do, so it is money and not a count.
  const total =
    count(({ name, isOfPaging }) => RECORD_COUNT.test(name) || (isOfPaging && name === 'total')) ??
    (plainTotal && plainTotal > records.length && isSumOf(records, plainTotal) ? undefined : plainTotal);
  // A count that may be the page's own can only raise what was told. A "count" of 100 on the last
  // page, after 250 records were read, reports nothing missing.
  const told = Math.max(total ?? 0, count(({ name }) => SOME_COUNT.test(name)) ?? 0);
  if (told > records.length) return fewer(told, records.length, 'registros');

  const pageCount = count(({ name }) => PAGE_COUNT.test(name)) ?? 0;
  // Empty pages don't count as delivered: with 5 pages told and 3 read, the last of them empty,
  // the message says 2 came and 3 are missing.
  if (pageCount > pages.length)
    return fewer(pageCount, pages.filter((page) => page.records.length > 0).length, 'páginas');

  const last = pages.at(-1)!;
  // Only the last page is asked, because earlier ones rightly say that more follows. A clear true
  // or false here outweighs any next mark.
  const said = last.signs.find(
    ({ name, value }) => /^(true|false)$/i.test(String(value)) && HAS_MORE.test(name),
  );
  // Some name a next page until one is empty, whatever they have counted.
  const namesNext =
    total !== records.length &&
    pageCount !== pages.length &&
    last.records.length > 0 &&
    last.signs.some(
      ({ name, value }) => (NEXT_MARK.test(name) && value) || (name === 'last' && value === false),
    );
  return (said ? /true/i.test(String(said.value)) : namesNext)
    ? `A API informa que há mais registros além dos ${formatNumber(records.length)} que entregou`
    : null;
}

/**
 * All records of all pages, or a failure: half a reply must never pass for the whole. `shortfall` tells where the API
 * speaks of more records than it gave, also by a way of paging that isn't followed here.
 */
export async function readApi(
  source: ApiAddress,
  publicUrl: string,
): Promise<{ records: SourceRecord[]; shortfall: string | null }> {
  const ask = await openApi(source, publicUrl);
  const records: SourceRecord[] = [];
  const seen = new Set<string>();
  const pages: Page[] = [];
  let path = source.response_path?.trim() || null;
  for (let url: string | null = source.url; url; ) {
    if (seen.has(url)) throw new OutsideFailure('A API repete a mesma página sem fim');
    // Checked before each request, so a page may still carry the records past the limit: with
    // 199,900 held, a page of 500 is taken, and only a further page fails.
    if (seen.size >= MOST_PAGES || records.length > MOST_RECORDS)
      throw new OutsideFailure('A API tem registros demais para uma importação');
    // The credentials go along, and belong to this server alone.
    if (new URL(url).origin !== new URL(source.url).origin)
      throw new OutsideFailure(`A próxima página fica em outro servidor (${new URL(url).origin})`);
    seen.add(url);
    const answer: OutsideAnswer = await ask(url);
    if (answer.status >= 400) throw new OutsideFailure(`A API respondeu com o status ${answer.status}`);
    const reply = parsed(answer.text);
    if (reply === undefined) throw new OutsideFailure('A resposta da API não é um JSON válido');
    // The path detected on one page holds for the following ones, so a last page with an empty
    // list is still found. Where nothing was detected, the reply itself is tried: a bare empty
    // list passes as no records, an object fails.
    path ??= findRecords(reply)?.path ?? null;
    const found = recordsAt(reply, path ?? '');
    if (!found)
      throw new OutsideFailure(
        path
          ? `A resposta não tem uma lista em "${path}"`
          : 'Nenhuma lista de registros na resposta: informe o caminho dos dados',
      );
    records.push(...found);
    // The header joins in as if it were a field of the reply; a field spelled `totalCount`
    // replaces it, being spread later.
    const signs = signsIn(
      { totalCount: answer.headers.get('x-total-count'), ...(isObject(reply) && reply) },
      path?.split('.') ?? [],
    );
    pages.push({ signs, records: found });
    // An empty page ends the reading even if it names a next one, as some APIs do endlessly.
    url = found.length > 0 ? nextPage(url, reply, answer.headers) : null;
  }
  return { records, shortfall: shortfallOf(pages, records) };
}

/** The names under which the records hold values, those of inner objects as paths. */
export function fieldsOf(records: readonly SourceRecord[]): string[] {
  const names = new Set<string>();
  const collect = (record: SourceRecord, before: string, depth: number) => {
    for (const [name, value] of Object.entries(record)) {
      const path = before + name;
      // Objects are entered three levels deep, so `{ address: { city: "X" } }` gives
      // "address.city". Arrays, empty objects and anything deeper are named as one field.
      if (isObject(value) && depth < 3 && Object.keys(value).length > 0)
        collect(value, `${path}.`, depth + 1);
      else names.add(path);
    }
  };
  // A field that first appears after the hundredth record isn't listed, nor tried by `isSumOf`.
  for (const record of records.slice(0, 100)) collect(record, '', 0);
  return [...names];
}

const SAMPLE_RECORDS = 3;

/** The first page, as the administrator needs it to set the source up. A refusal of the API is an answer, too. */
export async function tryApi(source: ApiAddress, publicUrl: string) {
  const answer = await (await openApi(source, publicUrl))(source.url);
  const reply = parsed(answer.text);
  const path = source.response_path?.trim();
  const detected = path ? null : findRecords(reply);
  // Without a list this is empty rather than a failure; the sample then shows the reply itself, or
  // the beginning of its text if it isn't JSON, so that the right path can be found by eye.
  const records = (path ? recordsAt(reply, path) : detected?.records) ?? [];
  return {
    status: answer.status,
    is_json: reply !== undefined,
    total_records: records.length,
    fields: fieldsOf(records),
    sample: records.length > 0 ? records.slice(0, SAMPLE_RECORDS) : (reply ?? answer.text.slice(0, 2_000)),
    auto_detected_path: detected?.path || undefined,
  };
}
