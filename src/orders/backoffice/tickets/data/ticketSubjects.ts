/*
 * Finds the customers and orders that can be picked for a new ticket and reduces them to an id and
 * the words to show. The two default hooks load one known record by id, while findClientes and
 * useQuickPedidos offer lists of limited length. Customer names go through customerNameOf in each
 * case, so a customer reads the same whether found directly or through an order.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { useQuery } from '@/backend/queries';
import { customerNameOf } from '@/customers/rules/customerNameOf';

/** Customers and orders that a new ticket can be about. */
export type Subject = { id: string; nome: string };
export type OrderSubject = { id: string; numero: string; cliente: string };

const CUSTOMER_COLUMNS = 'id, razao_social, nome_fantasia';
/**
 * Embeds the customer of an order under the alias "cliente". Naming the foreign key fixes which
 * relation the join follows; StoredOrder must keep the same shape.
 */
const ORDER_COLUMNS =
  'id, numero, cliente:clientes!pedidos_cliente_id_fkey(razao_social, nome_fantasia)' as const;

type StoredOrder = {
  id: string;
  numero: string;
  cliente: { razao_social: string | null; nome_fantasia: string | null } | null;
};
/**
 * The joined customer can be null, and customerNameOf receives that null as it is.
 */
const toOrder = ({ id, numero, cliente }: StoredOrder): OrderSubject => ({
  id,
  numero,
  cliente: customerNameOf(cliente),
});

export const useDefaultCliente = (id: string | undefined) =>
  useQuery({
    queryKey: ['chamados-cliente-default', id],
    reads: ['clientes'],
    enabled: id !== undefined,
    queryFn: async (): Promise<Subject | null> => {
      const customer = dataOrThrow(
        await supabase.from('clientes').select(CUSTOMER_COLUMNS).eq('id', id!).maybeSingle(),
      ) as StoredOrder['cliente'];
      // A missing customer stays null. The id comes from the argument, since the cast above keeps
      // just the two name columns.
      return customer && { id: id!, nome: customerNameOf(customer) };
    },
  });

/**
 * Lists 'clientes' as well, because the order's label contains the customer's name.
 */
export const useDefaultPedido = (id: string | undefined) =>
  useQuery({
    queryKey: ['chamados-pedido-default', id],
    reads: ['pedidos', 'clientes'],
    enabled: id !== undefined,
    queryFn: async (): Promise<OrderSubject | null> => {
      const order = dataOrThrow(
        await supabase.from('pedidos').select(ORDER_COLUMNS).eq('id', id!).maybeSingle(),
      ) as StoredOrder | null;
      return order && toOrder(order);
    },
  });

/** The first 200 by name that fit what was typed. */
export async function findClientes(typed: string): Promise<Subject[]> {
  const first = supabase
    .from('clientes')
    .select(CUSTOMER_COLUMNS)
    .order('razao_social')
    .order('id')
    .limit(200);
  const found = dataOrThrow(await matchingSearch(first, typed));
  return found.map((customer) => ({ id: customer.id, nome: customerNameOf(customer) }));
}

/**
 * With no customer chosen it offers the 50 newest orders of all customers. The caller decides
 * through enabled when to load, so a null clienteId does not stop the query.
 */
export const useQuickPedidos = (clienteId: string | null, enabled: boolean) =>
  useQuery({
    queryKey: ['chamados-pedidos-quick', clienteId],
    reads: ['pedidos', 'clientes'],
    enabled,
    queryFn: async (): Promise<OrderSubject[]> => {
      const orders = supabase.from('pedidos').select(ORDER_COLUMNS);
      const wanted = clienteId ? orders.eq('cliente_id', clienteId) : orders;
      return dataOrThrow(await wanted.order('created_at', { ascending: false }).order('id').limit(50)).map(
        toOrder,
      );
    },
  });
