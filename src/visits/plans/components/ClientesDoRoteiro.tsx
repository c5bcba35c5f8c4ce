/*
 * Lists the customers in a table where each weekday of the plan can be ticked. It holds no plan
 * state: ticks are read from `daysOf`, and a click goes out through `onToggleDay`, to come back as
 * a new map from the parent. The columns are built on each render because the days take one shared
 * column on a phone and a column each on wider screens. Two more row actions, placing a customer
 * on the map and opening his schedule, are handed to the parent as well.
 */
import { ActionIcon, Tooltip } from '@mantine/core';
import { IconCalendarCog, IconMapPin, IconMapPinOff } from '@tabler/icons-react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { positionOf } from '@/shared/geo';
import { capitalize, joinFilled } from '@/shared/text';
import {
  clienteVisitaNaSemana,
  type DiaRoteiro,
  diasRoteiro,
  frequenciaSigla,
  type SemanaDoPlano,
} from '@/visits/rules/schedule';
import type { ClienteRoteiro } from '../rules/plan';
import styles from './plans.module.css';

type Props = {
  clientes: readonly ClienteRoteiro[];
  /**
   * Keyed by customer id. A customer without an entry counts as having no days.
   */
  daysOf: ReadonlyMap<string, readonly DiaRoteiro[]>;
  week: SemanaDoPlano;
  onToggleDay: (clienteId: string, day: DiaRoteiro) => void;
  onLocate: (cliente: ClienteRoteiro) => void;
  onSchedule: (cliente: ClienteRoteiro) => void;
};

/** The salesperson's customers, with the weekdays of the plan to tick. */
export function ClientesDoRoteiro({ clientes, daysOf, week, onToggleDay, onLocate, onSchedule }: Props) {
  const isPhone = useIsPhone();
  const isNarrow = useIsBelowDesktop();
  // Marks a customer who is not visited in the chosen week. It affects the look of the name alone;
  // the row stays and its days can still be ticked.
  const isAway = (cliente: ClienteRoteiro) => !clienteVisitaNaSemana(cliente, week);
  const hasDay = ({ id }: ClienteRoteiro, day: DiaRoteiro) => daysOf.get(id)?.includes(day) ?? false;
  // Used by both layouts. The short day name is written out on the phone, where no column heading
  // says which day a box is for. It is hidden from screen readers because the input's own label
  // already gives the day and the customer.
  const dayBox = (cliente: ClienteRoteiro, { value, label, short }: (typeof diasRoteiro)[number]) => (
    <label key={value} className={styles.tick}>
      <input
        type="checkbox"
        aria-label={`${label}: ${customerNameOf(cliente)}`}
        checked={hasDay(cliente, value)}
        onChange={() => onToggleDay(cliente.id, value)}
      />
      {isPhone && <span aria-hidden>{short}</span>}
    </label>
  );
  // On a phone one wide column holds all the boxes. Elsewhere each day becomes a narrow column,
  // keyed by the day's value and headed by its short name.
  const dayColumns: TableColumn<ClienteRoteiro>[] = isPhone
    ? [
        {
          key: 'dias',
          title: 'Dias',
          onPhone: 'wide',
          cell: (cliente) => (
            <div className={styles.ticks}>{diasRoteiro.map((day) => dayBox(cliente, day))}</div>
          ),
        },
      ]
    : diasRoteiro.map((day) => ({
        key: day.value,
        title: day.short,
        align: 'center',
        width: 44,
        cell: (cliente) => dayBox(cliente, day),
      }));

  const columns: TableColumn<ClienteRoteiro>[] = [
    {
      key: 'nome',
      title: 'Cliente',
      isMain: true,
      onPhone: 'title',
      sortBy: customerNameOf,
      // `|| undefined` leaves the attribute out for customers visited this week. React would write
      // a plain false as data-away="false", which a selector for the mere attribute still matches.
      cell: (cliente) => (
        <span className={styles.name} data-away={isAway(cliente) || undefined}>
          {customerNameOf(cliente)}
          {/* The salesperson's day leaves them out, whatever the plan says. */}
          {cliente.status !== 'ativo' && (
            <StatusPill size="sm" tone="neutral" label={capitalize(cliente.status)} />
          )}
        </span>
      ),
    },
    {
      key: 'endereco',
      title: 'Endereço',
      onPhone: 'hidden',
      // A number without a street says nothing, so the cell shows a dash unless the street is
      // filled.
      cell: ({ endereco, numero }) => (
        <span className={styles.address} title={endereco ?? undefined}>
          {endereco ? joinFilled([endereco, numero], ', ') : '-'}
        </span>
      ),
    },
    {
      key: 'cidade',
      title: 'Cidade',
      onPhone: 'line',
      sortBy: ({ cidade }) => cidade,
      cell: ({ cidade }) => cidade || '-',
    },
    { key: 'uf', title: 'UF', onPhone: 'hidden', sortBy: ({ uf }) => uf, cell: ({ uf }) => uf || '-' },
    {
      key: 'freq',
      title: 'Freq',
      cell: (cliente) => <span className={styles.badge}>{frequenciaSigla(cliente)}</span>,
    },
    {
      key: 'geo',
      title: 'Geo',
      // The pin is a plain sign when a position can be read from the customer. Without one it
      // becomes a button that asks the parent to locate him.
      cell: (cliente) =>
        positionOf(cliente) ? (
          <IconMapPin size={18} className={styles.placed} role="img" aria-label="Com localização" />
        ) : (
          <Tooltip label="Localizar no mapa">
            <ActionIcon
              color="red"
              className={styles.unplaced}
              aria-label={`Localizar ${customerNameOf(cliente)}`}
              onClick={() => onLocate(cliente)}
            >
              <IconMapPinOff size={18} aria-hidden />
            </ActionIcon>
          </Tooltip>
        ),
    },
    {
      key: 'agenda',
      title: '',
      onPhone: 'corner',
      cell: (cliente) => (
        <ActionIcon aria-label={`Agenda de ${customerNameOf(cliente)}`} onClick={() => onSchedule(cliente)}>
          <IconCalendarCog size={20} aria-hidden />
        </ActionIcon>
      ),
    },
    ...dayColumns,
  ];
  // The minimum width of 1080 applies between the phone and desktop sizes, where all the day
  // columns are present but room is short. The phone layout has fewer columns and goes without it.
  return (
    <DataTable
      label="Clientes do vendedor"
      rows={clientes}
      rowKey={({ id }) => id}
      columns={columns}
      minWidth={isNarrow && !isPhone ? 1080 : undefined}
    />
  );
}
