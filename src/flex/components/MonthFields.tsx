/*
 * Edits one 'YYYY-MM' string through two selects, each replacing its own part and handing the
 * whole month back.
 */
import { NativeSelect } from '@mantine/core';
import { flexMonthOptions, yearsAround } from '../rules/months';

/**
 * With '2025-03', choosing 2026 gives '2026' + '-03'. The current year of the value joins the
 * offered ones, so a month outside their range still finds its option.
 */
type Props = { month: string; onChange: (month: string) => void };

/** Year and month, side by side. */
export const MonthFields = ({ month, onChange }: Props) => (
  <>
    <NativeSelect
      label="Ano"
      size="md"
      data={[...new Set([...yearsAround(), month.slice(0, 4)])].sort()}
      value={month.slice(0, 4)}
      onChange={(event) => onChange(`${event.currentTarget.value}${month.slice(4)}`)}
    />
    <NativeSelect
      label="Mês"
      size="md"
      data={flexMonthOptions}
      value={month.slice(5)}
      onChange={(event) => onChange(`${month.slice(0, 5)}${event.currentTarget.value}`)}
    />
  </>
);
