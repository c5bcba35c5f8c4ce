/*
 * Checks which addresses askOutside may reach, which redirects it follows and how it reports a
 * broken line, and what isDelivery accepts as an answer. The request tests run against real HTTP
 * servers on the loopback address, each on a free port the system picks. The second argument of
 * askOutside matters there: loopback is refused when it names another origin and allowed when it
 * is the test server's own.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { askOutside, isDelivery, isPublicAddress, LineFailure } from './askOutside';

test.each([
  ['8.8.8.8', true],
  ['172.32.0.1', true],
  ['2606:4700::1', true],
  ['127.0.0.1', false],
  ['10.1.2.3', false],
  ['172.20.0.1', false],
  ['169.254.169.254', false],
  ['0.0.0.0', false],
  ['::1', false],
  ['::ffff:10.0.0.1', false],
  ['fd00::1', false],
  ['2002:7f00:1::', false],
])('%s is open to everybody: %s', (address, expected) => expect(isPublicAddress(address)).toBe(expected));

test('neither a number nor a name leads to the server itself, however it is written', async () => {
  let calls = 0;
  const server = createServer((_request, answer) => {
    calls += 1;
    answer.end('segredo');
  }).listen(0, '127.0.0.1');
  await new Promise((ready) => server.once('listening', ready));
  const { port } = server.address() as AddressInfo;
  // 2130706433 and 0x7f.1 are both other spellings of 127.0.0.1.
  for (const host of ['127.0.0.1', 'localhost', '2130706433', '0x7f.1', '[::ffff:127.0.0.1]'])
    await expect(askOutside({ url: `http://${host}:${port}/` }, 'https://projeto.test')).rejects.toThrow(
      'rede interna',
    );
  await expect(askOutside({ url: 'file:///etc/passwd' }, 'https://projeto.test')).rejects.toThrow('https://');
  // The error alone would not show that the refusal came before the request; the untouched counter
  // does.
  expect(calls).toBe(0);
  server.close();
});

test('a redirect is followed only where what was posted goes along', async () => {
  const arrived: string[] = [];
  const server = createServer(async (request, answer) => {
    // The last part of the path is the status to answer with: /301 redirects to final beside it,
    // and final is no number, so that request is recorded instead.
    const status = Number(request.url!.split('/').pop());
    if (status) answer.writeHead(status, { location: 'final' });
    else arrived.push(`${request.method} ${(await request.toArray()).join('')}`);
    answer.end();
  }).listen(0, '127.0.0.1');
  await new Promise((ready) => server.once('listening', ready));
  const own = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const post = (status: number) =>
    askOutside({ url: `${own}/functions/v1/${status}`, method: 'POST', body: 'pedido' }, own);
  // After these statuses a POST is customarily repeated as a GET without its body, while 308 keeps
  // both. The plain GET further down has nothing to lose, so its 301 is followed.
  for (const status of [301, 302, 303]) await expect(post(status)).rejects.toThrow('sem levar os dados');
  await post(308);
  await askOutside({ url: `${own}/functions/v1/301` }, own);
  expect(arrived).toEqual(['POST pedido', 'GET ']);
  server.close();
});

test('what was posted may have arrived only where the line stood', async () => {
  // Over http the request arrives before the socket is cut, so it may have been taken in. Over
  // https the handshake fails against this plain server, so the request never gets through, and
  // the error must not be a LineFailure.
  const server = createServer((request) => request.socket.destroy()).listen(0, '127.0.0.1');
  await new Promise((ready) => server.once('listening', ready));
  const { port } = server.address() as AddressInfo;
  const mayHaveArrived = (scheme: string) =>
    askOutside(
      { url: `${scheme}://127.0.0.1:${port}/`, method: 'POST', body: 'pedido' },
      'https://projeto.test',
      {
        // Opens the loopback address, which would otherwise be refused before a connection is
        // tried.
        isOpened: () => true,
      },
    ).catch((error) => error instanceof LineFailure);
  expect([await mayHaveArrived('http'), await mayHaveArrived('https')]).toEqual([true, false]);
  server.close();
});

// A 2xx status is not enough: JSON saying success false, or a web page such as a sign-in form, is
// no delivery, even when the content type is missing. Markup inside a JSON value does no harm, nor
// does a short OK labelled as HTML.
test.each([
  [201, 'application/json', '{"success":true,"nota":"<html>"}', true],
  [204, '', '', true],
  [200, 'text/html', 'OK', true],
  [200, 'application/xml', '<ok/>', true],
  [200, 'application/json', '{"success":false}', false],
  [200, 'text/html', '<h1>Bem-vindo</h1>', false],
  [200, '', '<!DOCTYPE html><title>Entrar</title>', false],
  [500, 'application/json', '{}', false],
])('%s %s %s is a delivery: %s', (status, type, text, expected) =>
  expect(isDelivery({ status, headers: new Headers({ 'content-type': type }), text })).toBe(expected),
);
