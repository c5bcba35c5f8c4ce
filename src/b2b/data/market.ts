/*
 * Gathers all that is needed to price a cart today: the customer, the products in it, the combos
 * and the discount policies. The four are fetched at the same time and returned as one answer, so
 * a failure of one fails them all. Rows are brought into the shapes of the pricing rules here,
 * while the pricing itself happens elsewhere.
 */
import { keepPreviousData } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { hasBegun, isNotOver } from '@/catalog/combos/data/visibleCombos';
import type { B2BCombo, B2BDiscountPolicy } from '@/catalog/discounts/rules/portalDiscounts';
import { toNumber } from '@/shared/toNumber';
import { brazilianToday } from '@/shared/validity';
import type { CartMarket } from '../rules/order';
import { fetchPortalProducts } from './catalog';
import { fetchB2BCliente } from './cliente';

/**
 * Rows without a product vanish, because flatMap drops the empty array: "a", null, "b" becomes
 * "a", "b".
 */
const productIds = (rows: readonly { produto_id: string | null }[]) =>
  rows.flatMap(({ produto_id }) => produto_id ?? []);

/**
 * The few calls that the queries on both combo tables have in common, so that one function can
 * filter either.
 */
type ComboQuery = {
  eq(column: 'ativo' | 'permitir_desconto_b2b', value: boolean): ComboQuery;
  or(filters: string): ComboQuery;
  order(column: 'codigo' | 'id'): ComboQuery;
};

/**
 * The two "or" filters are separate conditions that must both hold: begun, and not yet over. The
 * cast gives back the type of the query passed in, and with it the type of its rows, which the
 * chain of calls loses.
 */
const offeredOn = <Query extends ComboQuery>(today: string, query: Query): Query =>
  query
    .eq('ativo', true)
    .eq('permitir_desconto_b2b', true)
    .or(hasBegun(today))
    .or(isNotOver(today))
    .order('codigo')
    .order('id') as Query;

async function fetchB2BCombos(today: string): Promise<B2BCombo[]> {
  const [fixed, groups] = await Promise.all([
    offeredOn(
      today,
      supabase.from('combos').select('id, codigo, nome, desconto_percentual, combos_itens(produto_id)'),
    ),
    offeredOn(
      today,
      supabase
        .from('combos_grupo')
        .select(
          'id, codigo, nome, desconto_percentual, quantidade_minima, combos_grupo_produtos(produto_id)',
        ),
    ),
  ]);
  // Both kinds end up in one list and are told apart by tipo. A fixed combo has no minimum
  // quantity and gets null, while a group keeps the one from its row.
  return [
    ...dataOrThrow(fixed).map(({ combos_itens, ...combo }) => ({
      ...combo,
      desconto_percentual: toNumber(combo.desconto_percentual),
      produtos: productIds(combos_itens),
      tipo: 'fixo' as const,
      quantidade_minima: null,
    })),
    ...dataOrThrow(groups).map(({ combos_grupo_produtos, ...combo }) => ({
      ...combo,
      desconto_percentual: toNumber(combo.desconto_percentual),
      produtos: productIds(combos_grupo_produtos),
      tipo: 'grupo' as const,
    })),
  ];
}

/**
 * Both ends of the period count, so a policy still applies on its last day. Higher priorities come
 * first and those without one last, with the id deciding between equals.
 */
async function fetchB2BPolicies(today: string): Promise<B2BDiscountPolicy[]> {
  const rows = dataOrThrow(
    await supabase
      .from('politicas_desconto')
      .select(
        'id, nome, produto_id, grupo_id, cliente_id, faixas_desconto(id, quantidade_minima, quantidade_maxima, percentual_desconto)',
      )
      .eq('ativo', true)
      .eq('permitir_desconto_b2b', true)
      .lte('data_inicio', today)
      .gte('data_fim', today)
      .order('prioridade', { ascending: false, nullsFirst: false })
      .order('id'),
  );
  // The ranges are put in order of their minimum, so 10, 1, 5 becomes 1, 5, 10; equal minimums go
  // by id, which keeps the result the same each time.
  return rows.map(({ faixas_desconto, ...policy }) => ({
    ...policy,
    faixas: faixas_desconto.sort(
      (a, b) => a.quantidade_minima - b.quantidade_minima || (a.id < b.id ? -1 : 1),
    ),
  }));
}

export async function fetchCartMarket(clienteId: string, ids: readonly string[]): Promise<CartMarket> {
  const today = brazilianToday();
  const [cliente, products, combos, policies] = await Promise.all([
    fetchB2BCliente(clienteId),
    fetchPortalProducts(clienteId, ids),
    fetchB2BCombos(today),
    fetchB2BPolicies(today),
  ]);
  // A product that is no longer sold has no entry in the map, which is how a line of the cart can
  // be told to be gone.
  return { cliente, products: new Map(products.map((product) => [product.id, product])), combos, policies };
}

/** Asked anew whenever the cart is opened: it costs what is asked today, whenever it was filled. */
export function useCartMarket(clienteId: string | null, productIds: readonly string[]) {
  // Sorted, so that the same products in another order share one key, and on a copy, as sort would
  // change the caller's array. Amounts aren't part of the key: changing one asks for nothing new.
  const ids = [...productIds].sort();
  return useQuery({
    queryKey: ['b2b-carrinho', clienteId, ids],
    reads: [
      ...(['clientes', 'produtos', 'precos_produto', 'combos', 'combos_itens', 'combos_grupo'] as const),
      ...(['combos_grupo_produtos', 'politicas_desconto', 'faixas_desconto'] as const),
    ],
    // An empty cart or a missing customer never gets here, as the query is then disabled.
    queryFn: () => fetchCartMarket(clienteId!, ids),
    enabled: clienteId !== null && ids.length > 0,
    staleTime: 0,
    // A line that leaves takes nothing from the others.
    placeholderData: keepPreviousData,
  });
}
