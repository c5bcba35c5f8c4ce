import type { ProductUnit } from './market';

/** What was settled when the order was sent: today's prices, ceilings and offers don't judge it again. */
type AgreedTerms = Pick<
  OrderFormItem,
  'quantity' | 'price' | 'discountPercent' | 'unidadeId' | 'comboGrupoId'
> & {
  /** What the line has cost the budget; unknown when that could not be read. */
  flexCost: number | null;
  /** No table of the order has made the price: it is the portal's, or came with an import. */
  hasOwnPrice?: boolean;
};

/**
 * One line of the order form. `price` and `precoReferencia` are of one sale unit and in whole cents, `basePrice` and
 * `originalBasePrice` of one base unit and exact.
 */
export type OrderFormItem = {
  id: string;
  /** Empty for the gift of a campaign whose product is not in the catalog. */
  productId: string;
  productName: string;
  productCode: string;
  quantity: number;
  price: number;
  basePrice: number;
  /** The product's own base price, to price the line anew for another table. */
  originalBasePrice: number;
  discountPercent: number;
  maxDiscount: number;
  /** The ceiling that holds where the salesperson has none for the product. */
  productMaxDiscount?: number;
  finalValue: number;
  unidadeId?: string;
  unidadeCodigo?: string;
  fatorConversao?: number;
  availableUnits?: readonly ProductUnit[];
  /** In base units. */
  estoqueDisponivel?: number;
  grupoId?: string | null;
  volumeDiscountPercent?: number;
  volumePolicyName?: string;
  /** Typed before the volume discount took its place. */
  replacedDiscount?: number;
  precoReferencia?: number;
  percentualFlexibilidade?: number;
  quantidadeSugerida?: number;
  suggestionRunId?: string;
  comboId?: string;
  /** The combo had lost these goods before the order was stored: they cost FLEX as any others do. */
  isOutsideKit?: boolean;
  comboCodigo?: string;
  comboOrigem?: string;
  comboQuantidade?: number;
  comboBaseQuantity?: number;
  comboGrupoId?: string;
  comboGrupoNome?: string;
  /** The combo group names its own price for the product, whatever the table says. */
  hasComboPrice?: boolean;
  comboMixBonusId?: string;
  comboMixBonusNome?: string;
  campanhaId?: number;
  campanhaOperacao?: string;
  isBonificado?: boolean;
  /** Of a stored order that was sent, not of a draft. */
  agreed?: AgreedTerms;
  /** A stored bonus line that names no combo: orders from before don't say whether one gave it. */
  hasUnknownOrigin?: boolean;
  /** The price table or the surcharge was not read yet when the line was priced. */
  awaitsPrice?: boolean;
};
