/*
 * Turns the tests of `orderChecks` into short texts for the screen. `firstObstacle` tries the
 * header and then the lines, and stops at the first test that fails, so the order of the `if`s is
 * the order in which the user is led through the mending. `lineProblems` takes the line lists
 * directly and gives one reason per line id.
 */
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import type { OrderTab } from '../events';
import type { OrderFormItem } from '../orderLine';
import { linesOverSellerCeiling, linesOverStateCeiling, linesWithoutPrice, redLines } from './lineChecks';
import { orderChecks } from './orderChecks';
import { orderTotals } from './totals';

/** What stops the order first, in a few words, and the tab on which it is mended. */
export type Obstacle = { text: string; tab: OrderTab };

const MOST_NAMED = 2;

/**
 * Names lines by product code, or by product name where the code is empty. Five lines give "A, B e
 * mais 3"; two give just "A, B".
 */
function named(lines: readonly OrderFormItem[]): string {
  const codes = lines.slice(0, MOST_NAMED).map((line) => line.productCode || line.productName);
  return codes.join(', ') + (lines.length > MOST_NAMED ? ` e mais ${lines.length - MOST_NAMED}` : '');
}

const missing = (amount: number, reason: string) => `Faltam ${formatMoney(amount)} para ${reason}`;

/**
 * Covers the same conditions as `isSaveBlocked`, so a test added to one belongs in the other, or a
 * blocked order would show no reason.
 */
export const firstObstacle = perDraft((draft): Obstacle | null => {
  const header = headerObstacle(draft);
  if (header) return { text: header, tab: 'capa' };
  const lines = linesObstacle(draft);
  return lines ? { text: lines, tab: 'itens' } : null;
});

function headerObstacle(draft: OrderDraft): string | null {
  const checks = orderChecks(draft);
  if (checks.typingBlocked) return 'Digitação de pedidos bloqueada';
  // Has to precede the next test, because `defaulterBlocked` is true for a blocked customer as
  // well.
  if (checks.customerBlocked) return 'Cliente bloqueado';
  if (checks.defaulterBlocked) return 'Cliente com boletos vencidos';
  // Stands before the missing fields: with no advance condition on offer, asking for a payment
  // condition would lead nowhere.
  if (checks.noAdvanceCondition) return 'Sem condição antecipada nesta tabela';
  if (checks.missingHeaderFields.length > 0) return `Falta: ${checks.missingHeaderFields.join(', ')}`;
  if (checks.sellerMissing) return 'Falta: Vendedor responsável';
  if (!draft.deliveryDate) return 'Falta: Data de Entrega';
  if (checks.conditionNotAllowed) return 'Escolha uma condição antecipada';
  if (checks.positionMissing) return 'Localização ainda não capturada';
  return null;
}

function linesObstacle(draft: OrderDraft): string | null {
  const checks = orderChecks(draft);
  const { orderTotal } = orderTotals(draft);
  if (draft.items.length === 0) return 'Adicione produtos ao pedido';
  if (linesWithoutPrice(draft).length > 0) return `Sem preço: ${named(linesWithoutPrice(draft))}`;
  if (checks.rulesUnread) return `Não carregado: ${draft.market.unreadPriceRules.join(', ')}`;
  if (checks.rulesLoading) return 'Carregando regras comerciais…';
  if (checks.overSellerCeiling) {
    return `Acima do desconto máximo: ${named(linesOverSellerCeiling(draft).map(({ line }) => line))}`;
  }
  if (checks.overStateCeiling) {
    return `Acima do limite por UF: ${named(linesOverStateCeiling(draft).map(({ line }) => line))}`;
  }
  if (checks.approvalDisabled) return `Abaixo da política comercial: ${named(redLines(draft))}`;
  if (checks.belowMinimumOrder) {
    // The amount still lacking: a minimum of 100 and a total of 80 give 20.
    return missing(toNumber(draft.market.company?.valor_minimo_pedido) - orderTotal, 'o pedido mínimo');
  }
  if (checks.belowConditionMinimum) {
    return missing(checks.conditionMinimumValue - orderTotal, 'o mínimo da condição');
  }
  if (checks.belowMinimumInstalment) {
    return `Parcela de ${formatMoney(checks.instalmentValue)} abaixo do mínimo`;
  }
  return checks.flexInsufficient ? 'Saldo FLEX insuficiente' : null;
}

/** Beside each line that keeps the order from being sent, the reason. */
export const lineProblems = perDraft((draft): ReadonlyMap<string, string> => {
  // A later `set` replaces an earlier one for the same line, so the weakest reason is written
  // first: commercial policy, state ceiling, seller ceiling, and last the missing price.
  const problems = new Map<string, string>();
  if (orderChecks(draft).approvalDisabled) {
    for (const line of redLines(draft)) problems.set(line.id, 'Preço abaixo da política comercial');
  }
  for (const { line, reduction, ceiling } of [
    ...linesOverStateCeiling(draft),
    ...linesOverSellerCeiling(draft),
  ]) {
    problems.set(line.id, `Desconto de ${formatNumber(reduction, 1)}% (máx: ${formatNumber(ceiling, 1)}%)`);
  }
  for (const line of linesWithoutPrice(draft)) {
    problems.set(line.id, line.awaitsPrice ? 'Buscando preço…' : 'Sem preço na tabela selecionada');
  }
  return problems;
});
