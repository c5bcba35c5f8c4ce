/*
 * Two selects for the month and year of the goals, controlled by the state from `useGoalMonth`.
 * They work in strings while the month holds numbers, so values are converted on the way in, and a
 * cleared select is ignored so that a month always stays chosen.
 */
import { SelectField } from '@/kit/pickers/SelectField';
import { metasMonthNames } from '@/shared/dates';
import { goalYears } from '../rules/goalMonth';
import styles from './goals.module.css';
import type { useGoalMonth } from './useGoalMonth';

/**
 * Months count from 1, array places from 0: the first name gets the value "1". The titles of the
 * goal lists undo this with `mes - 1`.
 */
const MONTHS = metasMonthNames.map((label, place) => ({ value: String(place + 1), label }));

export const MonthPicker = ({ month, setMes, setAno }: ReturnType<typeof useGoalMonth>) => (
  <div className={styles.month}>
    <SelectField
      label="Mês"
      options={MONTHS}
      value={String(month.mes)}
      onChange={(mes) => mes && setMes(mes)}
    />
    <SelectField
      label="Ano"
      options={goalYears().map((year) => ({ value: String(year), label: String(year) }))}
      value={String(month.ano)}
      onChange={(ano) => ano && setAno(ano)}
    />
  </div>
);
