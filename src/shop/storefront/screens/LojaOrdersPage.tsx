import { Stack } from '@mantine/core';
import { IconReceipt } from '@tabler/icons-react';
import { useQuery } from '@/backend/queries';
import { ListCard } from '@/kit/lists/ListCard';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import { OrderStatusIcon, OrderStatusPill } from '../components/OrderStatus';
import { signInProof, storedCustomer } from '../data/account';
import { callShop } from '../data/callShop';
import type { Store } from '../data/shopRows';

type Listed = { id: string; status: string | null; total: number; created_at: string };

function History({ store, customerId }: { store: Store; customerId: string }) {
  const query = useQuery({
    queryKey: ['loja-pedidos', store.id, customerId],
    reads: [],
    staleTime: 0,
    queryFn: async () => {
      const { pedidos, erro } = await callShop<{ pedidos?: Listed[]; erro?: string }>('vitrine-orders', {
        action: 'list',
        sessao: signInProof(),
      });
      if (!pedidos) throw new Error(erro);
      return pedidos;
    },
  });
  return (
    <QueryState query={query} empty={{ icon: IconReceipt, title: 'Você ainda não tem pedidos.' }}>
      {(orders) => (
        <Stack gap="sm">
          {orders.map(({ id, status, total, created_at }) => (
            <ListCard
              key={id}
              to={`/loja/${store.slug}/pedido/${id}`}
              leading={<OrderStatusIcon status={status} size={20} />}
              title={id.slice(0, 8).toUpperCase()}
              subtitle={`${formatDate(created_at)} às ${formatTime(created_at)}`}
              aside={
                <>
                  {formatMoney(total)}
                  <OrderStatusPill status={status} />
                </>
              }
            />
          ))}
        </Stack>
      )}
    </QueryState>
  );
}

export const LojaOrdersPage = () => (
  <StoreOfAddress>
    {(store) => {
      const customer = storedCustomer();
      const isKnown = customer?.telefone_verificado && customer.vitrine_id === store.id;
      return (
        <LojaLayout store={store} narrow>
          {isKnown ? (
            <Stack gap="md">
              <h1>Meus Pedidos</h1>
              <History store={store} customerId={customer.id} />
            </Stack>
          ) : (
            <MessageCard icon={IconReceipt} title="Faça um pedido para visualizar seu histórico." />
          )}
        </LojaLayout>
      );
    }}
  </StoreOfAddress>
);
