import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { askOutside, isPublicAddress } from './askOutside';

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
  for (const host of ['127.0.0.1', 'localhost', '2130706433', '0x7f.1', '[::ffff:127.0.0.1]'])
    await expect(askOutside({ url: `http://${host}:${port}/` }, 'https://projeto.test')).rejects.toThrow(
      'rede interna',
    );
  await expect(askOutside({ url: 'file:///etc/passwd' }, 'https://projeto.test')).rejects.toThrow('https://');
  expect(calls).toBe(0);
  server.close();
});
