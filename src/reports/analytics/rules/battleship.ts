/**
 * Defines the board of customers against periods, with the choices of period and the bands a
 * customer can fall in. A board computed on request arrives as a `SentBoard`, and `boardOf` widens
 * it to the `BattleshipPayload` that the stored one already has, so the rest of the code knows a
 * single shape. `isStored` decides which of the two ways is taken.
 */
export type PositivacaoStatus = (typeof positivacaoStatusBands)[number]['id'];

type Cell = { hasHit: boolean; pedidos: number; valor: number };

export type BattleshipClient = {
  cliente_id: string;
  nome: string;
  codigo: string;
  status: PositivacaoStatus;
  hitRate: number;
  /** One for each period, in the same order. */
  cells: Cell[];
};

export type BattleshipPayload = {
  clients: BattleshipClient[];
  periods: { start: string; end: string; label: string }[];
};

/** How a board travels: each customer as a list, with orders and value under the places of the periods that have any. */
export type SentBoard = Pick<BattleshipPayload, 'periods'> & {
  clients: [
    id: string,
    nome: string,
    codigo: string,
    status: PositivacaoStatus,
    hitRate: number,
    hits: Record<string, [pedidos: number, valor: number]>,
  ][];
};

export const boardOf = ({ periods, clients }: SentBoard): BattleshipPayload => ({
  periods,
  clients: clients.map(([cliente_id, nome, codigo, status, hitRate, hits]) => ({
    cliente_id,
    nome,
    codigo,
    status,
    hitRate,
    cells: periods.map((_period, place) => {
      // The keys of `hits` are places in `periods`. With three periods, `{ "1": [2, 500] }` gives
      // an empty cell, one with 2 orders worth 500, and another empty cell.
      const [pedidos, valor] = hits[place] ?? [0, 0];
      // The presence of the key makes the hit, not the value, so a period with orders worth 0
      // still counts.
      return { hasHit: place in hits, pedidos, valor };
    }),
  })),
});

/** States without a customer may be missing. */
export type StatusCounts = Partial<Record<PositivacaoStatus, number>>;

export function countByStatus({ clients }: BattleshipPayload): StatusCounts {
  const counts: StatusCounts = {};
  // A state enters the object with its first customer: `bom`, `bom`, `perdido` gives `{ bom: 2,
  // perdido: 1 }`. Readers must take a missing state as 0.
  for (const { status } of clients) counts[status] = (counts[status] ?? 0) + 1;
  return counts;
}

/**
 * The ranges are only text to show. A customer's status arrives with the board, so changing a
 * range here moves nobody. `as const` keeps the ids literal, and `PositivacaoStatus` is made of
 * them.
 */
export const positivacaoStatusBands = [
  { id: 'excelente', label: 'Excelente', range: '≥90%', description: '≥90% positivação', tone: 'success' },
  { id: 'bom', label: 'Bom', range: '70-89%', description: '70-89% positivação', tone: 'info' },
  { id: 'atencao', label: 'Atenção', range: '40-69%', description: '40-69% positivação', tone: 'warning' },
  { id: 'critico', label: 'Crítico', range: '1-39%', description: '1-39% positivação', tone: 'orange' },
  { id: 'perdido', label: 'Perdido', range: '0%', description: '0% positivação', tone: 'danger' },
] as const;

export type Granularity = 'semana' | 'mes';

/** How many weeks or months each choice has. */
export const battleshipPeriodOptions = [
  { value: '4_semanas', label: 'Últimas 4 semanas', semana: 4, mes: 1 },
  { value: '8_semanas', label: 'Últimas 8 semanas', semana: 8, mes: 2 },
  { value: '12_semanas', label: 'Últimas 12 semanas', semana: 12, mes: 3 },
  { value: '3_meses', label: 'Últimos 3 meses', semana: 13, mes: 3 },
  { value: '6_meses', label: 'Últimos 6 meses', semana: 26, mes: 6 },
] as const;

export type BattleshipPeriod = (typeof battleshipPeriodOptions)[number]['value'];

/**
 * `isStored` depends on this: another value sends readers to the snapshot for a different grid, so
 * it has to match what is made each night.
 */
export const USUAL_PERIOD: BattleshipPeriod = '8_semanas';

/** Whether the board is made each night. */
export const isStored = (period: BattleshipPeriod, granularity: Granularity) =>
  period === USUAL_PERIOD && granularity === 'semana';

/**
 * Goes by the ending of the value: `3_meses` gives `mes`, `12_semanas` gives `semana`. A new
 * option needs one of these endings.
 */
export const usualGranularity = (period: BattleshipPeriod): Granularity =>
  period.endsWith('_meses') ? 'mes' : 'semana';
