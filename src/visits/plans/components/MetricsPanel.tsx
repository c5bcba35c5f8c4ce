/*
 * Shows the kilometres and hours of one week of the plan, a row for each day and a total below.
 * The parent owns the weeks and the chosen week; the chips report a new choice through `showWeek`.
 * Figures that rest on measured roads are replaced by a dash where the measuring is incomplete,
 * while the other columns are shown regardless.
 */
import { Alert } from '@mantine/core';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { hoursAndMinutes, type PlanWeek, planWeeks, type RoteiroDiaMetricas } from '../rules/weekMetrics';
import styles from './plans.module.css';
import type { ShownPlanMetrics } from './usePlanMetrics';

const unknown = '–';
/**
 * The chips work with strings, so the week number is turned into text here and back into a number
 * when one is chosen.
 */
const weekOptions = planWeeks.map((week) => ({ value: String(week), label: `Sem ${week}` }));

const columns: TableColumn<RoteiroDiaMetricas>[] = [
  { key: 'dia', title: 'Dia', onPhone: 'title', cell: ({ dia }) => dia },
  { key: 'clientes', title: 'Clientes', align: 'right', cell: ({ clientes }) => clientes },
  {
    key: 'km',
    title: 'KM',
    align: 'right',
    // A dash and not a 0, since "0 km" would read as a measured distance.
    cell: ({ km, isMeasured }) => (isMeasured ? `${km} km` : unknown),
  },
  {
    key: 'viagem',
    title: 'Viagem',
    align: 'right',
    cell: ({ minViagem, isMeasured }) => (isMeasured ? hoursAndMinutes(minViagem) : unknown),
  },
  {
    key: 'atendimento',
    title: 'Atendimento',
    align: 'right',
    cell: ({ minAtendimento }) => hoursAndMinutes(minAtendimento),
  },
  { key: 'total', title: 'Total', align: 'right', cell: ({ minutos }) => hoursAndMinutes(minutos) },
];

/** Kilometres and hours of each day of one week. */
export function MetricsPanel({ weeks, week, showWeek, isOutdated }: ShownPlanMetrics) {
  const isPhone = useIsPhone();
  // Weeks count from 1 and the array from 0, so week 3 is read from index 2. Before anything is
  // calculated there is no such entry and the panel shows nothing.
  const shown = weeks?.[week - 1];
  if (!shown) return null;
  const sum = (read: (day: RoteiroDiaMetricas) => number) =>
    shown.days.reduce((total, day) => total + read(day), 0);
  // The total has the shape of a day so that the same columns can draw it. Kilometres and minutes
  // come ready from the week, the rest is summed from the days. With `isWhole` false its distance
  // and travel cells turn to dashes, so a partial sum is not taken for the week's. The table knows
  // this row by its identity.
  const total: RoteiroDiaMetricas = {
    dia: 'Total',
    clientes: sum(({ clientes }) => clientes),
    km: shown.totalKm,
    minutos: shown.totalMin,
    minViagem: sum(({ minViagem }) => minViagem),
    minAtendimento: sum(({ minAtendimento }) => minAtendimento),
    isMeasured: shown.isWhole,
  };
  return (
    <details className={styles.panel} open={!isPhone}>
      <summary>
        Detalhamento KM / Tempo por Semana
        <span className={styles.quiet}>
          Sem {week}: {shown.isWhole ? `${shown.totalKm} km, ` : ''}
          {hoursAndMinutes(shown.totalMin)}
        </span>
      </summary>
      {isOutdated && (
        <Alert color="yellow">O roteiro mudou depois deste cálculo. Toque em "Calcular KM" de novo.</Alert>
      )}
      <FilterChips
        label="Semana do detalhamento"
        options={weekOptions}
        value={String(week)}
        onChange={(value) => showWeek(Number(value) as PlanWeek)}
      />
      <DataTable
        label="Quilômetros e tempo por dia"
        rows={[...shown.days, total]}
        rowKey={({ dia }) => dia}
        isMarked={(day) => day === total}
        columns={columns}
      />
    </details>
  );
}
