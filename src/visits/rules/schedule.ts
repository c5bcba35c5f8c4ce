import { serviceDays } from '@/customers/scheduling/rules/schedule';

/**
 * What a customer's schedule means for visits. Stored rows hold more than the form offers today ("1" for a
 * fortnight, "primeira" for a week, capitals, blanks), and each reader takes them in its own way: the five stand
 * here side by side, and schedule.test.ts shows where they differ.
 */
export type Agenda = { frequencia_atendimento: string | null; quinzena_inicio: string | null };

/** A week of a plan's cycle, or 0 for all of them. */
export type SemanaDoPlano = 0 | 1 | 2 | 3 | 4;

const everyWeek = ['semanal', 'multisemanal', 'multi-semanal', 'multi_semanal', '21_dias'];

/** "3ª" → 3; null where no digit stands first. */
const leadingNumber = (text: string) => {
  const digits = /^\d+/.exec(text)?.[0];
  return digits === undefined ? null : Number(digits);
};

export function normalizarFrequencia(frequencia: string | null | undefined): string {
  const clean = (frequencia || 'semanal').trim().toLowerCase();
  if (clean === 'multi-semanal' || clean === 'multi_semanal') return 'multisemanal';
  return clean || 'semanal';
}

/** 1. The day's own list: is the customer due on this date of the calendar? Values count exactly as stored. */
export function matchesFrequenciaHoje(
  frequencia: string | null | undefined,
  quinzenaInicio: string | null | undefined,
  date: Date,
): boolean {
  const day = date.getDate();
  if (frequencia === 'quinzenal')
    return (quinzenaInicio || 'primeira') === (day <= 15 ? 'primeira' : 'segunda');
  if (frequencia !== 'mensal' && frequencia !== '21_dias') return true;
  const weekOfMonth = Math.min(4, Math.ceil(day / 7));
  return weekOfMonth === (leadingNumber(quinzenaInicio || '') ?? 1);
}

const isInWeek = (frequencia: string, quinzenaInicio: string | null, week: SemanaDoPlano): boolean => {
  if (week === 0) return true;
  if (frequencia === 'quinzenal') {
    const isFirst = ['primeira', '1', ''].includes(quinzenaInicio ?? '');
    return isFirst === (week % 2 === 1);
  }
  if (frequencia !== 'mensal') return true;
  const start = quinzenaInicio || '1';
  return (
    start === String(week) || (start === 'primeira' && week === 1) || (start === 'segunda' && week === 2)
  );
};

/** 2. The plan's editor: is the customer visited in this week of the plan? */
export const clienteVisitaNaSemana = (cliente: Agenda, week: SemanaDoPlano) =>
  isInWeek(normalizarFrequencia(cliente.frequencia_atendimento), cliente.quinzena_inicio, week);

/** 3. The plan's map: the same, but a frequency with blanks around it is none that it knows. */
export const clienteNoMapaDaSemana = (cliente: Agenda, week: SemanaDoPlano) =>
  isInWeek((cliente.frequencia_atendimento || 'semanal').toLowerCase(), cliente.quinzena_inicio, week);

export type AgendaBase = {
  frequencia: string;
  visitWeek: number | null;
  visitFortnight: 1 | 2 | null;
  quinzenaInicio: string | null;
};

/** 4. What suggestions of a better schedule begin from. */
export function agendaBaseDoCliente({ frequencia_atendimento, quinzena_inicio }: Agenda): AgendaBase {
  const frequencia = normalizarFrequencia(frequencia_atendimento);
  const week = leadingNumber(quinzena_inicio || '1') ?? 1;
  const isSecond = quinzena_inicio === 'segunda' || quinzena_inicio === '2';
  return {
    frequencia,
    visitWeek: frequencia === 'mensal' ? (week >= 1 && week <= 4 ? week : 1) : null,
    visitFortnight: frequencia === 'quinzenal' ? (isSecond ? 2 : 1) : null,
    quinzenaInicio: quinzena_inicio ?? null,
  };
}

/** 5. The short code in the "Freq" column of lists. */
export function frequenciaSigla({ frequencia_atendimento, quinzena_inicio }: Agenda): string {
  const frequencia = (frequencia_atendimento ?? '').trim().toLowerCase();
  if (frequencia === '') return '-';
  if (frequencia === 'semanal') return 'S';
  if (frequencia === '21_dias') return '21d';
  if (frequencia === 'quinzenal') return quinzena_inicio === 'segunda' ? 'Q2' : 'Q1';
  if (frequencia === 'mensal')
    return `M${['2', '3', '4'].includes(quinzena_inicio ?? '') ? quinzena_inicio : 1}`;
  return everyWeek.includes(frequencia) ? 'MS' : frequencia.slice(0, 2).toUpperCase();
}

/** The days of a plan; there is no Sunday among them. Customers keep `codigo`, plans keep `value`. */
export const diasRoteiro = [
  { value: 'segunda', label: 'Segunda', short: 'Seg', codigo: 'seg' },
  { value: 'terca', label: 'Terça', short: 'Ter', codigo: 'ter' },
  { value: 'quarta', label: 'Quarta', short: 'Qua', codigo: 'qua' },
  { value: 'quinta', label: 'Quinta', short: 'Qui', codigo: 'qui' },
  { value: 'sexta', label: 'Sexta', short: 'Sex', codigo: 'sex' },
  { value: 'sabado', label: 'Sábado', short: 'Sab', codigo: 'sab' },
] as const;

export type DiaRoteiro = (typeof diasRoteiro)[number]['value'];

export const diaRoteiroParaCodigo = Object.fromEntries(
  diasRoteiro.map(({ value, codigo }) => [value, codigo]),
) as Record<DiaRoteiro, (typeof diasRoteiro)[number]['codigo']>;

/** Codes without a day in a plan, such as "dom", are left out. */
export const codigosParaDiasRoteiro = (codes: readonly string[] | null | undefined): DiaRoteiro[] =>
  (codes ?? []).flatMap((code) => diasRoteiro.find(({ codigo }) => codigo === code)?.value ?? []);

/** The code that a date's weekday has in `dias_atendimento`. */
export const codigoDoDia = (date: Date) => serviceDays.find(({ weekday }) => weekday === date.getDay())!.code;

/** What the dialog of a customer's schedule offers. */
export const diasAtendimentoOpcoes = diasRoteiro.map(({ codigo, label }) => ({ value: codigo, label }));

export const frequenciaOpcoes = [
  { value: 'semanal', label: 'Semanal' },
  { value: 'multisemanal', label: 'Multisemanal' },
  { value: 'quinzenal', label: 'Quinzenal' },
  { value: '21_dias', label: '21 Dias' },
  { value: 'mensal', label: 'Mensal' },
];

type Inicio = { label: string; options: readonly { value: string; label: string }[] };

const quinzenas: Inicio = {
  label: 'Quinzena de Início',
  options: [
    { value: 'primeira', label: 'Primeira' },
    { value: 'segunda', label: 'Segunda' },
  ],
};
const semanas: Inicio = {
  label: 'Semana de Início',
  options: ['1', '2', '3', '4'].map((week) => ({ value: week, label: `Semana ${week}` })),
};

/** Null for frequencies that have no start. */
export function inicioDaFrequencia(frequencia: string | null): Inicio | null {
  const clean = frequencia?.toLowerCase();
  if (clean === 'quinzenal') return quinzenas;
  return clean === 'mensal' || clean === '21_dias' ? semanas : null;
}
