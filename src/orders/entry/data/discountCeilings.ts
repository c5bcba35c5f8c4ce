/*
 * Supplies two kinds of discount limits: by product for the customer's salesperson, and by state
 * and order value. Each is asked of the backend, with a reading from the device's catalog to fall
 * back on. For the first, the customer leads to a salesperson, and the ceilings are then cached
 * under that salesperson, so customers who share one share the answer too. Both hooks have the
 * connection state in their key.
 */
import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { queryOptions, useQuery } from '@/backend/queries';
import {
  type CeilingsByProduct,
  resolveDescontoMaximoOffline,
  type SellerCeiling,
  type StateValueBand,
} from '@/catalog/discounts/rules/ceilings';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { chunksOf } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';

const FRESH_MS = 15 * 60_000;
/** The backend answers at most this many rows, one a product. */
const PRODUCTS_PER_CALL = 1_000;

/**
 * Kept apart from the customer's query below, which reaches it through the query client and not
 * through a hook.
 */
const ceilingsOfSeller = (sellerId: VendedorId) =>
  queryOptions({
    queryKey: ['descontos-maximos', sellerId],
    reads: ['desconto_maximo_vendedor', 'produtos'],
    staleTime: FRESH_MS,
    meta: { keptOnDevice: false },
    queryFn: () => readSellerCeilings(sellerId),
  });

/** They are the salesperson's, whoever buys: thousands of products are asked about once, not for each customer. */
async function readCeilings(client: QueryClient, customerId: string): Promise<CeilingsByProduct> {
  // At most one link is taken, the earliest by date and then by id. A customer without an active
  // link gets an empty record and not an error.
  const link = dataOrThrow(
    await supabase
      .from('clientes_vendedores')
      .select('vendedor_id')
      .eq('cliente_id', customerId)
      .eq('ativo', true)
      // The same one whose ceilings the backend holds the order to.
      .order('data_vinculo')
      .order('id')
      .limit(1)
      .maybeSingle(),
  ) as { vendedor_id: VendedorId } | null;
  // `fetchQuery` answers from the cache while the entry is younger than 15 minutes, so a second
  // customer of the same salesperson costs just the link request.
  return link ? client.fetchQuery(ceilingsOfSeller(link.vendedor_id)) : {};
}

/**
 * Asks for ceilings in groups: 2,500 active products make three calls, of 1,000, 1,000 and 500.
 * They run side by side, and one that fails rejects the whole reading, so no partial set of
 * ceilings is returned.
 */
async function readSellerCeilings(sellerId: VendedorId): Promise<CeilingsByProduct> {
  const products = await fetchAllPages<{ id: string }>(
    (from, to) => supabase.from('produtos').select('id').eq('ativo', true).order('id').range(from, to),
    { parallel: true },
  );
  const answers = await Promise.all(
    chunksOf(products, PRODUCTS_PER_CALL).map(async (chunk) =>
      dataOrThrow(
        await supabase.rpc('get_descontos_maximos_batch', {
          p_vendedor_id: sellerId,
          p_produto_ids: chunk.map(({ id }) => id),
        }),
      ),
    ),
  );
  // A ceiling of 100 limits nothing and is left out, while 15 is kept. For whoever reads the
  // record, a missing product thus means no limit from here, not a limit of zero.
  return Object.fromEntries(
    answers
      .flat()
      .map((row) => [row.produto_id, toNumber(row.percentual_desconto)] as const)
      .filter(([, percent]) => percent < 100),
  );
}

type Link = { cliente_id: string; vendedor_id: VendedorId | null; ativo: boolean | null };

async function readSavedCeilings(customerId: string): Promise<CeilingsByProduct> {
  const links = await readCatalogTable<Link>('clientes_vendedores');
  const sellerId = links.find((link) => link.cliente_id === customerId && link.ativo)?.vendedor_id;
  // Covers a customer without an active link as well as a link that names no salesperson.
  if (!sellerId) return {};
  const [products, rows] = await Promise.all([
    readCatalogTable<{ id: string; ativo?: boolean }>('produtos'),
    readCatalogTable<SellerCeiling>('desconto_maximo_vendedor'),
  ]);
  // A saved row without the `ativo` field counts as active; just an explicit false takes it out.
  const ids = products.filter(({ ativo }) => ativo !== false).map(({ id }) => id);
  return resolveDescontoMaximoOffline(rows, sellerId, ids);
}

/** Highest discounts by product for the salesperson who looks after the customer. */
export function useDescontoMaximoVendedor(customerId: string | null | undefined) {
  // Part of the key, so a change of connection leads to an entry of its own, and an answer read
  // offline does not pass for the online one.
  const { isOnline } = useOnlineStatus();
  const client = useQueryClient();
  return useQuery({
    queryKey: ['desconto-maximo-vendedor', customerId || null, isOnline],
    reads: ['clientes_vendedores', 'desconto_maximo_vendedor', 'produtos'],
    queryFn: () => {
      // `enabled` already holds the query back without a customer; this also covers a refetch by
      // hand and narrows the type for the calls below.
      if (!customerId) return {};
      return fetchOrReadSaved(
        () => readCeilings(client, customerId),
        () => readSavedCeilings(customerId),
      );
    },
    enabled: !!customerId,
    staleTime: FRESH_MS,
  });
}

type StoredBand = StateValueBand & { ativo?: boolean | null };

/**
 * Loads the bands of all states at once, so the query does not depend on the customer or the
 * order's value. The backend filters by `ativo` itself; for saved rows the same is done here, and
 * a missing or null value counts as active.
 */
export function useDescontoMaximoUfValor() {
  const { isOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['desconto-maximo-uf-valor', isOnline],
    reads: ['desconto_maximo_uf_valor'],
    queryFn: () =>
      fetchOrReadSaved<StateValueBand[]>(
        async () =>
          dataOrThrow(
            await supabase
              .from('desconto_maximo_uf_valor')
              .select('*')
              .eq('ativo', true)
              .order('sg_uf')
              .order('vl_pedido')
              .order('id'),
          ),
        async () =>
          (await readCatalogTable<StoredBand>('desconto_maximo_uf_valor')).filter(
            ({ ativo }) => ativo !== false,
          ),
      ),
    staleTime: FRESH_MS,
  });
}
