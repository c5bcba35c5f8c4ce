import { dataOrThrow } from '@/backend/answers';
import { publicClient } from '@/backend/publicClient';
import { useQuery } from '@/backend/queries';
import type { Campaign } from '../../rules/promotions';
import type { Kit } from '../../rules/storeOrder';
import type { LojaProduct } from '../rules/cart';
import { callShop } from './callShop';

export type Store = {
  id: string;
  slug: string;
  nome_loja: string;
  cor_primaria: string | null;
  cor_fonte: string | null;
  logo_url: string | null;
  banner_url: string | null;
  tema: string | null;
  aceita_pix: boolean;
  aceita_cartao: boolean;
  taxa_entrega: number;
};
export type StoreCampaign = Campaign & {
  id: string;
  titulo: string;
  descricao: string | null;
  banner_url: string | null;
  altura_banner: string;
  cor_fundo: string;
  cor_texto: string | null;
};
export type StoreKit = Kit & {
  nome: string;
  imagem_url: string | null;
  preco_combo: number;
  preco_original: number;
};
export type StoreCoupon = {
  id: string;
  codigo: string;
  tipo_desconto: string;
  valor_desconto: number;
  valor_minimo_pedido: number;
};

// Views declare every column as one that may be missing; what they hold is as the types above say.
const rowsOf = <Row>(answer: Parameters<typeof dataOrThrow>[0]) => dataOrThrow(answer) as unknown as Row[];

export const useLojaBySlug = (slug: string) =>
  useQuery({
    queryKey: ['loja-publica', slug],
    reads: [],
    queryFn: async () =>
      rowsOf<Store>(await publicClient.from('loja_vitrines').select().eq('slug', slug).limit(1))[0] ?? null,
  });

export const useLojaProducts = (storeId: string) =>
  useQuery({
    queryKey: ['loja-produtos', storeId],
    reads: [],
    queryFn: async () =>
      rowsOf<LojaProduct>(
        await publicClient
          .from('loja_produtos')
          .select()
          .eq('vitrine_id', storeId)
          .order('tipo', { ascending: false })
          .order('nome')
          .order('id'),
      ),
  });

export function useLojaPromotions(storeId: string) {
  const campanhas = useQuery({
    queryKey: ['loja-campanhas', storeId],
    reads: [],
    queryFn: async () =>
      rowsOf<StoreCampaign>(
        await publicClient
          .from('loja_campanhas')
          .select()
          .eq('vitrine_id', storeId)
          .order('ordem')
          .order('id'),
      ),
  });
  const combos = useQuery({
    queryKey: ['loja-combos', storeId],
    reads: [],
    queryFn: async () =>
      rowsOf<StoreKit>(
        await publicClient
          .from('loja_combos')
          .select()
          .eq('vitrine_id', storeId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
  const cupons = useQuery({
    queryKey: ['loja-cupons-ativos', storeId],
    reads: [],
    queryFn: async () =>
      rowsOf<StoreCoupon>(
        await publicClient
          .from('loja_cupons')
          .select()
          .eq('vitrine_id', storeId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
  return { campanhas, combos, cupons };
}

type Order = {
  id: string;
  status: string | null;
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

const FOLLOWED_EVERY_MS = 30_000;

export const useLojaOrder = (id: string) =>
  useQuery({
    queryKey: ['loja-pedido', id],
    reads: [],
    refetchInterval: FOLLOWED_EVERY_MS,
    queryFn: async () =>
      (await callShop<{ pedido: Order | null }>('vitrine-orders', { action: 'show', id })).pedido,
  });
