/*
 * Creates an expense dated today and attaches its receipts. An expense belongs to a supervisor:
 * normally the current leader, or whoever an admin picks in the extra field. The id is made when
 * the page opens and shared by the new row and the receipt sync. Saving creates the row first,
 * then syncs the photos, then returns to the list.
 */
import { useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { useCurrentLeader } from '@/leadership/frame/data/leader';
import { todayKey } from '@/shared/dates';
import { newId, type VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { ExpenseForm, type FilledExpense } from '../components/ExpenseForm';
import { useExpenseCategories } from '../data/categories';
import { useCreateSupervisorExpense } from '../data/expenses';
import { useReceiptSync } from '../data/receipts';
import { useExpenseSupervisors } from '../data/supervisors';
import { columnsOf, type ExpenseFields } from '../rules/expense';

const LIST = '/lideranca/despesas';
const empty: ExpenseFields = { category: null, amount: 0, paymentMethod: null, supplier: '', notes: '' };

export function NewExpensePage() {
  const leavePage = useLeavePage();
  const categories = useExpenseCategories();
  // While the role is loading or could not be read this is false, so the supervisor field appears
  // only once the admin role is certain.
  const isAdmin = useIsAdmin().data === true;
  const { vendedorId } = useCurrentLeader();
  const [chosen, setChosen] = useState<VendedorId | null>(null);
  // A second press after a lost connection goes on with the same expense.
  const [expenseId] = useState(newId);
  const create = useCreateSupervisorExpense();
  const syncReceipts = useReceiptSync(expenseId);
  // An admin's choice goes first, then the leader's own id. A choice counts only for admins;
  // everyone else gets their own id, which may be missing.
  const supervisorId = (isAdmin && chosen) || vendedorId;

  // Removed receipts are left out, as a new expense has none stored.
  async function save({ fields, photos }: FilledExpense) {
    // The submit button is disabled for an admin without a supervisor, but not for others, so a
    // leader without an id is stopped here.
    if (!supervisorId) return notice.error('Selecione o supervisor responsável pela despesa');
    // Has to finish before the photos, which are synced under this expense's id. If it fails, the
    // rejection ends the save and the page stays open with the same id. The date is read at this
    // moment, not when the page was opened.
    await create.mutateAsync({
      id: expenseId,
      supervisor_id: supervisorId,
      expense_date: todayKey(),
      ...columnsOf(fields),
    });
    await syncReceipts(photos);
    await leavePage(LIST);
  }

  return (
    <LeadershipLayout title="Nova Despesa" showBackButton backTo={LIST} narrow>
      <QueryState query={categories} loading={<PageSpinner />}>
        {(rows) => (
          <ExpenseForm
            categories={rows}
            initial={empty}
            submitLabel="Criar Despesa"
            submitDisabled={isAdmin && !supervisorId}
            cancelTo={LIST}
            onSave={save}
          >
            {isAdmin && <ResponsibleField own={vendedorId} value={supervisorId} onChange={setChosen} />}
          </ExpenseForm>
        )}
      </QueryState>
    </LeadershipLayout>
  );
}

/**
 * 'own' is the admin's own supervisor id, or null if they have none; 'value' is the one in effect,
 * chosen or own.
 */
type ResponsibleProps = {
  own: VendedorId | null;
  value: VendedorId | null;
  onChange: (id: VendedorId) => void;
};

/**
 * The labels depend on whether the admin is a supervisor too. With an own id, an entry reads 'Ana
 * (12)', and the admin's own entry ends in '(você)'; without one, the role is added, as in 'Ana
 * (12 - Gerente)'. Clearing the field is ignored, so a choice can be replaced but not undone, and
 * the error shows only while nobody is set.
 */
function ResponsibleField({ own, value, onChange }: ResponsibleProps) {
  const supervisors = useExpenseSupervisors();
  return (
    <Section title="Responsável pela Despesa">
      <SelectField
        label="Supervisor"
        placeholder="Selecione o supervisor"
        query={supervisors}
        toOption={({ id, nome, codigo, cargo }) => ({
          value: id,
          label: own ? `${nome} (${codigo})${id === own ? ' (você)' : ''}` : `${nome} (${codigo} - ${cargo})`,
        })}
        value={value}
        onChange={(id) => id && onChange(id as VendedorId)}
        error={value ? undefined : 'Selecione quem é o responsável por esta despesa'}
      />
    </Section>
  );
}
