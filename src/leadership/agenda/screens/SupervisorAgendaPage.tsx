/*
 * Draws the leader's appointments as a month calendar whose days link to their own pages. The
 * month lives in the address parameter "mes": the arrows rewrite it, and the new value gives new
 * bounds and with them a new query. When the appointments arrive, Month lays out the weeks and
 * hands each Day just those dated on it. Without a leader the same grid is drawn with no
 * appointments instead of waiting on the query.
 */
import { ActionIcon, Button, Group, Skeleton } from '@mantine/core';
import { IconChevronLeft, IconChevronRight, IconPlus } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { useCurrentLeader } from '@/leadership/frame/data/leader';
import { type DayKey, formatLongDay, formatMonthAndYear, todayKey } from '@/shared/dates';
import { capitalize, countOf } from '@/shared/text';
import styles from '../components/agenda.module.css';
import { useAgendaSupervisor, useTiposCompromisso } from '../data/appointments';
import {
  type Appointment,
  appointmentStatuses,
  boundsOfMonth,
  hourOf,
  monthBeside,
  weeksOfMonth,
} from '../rules/appointment';

/**
 * The columns begin on Sunday and Month puts the days of a week under them in order, so
 * weeksOfMonth has to return weeks that start on Sunday too.
 */
const WEEKDAYS = ['Dom', 'Seg', 'Ter', 'Qua', 'Qui', 'Sex', 'Sáb'];
/**
 * Entries a cell lists before the rest are folded into a "+n mais" line.
 */
const MOST_SHOWN = 2;
/**
 * Type descriptions are cut here without an ellipsis: "Acompanhamento" appears as "Acompanh".
 */
const TYPE_LETTERS = 8;

/**
 * The formatter takes a whole day, so the first of the month is added: "2025-03" is passed on as
 * "2025-03-01".
 */
const nameOfMonth = (month: string) => capitalize(formatMonthAndYear(`${month}-01`));

export function SupervisorAgendaPage() {
  const { vendedorId } = useCurrentLeader();
  // A day key begins with year and month, so seven characters of "2025-03-14" give "2025-03".
  const thisMonth = todayKey().slice(0, 7);
  const [asked, setMonth] = useAddressParam<string>('mes', thisMonth);
  // The address can be typed by hand, so the parameter is checked before use. "2025-3" and
  // "2025-13" both fall back to the current month, and the month helpers below get nothing but
  // four digits, a hyphen and 01 to 12.
  const month = /^\d{4}-(0[1-9]|1[0-2])$/.test(asked) ? asked : thisMonth;
  const { from, to } = boundsOfMonth(month);
  // The hook runs on every render, as hooks must, even when there is no vendedorId; the branch
  // further down decides whether its result is used.
  const agenda = useAgendaSupervisor(vendedorId, from, to);
  // The day's dialog then has them at hand.
  useTiposCompromisso();

  return (
    <LeadershipLayout
      title="Minha Agenda"
      needsLeader
      subtitle="Gerencie seus compromissos e acompanhamentos"
      help={{
        title: 'Agenda do Supervisor',
        description: 'Calendário de compromissos e acompanhamentos de campo.',
        items: [
          'Clique em um dia para ver/criar compromissos',
          'Cores indicam o status: cinza=programado, azul=em andamento, verde=concluído',
          'Tipos de compromisso podem exigir cliente, vendedor ou questionário',
        ],
        tip: 'Agende acompanhamentos regulares para manter a equipe engajada.',
      }}
      actions={
        <Button
          component={Link}
          to={`/lideranca/agenda/${todayKey()}`}
          leftSection={<IconPlus size={18} aria-hidden />}
        >
          Novo Compromisso
        </Button>
      }
    >
      <Section>
        <Group justify="space-between" mb="sm">
          <ActionIcon aria-label="Mês anterior" onClick={() => setMonth(monthBeside(month, -1))}>
            <IconChevronLeft size={22} aria-hidden />
          </ActionIcon>
          <h2 style={{ margin: 0, fontSize: 18 }}>{nameOfMonth(month)}</h2>
          <ActionIcon aria-label="Próximo mês" onClick={() => setMonth(monthBeside(month, 1))}>
            <IconChevronRight size={22} aria-hidden />
          </ActionIcon>
        </Group>
        {vendedorId ? (
          <QueryState query={agenda} loading={<Skeleton height={420} />}>
            {(appointments) => <Month month={month} appointments={appointments} />}
          </QueryState>
        ) : (
          <Month month={month} appointments={[]} />
        )}
      </Section>
      <Group gap="md">
        {Object.values(appointmentStatuses).map(({ label, tone }) => (
          <span key={label} className={`${parts.quiet} ${toneClass(tone)}`}>
            <span className={styles.dot} />
            {label}
          </span>
        ))}
      </Group>
    </LeadershipLayout>
  );
}

/**
 * Days that fill up the first or last week from a neighbouring month are told apart by their
 * prefix: in "2025-03", the day "2025-04-01" gets isBeside. Appointments are matched by plain text
 * equality, so data_programada must have the same form as a day key; a value that also carried a
 * time would land in no cell.
 */
const Month = ({ month, appointments }: { month: string; appointments: readonly Appointment[] }) => (
  <table className={styles.month} aria-label={nameOfMonth(month)}>
    <thead>
      <tr>
        {WEEKDAYS.map((name) => (
          <th key={name}>{name}</th>
        ))}
      </tr>
    </thead>
    <tbody>
      {weeksOfMonth(month).map((week) => (
        <tr key={week[0]}>
          {week.map((day) => (
            <td key={day}>
              <Day
                day={day}
                isBeside={!day.startsWith(month)}
                appointments={appointments.filter(({ data_programada }) => data_programada === day)}
              />
            </td>
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);

/**
 * The appointments are already narrowed to this day by Month; Day counts and lists them without
 * checking their dates again.
 */
type DayProps = { day: DayKey; isBeside: boolean; appointments: readonly Appointment[] };

/**
 * The whole cell is one link, and its aria-label gives the long date and the count, because a
 * label replaces the abbreviated content for screen readers. The data attributes use "||
 * undefined" since React would write false out as the text "false", leaving the attribute present
 * for any style that tests for it.
 */
function Day({ day, isBeside, appointments }: DayProps) {
  // The badge and the remainder use the full count, not the shortened list: with 5 appointments
  // the badge says 5, two are listed and "+3 mais" follows. A status without an entry in
  // appointmentStatuses gets the neutral tone instead of failing.
  const count = appointments.length;
  return (
    <Link
      to={`/lideranca/agenda/${day}`}
      className={styles.day}
      data-beside={isBeside || undefined}
      aria-label={`${formatLongDay(day)}, ${countOf(count, 'compromisso', 'compromissos')}`}
    >
      <span className={styles.number} data-today={day === todayKey() || undefined}>
        {Number(day.slice(8))}
      </span>{' '}
      {count > 0 && <span className={styles.count}>{count}</span>}
      {appointments.slice(0, MOST_SHOWN).map((appointment) => (
        <span
          key={appointment.id}
          className={`${styles.entry} ${toneClass(appointmentStatuses[appointment.status]?.tone ?? 'neutral')}`}
        >
          <span className={styles.dot} />
          {hourOf(appointment.hora_inicio)} {appointment.tipo_compromisso?.descricao.slice(0, TYPE_LETTERS)}
        </span>
      ))}
      {count > MOST_SHOWN && <span className={styles.entry}>+{count - MOST_SHOWN} mais</span>}
    </Link>
  );
}
