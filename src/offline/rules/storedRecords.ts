import { toNumber } from '@/shared/toNumber';
/** What waits on the device to be sent, as it lies in the local database. Times are milliseconds since the epoch. */

export type QueuedMutation = {
  /** Given by the store, in rising order. */
  id: number;
  type: 'insert' | 'update' | 'delete';
  table: string;
  data: Record<string, unknown>;
  timestamp: number;
  retries: number;
  status?: 'pending' | 'syncing' | 'dead';
  lastError?: string | null;
  nextAttemptAt?: number | null;
  /** Who made the write: it goes out in that user's name or not at all. Entries of older versions have none. */
  userId?: string | null;
  tenantId?: string | null;
  /** When a replay took it, so that a window can tell a write under way from one left behind. */
  claimedAt?: number | null;
};

/** A single row's write, as screens make it. */
export type NewMutation = Pick<QueuedMutation, 'type' | 'table' | 'data'>;

export type OrderOutboxStatus = 'pending' | 'syncing' | 'error' | 'sent' | 'dead';

export type RoteiroUpdate = { id: string; latitude: number | null; longitude: number | null };

export type OrderOutboxEntry = {
  id: string;
  numeroLocal: string;
  pedido: Record<string, unknown>;
  itens: Record<string, unknown>[];
  roteiroUpdate: RoteiroUpdate | null;
  idempotencyKey: string;
  tenantId: string | null;
  userId: string;
  status: OrderOutboxStatus;
  lastError: string | null;
  retries: number;
  createdAt: number;
  lastTryAt: number | null;
  sentAt: number | null;
  remoteId: string | null;
  /** As the backend answered, once it was sent. */
  arrived?: { numero: string | null; status: string | null };
  /** What it takes from the month's FLEX budget, as far as the device can tell. */
  flexConsumido?: number;
  nextAttemptAt?: number | null;
  /** When each attempt began that the backend has not refused: with or without an answer, it may have arrived. */
  triedAt?: number[];
  /** Since when the backend's answers hold it. After a lost answer that is long before `sentAt`. */
  arrivedAt?: number;
  /** The backend has said no, for a reason that may pass: it is tried again, but is no sale until it is taken. */
  wasRefused?: boolean;
};

/** A row that was opened from the backend names what was changed in it here; one without this goes whole. */
type ChangedRow = { id?: string; alterados?: string[] };

export type TradeVisitItem = ChangedRow & {
  sequencia?: number | null;
  grupo_id?: string | null;
  operacao_id?: string | null;
  produto_devolucao_id?: string | null;
  qt_devolucao?: number | null;
  un_devolucao?: string | null;
  observacao?: string | null;
  foto1_url?: string | null;
  foto2_url?: string | null;
};

export type TradeVisitRupture = ChangedRow & {
  produto_id: string;
  qt_estoque?: number | null;
  un_estoque?: string | null;
  status_ruptura?: 'ok' | 'ruptura' | null;
};

export type TradeVisitDetails = {
  checkin_hora: string | null;
  checkout_hora: string | null;
  checkin_latitude: number | null;
  checkin_longitude: number | null;
  checkout_latitude: number | null;
  checkout_longitude: number | null;
  distancia_checkin_m: number | null;
  observacoes: string | null;
};

export type TradeVisitOutboxEntry = TradeVisitDetails & {
  id: string;
  tenant_id: string;
  promotor_id: string | null;
  cliente_id: string;
  /** "YYYY-MM-DD" */
  data_visita: string;
  itens: TradeVisitItem[];
  rupturas: TradeVisitRupture[];
  /** Rows that were taken out here. What other devices have added since isn't among them. */
  removidos?: string[];
  enviado: boolean;
  remote_id: string | null;
  updatedAt: number;
  /** Who recorded the visit; entries of older versions have none. */
  userId?: string | null;
};

export type PendingTradePhoto = {
  id: string;
  visita_local_id: string;
  item_local_id: string;
  slot: 'foto1' | 'foto2';
  blob: Blob;
  mime: string;
  createdAt: number;
  /** Missing in entries of older versions, as is the path: their pictures are as large as the camera made them. */
  userId?: string | null;
  tenant_id?: string | null;
  path?: string;
};

export type StockCheckRecord = {
  id: string;
  cliente_id: string;
  produto_id: string;
  quantidade_estoque: number;
  data_registro: string;
  synced: boolean;
  tenant_id: string;
};

export const isDraftOrder = ({ pedido, arrived }: Pick<OrderOutboxEntry, 'pedido' | 'arrived'>) =>
  ['draft', 'rascunho'].includes(String(arrived?.status ?? pedido.status));

/** When it was taken. */
export const takenAt = ({ pedido, createdAt }: Pick<OrderOutboxEntry, 'pedido' | 'createdAt'>) =>
  new Date(typeof pedido.data_pedido === 'string' ? pedido.data_pedido : createdAt);

export const isRefusedOrder = ({ status, wasRefused = false }: OrderOutboxEntry) =>
  status === 'dead' || (status !== 'sent' && wasRefused);

/** It has left the device, and nobody has heard what became of it. */
export const mayHaveArrived = ({ status, triedAt = [], arrivedAt }: OrderOutboxEntry) =>
  status !== 'sent' && arrivedAt === undefined && triedAt.length > 0;

/** What a read that the server answered at that moment can't hold yet. A refused order waits for the user. */
export const unknownAt = <Order extends OrderOutboxEntry>(orders: readonly Order[], moment: number) =>
  orders.filter((order) => {
    const arrivedAt = order.arrivedAt ?? order.sentAt;
    return arrivedAt === null ? !isRefusedOrder(order) : arrivedAt > moment;
  });

/** What counts as sold: no drafts, and nothing from before `start`. */
export const soldSince = (orders: readonly OrderOutboxEntry[], start: Date) =>
  orders.filter((order) => !isDraftOrder(order) && takenAt(order) >= start);

/** What the customer pays, as the form showed it: the stored total holds the value of free goods, too. */
export const netValueOf = ({ pedido, itens }: Pick<OrderOutboxEntry, 'pedido' | 'itens'>) =>
  itens.reduce(
    (value, item) => (item.is_bonificado ? value - toNumber(item.valor_total) : value),
    toNumber(pedido.valor_total),
  );

/** Whether it goes to the office or waits for its author there. */
export const orderKindWord = (order: Pick<OrderOutboxEntry, 'pedido' | 'arrived'>) =>
  isDraftOrder(order) ? 'Rascunho' : 'Pedido';

export const orderStatusWords: Record<OrderOutboxEntry['status'], string> = {
  pending: 'PENDENTE',
  syncing: 'ENVIANDO',
  error: 'ERRO',
  dead: 'RECUSADO',
  sent: 'ENVIADO',
};
