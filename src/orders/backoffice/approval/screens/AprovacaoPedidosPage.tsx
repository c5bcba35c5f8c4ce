/*
 * Lets administrators and leaders into a two-panel screen: a searchable list of orders held for
 * approval beside the details of the one picked. The role check comes first, and the queue with
 * its queries is mounted only once a role allows it. A click on a row puts its order into
 * `selected`, which both the highlighted row and the detail panel read. The held-orders query
 * feeds the list, the count badge and the refresh of `selected`, so an order that drops out of the
 * result leaves the list while its details stay open.
 */
import { Button } from '@mantine/core';
import { IconClipboardCheck, IconHandClick, IconShieldLock } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import { UnreadAccess } from '@/access/components/UnreadAccess';
import { useIsAdmin, useIsLeader } from '@/access/data/roles';
import { useLiveTable } from '@/backend/useLiveTable';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import { MessageCard, MessageScreen } from '@/kit/lists/MessageCard';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { bonusNote } from '@/shared/orderFigures';
import styles from '../components/approval.module.css';
import { HeldOrderDetail } from '../components/HeldOrderDetail';
import { usePedidosPendentesAprovacao } from '../data/approvals';
import { type HeldOrder, searchHeldOrders } from '../rules/priceApproval';

/** Where leaders and administrators decide about prices, gifts and remarks that a salesperson may not grant. */
export function AprovacaoPedidosPage() {
  const isAdmin = useIsAdmin();
  const leader = useIsLeader();
  // Both role queries have to settle before anything is decided; otherwise a leader whose role is
  // still loading would briefly see the refusal.
  if (isAdmin.isLoading || leader.isLoading) return <PageSpinner fullScreen />;
  if (isAdmin.data || leader.isLeader) return <ApprovalQueue />;
  // Stands after the positive checks, so an administrator gets in even when the leader role could
  // not be read. Without either role, an unread one leads to a retry instead of a refusal.
  if (leader.isUnknown) return <UnreadAccess readAgain={leader.refetch} />;
  return (
    <MessageScreen
      icon={IconShieldLock}
      tone="danger"
      title="Acesso Negado"
      text="Somente administradores e líderes aprovam pedidos."
      actions={
        <Button component={Link} to="/" variant="subtle">
          Voltar ao início
        </Button>
      }
    />
  );
}

function ApprovalQueue() {
  const [search, setSearch] = useAddressSearch();
  // Keeps the whole order and not just its id: once decided, it can no longer be found in the
  // query result, yet the detail panel still has to draw it.
  const [selected, setSelected] = useState<HeldOrder | null>(null);
  const detail = useRef<HTMLDivElement>(null);
  const held = usePedidosPendentesAprovacao();
  // Decided, it leaves the queue and stays on the screen; changed meanwhile, it is shown as it stands now.
  const current = held.data?.find(({ id }) => id === selected?.id);
  // Setting state while rendering makes React repeat this component before its children are drawn,
  // so the panel never shows the stale row. The comparison by identity ends the repetition: the
  // second time `selected` is the very object found in the list.
  if (current && current !== selected) setSelected(current);
  const count = held.data?.length;
  const isPhone = useIsPhone();
  useLiveTable({ table: 'pedidos' });

  // Where the panels stand below each other, a tap in the list would seem to do nothing.
  const selectedId = selected?.id;
  // Depends on the id and not on the order, so fresh data for the same order doesn't make the page
  // jump. It runs after the render in which the panel received the new order.
  useEffect(() => {
    if (selectedId && window.matchMedia('(max-width: 61.99em)').matches) {
      detail.current?.scrollIntoView({ block: 'start', behavior: 'smooth' });
    }
  }, [selectedId]);

  // A list that isn't loaded has no count and gets no badge, whereas 0 is a result and shows "0
  // pendentes" in the success tone. A count of 1 gives "1 pendente" and 2 gives "2 pendentes",
  // both as a warning.
  const badge = count !== undefined && (
    <StatusPill
      tone={count > 0 ? 'warning' : 'success'}
      label={`${count} ${count === 1 ? 'pendente' : 'pendentes'}`}
    />
  );

  return (
    <PageFrame
      back="/"
      title="Aprovação de Pedidos"
      subtitle={<>Pedidos pendentes por preço flexionado ou bonificação {isPhone && badge}</>}
      actions={!isPhone && badge}
      search={
        <SearchField
          label="Buscar pedidos pendentes"
          placeholder="Buscar por número, cliente ou vendedor..."
          value={search}
          onChange={setSearch}
        />
      }
    >
      <div className={styles.panels}>
        <Section title="Pedidos Pendentes" plain>
          <DataList
            label="Pedidos pendentes"
            query={held}
            items={(orders) => searchHeldOrders(orders, search)}
            itemKey={({ id }) => id}
            estimatedHeight={88}
            renderItem={(order) => (
              <HeldOrderRow
                order={order}
                isSelected={order.id === selected?.id}
                onSelect={() => setSelected(order)}
              />
            )}
            empty={{ icon: IconClipboardCheck, title: 'Nenhum pedido pendente de aprovação' }}
          />
        </Section>
        <div ref={detail} className={styles.detail} data-empty={!selected || undefined}>
          <Section
            title="Detalhes do Pedido"
            actions={
              isPhone && (
                <Button
                  variant="subtle"
                  size="sm"
                  onClick={() => window.scrollTo({ top: 0, behavior: 'smooth' })}
                >
                  Ver a lista
                </Button>
              )
            }
          >
            {selected ? (
              <HeldOrderDetail key={selected.id} order={selected} isDecided={!current} />
            ) : (
              <MessageCard icon={IconHandClick} title="Selecione um pedido para ver os detalhes" />
            )}
          </Section>
        </div>
      </div>
    </PageFrame>
  );
}

type RowProps = { order: HeldOrder; isSelected: boolean; onSelect: () => void };

/**
 * The whole row is one button, and `aria-pressed` tells screen readers which order the detail
 * panel shows.
 */
const HeldOrderRow = ({ order, isSelected, onSelect }: RowProps) => (
  <button type="button" className={styles.order} aria-pressed={isSelected} onClick={onSelect}>
    <span>
      <strong>{order.numero}</strong>
      <span>{customerNameOf(order.cliente)}</span>
      <span className={parts.quiet}>Vendedor: {order.vendedor?.nome ?? 'N/A'}</span>
    </span>
    <span>
      <strong>{formatMoney(order.valor_total)}</strong>
      <span className={parts.quiet}>{bonusNote(order)}</span>
      <span className={parts.quiet}>{formatDateTime(order.data_pedido)}</span>
    </span>
  </button>
);
