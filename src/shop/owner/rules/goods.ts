import type { Row } from '@/backend/types';
import { joinFilled } from '@/shared/text';
import {
  findMarkupRule,
  type MarkupRule,
  markupBasePrice,
  markupPrice,
  type PricedGood,
  shopPrice,
} from '../../rules/markup';
import { type Campaign, discountedPrice, lojaCampaignDiscount } from '../../rules/promotions';

/** A product of the company that supplies the shop, as its customers may know it. */
export type CatalogProduct = {
  id: string;
  codigo: string | null;
  nome: string;
  unidade: string | null;
  categoria: string | null;
  grupo_id: string | null;
  preco_base: number | null;
  estoque_disponivel: number | null;
  imagem_url: string | null;
};
export type Offer = Row<'vitrine_produtos'>;
export type ExternalGood = Row<'vitrine_produtos_externos'> & { vitrine_categorias: { nome: string } | null };

export const offeredGood = (offer: Offer, product: CatalogProduct | undefined): PricedGood => ({
  tipo: 'interno',
  preco_venda: offer.preco_venda,
  preco_base_distribuidor: offer.preco_base_distribuidor,
  preco_base: product?.preco_base ?? null,
  categoria: product?.categoria ?? null,
  grupo_id: product?.grupo_id ?? null,
});

export const externalGood = (row: ExternalGood): PricedGood => ({ ...row, tipo: 'externo' });

/** What the prices in the shop follow at the moment: both lists in their order, without what is switched off. */
export type Pricing = { rules: readonly MarkupRule[]; campaigns: readonly Campaign[] };

/** What shoppers pay for it today, and why that is not the price typed by the owner. */
export function chargedPrice(
  { rules, campaigns }: Pricing,
  { id, good, category }: { id: string; good: PricedGood; category: string | null },
) {
  const price = shopPrice(rules, good);
  const discount = lojaCampaignDiscount(campaigns, id, category);
  return {
    price: price === null ? null : discountedPrice(price, discount),
    reason: joinFilled(
      [price !== good.preco_venda && 'markup', discount > 0 && `campanha -${discount}%`],
      ', ',
    ),
  };
}

/** At the shop's usual margin; none for what has no price at its supplier. */
export const offerPrice = (cost: number | null, margin: number | null) =>
  cost ? markupPrice(cost, { markup_percentual: margin ?? 30 }) : null;

function newPriceOf(rules: readonly MarkupRule[], good: PricedGood) {
  const rule = findMarkupRule(rules, good);
  const base = markupBasePrice(good);
  if (!rule || base === null) return null;
  const price = markupPrice(base, rule);
  return price === good.preco_venda ? null : { price, base };
}

/** The offers whose stored price is not the one that the rules give them. */
export const repricedOffers = (
  rules: readonly MarkupRule[],
  offers: readonly Offer[],
  products: ReadonlyMap<string, CatalogProduct>,
) =>
  offers.flatMap((offer) => {
    const product = products.get(offer.produto_id);
    const change = product && newPriceOf(rules, offeredGood(offer, product));
    return change ? [{ id: offer.id, preco_venda: change.price, preco_base_distribuidor: change.base }] : [];
  });

/**
 * The same for what comes from other suppliers. Without a cost the stored price is what the margin is put on: were it
 * overwritten, each run would raise it once more.
 */
export const repricedExternalGoods = (rules: readonly MarkupRule[], goods: readonly ExternalGood[]) =>
  goods.flatMap((row) => {
    const change = row.preco_custo ? newPriceOf(rules, externalGood(row)) : null;
    return change ? [{ id: row.id, preco_venda: change.price }] : [];
  });
