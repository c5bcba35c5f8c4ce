import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { onTableChange } from '@/backend/tableChanges';

/** The decision's entry in the history follows its order a moment later. */
const SETTLE_MS = 500;
/** A whole company writes orders; the list need not be read anew for each of them. */
const SHORTEST_PAUSE_MS = 4_000;
const HEADS = [
  'pedidos',
  'pedidos-pendentes-aprovacao',
  'historico-aprovacoes',
  'itens-pedido-aprovacao',
  'order-items',
];

/** While a screen shows orders, what others change and decide appears by itself. */
export function useLiveOrders() {
  const queryClient = useQueryClient();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let last = 0;
    const refresh = () => {
      timer = undefined;
      last = Date.now();
      for (const head of HEADS) void queryClient.invalidateQueries({ queryKey: [head] });
    };
    const stop = onTableChange({ channel: 'pedidos-acompanhamento', table: 'pedidos' }, () => {
      timer ??= setTimeout(refresh, Math.max(SETTLE_MS, last + SHORTEST_PAUSE_MS - Date.now()));
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [queryClient]);
}
