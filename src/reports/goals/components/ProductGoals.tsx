/*
 * Shows a person's product goals for a month as progress bars, measured against the quantities
 * sold. Goals and sales are separate queries, joined by product id when drawn, so the bars need
 * both. Administrators can add, edit and delete, and one dialog serves both adding and editing,
 * depending on the goal held in state.
 */
import { Button } from '@mantine/core';
import { IconPackage, IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useIsAdmin } from '@/access/data/roles';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { wholePercentReached } from '@/shared/numbers';
import { type MetaProduto, minhasMetasProdutos, useMetasProdutos, useVendasRealizadas } from '../data/goals';
import type { GoalMonth } from '../rules/goalMonth';
import { percentOfGoal } from '../rules/goalProgress';
import styles from './goals.module.css';
import { MetaProdutoDialog } from './MetaProdutoDialog';
import { MetaProgressBar } from './MetaProgressBar';

/**
 * The first entry is the end of a CSS variable's name, as in `var(--success)`. The texts are fixed
 * here, but the bars get their colour from `goalTone`, so a change of its limits has to be
 * repeated here.
 */
const LEGEND = [
  ['success', '≥70%'],
  ['warning', '50-69%'],
  ['danger', '<50%'],
] as const;

export function ProductGoals({ month }: { month: GoalMonth }) {
  const goals = useMetasProdutos(month);
  const sales = useVendasRealizadas(month);
  const { effectiveUserId } = useEffectiveUser();
  const isAdmin = useIsAdmin().data === true;
  const remove = minhasMetasProdutos.useDelete();
  const [open, setOpen] = useState(false);
  // Null stands for a new goal. It isn't cleared on closing, so the dialog has to be opened
  // through `edit`, which sets it each time; opening it with `setOpen` alone could bring back the
  // goal edited last.
  const [editing, setEditing] = useState<MetaProduto | null>(null);

  function edit(goal: MetaProduto | null) {
    setEditing(goal);
    setOpen(true);
  }

  // Waits for the answer and does nothing on a no. The goal is taken from the argument, so a
  // change of `editing` in the meantime has no effect on what is deleted.
  async function askToDelete({ id, produto }: MetaProduto) {
    const isSure = await confirmDeletion({
      title: 'Excluir Meta de Produto',
      message: `Tem certeza que deseja excluir a meta de ${produto?.nome ?? 'Produto'}? Esta ação não pode ser desfeita.`,
    });
    if (isSure) remove.mutate(id);
  }

  // Gives false for anybody who isn't an administrator, which React draws as nothing, so callers
  // can place it without a check.
  const addButton = (label: string) =>
    isAdmin && (
      <Button variant="default" leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
        {label}
      </Button>
    );
  // The button stands in the head only when there are goals, as the empty state brings its own.
  // The `!!` matters: a bare length of 0 would be drawn as the figure 0.
  return (
    <Section title="Metas por Produto" actions={!!goals.data?.length && addButton('Adicionar')}>
      <QueryState
        query={goals}
        empty={{
          icon: IconPackage,
          title: 'Nenhuma meta de produto definida.',
          actions: addButton('Adicionar Meta'),
        }}
      >
        {(all) => (
          <QueryState query={sales}>
            {({ quantidadePorProduto }) => (
              <>
                <ul className={styles.goals}>
                  {all.map((goal) => {
                    // A product with nothing sold in the month has no entry, so its goal counts
                    // from 0.
                    const sold = quantidadePorProduto[goal.produto_id] ?? 0;
                    return (
                      <MetaProgressBar
                        key={goal.id}
                        name={goal.produto?.nome ?? 'Produto'}
                        progress={wholePercentReached(percentOfGoal(sold, goal.quantidade_meta))}
                        current={sold}
                        target={goal.quantidade_meta}
                        onEdit={isAdmin ? () => edit(goal) : undefined}
                        onDelete={isAdmin ? () => askToDelete(goal) : undefined}
                      />
                    );
                  })}
                </ul>
                <ul className={styles.legend}>
                  {LEGEND.map(([tone, range]) => (
                    <li key={tone}>
                      <i style={{ background: `var(--${tone})` }} />
                      {range}
                    </li>
                  ))}
                </ul>
              </>
            )}
          </QueryState>
        )}
      </QueryState>
      {effectiveUserId && (
        <MetaProdutoDialog
          open={open}
          onOpenChange={setOpen}
          month={month}
          meta={editing}
          existing={goals.data ?? []}
          writes={minhasMetasProdutos}
          login={effectiveUserId}
        />
      )}
    </Section>
  );
}
