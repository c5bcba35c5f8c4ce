/*
 * Works out why an order is held and which of its lines account for that, from the order, its
 * lines and the current settings, without reading or writing anything itself. `approvalSettingsOf`
 * first fills the gaps in the stored settings; `holdReasonOf` then picks a single reason. The
 * reduced lines rest on a chain: `priceCutOf` feeds the colour, and the colour decides what
 * `flexedLinesOf` keeps, on which the 'flex' reason depends in turn.
 */
import { getFlexColor } from '@/orders/entry/rules/formulas/flexColor';
import { roundAsErp } from '@/orders/entry/rules/formulas/roundAsErp';
import { formatPercentPoint } from '@/shared/numbers';
import { matchesSearch } from '@/shared/text';

export type HeldLine = {
  id: string;
  quantidade: number;
  preco_unitario: number;
  preco_referencia: number | null;
  /**
   * May lag behind the prices; `priceCutOf` takes the larger of this and what they give.
   */
  percentual_flexibilidade: number | null;
  percentual_desconto: number | null;
  valor_total: number | null;
  is_bonificado: boolean | null;
  produto: { id: string; nome: string; codigo: string } | null;
};

export type HeldOrder = {
  id: string;
  numero: string;
  data_pedido: string;
  data_entrega: string | null;
  updated_at: string;
  valor_total: number;
  valor_bonificacao?: number | null;
  observacoes: string | null;
  /** Why it waits, in the backend's words. */
  motivos_espera: string[] | null;
  cliente: {
    id: string;
    razao_social: string | null;
    nome_fantasia: string | null;
    codigo: string | null;
  } | null;
  vendedor: { id: string; nome: string | null } | null;
};

/** The company's settings as far as they hold orders back. */
export type ApprovalSettings = {
  limite_flexibilidade_preco: number;
  valor_maximo_bonificacao_sem_aprovacao: number;
  controle_bonificacao_ativo: boolean;
  aprovacao_pedido_com_observacao: boolean;
};

type StoredSettings = { [Key in keyof ApprovalSettings]?: ApprovalSettings[Key] | null } | null | undefined;

/**
 * `??` fills in only for null and undefined, so a stored limit of 0 stays 0 and does not become
 * 10.
 */
export const approvalSettingsOf = (stored: StoredSettings): ApprovalSettings => ({
  limite_flexibilidade_preco: stored?.limite_flexibilidade_preco ?? 10,
  valor_maximo_bonificacao_sem_aprovacao: stored?.valor_maximo_bonificacao_sem_aprovacao ?? 0,
  controle_bonificacao_ativo: stored?.controle_bonificacao_ativo ?? false,
  aprovacao_pedido_com_observacao: stored?.aprovacao_pedido_com_observacao ?? false,
});

/** What is shown besides the reasons: `outro` where nothing of the lines explains them. */
export type HoldReason = 'bonus' | 'observacao' | 'flex' | 'outro';

export const bonusLinesOf = (lines: readonly HeldLine[]) =>
  lines.filter(({ is_bonificado }) => is_bonificado);

export const bonusTotalOf = (lines: readonly HeldLine[]) =>
  bonusLinesOf(lines).reduce((sum, { valor_total }) => sum + (valor_total ?? 0), 0);

/** Not stored with the order: worked out from today's settings. */
export function holdReasonOf(
  order: HeldOrder,
  lines: readonly HeldLine[],
  settings: ApprovalSettings,
): HoldReason {
  // Strictly above: gifts worth exactly the limit pass. With the default limit of 0, any positive
  // total is over.
  const isOverBonus =
    settings.controle_bonificacao_ativo &&
    bonusLinesOf(lines).length > 0 &&
    bonusTotalOf(lines) > settings.valor_maximo_bonificacao_sem_aprovacao;
  // The order of these checks is the rank of the reasons: an order with both too much in gifts and
  // remarks to look at is shown as 'bonus'.
  if (isOverBonus) return 'bonus';
  if (settings.aprovacao_pedido_com_observacao && order.observacoes?.trim()) return 'observacao';
  const isFlexed = flexedLinesOf(lines, settings.limite_flexibilidade_preco).length > 0;
  // 'outro' needs stated reasons and no reduced line; an order with neither still gets 'flex'.
  return isFlexed || !order.motivos_espera?.length ? 'flex' : 'outro';
}

/** What was taken off the price itself, told or not: the reference may have risen since the order was typed. */
export const priceCutOf = ({ percentual_flexibilidade, preco_unitario, preco_referencia }: HeldLine) => {
  // 30 sold against 40 gives 25. A price above the reference gives a negative figure, which loses
  // to a stored 0. A reference of null or 0 counts as no cut, as it would spoil the division.
  const below = preco_referencia ? (1 - preco_unitario / preco_referencia) * 100 : 0;
  return Math.max(percentual_flexibilidade ?? 0, roundAsErp(below));
};

/**
 * Added, not compounded: 8 and 4 make 12.
 */
export const reductionOf = (line: HeldLine) => priceCutOf(line) + (line.percentual_desconto ?? 0);

export const flexColorOf = (line: HeldLine, limit: number) =>
  getFlexColor(priceCutOf(line), limit, line.percentual_desconto ?? 0);

/**
 * Gifts are left to `bonusLinesOf`, whatever their price.
 */
export const flexedLinesOf = (lines: readonly HeldLine[], limit: number) =>
  lines.filter((line) => !line.is_bonificado && flexColorOf(line, limit) !== 'green');

/** "-5.0%", or a dash when nothing was taken off. */
export const reductionText = (percent: number | null) =>
  percent && percent > 0 ? `-${formatPercentPoint(percent)}` : '-';

/**
 * `satisfies` demands words for each reason yet keeps the literal types, so the title is known to
 * be a string once 'outro' is excluded.
 */
export const holdReasonWords = {
  observacao: {
    title: 'Pedido com Observação',
    approving: 'que contém observações.',
    placeholder: 'Ex: Observação revisada e autorizada...',
  },
  bonus: {
    title: 'Itens de Bonificação',
    approving: 'por exceder o limite de bonificação.',
    placeholder: 'Ex: Bonificação acima do limite autorizada pelo supervisor...',
  },
  flex: {
    title: 'Itens com Preço Flexionado',
    approving: 'com preço flexionado.',
    placeholder: 'Ex: Cliente especial, promoção autorizada...',
  },
  outro: {
    title: null,
    approving: 'que espera por:',
    placeholder: 'Ex: Conferido com o cliente...',
  },
} as const satisfies Record<HoldReason, object>;

export const searchHeldOrders = (orders: readonly HeldOrder[], search: string): HeldOrder[] =>
  orders.filter(({ numero, cliente, vendedor }) =>
    matchesSearch(
      [numero, cliente?.razao_social, cliente?.nome_fantasia, cliente?.codigo, vendedor?.nome],
      search,
    ),
  );
