/*
 * Reads supervisors' expenses and takes them from draft to submitted and on to approved or
 * rejected. The reads fetch category and receipts in one request, and the detail read adds the
 * approval steps. A status change goes through one conditional update that matches the id together
 * with the expected status, so a stale screen cannot overwrite a newer decision. Submitting and
 * deciding first change the status and then record a step, which keeps refused changes out of the
 * history.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow, updateMatching } from '@/backend/rowWrites';
import type { Insert, Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { recordDeed } from '@/offline/outbox/recordDeed';
import type { DayKey } from '@/shared/dates';
import type { ExpenseStatus, SupervisorExpense } from '../rules/expense';

const COLUMNS =
  '*, category:expense_categories (id, codigo, nome, icone, requires_receipt, max_amount, daily_limit), attachments:expense_attachments (*)';
const TABLES = ['supervisor_expenses', 'expense_attachments', 'expense_categories'] as const;

/**
 * Sorts a copy, because sort would otherwise reorder the given array in place. The comparison
 * treats created_at as text, which gives time order as long as the timestamps share one format.
 */
const inOrderOfUpload = (expense: SupervisorExpense): SupervisorExpense => ({
  ...expense,
  attachments: [...expense.attachments].sort((one, other) => one.created_at.localeCompare(other.created_at)),
});

export type ExpenseFilters = { startDate?: DayKey; endDate?: DayKey; status?: string };

async function fetchExpenses({ startDate, endDate, status }: ExpenseFilters): Promise<SupervisorExpense[]> {
  // Each filter narrows the query only when it is set: a missing date leaves that side open, and
  // the status 'all' counts as no filter. Both dates are inclusive.
  let rows = supabase.from('supervisor_expenses').select(COLUMNS);
  if (startDate) rows = rows.gte('expense_date', startDate);
  if (endDate) rows = rows.lte('expense_date', endDate);
  if (status && status !== 'all') rows = rows.eq('status', status);
  const found = await rows
    .order('expense_date', { ascending: false })
    .order('expense_time', { ascending: false })
    .order('id');
  return (dataOrThrow(found) as unknown as SupervisorExpense[]).map(inOrderOfUpload);
}

/** The newest day first. */
export function useSupervisorExpenses(filters: ExpenseFilters) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['supervisor-expenses', tenantId, filters],
    reads: TABLES,
    queryFn: () => fetchExpenses(filters),
    enabled: tenantId !== null,
  });
}

export type DecidedExpense = SupervisorExpense & {
  steps: Pick<Row<'expense_approvals'>, 'action' | 'actor_name' | 'comment' | 'created_at'>[];
};

export const useSupervisorExpense = (id: string) =>
  useQuery({
    queryKey: ['supervisor-expense', id],
    reads: [...TABLES, 'expense_approvals'],
    queryFn: async () => {
      // An id that matches nothing gives null instead of an error, and that null is handed on to
      // the caller below.
      const row = await supabase
        .from('supervisor_expenses')
        .select(`${COLUMNS}, steps:expense_approvals (action, actor_name, comment, created_at)`)
        .eq('id', id)
        .maybeSingle();
      const expense = dataOrThrow(row) as unknown as DecidedExpense | null;
      // The explicit steps are there for the type: inOrderOfUpload is declared to return a
      // SupervisorExpense, which does not know them.
      return expense && { ...inOrderOfUpload(expense), steps: expense.steps };
    },
  });

/** With the form's own id: sent again after a failure further on, it stays one expense. */
export function useCreateSupervisorExpense() {
  const { withTenant } = useTenant();
  return useWrite({
    write: (expense: Omit<Insert<'supervisor_expenses'>, 'status'> & { id: string }) =>
      insertRow('supervisor_expenses', withTenant(expense) as typeof expense),
    success: 'Despesa criada com sucesso',
    changes: ['supervisor_expenses'],
  });
}

/** Somebody else may have decided meanwhile: only an expense that still stands where the screen shows it moves on. */
async function changeWhile(status: ExpenseStatus, id: string, changes: Update<'supervisor_expenses'>) {
  // The status is part of the match, so check and change are one statement. If 'submitted' is
  // expected and the row already is 'approved', nothing matches, changed is empty and the error is
  // thrown.
  const changed = await updateMatching('supervisor_expenses', { id, status }, changes);
  if (changed.length === 0) {
    throw new Error('Esta despesa já mudou de situação ou você não pode alterá-la.');
  }
}

export const useUpdateSupervisorExpense = () =>
  useWrite({
    // Only drafts can be edited: once submitted, the expense no longer matches and changeWhile
    // throws.
    write: ({ id, ...changes }: Update<'supervisor_expenses'> & { id: string }) =>
      changeWhile('draft', id, changes),
    success: 'Despesa atualizada',
    failure: 'Erro ao atualizar despesa',
    changes: ['supervisor_expenses'],
  });

export const useDeleteSupervisorExpense = () =>
  useWrite({
    // The draft condition stands in the delete itself, so an expense submitted a moment earlier is
    // left alone.
    write: (id: string) =>
      changeRows(
        supabase.from('supervisor_expenses').delete().eq('id', id).eq('status', 'draft').select('id'),
        1,
        'Só rascunhos podem ser excluídos.',
      ),
    success: 'Despesa excluída',
    failure: 'Erro ao excluir despesa',
    changes: ['supervisor_expenses', 'expense_attachments'],
  });

/** Who did what. Answers whether it is recorded, or will be. */
async function recordStep(userId: string, expenseId: string, action: string, comment?: string) {
  // The name is stored with the step, next to the user's id. A missing profile or an empty name
  // becomes 'Usuário'.
  const profile = dataOrNone(await supabase.from('profiles').select('nome').eq('id', userId).maybeSingle());
  return recordDeed('expense_approvals', {
    expense_id: expenseId,
    action,
    actor_user_id: userId,
    actor_name: profile?.nome || 'Usuário',
    comment,
  });
}

async function refuseWithoutReceipt(id: string) {
  const read = await supabase
    .from('supervisor_expenses')
    .select('category:expense_categories (requires_receipt), attachments:expense_attachments (id)')
    .eq('id', id)
    .single();
  const { category, attachments } = dataOrThrow(read) as unknown as {
    category: { requires_receipt: boolean } | null;
    attachments: unknown[];
  };
  // An expense without a category passes, since nothing demands a receipt of it.
  if (category?.requires_receipt && attachments.length === 0) {
    throw new Error('Esta categoria exige comprovante anexado');
  }
}

export function useSubmitSupervisorExpense() {
  const { user } = useAuth();
  return useWrite({
    write: async (id: string) => {
      // The receipt check comes first, while the expense is still a draft and can be completed.
      // The step comes last, so the history shows no submission that changeWhile refused.
      await refuseWithoutReceipt(id);
      await changeWhile('draft', id, { status: 'submitted' });
      await recordStep(user!.id, id, 'submitted');
    },
    success: 'Despesa enviada para aprovação',
    changes: ['supervisor_expenses', 'expense_approvals'],
  });
}

type Decision = { status: 'approved' | 'rejected'; success: string; unrecorded: string; failure: string };

/** Whether the decision arrived although its answer was lost: the history doesn't know it then. */
async function isUnrecorded(id: string, status: Decision['status']): Promise<boolean> {
  const decided = await supabase
    .from('supervisor_expenses')
    .select('steps:expense_approvals (action)')
    .match({ id, status });
  // If the expense does not have the status, the list is empty and the answer is false. For
  // 'approved', a row whose only step is 'submitted' gives true, and one that has an 'approved'
  // step gives false. A row without steps gives true as well.
  return dataOrThrow(decided).some(({ steps }) => steps.every(({ action }) => action !== status));
}

function useDecision({ status, success, unrecorded, failure }: Decision) {
  const { user } = useAuth();
  return useWrite({
    write: async ({ id, comment }: { id: string; comment?: string }) => {
      try {
        await changeWhile('submitted', id, { status });
      } catch (refusal) {
        // A failed request lands here just as an update that matched nothing. When the expense
        // already has the wanted status but no step for it, the earlier try counts as arrived and
        // the missing step is recorded below; otherwise the first error goes on to the user.
        if (!(await isUnrecorded(id, status))) throw refusal;
      }
      return recordStep(user!.id, id, status, comment);
    },
    // The decision stands whether or not its step was recorded, so a missing step only adds a
    // description to the success notice.
    success: (isRecorded) => (isRecorded ? success : { title: success, description: unrecorded }),
    failure,
    changes: ['supervisor_expenses', 'expense_approvals'],
  });
}

export const useApproveSupervisorExpense = () =>
  useDecision({
    status: 'approved',
    success: 'Despesa aprovada',
    unrecorded: 'A decisão não pôde ser registrada no histórico.',
    failure: 'Erro ao aprovar despesa',
  });
export const useRejectSupervisorExpense = () =>
  useDecision({
    status: 'rejected',
    success: 'Despesa rejeitada',
    unrecorded: 'O motivo não pôde ser registrado e o supervisor não foi notificado. Avise-o você mesmo.',
    failure: 'Erro ao rejeitar despesa',
  });
