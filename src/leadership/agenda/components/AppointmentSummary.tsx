/*
 * Draws the card that shows one appointment: type and status, time, seller, customer and a note
 * that a location was recorded. The rows below the heading appear only if their data is there, so
 * a bare appointment shrinks to its heading. The type's colour reaches the stylesheet through the
 * CSS variable --bar.
 */
import { IconBuildingStore, IconClock, IconMapPin, IconUser } from '@tabler/icons-react';
import type { CSSProperties, ReactNode } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { joinFilled } from '@/shared/text';
import { type Appointment, appointmentStatuses, DEFAULT_COLOR, hourOf } from '../rules/appointment';
import styles from './agenda.module.css';

/**
 * A filled when does more than replace the hours: it also adds the seller's code and hides the
 * location row.
 */
type Props = { appointment: Appointment; when?: string; children?: ReactNode };

/** What, when, with whom and where it stands; its deeds below. */
export function AppointmentSummary({ appointment, when, children }: Props) {
  const { tipo_compromisso: type, vendedor, cliente, status } = appointment;
  // Hours 08:00:00 and 09:30:00 are handed over as 08:00 and 09:30. An end without a start is left
  // out.
  const time =
    when ??
    joinFilled(
      [hourOf(appointment.hora_inicio), appointment.hora_inicio && hourOf(appointment.hora_fim)],
      ' - ',
    );
  // A status missing from the table gives undefined, and the pill is skipped.
  const look = appointmentStatuses[status];
  return (
    <article className={styles.card} style={{ '--bar': type?.cor ?? DEFAULT_COLOR } as CSSProperties}>
      <div className={parts.toolbar} data-spread>
        <strong>{type?.descricao ?? 'Compromisso'}</strong>
        {look && <StatusPill size="sm" {...look} />}
      </div>
      {time && (
        <p>
          <IconClock size={16} aria-hidden /> {time}
        </p>
      )}
      {vendedor && (
        <p>
          <IconUser size={16} aria-hidden /> {vendedor.nome}
          {when && ` (${vendedor.codigo})`}
        </p>
      )}
      {cliente && (
        <p>
          <IconBuildingStore size={16} aria-hidden /> {customerNameOf(cliente)}
        </p>
      )}
      {appointment.latitude !== null && !when && (
        <p className={parts.quiet}>
          <IconMapPin size={16} aria-hidden /> Localização registrada
        </p>
      )}
      {children}
    </article>
  );
}
