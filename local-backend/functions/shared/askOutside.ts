import { lookup as findAddresses } from 'node:dns';
import { request as askPlain } from 'node:http';
import { request as askSecure } from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import { createBrotliDecompress, createGunzip, createInflate } from 'node:zlib';

export type OutsideRequest = {
  url: string;
  method?: string;
  headers?: { [name: string]: string };
  body?: string;
};
export type OutsideAnswer = { status: number; headers: Headers; text: string };

/** Told to the administrator who typed the address, as it stands. */
export class OutsideFailure extends Error {}
/** No answer came: what was posted may have arrived all the same. */
export class LineFailure extends OutsideFailure {}

type Limits = {
  /** Addresses that are reached although they lie in a network around the server. */
  isOpened?: (address: URL) => boolean;
  /** Ends the wait, for all redirects together. */
  signal?: AbortSignal;
};

const LONGEST_WAIT_MS = 60_000;
const MOST_BYTES = 50_000_000;
const MOST_REDIRECTS = 5;

const closed = new BlockList();
for (const range of [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '224.0.0.0/3',
]) {
  const [start, bits] = range.split('/');
  closed.addSubnet(start!, Number(bits));
}
const openWide = new BlockList();
openWide.addSubnet('2000::', 3, 'ipv6');
/** Addresses of the older kind, wrapped up in newer ones. */
const wrapped = new BlockList();
wrapped.addSubnet('2002::', 16, 'ipv6');
wrapped.addSubnet('2001::', 32, 'ipv6');

/** Whether everybody reaches it: the server's own machine and the networks around it are nobody else's business. */
export const isPublicAddress = (address: string) =>
  isIP(address) === 4
    ? !closed.check(address)
    : isIP(address) === 6 && openWide.check(address, 'ipv6') && !wrapped.check(address, 'ipv6');

export const refusal = (host: string) =>
  new OutsideFailure(`O endereço "${host}" fica em uma rede interna e não pode ser consultado`);

/** Looks where the name leads at the moment of the call: checked before, it could lead elsewhere a moment later. */
export const lookupPublic: LookupFunction = (host, options, done) =>
  findAddresses(host, { ...options, all: true }, (error, found) => {
    if (error) return done(error, []);
    if (!found.every(({ address }) => isPublicAddress(address))) return done(refusal(host), []);
    if (options.all) done(null, found);
    else done(null, found[0]!.address, found[0]!.family);
  });

const unpack: { [encoding: string]: () => NodeJS.ReadWriteStream } = {
  gzip: createGunzip,
  deflate: createInflate,
  br: createBrotliDecompress,
};

/** These belong to the connection itself. */
const OWN_HEADERS = /^(host|connection|content-length|transfer-encoding|upgrade|expect|te|trailer)$/i;

function askOnce(
  { url, method = 'GET', headers = {}, body }: OutsideRequest,
  { isOpened, signal = AbortSignal.timeout(LONGEST_WAIT_MS) }: Limits,
): Promise<OutsideAnswer> {
  const address = new URL(url);
  const host = address.hostname.replace(/^\[|\]$/g, '');
  const mustBePublic = !isOpened?.(address);
  if (mustBePublic && isIP(host) && !isPublicAddress(host)) throw refusal(host);
  return new Promise((resolve, reject) => {
    const ask = address.protocol === 'https:' ? askSecure : askPlain;
    const request = ask(
      address,
      { method, headers, signal, agent: false, ...(mustBePublic && { lookup: lookupPublic }) },
      (answer) => {
        const open = unpack[String(answer.headers['content-encoding'] ?? '').toLowerCase()];
        const content = open ? answer.pipe(open()) : answer;
        const parts: Buffer[] = [];
        let size = 0;
        answer.on('error', reject);
        content.on('error', reject);
        content.on('data', (part: Buffer) => {
          size += part.length;
          parts.push(part);
          if (size <= MOST_BYTES) return;
          reject(new OutsideFailure('A resposta é grande demais'));
          request.destroy();
        });
        content.on('end', () =>
          resolve({
            status: answer.statusCode ?? 0,
            headers: new Headers(
              Object.entries(answer.headers).map(
                ([name, value]) => [name, String(value)] as [string, string],
              ),
            ),
            text: Buffer.concat(parts).toString('utf8'),
          }),
        );
      },
    );
    // Before the line stands nothing has left, whatever the failure is called.
    let isConnected = false;
    request.on('socket', (socket) =>
      socket.once(ask === askSecure ? 'secureConnect' : 'connect', () => {
        isConnected = true;
      }),
    );
    request.on('error', (error) =>
      reject(isConnected ? error : new OutsideFailure(explain(error, url).message)),
    );
    request.end(body);
  });
}

function explain(error: unknown, url: string): OutsideFailure {
  if (error instanceof OutsideFailure) return error;
  const { code, name, message } = error as NodeJS.ErrnoException;
  const { host } = new URL(url);
  if (name === 'AbortError' || name === 'TimeoutError')
    return new LineFailure(`${host} não respondeu a tempo`);
  if (code === 'ENOTFOUND' || code === 'EAI_AGAIN')
    return new OutsideFailure(`O endereço "${host}" não foi encontrado`);
  if (code === 'ECONNREFUSED') return new OutsideFailure(`${host} recusou a conexão`);
  return new LineFailure(`Falha ao falar com ${host}: ${message}`);
}

/**
 * Asks an address that an administrator typed. It must be one that everybody reaches, or a function of this project
 * itself. Another server never gets the headers, in which the credentials lie: a redirect there is refused.
 */
export async function askOutside(
  request: OutsideRequest,
  publicUrl: string,
  limits: Limits = {},
): Promise<OutsideAnswer> {
  if (!URL.canParse(request.url) || !/^https?:$/.test(new URL(request.url).protocol))
    throw new OutsideFailure('Informe um endereço que comece com https:// ou http://');
  const headers = Object.fromEntries(
    Object.entries(request.headers ?? {}).filter(([name]) => !OWN_HEADERS.test(name)),
  );
  let next: OutsideRequest = { ...request, headers: { Accept: 'application/json', ...headers } };
  for (let step = 0; step <= MOST_REDIRECTS; step++) {
    let answer: OutsideAnswer;
    try {
      answer = new URL(next.url).href.startsWith(`${publicUrl}/functions/v1/`)
        ? await askOwn(next, limits)
        : await askOnce(next, limits);
    } catch (error) {
      throw explain(error, next.url);
    }
    const place = answer.headers.get('location');
    if (!place || ![301, 302, 303, 307, 308].includes(answer.status)) return answer;
    const from = new URL(next.url);
    const to = new URL(place, from);
    if (to.hostname !== from.hostname || (from.protocol === 'https:' && to.protocol !== 'https:'))
      throw new OutsideFailure(`O endereço leva a outro servidor (${to.origin}): informe o endereço final`);
    const keepsMethod = answer.status >= 307 || next.method === 'GET';
    if (!keepsMethod && next.body)
      throw new OutsideFailure(
        `O endereço redireciona para ${to.origin}${to.pathname} sem levar os dados: informe o endereço final`,
      );
    next = { ...next, url: to.href, ...(!keepsMethod && { method: 'GET', body: undefined }) };
  }
  throw new OutsideFailure('O endereço redireciona vezes demais');
}

/** Whether what was posted has been taken. A page of a web site says 200 to anything, and so do some refusals. */
export function isDelivery({ status, headers, text }: OutsideAnswer): boolean {
  if (status < 200 || status >= 300) return false;
  try {
    return JSON.parse(text.trim())?.success !== false;
  } catch {
    // Servers call a bare "OK" HTML, too, unless they are told otherwise.
    const isCalledHtml = /html/i.test(headers.get('content-type') ?? '');
    return !(isCalledHtml ? /<[a-z!]/i : /<(!doctype html|html)/i).test(text);
  }
}

async function askOwn(
  { url, ...request }: OutsideRequest,
  { signal = AbortSignal.timeout(LONGEST_WAIT_MS) }: Limits,
): Promise<OutsideAnswer> {
  const answer = await fetch(url, { ...request, redirect: 'manual', signal });
  return { status: answer.status, headers: answer.headers, text: await answer.text() };
}
