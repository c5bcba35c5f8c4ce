/*
 * Checks the trade visit rules on small literal records: when a block is complete, how blocks at
 * one place are spread, how execution is counted, where the history window starts and how a photo
 * key leads back to its place. The block tests build their input with one helper and pass settings
 * through tradeRulesOf, so its defaults are tested along with them.
 */
import { expect, test } from 'vitest';
import { photoKeyOf, photoPlaceFrom } from '@/offline/rules/tradePhoto';
import { type Block, executionOf, isComplete, sequencesOf, tradeRulesOf, withOwnPlaces } from './blocks';
import { historyStart } from './history';

const block = (fields: Partial<Block>): Block => ({ id: 'b', grupo_id: 'g', sequencia: 1, ...fields });

// Rows without a config get the strict rules, two photos and an activity. The single photo sits in
// foto2_url because the count matters, not the slot.
test.each([
  {
    name: 'both photos and an activity',
    fields: { foto1_url: 'a', foto2_url: 'b', operacao_id: 'o' },
    done: true,
  },
  { name: 'one photo of two', fields: { foto1_url: 'a', operacao_id: 'o' }, done: false },
  { name: 'no activity', fields: { foto1_url: 'a', foto2_url: 'b' }, done: false },
  {
    name: 'one photo is enough',
    config: { obriga_2_fotos: false },
    fields: { foto2_url: 'b', operacao_id: 'o' },
    done: true,
  },
  {
    name: 'no activity needed',
    config: { obriga_atividade: false },
    fields: { foto1_url: 'a', foto2_url: 'b' },
    done: true,
  },
])('a block is complete: $name', ({ config, fields, done }) => {
  expect(isComplete(block(fields), tradeRulesOf(config))).toBe(done);
});

test('a stored zero means the usual distance and history', () => {
  const rules = tradeRulesOf({ distancia_gps_max_m: 0, meses_historico_ruptura: 0 });
  expect(rules).toMatchObject({ distanciaMax: 100, mesesHistorico: 6 });
});

test('blocks that two devices have made at one place are both shown', () => {
  const fromPhone = block({ id: 'phone' });
  const fromTablet = block({ id: 'tablet', alterados: [] });
  const extra = block({ id: 'extra', sequencia: 2 });
  const other = block({ id: 'other', grupo_id: 'h' });
  // Group g holds 1, 1 and 2, so the second block at 1 moves past the highest, to 3, and the block
  // at 2 stays. The list order is kept, and the other group may use 1 again.
  expect(withOwnPlaces([fromPhone, fromTablet, extra, other])).toEqual([
    fromPhone,
    { ...fromTablet, sequencia: 3, alterados: ['sequencia'] },
    extra,
    other,
  ]);
});

test('groups given up since count into the total, and never as complete', () => {
  const full = { foto1_url: 'a', foto2_url: 'b', operacao_id: 'o' };
  const blocks = [block(full), block({ sequencia: 3 }), block({ ...full, grupo_id: 'antigo' })];
  expect(sequencesOf(blocks, 'g')).toEqual([1, 3]);
  // The total is two places in g, one in vazio, which has no block yet, and one in antigo. The
  // full block in antigo is not counted as complete because its group is not active.
  expect(executionOf(blocks, ['g', 'vazio'], tradeRulesOf(null))).toEqual({ complete: 1, total: 4 });
});

// Six months before 31 August is 31 February, which runs over by three days in 2025 and by two in
// the leap year 2024.
test.each([
  { now: '2025-08-31', start: '2025-03-03' },
  { now: '2024-08-31', start: '2024-03-02' },
  { now: '2025-07-15', start: '2025-01-15' },
])('six months before $now begin on $start', ({ now, start }) => {
  expect(historyStart(6, new Date(`${now}T22:30`))).toBe(start);
});

test('photos that wait under a key of an earlier version still find their place', () => {
  const place = { grupoId: '5d62dd21-4d2c', sequencia: 2, field: 'foto2_url' as const };
  expect(photoPlaceFrom('5d62dd21-4d2c|2|foto2_url')).toEqual(place);
  expect(photoPlaceFrom(photoKeyOf(place))).toEqual(place);
});
