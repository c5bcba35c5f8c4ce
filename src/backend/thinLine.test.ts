import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { forgetReadsUnderWay, inOrderOfWeight } from './thinLine';

const REST = 'http://backend.exemplo/rest/v1/';
const ORDER = `${REST}rpc/create_pedido_com_itens`;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Requests that answer when told to, as a line that carries one at a time. */
function openLine() {
  const asked: { address: string; answer: () => void; isBroken: () => boolean }[] = [];
  const request = (address: string, method = 'GET') =>
    inOrderOfWeight(
      address,
      { method },
      (signal) =>
        new Promise((resolve, reject) => {
          signal?.addEventListener('abort', () => reject(new DOMException('aborted', 'AbortError')));
          asked.push({
            address,
            answer: () => resolve(Response.json(address)),
            isBroken: () => signal?.aborted === true,
          });
        }),
    );
  return { asked, request };
}

test('an order that is slow to arrive goes alone, and what was read meanwhile is asked again behind it', async () => {
  const { asked, request } = openLine();
  const prices = request(`${REST}precos_produto`);
  await vi.advanceTimersByTimeAsync(0);
  const order = request(ORDER, 'POST');
  await vi.advanceTimersByTimeAsync(1_400);
  expect(asked[0]!.isBroken()).toBe(false);
  await vi.advanceTimersByTimeAsync(200);
  expect(asked[0]!.isBroken()).toBe(true);
  const customers = request(`${REST}clientes`);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(asked).toHaveLength(2);

  asked[1]!.answer();
  await order;
  await vi.advanceTimersByTimeAsync(0);
  for (const { answer } of asked.slice(2)) answer();
  expect([await (await prices).json(), await (await customers).json()]).toEqual([
    `${REST}precos_produto`,
    `${REST}clientes`,
  ]);
});

test('an order on a dead line keeps nobody waiting for ever', async () => {
  const { asked, request } = openLine();
  void request(ORDER, 'POST');
  await vi.advanceTimersByTimeAsync(2_000);
  void request(`${REST}clientes`);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(asked.map(({ address }) => address)).toEqual([ORDER, `${REST}clientes`]);
});

test('equal reads share one answer, but none from before a change', async () => {
  const { asked, request } = openLine();
  const first = request(`${REST}produtos`);
  const second = request(`${REST}produtos`);
  await vi.advanceTimersByTimeAsync(0);
  expect(asked).toHaveLength(1);
  forgetReadsUnderWay();
  void request(`${REST}produtos`);
  await vi.advanceTimersByTimeAsync(0);
  expect(asked).toHaveLength(2);
  asked[0]!.answer();
  expect([await (await first).json(), await (await second).json()]).toHaveLength(2);
});
