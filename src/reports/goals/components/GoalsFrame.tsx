/*
 * Puts the month picker and the company's totals above a list of goals given as children. The
 * totals always come from the revenue goals, even above product goals, and are left out until
 * there is data, while picker and list show at once.
 */
import { Stack } from '@mantine/core';
import type { ReactNode } from 'react';
import { FigureRow } from '@/kit/marks/FigureRow';
import { useAdminMetasVendas } from '../data/goals';
import { goalTotals } from './goalTotals';
import { MonthPicker } from './MonthPicker';
import type { useGoalMonth } from './useGoalMonth';

/** What both lists of goals stand under: the month, and how the company does in it. */
export function GoalsFrame({
  children,
  ...chosen
}: ReturnType<typeof useGoalMonth> & { children: ReactNode }) {
  // The last figure is the number of these rows, so it equals the number of sellers only as long
  // as each has one goal a month.
  const { data } = useAdminMetasVendas(chosen.month);
  return (
    <Stack gap="md">
      <MonthPicker {...chosen} />
      {data && (
        <FigureRow
          figures={[
            ...goalTotals(data),
            { key: 'pessoas', title: 'Vendedores com Meta', value: data.length },
          ]}
        />
      )}
      {children}
    </Stack>
  );
}
