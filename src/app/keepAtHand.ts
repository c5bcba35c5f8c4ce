import { keepClienteFields } from '@/customers/customFields/data/customFields';
import { keepMovements } from '@/flex/data/movements';
import { keepAtHand } from '@/offline/sync/complementarySync';
import { keepRecentOrders } from '@/orders/backoffice/list/data/orders';
import { keepRecentOrderLines } from '@/orders/entry/data/recentOrders';
import { keepGoals } from '@/reports/goals/data/goals';

/** What a salesperson finds on the device on any day, whether or not he has opened it before. */
export function keepSalesDayAtHand() {
  keepAtHand('pedidos', keepRecentOrders);
  keepAtHand('itens', keepRecentOrderLines);
  keepAtHand('metas', keepGoals);
  keepAtHand('flex', keepMovements);
  keepAtHand('campos', keepClienteFields);
}
