import { askOutside, type OutsideAnswer, OutsideFailure } from './askOutside';
import { type SourceRecord, valueAt } from './importRecords';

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
const textsIn = (value: unknown): { [name: string]: string } =>
  Object.fromEntries(
    Object.entries(isObject(value) ? value : {}).flatMap(([name, text]) =>
      text === null || text === undefined ? [] : [[name, String(text)]],
    ),
  );

const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/** The list nearest to the top that holds records. */
function findRecords(reply: unknown): { path: string; records: SourceRecord[] } | null {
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
  const body = method === 'GET' ? undefined : source.body_template || undefined;
  const headers = {
    ...(body && { 'Content-Type': 'application/json' }),
    ...textsIn(source.headers),
    ...(await signIn(source, publicUrl)),
  };
  return (url: string) => askOutside({ url, method, headers, body }, publicUrl);
}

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
  const linked = /<([^>]+)>\s*;[^,]*\brel="?next\b/i.exec(headers.get('link') ?? '')?.[1];
  const places = pagingPlaces(reply);
  const named = first(places, ['next', 'next_page_url', 'next_url', 'nextPage', 'proxima']);
  const address = linked ?? (isObject(named) ? named.href : named);
  if (typeof address === 'string' && address && (linked || /^(https?:|[/?])/.test(address)))
    return new URL(address, url).href;

  const next = new URL(url);
  const turnTo = (page: number) => {
    next.searchParams.set(next.searchParams.has('pagina') ? 'pagina' : 'page', String(page));
    return next.href;
  };
  if (typeof named === 'number') return turnTo(named);
  const page = Number(first(places, ['page', 'current_page', 'currentPage', 'pagina']));
  const pages = Number(
    first(places, ['total_pages', 'totalPages', 'last_page', 'lastPage', 'total_paginas', 'pages']),
  );
  return page < pages ? turnTo(page + 1) : null;
}

const announcedTotal = (reply: unknown): number | null => {
  const [top, ...paging] = pagingPlaces(reply);
  const names = [
    'total_records',
    'total_count',
    'totalCount',
    'total_items',
    'totalItems',
    'total_registros',
  ];
  // At the top a plain "total" may as well be money.
  const total = Number(first([top], names) ?? first(paging, [...names, 'total']) ?? Number.NaN);
  return Number.isInteger(total) ? total : null;
};

/**
 * All records of all pages, or a failure: half a reply must never pass for the whole. `isWhole` is false where the API
 * speaks of more records than it gave.
 */
export async function readApi(
  source: ApiAddress,
  publicUrl: string,
): Promise<{ records: SourceRecord[]; isWhole: boolean }> {
  const ask = await openApi(source, publicUrl);
  const records: SourceRecord[] = [];
  const seen = new Set<string>();
  let total: number | null = null;
  let path = source.response_path?.trim() || null;
  for (let url: string | null = source.url; url; ) {
    if (seen.has(url)) throw new OutsideFailure('A API repete a mesma página sem fim');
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
    path ??= findRecords(reply)?.path ?? null;
    const found = recordsAt(reply, path ?? '');
    if (!found)
      throw new OutsideFailure(
        path
          ? `A resposta não tem uma lista em "${path}"`
          : 'Nenhuma lista de registros na resposta: informe o caminho dos dados',
      );
    records.push(...found);
    total = announcedTotal(reply) ?? total;
    url = found.length > 0 ? nextPage(url, reply, answer.headers) : null;
  }
  return { records, isWhole: total === null || records.length >= total };
}

/** The names under which the records hold values, those of inner objects as paths. */
export function fieldsOf(records: readonly SourceRecord[]): string[] {
  const names = new Set<string>();
  const collect = (record: SourceRecord, before: string, depth: number) => {
    for (const [name, value] of Object.entries(record)) {
      const path = before + name;
      if (isObject(value) && depth < 3 && Object.keys(value).length > 0)
        collect(value, `${path}.`, depth + 1);
      else names.add(path);
    }
  };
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
