/*
 * Checks which calls share a running answer and which start a run of their own, by counting writes
 * and by failing once.
 */
import { expect, test } from 'vitest';
import { joinRepeats } from './joinRepeats';

test('a double tap writes once; a changed mind, a later tap and another file are writes of their own', async () => {
  const written: unknown[] = [];
  const write = joinRepeats(async (input: unknown) => written.push(input));
  const on = { id: 'a', ativo: true };
  const off = { id: 'a', ativo: false };

  // The copy of `on` joins the first call because their texts are equal. `off` then takes the
  // place of the remembered call, so the last `on` runs again: three writes.
  await Promise.all([write(on), write({ ...on }), write(off), write(on)]);
  expect(written).toEqual([on, off, on]);

  await write(on);
  const files = [new Blob(['a']), new Blob(['b'])];
  await Promise.all(files.map((file) => write({ file })));
  // Three writes before, one after those had settled, and one for each file, as blobs can't be
  // compared by text.
  expect(written).toHaveLength(6);
});

test('a call that failed can be tried again', async () => {
  const answers = [Promise.reject(new Error('sem sinal')), Promise.resolve('salvo')];
  const write = joinRepeats((_input: string) => answers.shift()!);
  await expect(write('a')).rejects.toThrow('sem sinal');
  await expect(write('a')).resolves.toBe('salvo');
});
