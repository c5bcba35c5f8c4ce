/*
 * Lists expenses for a chosen period and status, with their total, and gives access to new
 * expenses and, for leaders, to reimbursement reports. Period and status come from address
 * parameters and together form the query, so changing either one changes both the list and the sum
 * above it. The report and history dialogs share one piece of state, and deleting from a card asks
 * first.
 */
import { ActionIcon, Button, Text } from '@mantine/core';
import { IconFileText, IconHistory, IconPlus, IconReceipt } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useIsLeader } from '@/access/data/roles';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { SelectField } from '@/kit/pickers/SelectField';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { formatMoney } from '@/shared/money';
import { askToDeleteExpense } from '../components/askToDeleteExpense';
import { ExpenseCard } from '../components/ExpenseCard';
import styles from '../components/expenses.module.css';
import { ReimbursementReportDialog } from '../components/ReimbursementReportDialog';
import { ReportHistoryDialog } from '../components/ReportHistoryDialog';
import { useExpenseCategories } from '../data/categories';
import { useDeleteSupervisorExpense, useSupervisorExpenses } from '../data/expenses';
import { boundsOf, type ExpensePeriod, expenseStatuses, periodLabels, sumOf } from '../rules/expense';

/**
 * Object.entries widens its keys to string, hence the cast back to the period type. The chips
 * follow the order in which the labels are declared.
 */
const periods = Object.entries(periodLabels).map(([value, label]) => ({
  value: value as ExpensePeriod,
  label,
}));
/**
 * 'all' is an extra choice that is not an expense status, so it has no entry in expenseStatuses
 * and its label is written here. The others are listed by hand to fix their order; a new status
 * has to be added here before it can be filtered by.
 */
const statuses = [
  { value: 'all', label: 'Todos' },
  ...(['draft', 'submitted', 'approved', 'rejected', 'paid'] as const).map((value) => ({
    value,
    label: expenseStatuses[value].label,
  })),
];

export function ExpenseListPage() {
  // Without the parameter the page starts on the current choice of 'month'. The value is also used
  // as a key for periodLabels and as input to boundsOf, so it has to be one of the known periods.
  const [period, setPeriod] = useAddressParam<ExpensePeriod>('periodo', 'month');
  // Clearing the select gives null, which the handler below turns back into 'all', so the status
  // is a string at all times.
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  // One value for two dialogs means they cannot be open together. Their change handlers ignore the
  // new state and set null, because the dialogs are opened only by the buttons in the header and
  // can only ask to be closed.
  const [dialog, setDialog] = useState<'report' | 'history' | null>(null);
  // The total is summed from this same result, so it follows the status filter too, although its
  // label names just the period. With 'approved' chosen and two expenses of 30 and 45 in the
  // period, it shows 75. Until data arrives a dash stands in its place, so that loading is not
  // mistaken for a total of zero.
  const expenses = useSupervisorExpenses({ ...boundsOf(period), status });
  const remove = useDeleteSupervisorExpense();
  const { isLeader } = useIsLeader();
  // So that the form of a new expense opens at once.
  useExpenseCategories();

  // The report buttons are for leaders only, like the two dialogs at the end of the page; both
  // checks have to change together, or a button would open nothing.
  const actions = (
    <>
      {isLeader && (
        <>
          <Button
            variant="default"
            className={styles.action}
            leftSection={<IconFileText size={18} aria-hidden />}
            onClick={() => setDialog('report')}
          >
            Gerar Relatório
          </Button>
          <ActionIcon
            variant="default"
            size={44}
            style={{ flex: 'none' }}
            title="Histórico de Relatórios"
            aria-label="Histórico de Relatórios"
            onClick={() => setDialog('history')}
          >
            <IconHistory size={20} aria-hidden />
          </ActionIcon>
        </>
      )}
      <Button
        component={Link}
        to="/lideranca/despesas/nova"
        className={styles.action}
        leftSection={<IconPlus size={18} aria-hidden />}
      >
        Nova Despesa
      </Button>
    </>
  );

  return (
    <LeadershipLayout
      title="Despesas"
      spansLeaders
      subtitle="Gerencie suas despesas de viagem e reembolsos"
      help={{
        title: 'Gestão de Despesas',
        description: 'Registre e acompanhe despesas de viagem para reembolso.',
        items: [
          'Adicione despesas com fotos dos comprovantes',
          'A IA valida automaticamente os dados fiscais',
          'Gere relatórios de reembolso em PDF',
        ],
        tip: 'Despesas em rascunho podem ser editadas. Após envio, aguarde aprovação do gestor.',
      }}
      actions={actions}
    >
      <FilterChips label="Período" options={periods} value={period} onChange={setPeriod} />
      <div className={parts.toolbar} data-spread>
        <SelectField
          label="Status"
          hideLabel
          placeholder="Status"
          options={statuses}
          value={status}
          onChange={(next) => setStatus(next ?? 'all')}
        />
        <div>
          <Text size="sm" c="dimmed">
            Total ({periodLabels[period]})
          </Text>
          <Text fw={700} size="xl">
            {expenses.data ? formatMoney(sumOf(expenses.data)) : '—'}
          </Text>
        </div>
      </div>
      <DataList
        query={expenses}
        itemKey={({ id }) => id}
        label="Despesas"
        empty={{
          icon: IconReceipt,
          title: 'Nenhuma despesa encontrada',
          text: 'Toque em "Nova Despesa" para começar',
        }}
        renderItem={(expense) => (
          <ExpenseCard
            expense={expense}
            onDelete={async () => {
              // The card only reports the wish to delete; the question is asked here, and the
              // mutation runs after a yes.
              if (await askToDeleteExpense()) remove.mutate(expense.id);
            }}
          />
        )}
      />
      {isLeader && (
        <>
          <ReimbursementReportDialog open={dialog === 'report'} onOpenChange={() => setDialog(null)} />
          <ReportHistoryDialog open={dialog === 'history'} onOpenChange={() => setDialog(null)} />
        </>
      )}
    </LeadershipLayout>
  );
}
