/*
 * Lists the first of today's appointments for the current leader in a small dashboard card, in the
 * order the day's query returns them. The screen width decides how many rows fit, and a day
 * without any gets a line of text instead.
 */
import { Anchor } from '@mantine/core';
import { Link } from 'react-router';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { todayKey } from '@/shared/dates';
import { useAgendaDia } from '../../agenda/data/appointments';
import { useCurrentLeader } from '../../frame/data/leader';
import styles from './TodaysAppointments.module.css';

/**
 * With five appointments, a screen below desktop width shows two rows and "+3 mais", and a desktop
 * shows four rows. The remainder line belongs to the narrow layout alone.
 */
const SHOWN = { phone: 2, desk: 4 };
/**
 * Taken when an appointment has no type or its type has no colour. The || below also catches an
 * empty string, which ?? would let through and leave the marker without a background.
 */
const USUAL_COLOR = '#3b82f6';

/** The next things in the leader's own day. */
export function TodaysAppointments() {
  const { vendedorId } = useCurrentLeader();
  const appointments = useAgendaDia(vendedorId, todayKey());
  const isBelowDesktop = useIsBelowDesktop();
  const most = isBelowDesktop ? SHOWN.phone : SHOWN.desk;
  return (
    <Section
      title="Hoje"
      actions={
        <Anchor component={Link} to="/lideranca/agenda">
          Agenda
        </Anchor>
      }
    >
      <QueryState query={appointments} loading={<SkeletonRows count={1} height={44} />}>
        {(list) => (
          <>
            {list.length === 0 && <p className={parts.quiet}>Sem compromissos</p>}
            {list.slice(0, most).map(({ id, tipo_compromisso: type, vendedor, hora_inicio }) => (
              <div key={id} className={styles.row}>
                <i style={{ background: type?.cor || USUAL_COLOR }} aria-hidden />
                <span>
                  {type?.descricao}
                  <small>{vendedor?.nome}</small>
                </span>
                <time>{hora_inicio?.slice(0, 5)}</time>
              </div>
            ))}
            {isBelowDesktop && list.length > most && (
              <p className={parts.quiet}>+{list.length - most} mais</p>
            )}
          </>
        )}
      </QueryState>
    </Section>
  );
}
