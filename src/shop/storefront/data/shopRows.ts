import { dataOrThrow } from '@/backend/answers';
import { publicClient } from '@/backend/publicClient';
import type { Campaign } from '../../rules/promotions';
import type { Kit } from '../../rules/storeOrder';
import type { LojaProduct } from '../rules/cart';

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

const ofShop = (view: 'loja_produtos' | 'loja_campanhas' | 'loja_combos' | 'loja_cupons', storeId: string) =>
  publicClient.from(view).select().eq('vitrine_id', storeId);

/** How each list of a shop is read. */
const lists = {
  produtos: async (storeId: string) =>
    rowsOf<LojaProduct>(
      await ofShop('loja_produtos', storeId).order('tipo', { ascending: false }).order('nome').order('id'),
    ),
  campanhas: async (storeId: string) =>
    rowsOf<StoreCampaign>(await ofShop('loja_campanhas', storeId).order('ordem').order('id')),
  combos: async (storeId: string) =>
    rowsOf<StoreKit>(
      await ofShop('loja_combos', storeId).order('created_at', { ascending: false }).order('id'),
    ),
  cupons: async (storeId: string) =>
    rowsOf<StoreCoupon>(
      await ofShop('loja_cupons', storeId).order('created_at', { ascending: false }).order('id'),
    ),
};
type Lists = typeof lists;

async function readStore(slug: string): Promise<Store | null> {
  const answer = await publicClient.from('loja_vitrines').select().eq('slug', slug).limit(1);
  return rowsOf<Store>(answer)[0] ?? null;
}

/** Reads that began before the screens were there. Each is taken once: whoever asks again wants today's rows. */
const underWay = new Map<string, Promise<unknown>>();

function begin(key: string, reading: Promise<unknown>) {
  underWay.set(key, reading);
  // Told by the screen that takes it.
  reading.catch(() => {});
}

function taken<Rows>(key: string, read: () => Promise<Rows>): Promise<Rows> {
  const early = underWay.get(key) as Promise<Rows> | undefined;
  underWay.delete(key);
  return early ?? read();
}

export const fetchStore = (slug: string) => taken(slug, () => readStore(slug));

type RowsOf<Name extends keyof Lists> = Awaited<ReturnType<Lists[Name]>>;

export const fetchList = <Name extends keyof Lists>(name: Name, storeId: string): Promise<RowsOf<Name>> =>
  taken(`${name} ${storeId}`, () => lists[name](storeId) as Promise<unknown> as Promise<RowsOf<Name>>);

/** On a thin line the shop's rows travel beside the scripts that will draw them, not after them. */
export function readShopEarly(slug: string) {
  const store = readStore(slug);
  begin(slug, store);
  store.then(
    (found) => {
      if (found)
        for (const [name, read] of Object.entries(lists)) begin(`${name} ${found.id}`, read(found.id));
    },
    () => {},
  );
}
