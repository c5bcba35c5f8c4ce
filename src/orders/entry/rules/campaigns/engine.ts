/*
 * Works out which gifts a set of order lines earns from the commercial campaigns. Lines that are
 * gifts themselves are set aside first; then each campaign is tested on its own, and the first
 * condition that fails drops it. What passes goes through the quantity formula, and a positive
 * result becomes a gift, in the order of the campaigns. Nothing in the order is changed here:
 * `followCampaigns` turns the result into lines. The only state kept between calls is the cache of
 * purchase codes.
 */
import type { Campaign } from '@/catalog/campaigns/rules/campaign';
import { roundTo } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import { quantityOf } from '../lineKinds';

export type CampanhaInputLine = { productCode: string; quantity: number; campanhaId?: number | null };

/**
 * `campanhaId` is what ties a gift to its line in the order, so a campaign yields one entry at
 * most.
 */
export type CampanhaBonusLine = {
  campanhaId: number;
  productCode: string;
  quantity: number;
  price: number;
  operacao: string;
};

type StoredCampaign = Campaign & { id: number };

const isEmptyList = (list: string | null | undefined): list is null | undefined | '' | '0' =>
  !list || list === '0';
const entriesOf = (list: string) => new Set(list.split(',').map((entry) => entry.trim()));

/**
 * An empty list contains nobody. Where it should mean "no restriction", the caller has to ask
 * `isEmptyList` first.
 */
export const isInCommaList = (code: string, list: string | null | undefined) =>
  !isEmptyList(list) && entriesOf(list).has(code.trim());

/** Long lists are taken apart once, not at every key that is typed into an order. */
const purchaseCodes = new WeakMap<StoredCampaign, ReadonlySet<string>>();

/**
 * Cached by the campaign object itself: one whose list is changed in place keeps its old codes.
 * Without a list no line counts, and the campaign gives nothing.
 */
function purchaseCodesOf(campaign: StoredCampaign): ReadonlySet<string> {
  let codes = purchaseCodes.get(campaign);
  if (!codes) {
    const list = campaign.cd_produto_compra;
    codes = isEmptyList(list) ? new Set() : entriesOf(list);
    purchaseCodes.set(campaign, codes);
  }
  return codes;
}

const PROPORTIONAL = 1;
const MULTIPLE = 2;
const FIXED = 3;

/** Without the last binary digits: 0.6 kg hold 0.2 kg three times. */
const wholeUnits = (quantity: number) => Math.floor(roundTo(quantity, 9));

/**
 * With 3 given for 10 and 25 bought: in proportion 7 (7.5 cut down), by multiples 2 × 3 = 6, fixed
 * 3.
 */
export function calcCampanhaBonusQty(bought: number, compra: number, ganha: number, opcao: number): number {
  if (!(compra > 0)) return 0;
  switch (opcao) {
    case PROPORTIONAL:
      // Multiplied first: 1 / 49 × 49 stays just below 1 and would cost the customer his gift.
      return wholeUnits((ganha * bought) / compra);
    case MULTIPLE:
      return wholeUnits(bought / compra) * ganha;
    case FIXED:
      return bought >= compra ? ganha : 0;
    default:
      return 0;
  }
}

/** The gifts that an order earns, one for each campaign whose conditions it meets. */
export function applyCampanhasComerciais(
  campaigns: readonly StoredCampaign[],
  lines: readonly CampanhaInputLine[],
  uf: string | null | undefined,
  sellerCode: string | null | undefined,
  orderValue: number,
): CampanhaBonusLine[] {
  const purchase = lines.filter((line) => !line.campanhaId);
  if (purchase.length === 0) return [];
  const sold = (code: string) => purchase.filter((line) => line.productCode === code);

  return campaigns.flatMap((campaign) => {
    if (campaign.sg_uf && !(uf && isInCommaList(uf, campaign.sg_uf))) return [];
    // Unlike the state, an unknown salesperson doesn't rule the campaign out.
    if (
      !isEmptyList(campaign.cd_vendedores) &&
      sellerCode &&
      !isInCommaList(sellerCode, campaign.cd_vendedores)
    ) {
      return [];
    }
    if (orderValue < toNumber(campaign.vl_minimo_pedido)) return [];

    const codes = purchaseCodesOf(campaign);
    const counting = purchase.filter((line) => codes.has(line.productCode.trim()));
    const bought = quantityOf(counting);
    if (bought < toNumber(campaign.qt_produto_compra) || bought < toNumber(campaign.qt_minima)) return [];

    const minimum = toNumber(campaign.qt_produto_minimo);
    if (
      !isEmptyList(campaign.cd_produto_minimo) &&
      quantityOf(sold(campaign.cd_produto_minimo.trim())) < minimum
    ) {
      return [];
    }
    // Different products, not lines, and only those with more than one unit: A 5 and B 1 make a
    // variety of 1.
    const variety = new Set(counting.filter((line) => line.quantity > 1).map((line) => line.productCode))
      .size;
    if (variety < toNumber(campaign.nr_produtos_minimo)) return [];
    if (!isEmptyList(campaign.cd_produtos_minimos)) {
      const required = [...entriesOf(campaign.cd_produtos_minimos)];
      const isThere = (code: string) => {
        const line = sold(code)[0];
        return !!line && line.quantity >= minimum;
      };
      if (!required.every(isThere)) return [];
    }

    const quantity = calcCampanhaBonusQty(
      bought,
      toNumber(campaign.qt_produto_compra),
      toNumber(campaign.qt_produto_ganha),
      toNumber(campaign.id_opcao_qtd),
    );
    // A gift of zero would still be added to the order as a line.
    if (quantity <= 0) return [];
    return {
      campanhaId: campaign.id,
      productCode: campaign.cd_produto_ganha?.trim() ?? '',
      quantity,
      price: toNumber(campaign.vl_produto_ganha),
      operacao: campaign.operacao ?? '',
    };
  });
}
