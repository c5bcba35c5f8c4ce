/*
 * Turns the customer and product ids in orders into labels to show. The ids of all given orders go
 * into two parallel catalog reads, and the rows become maps that both lookups share, so naming an
 * order afterwards is synchronous. The labels stay as of that read.
 */
import type { OrderOutboxEntry } from '../rules/storedRecords';
import { readCatalogRows } from '../store/catalogRows';

type CustomerRow = { id: string; codigo: string | null; nome_fantasia: string | null; razao_social: string };
type ProductRow = { id: string; codigo: string | null; nome: string };

/** What people call the customers and products that waiting orders hold by their ids. */
export type OrderNames = {
  customerOf: (order: OrderOutboxEntry) => string;
  productOf: (item: Record<string, unknown>) => { codigo: string; nome: string };
};

/**
 * Skips empty ids and asks for each id once: [7, '7', null] gives ['7'], the string form the
 * lookups use too.
 */
const idsIn = (values: readonly unknown[]) => [...new Set(values.flatMap((id) => (id ? String(id) : [])))];

export const namesFrom = (customers: readonly CustomerRow[], products: readonly ProductRow[]): OrderNames => {
  const customerById = new Map(customers.map((customer) => [customer.id, customer]));
  const productById = new Map(products.map((product) => [product.id, product]));
  return {
    customerOf({ pedido }) {
      const known = customerById.get(String(pedido.cliente_id));
      if (!known) return pedido.cliente_codigo ? `Cliente ${pedido.cliente_codigo}` : 'Cliente';
      // With ?? an empty nome_fantasia would be shown instead of razao_social.
      const name = known.nome_fantasia || known.razao_social;
      return known.codigo ? `${known.codigo} - ${name}` : name;
    },
    productOf(item) {
      const known = productById.get(String(item.produto_id));
      // The code kept in the item wins over the catalog's, while the name comes from the catalog
      // alone.
      return {
        codigo: String(item.produto_codigo || known?.codigo || ''),
        nome: known?.nome ?? 'Produto',
      };
    },
  };
};

/** From the catalog on the device; what it doesn't hold keeps its code. */
export async function readOrderNames(orders: readonly OrderOutboxEntry[]): Promise<OrderNames> {
  const [customers, products] = await Promise.all([
    readCatalogRows<CustomerRow>('clientes', idsIn(orders.map(({ pedido }) => pedido.cliente_id))),
    readCatalogRows<ProductRow>(
      'produtos',
      idsIn(orders.flatMap(({ itens }) => itens.map((item) => item.produto_id))),
    ),
  ]);
  return namesFrom(customers, products);
}
