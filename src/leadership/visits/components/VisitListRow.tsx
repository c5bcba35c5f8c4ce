/*
 * Renders one visit of the team list as a card. The status picks icon and colour, and a second
 * lookup decides whether a reason for a missed visit or a missing sale is added below the date.
 */
import { IconCircleCheck, IconCircleX, IconClock, IconMapPin } from '@tabler/icons-react';
import { ListCard } from '@/kit/lists/ListCard';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatDate } from '@/shared/dates';
import { joinFilled } from '@/shared/text';
import { statusVisitaConfig, wasVisited } from '@/visits/rules/visita';
import styles from '../../team/components/team.module.css';
import type { TeamVisit } from '../data/teamVisits';

/**
 * Keyed by plain strings because the status arrives untyped; a value not listed here falls back to
 * the clock. The two visited looks share an icon and differ in tone alone.
 */
const statusLooks: Record<string, { icon: typeof IconClock; tone: string }> = {
  realizada: { icon: IconCircleCheck, tone: 'success' },
  venda_sem_sucesso: { icon: IconCircleCheck, tone: 'warning' },
  nao_realizada: { icon: IconCircleX, tone: 'danger' },
};
const open = { icon: IconClock, tone: 'neutral' };

export function VisitListRow({ visit, vendedor }: { visit: TeamVisit; vendedor?: string }) {
  const { icon: Icon, tone } = statusLooks[visit.status] ?? open;
  const reason = reasonOf(visit);
  return (
    <ListCard
      leading={
        <Icon
          size={22}
          className={`${styles.toned} ${toneClass(tone)}`}
          role="img"
          aria-label={statusVisitaConfig(visit.status).label}
        />
      }
      title={
        <>
          {visit.clientes?.nome_fantasia || visit.clientes?.razao_social}{' '}
          {visit.pedido_id && <StatusPill size="sm" tone="success" label="Pedido" />}
        </>
      }
      subtitle={
        <>
          {joinFilled(
            [vendedor, formatDate(visit.data_programada), visit.hora_programada?.slice(0, 5)],
            ' • ',
          )}
          {reason && (
            <span className={`${styles.toned} ${toneClass(reason.tone)}`} style={{ display: 'block' }}>
              {reason.text}
            </span>
          )}
        </>
      }
      aside={visit.latitude !== null && <IconMapPin size={18} role="img" aria-label="Com localização" />}
    />
  );
}

/**
 * Gives at most one reason, and null when the matching text is empty.
 */
function reasonOf({ status, pedido_id, motivo_nao_visita, motivo_sem_venda }: TeamVisit) {
  if (status === 'nao_realizada' && motivo_nao_visita) {
    return { tone: 'danger', text: `Motivo: ${motivo_nao_visita}` };
  }
  // An order on the visit outweighs a recorded reason: with pedido_id set, the 'Sem venda' line is
  // left out.
  if (wasVisited(status) && !pedido_id && motivo_sem_venda) {
    return { tone: 'warning', text: `Sem venda: ${motivo_sem_venda}` };
  }
  return null;
}
