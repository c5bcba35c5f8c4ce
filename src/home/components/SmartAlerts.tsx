/*
 * Gathers overdue visits, the user's orders and pending approvals into a list of alert cards, each
 * with a button that leads to the matching page. Reads that failed without any data are collected
 * into one card that can repeat them. Apart from the cards, an effect sends a device notification
 * when the number of overdue visits grows. The section disappears when nothing waits and the user
 * has no active customers.
 */
import { Button } from '@mantine/core';
import { IconBell } from '@tabler/icons-react';
import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { usePendingApprovalsCount } from '@/access/data/pendingApprovals';
import { useTold } from '@/kit/lists/toldFailures';
import { Section } from '@/kit/page/Section';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { formatMoney } from '@/shared/money';
import { useDashboardStats } from '../data/dashboardStats';
import {
  ORDERS_AWAITING_APPROVAL,
  useCriticalRuptureAlerts,
  useMeusPedidosResumo,
  useVisitasAtrasadas,
} from '../data/dayAtGlance';
import { useNotificationPermission } from '../data/notificationPermission';
import { AlertCard } from './AlertCard';
import styles from './SmartAlerts.module.css';

/** What waits for the user today, with the way to it. */
export function SmartAlerts() {
  const navigate = useNavigate();
  const { permission, isGranted, requestPermission, sendNotification } = useNotificationPermission();
  const { isOnline } = useOnlineStatus();
  const visits = useVisitasAtrasadas();
  const summary = useMeusPedidosResumo();
  const approvals = usePendingApprovalsCount();
  // The rupture alerts get no card here. They are read so that their failure is told too, since
  // the banner for them shows nothing when the read fails.
  const reads = [visits, summary, approvals.read, useCriticalRuptureAlerts()];
  // A query whose refresh failed but which still holds older data is not counted, as its card can
  // still be drawn.
  const unread = reads.filter(({ data, isError }) => isError && data === undefined);
  useTold(unread);
  const overdue = visits.data ?? [];
  const orders = summary.data;
  const pendingApprovals = approvals.count;
  // Just a known 0 means no customers. While the figures are loading or have failed, the value is
  // undefined and this is true.
  const hasCustomers = useDashboardStats().data?.clientesAtivos !== 0;
  // The count at the last render, kept in a ref so that writing it causes no new render. Starting
  // at 0, it lets visits already overdue at the first reading be notified.
  const lastOverdue = useRef(0);
  const overdueCount = overdue.length;

  // Has no dependency list and so runs after each render. The comparison keeps it from repeating
  // itself: going from 2 to 3 notifies, staying at 3 or falling to 1 does not, and rising again
  // from 1 to 2 does.
  useEffect(() => {
    if (isGranted && overdueCount > lastOverdue.current) {
      void sendNotification('Visitas Atrasadas', {
        body: `Você tem ${overdueCount} visita(s) programada(s) ainda não realizada(s)`,
        tag: 'visitas-atrasadas',
      });
    }
    // Kept up to date without permission too. If 3 visits are overdue when the user allows
    // notifications, nothing is sent until there are 4.
    lastOverdue.current = overdueCount;
  });

  // At most two names go into the card. With three overdue visits it ends in "...", which is added
  // where the text is built.
  const lateCustomers = overdue
    .slice(0, 2)
    .map(({ cliente_nome }) => cliente_nome)
    .join(', ');
  // Undefined counts like 0 here, so reads that are still loading do not keep the section open.
  const isQuiet = [
    unread.length,
    orders?.rascunhos.count,
    orders?.aguardandoAprovacao.count,
    overdueCount,
    pendingApprovals,
  ].every((count) => !count);
  // With customers the section stays even when quiet, because the card on customers without recent
  // orders is still shown.
  if (isQuiet && !hasCustomers) return null;
  return (
    <Section
      title="Alertas Inteligentes"
      plain
      actions={
        !isGranted && (
          <Button
            variant="subtle"
            size="compact-sm"
            color={permission === 'denied' ? 'red' : undefined}
            px={4}
            onClick={() => void requestPermission()}
          >
            <IconBell size={16} className={styles.allowIcon} aria-hidden />
            {permission === 'denied' ? 'Notificações bloqueadas' : 'Ativar notificações'}
          </Button>
        )
      }
    >
      <div className={styles.alerts}>
        {isOnline && unread.length > 0 && (
          <AlertCard
            type="warning"
            title="Nem todos os alertas puderam ser carregados"
            description="Pode haver pedidos ou visitas que esperam por você."
            actionLabel="Tentar novamente"
            onAction={() => {
              // Repeats just the reads that failed, so the cards already drawn are not read again.
              for (const query of unread) void query.refetch();
            }}
          />
        )}
        {orders && orders.rascunhos.count > 0 && (
          <AlertCard
            type="warning"
            title={`Você possui ${orders.rascunhos.count} pedido(s) em rascunho`}
            description={`Valor total: ${formatMoney(orders.rascunhos.total)}`}
            actionLabel="Ver rascunhos"
            onAction={() => navigate('/pedidos?status=draft&periodo=tudo')}
          />
        )}
        {orders && orders.aguardandoAprovacao.count > 0 && (
          <AlertCard
            type="info"
            title={`Você possui ${orders.aguardandoAprovacao.count} pedido(s) aguardando aprovação`}
            description={`Valor total: ${formatMoney(orders.aguardandoAprovacao.total)}`}
            actionLabel="Ver pedidos"
            onAction={() => navigate(ORDERS_AWAITING_APPROVAL)}
          />
        )}
        {overdueCount > 0 && (
          <AlertCard
            type="danger"
            title={`${overdueCount} visita(s) atrasada(s)`}
            description={`Visitas programadas para hoje ainda não realizadas: ${lateCustomers}${overdueCount > 2 ? '...' : ''}`}
            actionLabel="Ver roteiro"
            onAction={() => navigate('/roteiro')}
          />
        )}
        {pendingApprovals > 0 && (
          <AlertCard
            type="warning"
            title={`${pendingApprovals} pedido(s) aguardando aprovação`}
            description="Existem pedidos com flexibilidade de preço que precisam de aprovação"
            actionLabel="Aprovar pedidos"
            onAction={() => navigate('/aprovacao-pedidos')}
          />
        )}
        {hasCustomers && (
          <AlertCard
            type="info"
            title="Oportunidade identificada"
            description="Analise os clientes sem pedidos recentes"
            actionLabel="Ver clientes"
            onAction={() => navigate('/clientes')}
          />
        )}
      </div>
    </Section>
  );
}
