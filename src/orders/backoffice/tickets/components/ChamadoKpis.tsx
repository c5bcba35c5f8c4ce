/*
 * Reads the ticket counts from one hook and gives each its own tile.
 */
import { IconAlertOctagon, IconCircleCheck, IconClockExclamation, IconTicket } from '@tabler/icons-react';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { useChamadosKpiCounts } from '../data/chamados';

/** The four figures that both ticket pages begin with. */
export function ChamadoKpis() {
  // A count that is null or undefined shows as a dash. A real 0 passes through `??` and shows as
  // 0, so "none" can be told from "not known"; `||` would lose that difference.
  const { abertos, atrasados, criticos, resolvidosHoje } = useChamadosKpiCounts();
  return (
    <KpiGrid>
      <KpiTile title="Abertos" value={abertos ?? '—'} icon={IconTicket} tone="info" />
      <KpiTile title="Em atraso" value={atrasados ?? '—'} icon={IconClockExclamation} tone="orange" />
      <KpiTile title="Críticos" value={criticos ?? '—'} icon={IconAlertOctagon} tone="danger" />
      <KpiTile title="Resolvidos hoje" value={resolvidosHoje ?? '—'} icon={IconCircleCheck} tone="success" />
    </KpiGrid>
  );
}
