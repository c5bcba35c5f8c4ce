/*
 * Shows a person's revenue goal for a month against what was sold, with the days left and the
 * average still needed per day. The goal and the sales come from separate queries, and both must
 * be there before the amounts are drawn. Administrators also get the buttons and use one dialog
 * for setting and editing, which tells the two apart by whether a goal exists.
 */
import { ActionIcon, Button, Skeleton } from '@mantine/core';
import { IconPencil, IconPlus, IconTarget, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useIsAdmin } from '@/access/data/roles';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { InfoMark } from '@/kit/marks/InfoMark';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { salesCounted } from '@/shared/salesCounted';
import { type MetaVendas, minhasMetasVendas, useMetasVendas, useVendasRealizadas } from '../data/goals';
import type { GoalMonth } from '../rules/goalMonth';
import { goalTone, revenueProgress } from '../rules/goalProgress';
import styles from './goals.module.css';
import { MetaVendasDialog } from './MetaVendasDialog';

/** The month's revenue goal; administrators keep their own here. */
export function RevenueGoal({ month }: { month: GoalMonth }) {
  const goals = useMetasVendas(month);
  const sales = useVendasRealizadas(month);
  const { effectiveUserId } = useEffectiveUser();
  const isAdmin = useIsAdmin().data === true;
  const remove = minhasMetasVendas.useDelete();
  const [open, setOpen] = useState(false);
  // Takes the first row, as a month is expected to have one revenue goal per person. Null can mean
  // both "none" and "not loaded yet", which is why the message about a missing goal also asks for
  // `goals.data`.
  const goal = goals.data?.[0] ?? null;

  // The deletion runs only after a yes, on the id of the goal that was shown when the button was
  // pressed.
  async function askToDelete({ id }: MetaVendas) {
    const isSure = await confirmDeletion({
      title: 'Excluir Meta de Faturamento',
      message: 'Tem certeza que deseja excluir esta meta? Esta ação não pode ser desfeita.',
    });
    if (isSure) remove.mutate(id);
  }

  // Needs no goal as an argument, unlike a list of goals: the dialog is always given the current
  // one, and null makes it a new goal.
  const edit = () => setOpen(true);
  return (
    <Section
      title={
        <>
          Meta de Faturamento <InfoMark text={salesCounted.goal} />
        </>
      }
      actions={
        isAdmin &&
        goal && (
          <>
            <ActionIcon aria-label="Editar meta de faturamento" title="Editar" onClick={edit}>
              <IconPencil size={19} aria-hidden />
            </ActionIcon>
            <ActionIcon
              color="red"
              aria-label="Excluir meta de faturamento"
              title="Excluir"
              onClick={() => askToDelete(goal)}
            >
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </>
        )
      }
    >
      <QueryState query={goals} loading={<Skeleton height={100} />}>
        {() => (
          <QueryState query={sales} loading={<Skeleton height={100} />}>
            {({ valorTotal }) => <Reached sold={valorTotal} goal={goal?.valor_meta ?? 0} month={month} />}
          </QueryState>
        )}
      </QueryState>
      {goals.data && !goal && (
        <MessageCard
          icon={IconTarget}
          title="Nenhuma meta de faturamento definida para este mês."
          actions={
            isAdmin && (
              <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={edit}>
                Definir Meta
              </Button>
            )
          }
        />
      )}
      {effectiveUserId && (
        <MetaVendasDialog
          open={open}
          onOpenChange={setOpen}
          month={month}
          login={effectiveUserId}
          meta={goal}
        />
      )}
    </Section>
  );
}

/**
 * A `goal` of 0 stands for no goal. What was sold and the days left still show then, but the
 * target amount and the ring are left out.
 */
function Reached({ sold, goal, month }: { sold: number; goal: number; month: GoalMonth }) {
  // `percent` may pass 100. Only the ring's arc is cut off; its tone and text take the full value,
  // so 120 gives a closed ring that says 120%.
  const { percent, days, perDay } = revenueProgress(sold, goal, month);
  // The hint hangs on `perDay` being null and not on its being falsy, so an average of 0 would
  // still be shown. Whether there is an average to give is decided in `revenueProgress` alone.
  return (
    <>
      <div className={styles.revenue}>
        <div>
          <p className={styles.amounts}>
            <strong>{formatMoney(sold)}</strong> {goal > 0 && `/ ${formatMoney(goal)}`}
          </p>
          <p className={styles.amounts}>{days} dias restantes</p>
        </div>
        {goal > 0 && (
          <ProgressRing
            progress={Math.min(100, percent)}
            tone={goalTone(percent)}
            size={100}
            strokeWidth={8}
            value={`${percent}%`}
            label="da meta"
          />
        )}
      </div>
      {perDay !== null && (
        <p className={styles.hint}>
          <strong>💡 Dica:</strong> Para atingir a meta, você precisa vender em média{' '}
          <strong>{formatMoney(perDay)}</strong> por dia.
        </p>
      )}
    </>
  );
}
