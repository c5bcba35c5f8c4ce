/*
 * Lists the revenue goals of all sellers for the chosen month with what was sold, the share
 * reached and a bar. Month, query, title and dialog hang on one month state, and the rows wait for
 * the people who give them their names. The dialog offers only sellers who can still get a goal in
 * that month.
 */
import { Progress } from '@mantine/core';
import { IconTarget } from '@tabler/icons-react';
import { useAdminVendedores } from '@/access/data/vendedores';
import { RecordList } from '@/kit/records/RecordList';
import { metasMonthNames } from '@/shared/dates';
import { workLoginOf } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { formatPercentFixed } from '@/shared/numbers';
import { type AdminMetaVendas, adminMetasVendas, useAdminMetasVendas } from '../data/goals';
import { percentOfGoal } from '../rules/goalProgress';
import { AdminMetaVendasDialog } from './AdminMetaVendasDialog';
import { GoalsFrame } from './GoalsFrame';
import styles from './goals.module.css';
import { sellerNamer, sellerOptions } from './sellerOptions';
import { useGoalMonth } from './useGoalMonth';

/**
 * The first step that fits wins, so the order from high to low matters: 80 gets the accent colour,
 * 74.9 the warning. The percentage comes in unrounded, so 99.96 is not yet a success even if the
 * cell beside it rounds up.
 */
const colourOf = (percent: number) =>
  percent >= 100
    ? 'var(--success)'
    : percent >= 75
      ? 'var(--accent)'
      : percent >= 50
        ? 'var(--warning)'
        : 'var(--danger)';

/**
 * One source for the cell, its sorting and the bar, so the three can't disagree. It is not cut off
 * at 100, and sellers beyond their goal still sort among themselves.
 */
const percentOf = (goal: AdminMetaVendas) => percentOfGoal(goal.total_vendas, goal.valor_meta);

/** Everybody's revenue goals of a month. */
export function MetasSection() {
  const chosen = useGoalMonth();
  const { month } = chosen;
  const goals = useAdminMetasVendas(month);
  // While this has no data, its state replaces that of the goals in the list's query, because a
  // goal without the people could not be named.
  const people = useAdminVendedores();
  const remove = adminMetasVendas.useDelete();
  const nameOf = sellerNamer(people.data);
  return (
    <GoalsFrame {...chosen}>
      <RecordList
        title={`Resumo de Metas - ${metasMonthNames[month.mes - 1]}/${month.ano}`}
        newLabel="Nova Meta"
        query={people.data ? goals : { ...goals, ...people, data: undefined }}
        nameOf={(goal) => `meta de ${nameOf(goal)}`}
        initialSort={{ key: 'vendedor', descending: false }}
        columns={[
          {
            key: 'vendedor',
            title: 'Vendedor',
            isMain: true,
            onPhone: 'title',
            cell: nameOf,
            sortBy: nameOf,
          },
          {
            key: 'meta',
            title: 'Meta',
            align: 'right',
            cell: ({ valor_meta }) => formatMoney(valor_meta),
            sortBy: ({ valor_meta }) => valor_meta,
          },
          {
            key: 'realizado',
            title: 'Realizado',
            align: 'right',
            cell: ({ total_vendas }) => formatMoney(total_vendas),
            sortBy: ({ total_vendas }) => total_vendas,
          },
          {
            key: 'percentual',
            title: '%',
            align: 'right',
            cell: (goal) => formatPercentFixed(percentOf(goal)),
            sortBy: percentOf,
          },
          {
            key: 'progresso',
            title: 'Progresso',
            onPhone: 'wide',
            // Only the length of the bar is cut off at 100; the percentage column shows the full
            // value.
            cell: (goal) => (
              <Progress
                className={styles.progress}
                value={Math.min(100, percentOf(goal))}
                color={colourOf(percentOf(goal))}
                aria-label={`Progresso de ${nameOf(goal)}`}
              />
            ),
          },
        ]}
        empty={{ icon: IconTarget, title: 'Nenhuma meta cadastrada para este período' }}
        deletion={{
          title: 'Excluir Meta',
          message: 'Tem certeza que deseja excluir esta meta? Esta ação não pode ser desfeita.',
          remove: ({ id }) => remove.mutate(id),
        }}
        dialog={({ editing, ...state }) => {
          // One revenue goal per person and month: whoever has one is not offered again. If A and
          // B are active and A has a goal, a new goal offers only B, while editing A's offers
          // both. The first test below also keeps the edited person in the list when they are no
          // longer active. Without goals loaded the set is empty.
          const taken = new Set(goals.data?.map(({ vendedor_id }) => vendedor_id));
          return (
            <AdminMetaVendasDialog
              {...state}
              month={month}
              editing={editing}
              vendedores={sellerOptions(
                people.data,
                (person) =>
                  workLoginOf(person) === editing?.vendedor_id ||
                  (person.ativo === true && !taken.has(workLoginOf(person))),
              )}
            />
          );
        }}
      />
    </GoalsFrame>
  );
}
