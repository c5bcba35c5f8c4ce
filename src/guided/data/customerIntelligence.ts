/*
 * Reads a customer's row, contacts, orders, products and order items from Supabase. Orders and
 * product lines come from the app's own tables first, and the ERP history stands in only where
 * these give nothing, brought into the same shape. An ERP order gets a prefixed id, by which the
 * query for its items later knows which source to ask. The hooks stay idle while they have no id
 * to ask for.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import { NOT_SOLD, orderNetValue, piecesOf } from '@/shared/orderFigures';
import { monthsBefore, type PurchaseLine, type PurchaseOrder, topProducts } from '../rules/purchases';

export const useCustomer = (clienteId: string) =>
  useQuery({
    queryKey: ['customer-intelligence-cliente', clienteId],
    reads: ['clientes'],
    enabled: clienteId !== '',
    // With maybeSingle an unknown id gives null and not an error, so callers have to expect null.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('clientes')
          .select(
            'id, razao_social, nome_fantasia, codigo, telefone, email, cidade, uf, limite_credito, saldo_devedor, status, endereco, vendedor_id',
          )
          .eq('id', clienteId)
          .maybeSingle(),
      ),
  });

const MOST_CONTACTS = 3;

/** Whom the CRM knows at this customer, the main person first. */
export const useCustomerContacts = (clienteId: string) =>
  useQuery({
    queryKey: ['customer-intelligence-contatos', clienteId],
    reads: ['crm_accounts', 'crm_contacts'],
    enabled: clienteId !== '',
    queryFn: async () => {
      // More than one account may point to the same customer; sorting by id makes the choice the
      // same each time.
      const [account] = dataOrThrow(
        await supabase.from('crm_accounts').select('id').eq('cliente_id', clienteId).order('id').limit(1),
      );
      if (!account) return [];
      return dataOrThrow(
        await supabase
          .from('crm_contacts')
          .select('id, name, phone, email, cargo, is_principal')
          .eq('account_id', account.id)
          .order('is_principal', { ascending: false })
          .order('name')
          .order('id')
          .limit(MOST_CONTACTS),
      );
    },
  });

/** The sales that the ERP knows, for customers who never ordered through the app. */
async function fetchErpHistory(clienteId: string, order?: string) {
  // One row is one product line, not one order. Newest first and undated last is a rule that
  // fetchOrders builds on; the id settles ties.
  const history = supabase
    .from('pedido_historico')
    .select('pedido, produto, quantidade, valortotal, data')
    .eq('cliente_id', clienteId)
    .order('data', { ascending: false, nullsFirst: false })
    .order('id');
  // The number is compared as a number, so callers have to cut the prefix off an ERP order's id
  // first.
  return dataOrThrow(await (order ? history.eq('pedido', Number(order)) : history));
}

/**
 * Tells an ERP order's id, such as hist_123, from that of an order in pedidos. It is put on in
 * fetchOrders and cut off in useCustomerOrderItems.
 */
const ERP_ORDER = 'hist_';

async function fetchOrders(clienteId: string): Promise<PurchaseOrder[]> {
  const orders = dataOrThrow(
    await supabase
      .from('pedidos')
      .select('id, numero, data_pedido, valor_total, valor_bonificacao, status')
      .eq('cliente_id', clienteId)
      .gte('data_pedido', monthsBefore(24).toISOString())
      .not('status', 'in', NOT_SOLD)
      .order('data_pedido', { ascending: false })
      .order('id'),
  );
  // Decided before the filter: a customer whose app orders all come to a net value of 0 gets an
  // empty list, not the ERP history.
  if (orders.length > 0)
    return orders
      .map(({ valor_bonificacao, ...order }) => ({
        ...order,
        valor_total: orderNetValue({ ...order, valor_bonificacao }),
      }))
      .filter(({ valor_total }) => valor_total > 0);
  // Folds ERP lines into orders: two lines of 100 and 50 with pedido 7 become one order of 150. A
  // Map keeps the order of first insertion, even when an entry is set again, so the newest stays
  // first.
  const found = new Map<string, PurchaseOrder>();
  for (const { pedido, data, valortotal } of await fetchErpHistory(clienteId)) {
    const numero = String(pedido);
    const known = found.get(numero);
    found.set(numero, {
      id: ERP_ORDER + numero,
      numero,
      data_pedido: known ? known.data_pedido : data,
      valor_total: (known?.valor_total ?? 0) + (valortotal ?? 0),
      status: 'delivered',
    });
  }
  return [...found.values()];
}

export const useCustomerOrders = (clienteId: string) =>
  useQuery({
    queryKey: ['customer-intelligence-pedidos', clienteId],
    reads: ['clientes', 'pedido_historico', 'pedidos'],
    enabled: clienteId !== '',
    queryFn: () => fetchOrders(clienteId),
  });

/**
 * A missing, zero or negative quantity gives 0 in place of a division; 90 for 3 pieces gives 30.
 */
const unitPrice = (total: number | null, quantity: number | null) =>
  quantity && quantity > 0 ? (total ?? 0) / quantity : 0;

async function fetchLines(clienteId: string): Promise<PurchaseLine[]> {
  // Through the orders: a hosted backend would go through every company's lines to find a customer's.
  const orders = dataOrThrow(
    await supabase
      .from('pedidos')
      .select(
        'data_pedido, itens_pedido(produto_id, produto_codigo, quantidade, fator_conversao, preco_unitario, valor_total, produto:produtos(codigo, nome))',
      )
      .eq('cliente_id', clienteId)
      .gte('data_pedido', monthsBefore(12).toISOString())
      .not('status', 'in', NOT_SOLD)
      .eq('itens_pedido.is_bonificado', false)
      .order('id'),
  );
  // Gives each line its order's date. The filter on is_bonificado empties an order's list of lines
  // but doesn't drop the order, so the lines are what has to be counted below.
  const items = orders.flatMap(({ itens_pedido, ...pedido }) =>
    itens_pedido.map((item) => ({ ...item, pedido })),
  );
  if (items.length > 0) {
    // Figures are per piece: a price of 120 with a factor of 12 becomes 10. A factor of null or 0
    // counts as 1.
    return items.map(({ pedido, produto, ...item }) => ({
      id: item.produto_id ?? item.produto_codigo ?? '',
      codigo: produto?.codigo ?? item.produto_codigo ?? '',
      nome: produto?.nome,
      quantity: piecesOf(item),
      total: item.valor_total,
      price: (item.preco_unitario ?? 0) / (item.fator_conversao || 1),
      date: pedido.data_pedido,
    }));
  }
  return (await fetchErpHistory(clienteId)).map(({ produto, quantidade, valortotal, data }) => ({
    id: String(produto),
    codigo: String(produto),
    quantity: quantidade,
    total: valortotal,
    price: unitPrice(valortotal, quantidade),
    date: data,
  }));
}

/**
 * Codes without a product are simply missing from the map, so callers need a fallback.
 */
async function fetchNames(codes: string[]) {
  const products = await fetchInChunks(codes, async (some) =>
    dataOrThrow(await supabase.from('produtos').select('codigo, nome').in('codigo', some).order('id')),
  );
  return new Map(products.map(({ codigo, nome }) => [codigo, nome]));
}

/** What the customer buys most. */
export const useCustomerProducts = (clienteId: string) =>
  useQuery({
    queryKey: ['customer-intelligence-produtos', clienteId],
    reads: ['clientes', 'itens_pedido', 'pedido_historico', 'pedidos', 'produtos'],
    enabled: clienteId !== '',
    queryFn: async () => {
      const products = topProducts(await fetchLines(clienteId));
      // Looked up after topProducts, so names are fetched only for the products it answers. ERP
      // lines carry no name and always end up here.
      const unnamed = products.filter(({ nome }) => !nome).map(({ codigo }) => codigo);
      const names = unnamed.length > 0 ? await fetchNames(unnamed) : new Map<string, string>();
      return products.map((product) => ({ ...product, nome: product.nome ?? names.get(product.codigo) }));
    },
  });

/**
 * The history is read without line ids, so the position serves as one; it is unique within a
 * single order only. Each code is asked for once, and a code without a name stands in for it.
 */
async function fetchErpItems(clienteId: string, order: string) {
  const lines = await fetchErpHistory(clienteId, order);
  const names = await fetchNames([...new Set(lines.map(({ produto }) => String(produto)))]);
  return lines.map(({ produto, quantidade, valortotal }, index) => ({
    id: `${ERP_ORDER}${index}`,
    quantidade: quantidade ?? 0,
    preco_unitario: unitPrice(valortotal, quantidade),
    valor_total: valortotal,
    produto: { codigo: String(produto), nome: names.get(String(produto)) ?? String(produto) },
    unidade: null,
  }));
}

/** What was in one order. */
export const useCustomerOrderItems = (clienteId: string, orderId: string | undefined) =>
  useQuery({
    queryKey: ['customer-intelligence-pedido-itens', orderId],
    reads: ['clientes', 'itens_pedido', 'pedido_historico', 'produtos', 'unidades_medida'],
    enabled: Boolean(orderId),
    // The prefix alone decides the source. The cast further down holds because the query is not
    // enabled without an id.
    queryFn: async () =>
      orderId?.startsWith(ERP_ORDER)
        ? fetchErpItems(clienteId, orderId.slice(ERP_ORDER.length))
        : dataOrThrow(
            await supabase
              .from('itens_pedido')
              .select(
                'id, quantidade, preco_unitario, valor_total, is_bonificado, produto:produtos(codigo, nome), unidade:unidades_medida(codigo)',
              )
              .eq('pedido_id', orderId as string)
              .order('id'),
          ),
  });
