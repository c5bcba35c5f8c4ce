/*
 * Derives what the order detail displays from stored fields: readable distances and payment terms,
 * line totals with taxes, and map links. The functions are independent of each other and keep no
 * state; missing data comes back as an empty text, an absent map entry or null.
 */
import { lineTaxes, type ProductTax, storedTaxes } from '@/orders/entry/rules/formulas/taxes';
import type { StoredLine } from '@/orders/entry/rules/opening/storedOrder';
import { formatKm } from '@/shared/geo';
import { roundToCents } from '@/shared/money';
import type { PedidoListRow } from '../../list/rules/orderRow';

/** "400 m", "2.5 km" */
export const formatDistance = (kilometres: number) =>
  kilometres < 1 ? `${Math.round(kilometres * 1000)} m` : formatKm(Math.round(kilometres * 10) / 10);

export type PaymentTerms = { codigo: string | null; descricao: string | null };

/**
 * An empty description would leave "28 -", so the trailing dash is cut off and "28" remains.
 */
export const conditionText = ({ codigo, descricao }: PaymentTerms) =>
  codigo ? `${codigo} - ${descricao ?? ''}`.trim().replace(/-\s*$/, '').trim() : (descricao ?? '');

/** Totals with ST and IPI of the lines that carry any, by line. */
export function totalsWithTaxes(
  lines: readonly StoredLine[],
  taxes: ReadonlyMap<string, ProductTax>,
  paysST: boolean,
): Map<string, number> {
  const totals = new Map<string, number>();
  for (const line of lines) {
    if (line.is_bonificado) continue;
    // The amounts from the current rates are handed to storedTaxes together with the line, and its
    // answer is what gets added.
    const byRates = lineTaxes(line.valor_total, taxes.get(line.produto_codigo), paysST);
    const { st, ipi } = storedTaxes(line, byRates);
    // A line without ST and IPI gets no entry, so readers of the map must expect gaps.
    if (st + ipi > 0) totals.set(line.id, roundToCents(line.valor_total + st + ipi));
  }
  return totals;
}

const MAPS = 'https://www.google.com/maps';

/** Links that show where an order was taken, and the way from there to the customer. */
export function mapLinks(order: PedidoListRow) {
  const { latitude, longitude, cliente_latitude, cliente_longitude, cliente_endereco } = order;
  if (!latitude || !longitude) return null;
  const here = `${latitude},${longitude}`;
  const hasCustomerPosition = Boolean(cliente_latitude && cliente_longitude);
  // Encoding keeps commas, slashes and ampersands of an address inside one path segment.
  const goal = hasCustomerPosition
    ? `${cliente_latitude},${cliente_longitude}`
    : cliente_endereco && encodeURIComponent(cliente_endereco);
  return { position: `${MAPS}?q=${here}`, route: goal ? `${MAPS}/dir/${here}/${goal}` : null };
}
