/*
 * Follows one write through a retry and its success to see when ids are handed out again.
 */
import { expect, test } from 'vitest';
import { repeatableIds } from './repeatableIds';

test('a write keeps its ids until it has succeeded, and never lends them to another', () => {
  const idsFor = repeatableIds();
  const first = idsFor({ mensagem: 'Oi' });
  const [message, attachment] = [first(), first('anexo')];
  expect(attachment).not.toBe(message);

  expect(idsFor({ mensagem: 'Olá' })()).not.toBe(message);
  const retry = idsFor({ mensagem: 'Oi' });
  expect([retry(), retry('anexo')]).toEqual([message, attachment]);

  // Settling forgets the ids kept for this content, so the same text sent later gets new ones.
  retry.settle();
  expect(idsFor({ mensagem: 'Oi' })()).not.toBe(message);
});
