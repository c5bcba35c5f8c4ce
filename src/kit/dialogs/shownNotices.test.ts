/*
 * Feeds changes to the pure `changeNotices` and checks the state it returns, with nothing drawn.
 * Each result goes into the next call, since the function alters no state in place and keys and
 * revisions count on from the state before. Only the last test passes times of its own, because
 * there the age of an error decides.
 */
import { expect, test } from 'vitest';
import type { NoticeOptions } from '@/shared/notices';
import { changeNotices, noNotices, type ShownNotices } from './shownNotices';

const raise = (shown: ShownNotices, text: string, options: NoticeOptions = {}) =>
  changeNotices(shown, { type: 'kind', kind: 'info', text, options });
const textsOf = (shown: ShownNotices) => shown.kinds.map((notice) => notice.text);

test('a notice raised under the id of one still shown takes its place, as a new one', () => {
  const first = raise(raise(noNotices, 'Enviando', { id: 'envio' }), 'Outro aviso');
  // The id gives the key `id:envio`, so the notice keeps the first place while its revision goes
  // from 1 to 3.
  const replaced = raise(first, 'Enviado', { id: 'envio' });
  expect(textsOf(replaced)).toEqual(['Enviado', 'Outro aviso']);
  // The new revision starts its time anew.
  expect(replaced.kinds[0]!.revision).not.toBe(first.kinds[0]!.revision);
  expect(textsOf(changeNotices(replaced, { type: 'dismiss', id: 'envio' }))).toEqual(['Outro aviso']);
});

test('a flood of notices never pushes out one that waits for an answer', () => {
  let shown = raise(noNotices, 'Nova versão pronta', { id: 'versao', duration: Number.POSITIVE_INFINITY });
  // The fourth text makes five notices and pushes out '1', the fifth pushes out '2'; the endless
  // duration exempts the first.
  for (const text of ['1', '2', '3', '4', '5']) shown = raise(shown, text);
  expect(textsOf(shown)).toEqual(['Nova versão pronta', '3', '4', '5']);
});

test('what is said twice stands there once, unless each has its own answer', () => {
  const undo = { action: { label: 'Desfazer', onClick: () => {} } };
  expect(textsOf(raise(raise(noNotices, 'Sem estoque'), 'Sem estoque'))).toEqual(['Sem estoque']);
  // An action counts as an answer of its own, so the second gets a new key.
  expect(textsOf(raise(raise(noNotices, 'Removido', undo), 'Removido', undo))).toHaveLength(2);
  const refused = { type: 'titled', notice: { title: 'Preencha o nome', variant: 'destructive' } } as const;
  expect(changeNotices(changeNotices(noNotices, refused), refused).titled).toHaveLength(1);
});

test('a success takes the error of an earlier try with it, not one of the same deed', () => {
  const fail = { type: 'kind', kind: 'error', text: 'Erro ao salvar', options: {} } as const;
  const done = { type: 'titled', notice: { title: 'Salvo' } } as const;
  const failed = changeNotices(noNotices, fail, 0);
  // At 500 ms the error is within the 1,000 ms of one deed; at 5,000 it is old.
  expect(textsOf(changeNotices(failed, done, 500))).toEqual(['Erro ao salvar']);
  expect(textsOf(changeNotices(failed, done, 5_000))).toEqual([]);
  // `isDone` makes even an `info` count as a success.
  const kept = { type: 'kind', kind: 'info', text: 'Salvo localmente', options: { isDone: true } } as const;
  expect(textsOf(changeNotices(failed, kept, 5_000))).toEqual(['Salvo localmente']);
});
