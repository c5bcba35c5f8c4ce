/*
 * Checks that joinMessages sorts by time and replaces by id, and that shortAge picks the largest
 * unit that fits.
 */
import { expect, test } from 'vitest';
import { joinMessages, shortAge } from './messages';

test('a message that arrives late takes its place, and one delivered again replaces itself', () => {
  const at = (id: string, minute: string, text = '') => ({
    id,
    created_at: `2026-03-10T10:${minute}:00Z`,
    text,
  });
  const known = [at('a', '01'), at('c', '03')];
  const joined = joinMessages(known, [at('c', '03', 'com foto'), at('b', '02')]);
  expect(joined.map(({ id, text }) => id + text)).toEqual(['a', 'b', 'ccom foto']);
});

// Counts are cut, not rounded: 200 000 seconds are 2.3 days and read as 2. Below 60 seconds no
// unit fits.
test.each([
  [20, 'agora'],
  [300, '5 min'],
  [3_700, '1 hora'],
  [200_000, '2 dias'],
])('%i seconds ago reads %s', (seconds, text) => {
  const now = Date.parse('2026-03-10T10:00:00Z');
  expect(shortAge(new Date(now - seconds * 1000).toISOString(), now)).toBe(text);
});
