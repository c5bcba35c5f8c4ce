/*
 * Lets a draft expense be edited and sends the user back to its details. The id in the address
 * loads the expense, which must exist and still be a draft before the categories are awaited and
 * the form is shown. Saving goes in order: changed columns, then receipts, then leaving the page.
 * The form and the comparison both start from the expense as it was when the form opened.
 */
import { Button } from '@mantine/core';
import { IconLock } from '@tabler/icons-react';
import { useState } from 'react';
import { Link, useParams } from 'react-router';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { changedColumns } from '@/shared/changedColumns';
import { ExpenseForm, type FilledExpense } from '../components/ExpenseForm';
import { ExpenseNotFound } from '../components/ExpenseNotFound';
import { useExpenseCategories } from '../data/categories';
import { useSupervisorExpense, useUpdateSupervisorExpense } from '../data/expenses';
import { useReceiptSync } from '../data/receipts';
import { columnsOf, type ExpenseCategory, type SupervisorExpense } from '../rules/expense';

export function EditExpensePage() {
  const { id = '' } = useParams();
  // The key makes React build a new component when the id changes, so form state begun for one
  // expense is not carried over to another.
  return <Expense key={id} id={id} />;
}

function Expense({ id }: { id: string }) {
  const expense = useFreshStart(useSupervisorExpense(id));
  const categories = useExpenseCategories();
  const details = `/lideranca/despesas/${id}`;
  // Only null means the expense was not found, and then there are no details to go back to. While
  // it loads, data is undefined and the link already points at the details.
  const backTo = expense.data === null ? '/lideranca/despesas' : details;
  return (
    <LeadershipLayout title="Editar Despesa" showBackButton backTo={backTo} narrow>
      <QueryState query={expense} loading={<PageSpinner />}>
        {(found) => {
          if (!found) return <ExpenseNotFound />;
          // A link or bookmark can lead here after the expense was submitted, so the status is
          // checked here as well and not only where the edit button is shown.
          if (found.status !== 'draft') {
            return (
              <MessageCard
                icon={IconLock}
                title="Apenas despesas em rascunho podem ser editadas"
                actions={
                  <Button component={Link} to={details}>
                    Voltar para detalhes
                  </Button>
                }
              />
            );
          }
          return (
            <QueryState query={categories} loading={<PageSpinner />}>
              {(rows) => <EditForm expense={found} categories={rows} details={details} />}
            </QueryState>
          );
        }}
      </QueryState>
    </LeadershipLayout>
  );
}

type Props = { expense: SupervisorExpense; categories: readonly ExpenseCategory[]; details: string };

function EditForm({ expense, categories, details }: Props) {
  const leavePage = useLeavePage();
  const update = useUpdateSupervisorExpense();
  const syncReceipts = useReceiptSync(expense.id);

  // Held in state so that a later refetch of the expense does not move the baseline: changes are
  // measured against what the user first saw in the form.
  const [begun] = useState(expense);
  // Its category may be offered no more: then another one has to be chosen.
  const [initial] = useState(() => ({
    category: categories.find(({ id }) => id === expense.category_id) ?? null,
    amount: expense.amount,
    paymentMethod: expense.payment_method,
    supplier: expense.supplier ?? '',
    notes: expense.notes ?? '',
  }));

  // A failed update rejects the awaited promise, so the receipts are not synced and the page is
  // not left.
  async function save({ fields, photos, removedReceipts }: FilledExpense) {
    const changes = changedColumns(begun, columnsOf(fields));
    // When only photos were added or removed no column differs, and the update is skipped while
    // the receipts are still synced.
    if (Object.keys(changes).length > 0) await update.mutateAsync({ id: expense.id, ...changes });
    await syncReceipts(photos, removedReceipts);
    await leavePage(details);
  }

  return (
    <ExpenseForm
      categories={categories}
      initial={initial}
      stored={expense.attachments}
      submitLabel="Salvar Alterações"
      cancelTo={details}
      onSave={save}
    />
  );
}
