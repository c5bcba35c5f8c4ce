/*
 * Reads and writes the goods of a shop: the company's products that it offers, and external
 * products of its own. The fetch functions at the top are shared by the queries and by the
 * repricing, so both work on the same rows. An offer holds only the id of its product, so name,
 * category and base price have to be joined from the catalogue. Prices come from the active markup
 * rules in their order, either worked out on reading or, when the owner applies the markup,
 * written into the rows.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { fetchWithin } from '@/shared/chunks';
import { compareTexts } from '@/shared/text';
import { activeInOrder, shopPrice } from '../../rules/markup';
import { isRunning } from '../../rules/promotions';
import {
  type CatalogProduct,
  type ExternalGood,
  externalGood,
  type Offer,
  offeredGood,
  offerPrice,
  type Pricing,
  repricedExternalGoods,
  repricedOffers,
} from '../rules/goods';
import { fetchCampaigns, fetchMarkupRules, type MarkupRuleRow } from './promotions';
import type { Vitrine } from './vitrine';

/**
 * With null, all active products are read. With ids, those products are read whether active or
 * not, so an offer can still find the name of a product that has since been switched off. The id
 * as second order settles ties between equal names.
 */
const fetchCatalog = (ids: readonly string[] | null) =>
  fetchWithin(ids, async (part) => {
    const products = supabase
      .from('vitrine_catalogo')
      .select('id, codigo, nome, unidade, categoria, grupo_id, preco_base, estoque_disponivel, imagem_url');
    return dataOrThrow(
      await (part ? products.in('id', part) : products.eq('ativo', true)).order('nome').order('id'),
    ) as CatalogProduct[];
  });

/**
 * Includes offers that are switched off; callers that want only what is on sale filter them.
 */
const fetchOffers = async (vitrineId: string): Promise<Offer[]> =>
  dataOrThrow(await supabase.from('vitrine_produtos').select('*').eq('vitrine_id', vitrineId).order('id'));

const fetchExternalGoods = async (vitrineId: string) =>
  dataOrThrow(
    await supabase
      .from('vitrine_produtos_externos')
      .select('*, vitrine_categorias(nome)')
      .eq('vitrine_id', vitrineId)
      .order('nome')
      .order('id'),
  ) as ExternalGood[];

/**
 * Inactive offers are dropped first, so that their products are not looked up. The map lacks an
 * entry for a product that the catalogue does not return, and callers have to allow for that.
 */
async function fetchOffersWithProducts(vitrineId: string) {
  const offers = (await fetchOffers(vitrineId)).filter(({ ativo }) => ativo);
  const products = await fetchCatalog(offers.map(({ produto_id }) => produto_id));
  return { offers, products: new Map(products.map((product) => [product.id, product])) };
}

/** All that the company has to sell. */
export const useShopCatalog = () =>
  useQuery({
    queryKey: ['vitrine-all-produtos'],
    reads: ['produtos'],
    meta: { keptOnDevice: false },
    queryFn: () => fetchCatalog(null),
  });

/** By which rules can tell the company's products apart. */
export const useProductCategories = () =>
  useQuery({
    queryKey: ['categorias-produtos-internas'],
    reads: ['produtos'],
    queryFn: async () => {
      const rows = dataOrThrow(
        await supabase
          .from('vitrine_catalogo')
          .select('categoria')
          .not('categoria', 'is', null)
          .order('categoria')
          .order('id'),
      );
      // The rows hold one category per product, so the set reduces them to one each and keeps
      // their sorted order. Empty names pass the null filter of the database and are dropped here.
      return [...new Set(rows.flatMap(({ categoria }) => categoria || []))];
    },
  });

export const useOffers = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-produtos', vitrineId],
    reads: ['vitrine_produtos'],
    queryFn: () => fetchOffers(vitrineId),
  });

export const useExternalGoods = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-produtos-externos', vitrineId],
    reads: ['vitrine_produtos_externos', 'vitrine_categorias'],
    queryFn: () => fetchExternalGoods(vitrineId),
  });

export const usePricing = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-precos', vitrineId],
    reads: ['vitrine_regras_markup', 'vitrine_campanhas'],
    // Whether a campaign is running is judged at the moment of reading, so one that starts or ends
    // later shows only after the next read. The arrow function hands isRunning the campaign alone,
    // without the index that filter would add.
    queryFn: async (): Promise<Pricing> => {
      const [rules, campaigns] = await Promise.all([fetchMarkupRules(vitrineId), fetchCampaigns(vitrineId)]);
      return { rules: activeInOrder(rules), campaigns: campaigns.filter((campaign) => isRunning(campaign)) };
    },
  });

export type SoldGood = {
  /**
   * The id of the offer or of the external product, not that of the company's product; tipo tells
   * which of the two it is.
   */
  id: string;
  tipo: 'interno' | 'externo';
  nome: string;
  preco: number;
  categoria: string | null;
};

/** All that is on sale, the company's goods first, at the prices of the shop before campaigns. */
export const useSoldGoods = (vitrineId: string) =>
  useQuery({
    queryKey: ['vitrine-prods-combo', vitrineId],
    reads: [
      'vitrine_produtos',
      'produtos',
      'vitrine_produtos_externos',
      'vitrine_categorias',
      'vitrine_regras_markup',
    ],
    queryFn: async (): Promise<SoldGood[]> => {
      // None of these depends on another, so they are read at the same time; if one fails, the
      // whole query fails.
      const [{ offers, products }, external, stored] = await Promise.all([
        fetchOffersWithProducts(vitrineId),
        fetchExternalGoods(vitrineId),
        fetchMarkupRules(vitrineId),
      ]);
      const rules = activeInOrder(stored);
      // Offers arrive in the order of their ids and get their names only here, so they are sorted
      // here, while external products already come sorted by name. A good for which no price can
      // be found is listed at 0.
      return [
        ...offers
          .map((offer) => {
            // May be undefined; the good then keeps its place under a general name and without a
            // category.
            const product = products.get(offer.produto_id);
            return {
              id: offer.id,
              tipo: 'interno' as const,
              nome: product?.nome ?? 'Produto',
              preco: shopPrice(rules, offeredGood(offer, product)) ?? 0,
              categoria: product?.categoria ?? null,
            };
          })
          .sort((one, other) => compareTexts(one.nome, other.nome)),
        ...external
          .filter(({ ativo }) => ativo)
          .map((row) => ({
            id: row.id,
            tipo: 'externo' as const,
            nome: row.nome,
            preco: shopPrice(rules, externalGood(row)) ?? 0,
            categoria: row.vitrine_categorias?.nome ?? null,
          })),
      ];
    },
  });

export const useAddOffer = ({ id, margem_padrao_pct }: Vitrine) =>
  useWrite({
    // The first price comes from the base price and the shop's standard margin, not from the
    // markup rules. The stock is copied once, with an unknown one counted as 0.
    write: (product: CatalogProduct, ids) =>
      insertRow('vitrine_produtos', {
        id: ids(),
        vitrine_id: id,
        produto_id: product.id,
        preco_venda: offerPrice(product.preco_base, margem_padrao_pct),
        estoque_vitrine: product.estoque_disponivel ?? 0,
        ativo: true,
      }),
    success: { title: 'Produto adicionado à vitrine!' },
    failureTitle: 'Erro ao adicionar produto',
    changes: ['vitrine_produtos'],
  });

export const useEditOffer = () =>
  useWrite({
    // The id is split off because it selects the row and is not among the columns to change.
    write: ({ id, ...changes }: Partial<Offer> & { id: string }) =>
      updateRow('vitrine_produtos', id, changes),
    failureTitle: 'Erro ao atualizar produto',
    changes: ['vitrine_produtos'],
  });

export const externalGoodWrites = tableWrites('vitrine_produtos_externos', {
  create: { success: 'Produto cadastrado!', failure: 'Erro' },
  update: { success: 'Produto atualizado!', failure: 'Erro' },
  remove: { success: 'Produto removido', failure: 'Erro ao remover produto' },
});

/** A few at a time: a large shop is done soon, and its line stays free for the rest. */
const WRITES_AT_ONCE = 6;

/**
 * Works in batches and starts one only when the one before is done: 14 changes go out as 6, 6 and
 * 2. If a write fails, no further batch is started, but what was already written stays. An empty
 * list writes nothing and gives 0.
 */
async function writeAll<Change>(changes: readonly Change[], write: (change: Change) => Promise<unknown>) {
  for (let from = 0; from < changes.length; from += WRITES_AT_ONCE) {
    await Promise.all(changes.slice(from, from + WRITES_AT_ONCE).map(write));
  }
  return changes.length;
}

/**
 * Offers are done before external products are even read, so a failure among the offers leaves the
 * external ones untouched. Running it again is the way to finish after a failure, as nothing is
 * rolled back. Products that are switched off keep their prices.
 */
async function applyVitrineMarkup(vitrineId: string, stored: readonly MarkupRuleRow[]) {
  const rules = activeInOrder(stored);
  const { offers, products } = await fetchOffersWithProducts(vitrineId);
  // repricedOffers decides which rows are written and with which prices; only those count in the
  // total.
  const offerCount = await writeAll(repricedOffers(rules, offers, products), ({ id, ...prices }) =>
    updateRow('vitrine_produtos', id, prices),
  );
  const external = (await fetchExternalGoods(vitrineId)).filter(({ ativo }) => ativo);
  const externalCount = await writeAll(repricedExternalGoods(rules, external), ({ id, ...prices }) =>
    updateRow('vitrine_produtos_externos', id, prices),
  );
  return offerCount + externalCount;
}

/** Writes the prices that the rules give into all products of the shop. */
export const useApplyMarkup = (vitrineId: string) =>
  useWrite({
    // The rules come from the caller and are not read again, so the prices follow the list he
    // passes. Inactive ones may be among them, as they are sorted out before use.
    write: (rules: readonly MarkupRuleRow[]) => applyVitrineMarkup(vitrineId, rules),
    success: (count) => ({ title: 'Markup aplicado!', description: `${count} produto(s) atualizado(s)` }),
    failureTitle: 'Erro ao aplicar markup',
    changes: ['vitrine_produtos', 'vitrine_produtos_externos'],
  });
