/*
 * Reads FLEX movements and recasts the stored rows into the form users see, with their type names
 * and signed amounts. useFlexUserTransactions goes through fetchOrReadSaved, which is given the
 * network read and the saved copy. That copy is made beforehand by keepMovements and holds
 * converted rows, so the saved path has to apply the filters itself, on converted types.
 */
import { fetchCargoOf, useVendedorAtual } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import type { FlexTransactionType } from '@/catalog/flex/rules/flex';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { keepCopy, readCopy } from '@/offline/queries/savedCopies';
import { queryCacheEra } from '@/offline/store/queryCache';
import type { LoginId, VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import { type FlexUserType, mapFlexTransactionUiType } from '../rules/movementView';

type Named = { nome: string } | null;
/**
 * The stored row with its three joins; each may be null.
 */
type Stored = Row<'flex_transaction'> & {
  pedido: { numero: string | null } | null;
  vendedor: Named;
  contraparte: Named;
};

export type FlexUserTransaction = Pick<
  Stored,
  | 'id'
  | 'tenant_id'
  | 'vendedor_id'
  | 'reference_month'
  | 'description'
  | 'created_at'
  | 'pedido'
  | 'vendedor'
> & {
  flex_user_account_id: string | null;
  transaction_type: FlexUserType;
  /** With the sign of what it does to the balance. */
  amount: number;
  balance_before: number;
  balance_after: number;
  /**
   * The other side of a transfer, wrapped in an object of its own; null when the row names nobody.
   */
  transfer_counterpart: { vendedor: Named } | null;
};

const toUserTransaction = (row: Stored): FlexUserTransaction => {
  // Type and amount are mapped together, as the mapping needs both to settle the name and the
  // sign.
  const { type, amount } = mapFlexTransactionUiType(row.transaction_type, row.amount);
  return {
    id: row.id,
    tenant_id: row.tenant_id,
    vendedor_id: row.vendedor_id,
    reference_month: row.reference_month,
    description: row.description,
    created_at: row.created_at,
    pedido: row.pedido,
    vendedor: row.vendedor,
    flex_user_account_id: row.flex_account_id,
    transaction_type: type,
    amount,
    balance_before: toNumber(row.balance_before),
    balance_after: toNumber(row.balance_after),
    transfer_counterpart: row.contraparte && { vendedor: row.contraparte },
  };
};

type Filters = {
  /** One person, several, or `null` for everybody; the own account when left out. */
  vendedorId?: VendedorId | readonly VendedorId[] | null;
  /**
   * A reference month, not a date: a movement may count for a month other than the one it was made
   * in.
   */
  month?: string;
  type?: FlexTransactionType;
};

/** How many movements are read of one person, and of several together. */
export const LONGEST_STATEMENT = { ofOne: 100, ofMany: 500 };

/**
 * Filters are applied before the limit, so one person's month yields up to 100 movements of that
 * month.
 */
async function fetchMovements(
  whose: VendedorId | readonly VendedorId[] | null,
  { month, type }: Pick<Filters, 'month' | 'type'> = {},
): Promise<FlexUserTransaction[]> {
  let rows = supabase
    .from('flex_transaction')
    .select(
      '*, pedido:pedidos(numero), vendedor:vendedores!flex_transaction_vendedor_id_fkey(nome), contraparte:vendedores!flex_transaction_contraparte_vendedor_id_fkey(nome)',
    );
  // An id is a string at run time, which tells one person from a list. Null adds no filter on the
  // person at all.
  const isOne = typeof whose === 'string';
  if (isOne) rows = rows.eq('vendedor_id', whose);
  else if (whose) rows = rows.in('vendedor_id', whose);
  if (month) rows = rows.eq('reference_month', month);
  if (type) rows = rows.eq('transaction_type', type);
  // The id settles movements of the same moment, so the limit cuts at the same place each time.
  const newest = rows.order('created_at', { ascending: false }).order('id');
  return dataOrThrow(await newest.limit(isOne ? LONGEST_STATEMENT.ofOne : LONGEST_STATEMENT.ofMany)).map(
    (row) => toUserTransaction(row as unknown as Stored),
  );
}

/**
 * Shared by writer and reader; a change here loses sight of the copies already kept.
 */
const atHandKey = (sellerId: VendedorId) => ['flex-movimentos', sellerId];

/** The own newest movements, for a day without a network. */
export async function keepMovements(login: LoginId): Promise<void> {
  // Taken before the first await, so keepCopy is told the era in which the work began, not the one
  // in which it ended.
  const era = queryCacheEra();
  const me = await fetchCargoOf(login);
  if (me) await keepCopy(atHandKey(me.id), await fetchMovements(me.id), era);
}

async function readSavedMovements(whose: unknown, month?: string, type?: FlexTransactionType) {
  // Copies exist for one person at a time, so a list or everybody ends in the error below.
  const saved =
    typeof whose === 'string' && (await readCopy<FlexUserTransaction[]>(atHandKey(whose as VendedorId)));
  if (!saved) throw new Error('Sem conexão e sem dados salvos neste aparelho');
  // The filter speaks in stored types but the copy holds converted ones, so it is converted too.
  // Only the type is used, and the amount of 0 is a filler.
  const wanted = type && mapFlexTransactionUiType(type, 0).type;
  // The copy holds the newest 100 of any month and type, so filtering it can give fewer rows than
  // the same question asked online.
  return saved.filter(
    (row) => (!month || row.reference_month === month) && (!wanted || row.transaction_type === wanted),
  );
}

/** The newest movements, as those who share the budget see them. */
export function useFlexUserTransactions(
  { vendedorId, month, type }: Filters = {},
  { enabled = true }: { enabled?: boolean } = {},
) {
  const { tenantId } = useTenant();
  const own = useVendedorAtual().data?.id;
  // Compared with undefined on purpose: ?? would turn null, which means everybody, into the own
  // account.
  const whose = vendedorId === undefined ? own : vendedorId;
  return useQuery({
    queryKey: ['flex-user-transactions', tenantId, whose, month, type],
    reads: ['flex_transaction', 'pedidos', 'vendedores'],
    // Whose may be null here but not undefined: until the own seller is known, enabled keeps the
    // query waiting.
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchMovements(whose!, { month, type }),
        () => readSavedMovements(whose, month, type),
      ),
    enabled: enabled && !!tenantId && whose !== undefined,
  });
}
