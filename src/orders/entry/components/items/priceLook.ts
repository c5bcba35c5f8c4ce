/*
 * Turns a line's price and the flex limit into what the screen needs to judge it: colour, icon
 * with tone, reference price and an explaining text. getFlexColor picks the colour, which then
 * selects both mark and text.
 */
import { IconAlertTriangle, IconCheck, IconHandStop } from '@tabler/icons-react';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import { getFlexColor } from '../../rules/formulas/flexColor';
import type { OrderFormItem } from '../../rules/orderLine';

const PRICE_MARKS = {
  green: { icon: IconCheck, tone: 'success' },
  yellow: { icon: IconAlertTriangle, tone: 'warning' },
  red: { icon: IconHandStop, tone: 'danger' },
} as const;

/** How the price stands to the commercial policy. */
export function priceLook(item: OrderFormItem, limit: number) {
  // Without a reference the price stands in for itself, so isBelow stays false: a price of 12 is
  // compared with 12.
  const reference = item.precoReferencia || item.price;
  const flex = item.percentualFlexibilidade ?? 0;
  const color = getFlexColor(flex, limit, item.discountPercent);
  const below = `Preço ${formatPercentPoint(flex)} abaixo do referencial.`;
  const texts = {
    green: 'Preço dentro da política comercial',
    yellow: `${below} Permitido, mas reduz margem.`,
    red: `${below} Requer aprovação do coordenador.`,
  };
  return {
    color,
    reference,
    isBelow: reference > 0 && item.price < reference,
    mark: PRICE_MARKS[color],
    title: texts[color] + (reference > 0 ? `\nReferência: ${formatMoney(reference)}` : ''),
  };
}
