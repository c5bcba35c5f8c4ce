import { formatMoney } from './money';
import { toNumber } from './toNumber';

/** What counts in sums of orders that the app makes itself; the backend's own stand in its schema, under the same names. */

export const CANCELLED = '(cancelled,cancelado)';
/** Drafts and cancelled orders are no sales. */
export const NOT_SOLD = '(cancelled,cancelado,draft,rascunho)';

type Valued = { valor_total: number | null; valor_bonificacao?: number | null };

/** What an order brings in: goods given away count for nothing. */
export const orderNetValue = ({ valor_total, valor_bonificacao }: Valued) =>
  Math.max(0, toNumber(valor_total) - toNumber(valor_bonificacao));

/** Beside the full value of an order, so that nobody misses what other lists leave out. */
export const bonusNote = ({ valor_bonificacao }: Pick<Valued, 'valor_bonificacao'>) =>
  toNumber(valor_bonificacao) > 0 ? `com ${formatMoney(toNumber(valor_bonificacao))} de bonificação` : null;

/** A line of three boxes of 24 holds 72 pieces. */
export const piecesOf = (line: { quantidade?: unknown; fator_conversao?: unknown }) =>
  toNumber(line.quantidade) * (toNumber(line.fator_conversao) || 1);
