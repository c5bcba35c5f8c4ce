/*
 * Shows the order list with its period, filters and search, and opens the detail dialog and the
 * order form from it. The address drives much of the state: useListFilters reads the starting
 * filters and period from it, and two effects act on links that ask for a new order or for a
 * certain one, then remove those parameters. Period, customer, type and states go into the query,
 * while search text and origin narrow the rows already loaded. The chosen row is kept in state and
 * decides whether the detail dialog is open.
 */
import { Button, CloseButton } from '@mantine/core';
import { IconPlus, IconUser } from '@tabler/icons-react';
import { useEffect, useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useIsAdmin, useIsLeaderCargo } from '@/access/data/roles';
import { useLiveTable } from '@/backend/useLiveTable';
import { openOrderForm, useOrderFormAtHand } from '@/calls/orderForm';
import { DateField } from '@/kit/fields/DateField';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import { InfoMark } from '@/kit/marks/InfoMark';
import { currentParams } from '@/kit/page/typedAddress';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { formatMoney } from '@/shared/money';
import { salesCounted } from '@/shared/salesCounted';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { OrderDetailsDialog } from '../../detail/components/OrderDetailsDialog';
import { usePreparedOrderDocuments } from '../../documents/components/useOrderDocuments';
import { OrderCard } from '../components/OrderCard';
import { OrderCardDialogs } from '../components/OrderCardDialogs';
import { OrderFilterMenu } from '../components/OrderFilterMenu';
import styles from '../components/orders.module.css';
import { PendingOrdersOutboxCard } from '../components/PendingOrdersOutboxCard';
import { PEDIDOS_LIST_LIMIT, usePedidosList, useVendasHoje } from '../data/orders';
import {
  CUSTOM,
  countActiveFilters,
  type ListFilters,
  noFilters,
  type Period,
  type PeriodCode,
  periodBounds,
  periodOptions,
  shownOrders,
  TODAY,
  WHOLE_TIME,
} from '../rules/orderFilters';
import type { PedidoListRow } from '../rules/orderRow';

/**
 * One shared array, so `rows` keeps the same identity while there is no data instead of being a
 * new array on every render.
 */
const NO_ORDERS: PedidoListRow[] = [];

/** The orders that a user follows, those that still wait on the device, and the way to a new one. */
export function PedidosPage() {
  const [params, setParams] = useSearchParams();
  const cliente = params.get('cliente');
  const { filters, setFilters, period, setPeriod } = useListFilters(params);
  const [search, setSearch] = useAddressSearch();
  // Holds the row itself, not its id, so the dialog keeps its order even when a new answer or
  // another filter drops that row from the list.
  const [selected, setSelected] = useState<PedidoListRow | null>(null);
  // The answer is undefined until it is known, so comparing with true treats a user as no
  // administrator until then.
  const isAdmin = useIsAdmin().data === true;
  const isLeader = useIsLeaderCargo();

  useLiveTable({ table: 'pedidos' });
  useOrderFormAtHand();
  usePreparedOrderDocuments();
  // `filters.origin` is left out here: shownOrders applies it, along with the search, to what this
  // query returns.
  const orders = usePedidosList({
    ...periodBounds(period),
    type: filters.type,
    statuses: filters.statuses,
    situacoes: filters.situacoes,
    clienteId: cliente,
  });
  const { isOnline } = useOnlineStatus();
  const rows = orders.data ?? NO_ORDERS;
  // An empty answer means that there are no orders at all only if nothing narrows the list: whole
  // time, no customer, no active filter.
  const isWholeList = period.code === WHOLE_TIME && !cliente && countActiveFilters(filters) === 0;
  // Being online matters as well, because the rows saved on the device may be just a part of the
  // orders.
  const hasNoOrders = isWholeList && isOnline && rows.length === 0;
  // The address carries only the customer's id, so the name is borrowed from any loaded order of
  // that customer, with a general word while there is none.
  const clienteNome = rows.find(({ cliente_id }) => cliente_id === cliente)?.cliente_nome ?? 'Cliente';

  // Both parameters are required; that the second is present is what allows the non-null assertion
  // in the effect below.
  const wantsNewOrder = params.get('novo') === 'true' && params.has('cliente_id');
  useEffect(() => {
    if (!wantsNewOrder) return;
    openOrderForm({
      clienteId: params.get('cliente_id')!,
      recommendActionId: params.get('action') ?? undefined,
    });
    // Without this removal the effect would open the form again whenever `params` changes.
    // `replace` keeps the address that opens the form out of the history, so going back does not
    // trigger it.
    setParams(addressWithout('cliente_id', 'novo', 'action'), { replace: true });
  }, [wantsNewOrder, params, setParams]);

  // A link with ?pedido= can be served only once its row is loaded. Until then this is undefined
  // and the parameter stays in the address.
  const wanted = rows.find(({ id }) => id === params.get('pedido'));
  useEffect(() => {
    // An order already open is not pushed aside; the linked one waits until the dialog closes and
    // `selected` is null again.
    if (!wanted || selected) return;
    setSelected(wanted);
    setParams(addressWithout('pedido'), { replace: true });
  }, [wanted, selected, setParams]);

  // Changing the period's code keeps its two dates, so returning to the custom period finds them
  // again. The hint about the limit counts the loaded rows before search and origin narrow them,
  // so it stays while a search shows only a few.
  return (
    <AppPage title="Pedidos" subtitle={cliente ? `Pedidos de ${clienteNome}` : 'Gestão de pedidos'}>
      {cliente && (
        <div className={styles.customer}>
          <IconUser size={18} aria-hidden />
          <span>{clienteNome}</span>
          <CloseButton
            size={32}
            aria-label="Remover filtro de cliente"
            onClick={() => setParams(addressWithout('cliente'))}
          />
        </div>
      )}
      <SalesToday onNewOrder={() => openOrderForm({})} />
      <div className={styles.tools}>
        <div className={styles.period}>
          <SelectField
            label="Período"
            hideLabel
            placeholder="Período"
            value={period.code}
            onChange={(code) => code && setPeriod({ ...period, code: code as PeriodCode })}
            options={periodOptions}
          />
        </div>
        <SearchField
          label="Buscar pedido"
          placeholder="Buscar pedido..."
          value={search}
          onChange={setSearch}
        />
        <OrderFilterMenu filters={filters} onChange={setFilters} />
        {period.code === CUSTOM && <CustomPeriod period={period} onChange={setPeriod} />}
      </div>
      <PendingOrdersOutboxCard />
      {!isOnline && orders.data && (
        <p className={styles.hint}>
          Sem conexão: estes são os pedidos salvos neste aparelho, e pode haver outros no período. PDF,
          WhatsApp e chamados voltam com o sinal.
        </p>
      )}
      {rows.length >= PEDIDOS_LIST_LIMIT && (
        <p className={styles.hint}>
          Mostrando os {PEDIDOS_LIST_LIMIT} pedidos mais recentes do período. Use o período, os filtros ou a
          busca para encontrar pedidos mais antigos.
        </p>
      )}
      <OrderCardDialogs>
        <DataList
          label="Pedidos"
          query={orders}
          items={(data) => shownOrders(data, search, filters.origin)}
          itemKey={({ id }) => id}
          estimatedHeight={132}
          renderItem={(order) => (
            <OrderCard order={order} onClick={() => setSelected(order)} showVendedor={isAdmin || isLeader} />
          )}
          empty={{
            title: hasNoOrders ? 'Nenhum pedido cadastrado ainda' : 'Nenhum pedido encontrado',
            text: rows.length === 0 && <NextStep />,
          }}
        />
      </OrderCardDialogs>

      <OrderDetailsDialog
        order={selected}
        open={selected !== null}
        onOpenChange={(open) => !open && setSelected(null)}
        onEdit={(orderId) => openOrderForm({ orderId })}
        onReplicate={(replicateFromOrderId) => openOrderForm({ replicateFromOrderId })}
      />
    </AppPage>
  );
}

/**
 * Builds the address that remains once some parameters are gone, for setParams to write. It starts
 * from currentParams() rather than from the `params` of a render. Names that are not present are
 * simply ignored by `delete`.
 */
function addressWithout(...names: string[]): URLSearchParams {
  const rest = currentParams();
  for (const name of names) rest.delete(name);
  return rest;
}

/** Filters stand in the address; a link that names some of them brings others to begin with. */
function useListFilters(params: URLSearchParams) {
  const status = params.get('status') ?? '';
  // A link to one customer, or one with periodo=tudo, begins with the whole time; otherwise the
  // list begins with today. So ?cliente=c1 also brings that customer's old orders.
  const isWholeTime = params.has('cliente') || params.get('periodo') === 'tudo';
  // 'pending,approved' becomes two statuses, and filter(Boolean) drops empty pieces such as the
  // one in 'pending,,approved'. The memo depends on the text alone, so other changes of the
  // address do not hand useAddressFilters a new object.
  const usual = useMemo(
    (): ListFilters => ({ ...noFilters, statuses: status.split(',').filter(Boolean) }),
    [status],
  );
  const [filters, setFilters] = useAddressFilters(usual);
  // Memoized for the same reason: the starting period changes only when `isWholeTime` does.
  const usualPeriod = useMemo(
    (): Period => ({ code: isWholeTime ? WHOLE_TIME : TODAY, from: null, to: null }),
    [isWholeTime],
  );
  const [period, setPeriod] = useAddressFilters(usualPeriod, 'datas');
  return { filters, setFilters, period, setPeriod };
}

/**
 * Asks for its figure by itself, so the period and filters of the list do not affect it. A dash
 * stands for an unknown total, while a known total of 0 is shown as money.
 */
function SalesToday({ onNewOrder }: { onNewOrder: () => void }) {
  const { data } = useVendasHoje();
  return (
    <section className={styles.today}>
      <div>
        <h2 className={parts.quiet}>
          Vendas de Hoje <InfoMark text={salesCounted.day} />
        </h2>
        <p className={styles.todayValue}>{data === undefined ? '—' : formatMoney(data)}</p>
      </div>
      <Button leftSection={<IconPlus size={20} aria-hidden />} onClick={onNewOrder}>
        Novo Pedido
      </Button>
    </section>
  );
}

type CustomPeriodProps = { period: Period; onChange: (period: Period) => void };

/**
 * Each field spreads the whole period before setting its own end, so the code and the other date
 * survive. Clearing one end leaves the other in force.
 */
const CustomPeriod = ({ period, onChange }: CustomPeriodProps) => (
  <div className={styles.range}>
    <DateField
      label="Data inicial"
      value={period.from}
      onChange={(from) => onChange({ ...period, from })}
      clearable
    />
    <span>até</span>
    <DateField
      label="Data final"
      value={period.to}
      onChange={(to) => onChange({ ...period, to })}
      clearable
    />
  </div>
);
