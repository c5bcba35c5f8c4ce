/*
 * Wraps the storefront's reads in queries, keyed by slug, shop or order id. The shop and its lists
 * go through fetchStore and fetchList, which may hand over a read already under way; an order
 * comes from the shop function instead.
 */
import { useQuery } from '@/backend/queries';
import { callShop } from './callShop';
import { fetchList, fetchStore } from './shopRows';

export const useLojaBySlug = (slug: string) =>
  useQuery({ queryKey: ['loja-publica', slug], reads: [], queryFn: () => fetchStore(slug) });

export const useLojaProducts = (storeId: string) =>
  useQuery({
    queryKey: ['loja-produtos', storeId],
    reads: [],
    queryFn: () => fetchList('produtos', storeId),
  });

/**
 * Three separate queries, so one list can fail or arrive late without holding up the others.
 */
export function useLojaPromotions(storeId: string) {
  const campanhas = useQuery({
    queryKey: ['loja-campanhas', storeId],
    reads: [],
    queryFn: () => fetchList('campanhas', storeId),
  });
  const combos = useQuery({
    queryKey: ['loja-combos', storeId],
    reads: [],
    queryFn: () => fetchList('combos', storeId),
  });
  const cupons = useQuery({
    queryKey: ['loja-cupons-ativos', storeId],
    reads: [],
    queryFn: () => fetchList('cupons', storeId),
  });
  return { campanhas, combos, cupons };
}

type Order = {
  id: string;
  status: string | null;
  subtotal: number;
  taxa_entrega: number;
  total: number;
  cliente_nome: string;
  tem_split: boolean;
  vitrine_subpedidos: { id: string; origem: string; status: string | null; subtotal: number }[];
  vitrine_itens_pedido: {
    id: string;
    subpedido_id: string | null;
    nome_produto: string;
    quantidade: number;
    subtotal: number;
  }[];
};

/**
 * Lets an open order page pick up a new status without a reload.
 */
const FOLLOWED_EVERY_MS = 30_000;

/**
 * Null data means that the function answered without an order; a failed call is an error instead.
 */
export const useLojaOrder = (id: string) =>
  useQuery({
    queryKey: ['loja-pedido', id],
    reads: [],
    refetchInterval: FOLLOWED_EVERY_MS,
    queryFn: async () =>
      (await callShop<{ pedido: Order | null }>('vitrine-orders', { action: 'show', id })).pedido,
  });
