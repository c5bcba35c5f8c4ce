/*
 * Draws the four key figures of the day: sales, orders, active customers and pending approvals.
 * The first three come in as stats from the parent, while the approvals are read here by a hook of
 * their own. So the fourth tile can still show a dash when the others already have their numbers.
 */
import { Skeleton } from '@mantine/core';
import { IconBuildingStore, IconCash, IconClipboardCheck, IconReceipt } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { usePendingApprovalsCount } from '@/access/data/pendingApprovals';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { formatMoney } from '@/shared/money';
import { salesCounted } from '@/shared/salesCounted';
import type { DashboardStats } from '../data/dashboardStats';
import { ORDERS_AWAITING_APPROVAL, useMeusPedidosResumo } from '../data/dayAtGlance';
import { percentChange } from '../rules/salesDay';
import styles from './DayFigures.module.css';

/**
 * The sign and size of the trend come from percentChange, with today first and yesterday as the
 * base.
 */
const againstYesterday = (today: number, yesterday: number) => ({
  value: percentChange(today, yesterday),
  label: 'vs ontem',
});

/** Those to decide about or, for who decides about none, the own ones that wait for it. */
function usePendingApprovals(): { count: number | undefined; address: string } {
  const { count, isKnown, mayApprove } = usePendingApprovalsCount();
  // Read before the branch below, because hooks must run in the same order on every render, also
  // for those who may approve.
  const own = useMeusPedidosResumo().data?.aguardandoAprovacao.count;
  if (mayApprove) return { count: isKnown ? count : undefined, address: '/aprovacao-pedidos' };
  // The own count is held back by isKnown as well: 3 own orders still give undefined until it is
  // true. Undefined means not known, which the tile must tell apart from 0.
  return { count: isKnown ? own : undefined, address: ORDERS_AWAITING_APPROVAL };
}

/**
 * hasFailed matters just while stats is missing. Figures that were read before stay on screen
 * after a later failure.
 */
type Props = { stats: DashboardStats | undefined; hasFailed: boolean };

export function DayFigures({ stats, hasFailed }: Props) {
  const navigate = useNavigate();
  const pendingApprovals = usePendingApprovals();
  // Loading gives four skeletons in the same grid as the tiles.
  if (!stats) {
    // What could not be read is told once, above, and never drawn as zero.
    return hasFailed ? null : (
      <FourTiles>
        {[0, 1, 2, 3].map((tile) => (
          <Skeleton key={tile} height={104} radius="lg" />
        ))}
      </FourTiles>
    );
  }
  // The approvals tile has three looks: undefined shows a dash without a tone, 0 is a success, and
  // 2 is a warning. Its click leads to the address that belongs to the count shown.
  return (
    <FourTiles>
      <KpiTile
        title="Vendas Hoje"
        icon={IconCash}
        value={formatMoney(stats.vendasHoje)}
        trend={againstYesterday(stats.vendasHoje, stats.vendasOntem)}
        tone={stats.vendasHoje > 0 ? 'success' : undefined}
        description={salesCounted.net}
      />
      <KpiTile
        title="Pedidos Hoje"
        icon={IconReceipt}
        value={stats.pedidosHoje}
        trend={againstYesterday(stats.pedidosHoje, stats.pedidosOntem)}
        description={salesCounted.net}
      />
      <KpiTile
        title="Clientes Ativos"
        icon={IconBuildingStore}
        value={stats.clientesAtivos}
        description="Clientes da carteira com cadastro ativo, também os que não compraram."
      />
      <KpiTile
        title="Pedidos Pendentes"
        icon={IconClipboardCheck}
        value={pendingApprovals.count ?? '—'}
        tone={
          pendingApprovals.count === undefined
            ? undefined
            : pendingApprovals.count > 0
              ? 'warning'
              : 'success'
        }
        onClick={() => navigate(pendingApprovals.address)}
        description="Quantidade de pedidos aguardando aprovação, geralmente por uso de flexibilidade de preço."
      />
    </FourTiles>
  );
}

/**
 * Shared by the skeletons and the real tiles, so both get the same wrapper and grid. As a const it
 * may stand below its user, which reads it while rendering, after the module has loaded.
 */
const FourTiles = ({ children }: { children: ReactNode }) => (
  <div className={styles.figures}>
    <KpiGrid>{children}</KpiGrid>
  </div>
);
