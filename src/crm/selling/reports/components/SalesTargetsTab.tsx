/*
 * Lists the sales targets with their progress and opens a dialog to add one. The tab holds the
 * open flag and hands it to the dialog, which keeps its own form state and writes through
 * `useCreateCrmSalesTarget`. What has been achieved comes with each target from the backend;
 * `targetProgress` turns it into percentages and a status.
 */
import { Button, Progress } from '@mantine/core';
import { IconPlus, IconTargetArrow } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMonthAndYear, todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import { useCreateCrmSalesTarget, useCrmSalesTargets } from '../data/reports';
import { targetProgress } from '../rules/figures';
import styles from './reports.module.css';

/**
 * Serves both the dialog's select and the label on each card. The order counts, since `TargetCard`
 * falls back on the third entry.
 */
const periodTypes = [
  { value: 'monthly', label: 'Mensal' },
  { value: 'quarterly', label: 'Trimestral' },
  { value: 'yearly', label: 'Anual' },
];

/** Each target has a time of its own, whatever the page's period. */
export function SalesTargetsTab() {
  const targets = useCrmSalesTargets();
  // The dialog stays rendered while closed and is steered by this flag alone, so its state
  // outlives a closing and must be put back when it opens again.
  const [isCreating, setIsCreating] = useState(false);
  return (
    <Section
      plain
      title="Metas de Vendas CRM"
      description="Defina e acompanhe metas por período: contam os negócios ganhos dentro dele"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
          Nova Meta
        </Button>
      }
    >
      <QueryState
        query={targets}
        loading={<SkeletonRows count={2} height={150} />}
        empty={{
          icon: IconTargetArrow,
          title: 'Nenhuma meta cadastrada ainda',
          text: 'Crie metas para acompanhar o progresso do time',
        }}
      >
        {(list) => (
          <div className={styles.cards}>
            {list.map((target) => (
              <TargetCard key={target.id} target={target} />
            ))}
          </div>
        )}
      </QueryState>
      <NewTargetDialog open={isCreating} onOpenChange={setIsCreating} />
    </Section>
  );
}

/**
 * Taken from the query's result, so a change in the backend's row type reaches the card by itself.
 * The row must still fit the parameter of `targetProgress`, or the call below stops compiling.
 */
type Target = NonNullable<ReturnType<typeof useCrmSalesTargets>['data']>[number];

/**
 * The deals block appears only for a target above 0, so a null or zero number of deals hides it.
 */
function TargetCard({ target }: { target: Target }) {
  // `value` may pass 100, and the text shows it as it is, while the bar is capped: 120,000 won of
  // 100,000 reads 120% beside a full bar. `deals` is already capped at 100 by `targetProgress`, so
  // its text stops there as well.
  const { value, deals, state } = targetProgress(target);
  // A period type that the list doesn't know is labelled as the third entry, `Anual`.
  const type = periodTypes.find((one) => one.value === target.period_type) ?? periodTypes[2]!;
  return (
    <Section
      title={formatMonthAndYear(target.period_start)}
      description={type.label}
      actions={<StatusPill size="sm" {...state} />}
    >
      <div>
        <div className={parts.toolbar} data-spread>
          <span>Valor</span>
          <span>
            <b>{formatMoney(target.achieved_value)}</b> / {formatMoney(target.target_value)}
          </span>
        </div>
        <Progress value={Math.min(100, value)} my={6} aria-label="Valor atingido" />
        <div className={`${styles.quiet} ${styles.end}`}>{formatPercentPoint(value)}</div>
      </div>
      {(target.target_deals ?? 0) > 0 && (
        <div>
          <div className={parts.toolbar} data-spread>
            <span>Negócios</span>
            <span>
              <b>{target.achieved_deals}</b> / {target.target_deals}
            </span>
          </div>
          <Progress value={deals} my={6} aria-label="Negócios atingidos" />
          <div className={`${styles.quiet} ${styles.end}`}>{formatPercentPoint(deals)}</div>
        </div>
      )}
    </Section>
  );
}

/**
 * A function and not a constant, so that the date is worked out afresh on each call. From a day
 * key like 2026-03-15 the first eight characters, 2026-03-, are kept and 01 is added, giving
 * 2026-03-01. The casts let the two null fields take numbers later.
 */
const newTarget = () => ({
  period_type: 'monthly',
  period_start: `${todayKey().slice(0, 8)}01`,
  target_value: null as number | null,
  target_deals: null as number | null,
});

/**
 * Only the kind of period and its first day are asked for; no end date is sent with the new
 * target.
 */
function NewTargetDialog({ open, onOpenChange }: DialogState) {
  // The function itself is passed, so React calls it for the first render only.
  const [form, setForm] = useState(newTarget);
  const create = useCreateCrmSalesTarget();
  // Puts the form back to its defaults, so an earlier draft doesn't come back. The id returned
  // here is sent along as the id of the new row.
  const id = useOnOpen(open, () => setForm(newTarget()));
  // Merges into the latest state, so changing one field keeps the others. The date and type fields
  // fall back on the current value when cleared, which leaves only the two numbers able to be
  // null.
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);
  // Held in a constant so that the null check in `onSubmit` narrows it to a number. Spread after
  // `...form`, it replaces the nullable field and satisfies the insert type.
  const { target_value } = form;
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Criar Meta de Vendas"
      submitLabel={create.isPending ? 'Criando...' : 'Criar Meta'}
      submitDisabled={target_value === null}
      onSubmit={() =>
        target_value !== null && closeWhenDone(create.mutateAsync({ ...form, target_value, id }), close)
      }
    >
      <SelectField
        label="Tipo de Período"
        options={periodTypes}
        value={form.period_type}
        onChange={(period_type) => change({ period_type: period_type ?? form.period_type })}
      />
      <DateField
        label="Início do Período"
        value={form.period_start}
        onChange={(period_start) => change({ period_start: period_start ?? form.period_start })}
      />
      <MoneyField
        label="Meta de Valor (R$)"
        required
        placeholder="Ex: 100000"
        value={target_value}
        onChange={(value) => change({ target_value: value })}
      />
      <DecimalField
        label="Meta de Negócios (opcional)"
        placeholder="Ex: 20"
        min={0}
        maxDigits={0}
        value={form.target_deals}
        onChange={(value) => change({ target_deals: value })}
      />
    </FormDialog>
  );
}
