/*
 * Pins down how a stored frequency and its start value are read by several rules side by side.
 * Each table row holds the stored pair and what each rule makes of it, because they don't agree on
 * every value: 'quinzenal' with '2' is due on no day of the month, yet falls in weeks 2 and 4 of
 * the editor and the map.
 */
import { expect, test } from 'vitest';
import {
  agendaBaseDoCliente,
  clienteNoMapaDaSemana,
  clienteVisitaNaSemana,
  codigosParaDiasRoteiro,
  frequenciaSigla,
  matchesFrequenciaHoje,
} from './schedule';

const weeks = [1, 2, 3, 4] as const;
const days = Array.from({ length: 31 }, (_, index) => index + 1);

/** "1-15", "8-14", "nunca": one stretch is all that a rule ever gives. */
function dueDays(frequencia: string | null, start: string | null): string {
  // Month 2 is March, whose 31 days show what happens after the 28th.
  const due = days.filter((day) => matchesFrequenciaHoje(frequencia, start, new Date(2026, 2, day, 15)));
  // Only the first and last due day are kept: days 22 to 31 become '22-31'.
  return due.length ? `${due[0]}-${due.at(-1)}` : 'nunca';
}

// What is stored, then: days of the month, weeks in the editor, weeks on the map, where suggestions begin, the code.
test.each([
  [null, null, '1-31', '1234', '1234', 'semanal', '-'],
  ['semanal', '2', '1-31', '1234', '1234', 'semanal', 'S'],
  ['Multi-Semanal ', null, '1-31', '1234', '1234', 'multisemanal', 'MS'],
  ['quinzenal', null, '1-15', '13', '13', 'quinzenal q1', 'Q1'],
  ['quinzenal', 'primeira', '1-15', '13', '13', 'quinzenal q1', 'Q1'],
  ['quinzenal', 'segunda', '16-31', '24', '24', 'quinzenal q2', 'Q2'],
  ['quinzenal', '2', 'nunca', '24', '24', 'quinzenal q2', 'Q1'],
  ['quinzenal', 'Primeira', 'nunca', '24', '24', 'quinzenal q1', 'Q1'],
  [' quinzenal', 'primeira', '1-31', '13', '1234', 'quinzenal q1', 'Q1'],
  ['Quinzenal', 'primeira', '1-31', '13', '13', 'quinzenal q1', 'Q1'],
  ['mensal', null, '1-7', '1', '1', 'mensal s1', 'M1'],
  ['mensal', '2', '8-14', '2', '2', 'mensal s2', 'M2'],
  ['mensal', '4', '22-31', '4', '4', 'mensal s4', 'M4'],
  ['mensal', 'primeira', '1-7', '1', '1', 'mensal s1', 'M1'],
  ['mensal', 'segunda', '1-7', '2', '2', 'mensal s1', 'M1'],
  ['mensal', '5', 'nunca', '', '', 'mensal s1', 'M1'],
  ['21_dias', '3', '15-21', '1234', '1234', '21_dias', '21d'],
  ['diario', null, '1-31', '1234', '1234', 'diario', 'DI'],
])('%s from %s', (frequencia_atendimento, quinzena_inicio, onDays, inEditor, onMap, base, sigla) => {
  const cliente = { frequencia_atendimento, quinzena_inicio };
  const { frequencia, visitWeek, visitFortnight } = agendaBaseDoCliente(cliente);
  // The order must match the table's columns. A week or fortnight is added to the base only where
  // there is one, so 'mensal' with '2' gives 'mensal s2' and 'semanal' stays bare.
  expect([
    dueDays(frequencia_atendimento, quinzena_inicio),
    weeks.filter((week) => clienteVisitaNaSemana(cliente, week)).join(''),
    weeks.filter((week) => clienteNoMapaDaSemana(cliente, week)).join(''),
    frequencia + (visitWeek ? ` s${visitWeek}` : '') + (visitFortnight ? ` q${visitFortnight}` : ''),
    frequenciaSigla(cliente),
  ]).toEqual([onDays, inEditor, onMap, base, sigla]);
  // Week 0 takes in every row, even 'mensal' with '5', which falls in none of the weeks 1 to 4.
  expect(clienteVisitaNaSemana(cliente, 0)).toBe(true);
});

test('a plan has no Sunday', () => {
  // 'dom' is dropped, and the others keep the order they came in instead of being sorted by
  // weekday.
  expect(codigosParaDiasRoteiro(['sex', 'dom', 'seg'])).toEqual(['sexta', 'segunda']);
});
