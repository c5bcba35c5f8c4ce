/*
 * Checks both ways of proposing a visit day, with today passed in so that the clock has no say.
 */
import { expect, test } from 'vitest';
import { nearestVisit, nextServiceDay } from './visitProposal';

// 2026-03-12 is a Thursday, so 'qui' has to pass over today and land seven days later.
test.each([
  { codes: ['qui'], today: '2026-03-12', day: '2026-03-19', name: 'its own weekday: next week' },
  { codes: ['qui'], today: '2026-03-11', day: '2026-03-12', name: 'tomorrow' },
  { codes: ['SEG', 'sex'], today: '2026-03-11', day: '2026-03-13', name: 'the first of two' },
  { codes: ['feriado'], today: '2026-03-11', day: null, name: 'no known day' },
  { codes: null, today: '2026-03-11', day: null, name: 'no days at all' },
])('service days propose $name', ({ codes, today, day }) => expect(nextServiceDay(codes, today)).toBe(day));

test('the nearest planned visit is proposed, those without a position never', () => {
  const visit = (id: string, latitude: number | null) => ({
    id,
    data_programada: '2026-03-12',
    cliente: { id, razao_social: id, latitude, longitude: -47 },
  });
  // A hundredth of a degree of latitude is about 1.11 km, a whole degree about 111 km.
  const nearest = nearestVisit({ latitude: -22, longitude: -47 }, [
    visit('far', -23),
    visit('lost', null),
    visit('near', -22.01),
  ]);
  expect(nearest?.id).toBe('near');
  expect(nearest?.distancia).toBeCloseTo(1.11, 2);
});
