/**
 * Describes the ABC analysis as it is stored, with each item carrying its class and `summary` the
 * totals of each class.
 */
export type AbcClass = 'A' | 'B' | 'C';

export type AbcItem = {
  id: string;
  codigo: string;
  nome: string;
  valorTotal: number;
  percentual: number;
  percentualAcumulado: number;
  classe: AbcClass;
};

type ClassTotals = { count: number; total: number; percentual: number; percentualItens: number };

export type AbcPayload = {
  /** Best first. */
  items: AbcItem[];
  summary: { classeA: ClassTotals; classeB: ClassTotals; classeC: ClassTotals };
  totalGeral: number;
  totalItens: number;
};

/**
 * `key` is the field of `summary` that belongs to the class, so both must be renamed together.
 */
export const abcClasses = [
  { id: 'A', key: 'classeA', tone: 'success' },
  { id: 'B', key: 'classeB', tone: 'warning' },
  { id: 'C', key: 'classeC', tone: 'danger' },
] as const;
