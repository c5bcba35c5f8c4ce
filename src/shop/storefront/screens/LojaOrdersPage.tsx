/*
 * Shows a shopper the orders placed in one store. The store comes from the address and the
 * customer from storedCustomer; only when the two belong together is the list asked for, with
 * signInProof as the key to it. An ended session travels upward: the query gives null, an effect
 * in History reports it, and Orders clears the customer, which swaps the list for the message
 * card.
 */
import { Stack } from '@mantine/core';
import { IconReceipt } from '@tabler/icons-react';
import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useState } from 'react';
import { useQuery } from '@/backend/queries';
import { ListCard } from '@/kit/lists/ListCard';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import { OrderStatusIcon, OrderStatusPill } from '../components/OrderStatus';
import { signInProof, signOutLojaCliente, storedCustomer } from '../data/account';
import { callShop } from '../data/callShop';
import type { Store } from '../data/shopRows';

type Listed = { id: string; status: string | null; total: number; created_at: string };
type Answer = { pedidos?: Listed[]; erro?: string; sem_sessao?: boolean };

const HISTORY = 'loja-pedidos';

type HistoryProps = { store: Store; customerId: string; onSignedOut: () => void };

function History({ store, customerId, onSignedOut }: HistoryProps) {
  const query = useQuery({
    queryKey: [HISTORY, store.id, customerId],
    reads: [],
    staleTime: 0,
    // Ends in one of three ways: an array of orders, null for an ended session, or a thrown error
    // for an answer without orders. Null counts as data, so the query library does not treat it as
    // a failure.
    queryFn: async () => {
      const { pedidos, erro, sem_sessao } = await callShop<Answer>('vitrine-orders', {
        action: 'list',
        sessao: signInProof(),
      });
      // Another try would end the same way.
      if (sem_sessao) return null;
      if (!pedidos) throw new Error(erro);
      return pedidos;
    },
  });
  // Data is undefined while loading or after a failure, so only a strict null may count as signed
  // out.
  const isSignedOut = query.data === null;
  // Kept in an effect because onSignedOut sets state in the parent and shows a notice, neither of
  // which may happen while rendering.
  useEffect(() => {
    if (isSignedOut) onSignedOut();
  }, [isSignedOut, onSignedOut]);
  return (
    <QueryState query={query} empty={{ icon: IconReceipt, title: 'Você ainda não tem pedidos.' }}>
      {(orders) => (
        <Stack gap="sm">
          {orders?.map(({ id, status, total, created_at }) => (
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

function Orders({ store }: { store: Store }) {
  // Passed as a function, so it is read once, on the first render.
  const [customer, setCustomer] = useState(storedCustomer);
  const queryClient = useQueryClient();
  // Needs a stable identity: History has it among the dependencies of its effect.
  const signOut = useCallback(() => {
    signOutLojaCliente();
    setCustomer(null);
    // Whoever signs in again begins anew.
    queryClient.removeQueries({ queryKey: [HISTORY] });
    notice.info('Seu acesso terminou. Entre novamente ao finalizar um pedido.');
  }, [queryClient]);
  return (
    <LojaLayout store={store} narrow>
      {customer?.telefone_verificado && customer.vitrine_id === store.id ? (
        <Stack gap="md">
          <h1>Meus Pedidos</h1>
          <History store={store} customerId={customer.id} onSignedOut={signOut} />
        </Stack>
      ) : (
        <MessageCard icon={IconReceipt} title="Faça um pedido para visualizar seu histórico." />
      )}
    </LojaLayout>
  );
}

/**
 * The key makes a change of store start Orders afresh, so the stored customer is read again for
 * the new one.
 */
export const LojaOrdersPage = () => (
  <StoreOfAddress>{(store) => <Orders key={store.id} store={store} />}</StoreOfAddress>
);
