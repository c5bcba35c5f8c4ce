/*
 * Shows one expense in full: alerts first, then the facts, the receipts with their analysis, and
 * the actions that fit its status and the viewer's role. The page loads the expense by the id in
 * the address and passes it down only once found. Leaders get the approval controls, told whether
 * the expense is submitted, while a draft also gets delete, edit and submit buttons. After a
 * successful deletion the user is taken back to the list.
 */
import { ActionIcon, Alert, Button, Text } from '@mantine/core';
import { IconAlertTriangle, IconTrash } from '@tabler/icons-react';
import { Link, useNavigate, useParams } from 'react-router';
import { useIsLeader } from '@/access/data/roles';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { ActionBar } from '@/kit/page/ActionBar';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { formatDate, formatLongDay, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { askToDeleteExpense } from '../components/askToDeleteExpense';
import { ExpenseApprovalActions } from '../components/ExpenseApprovalActions';
import { ExpenseNotFound } from '../components/ExpenseNotFound';
import { ExpenseStatusBadge } from '../components/ExpenseStatusBadge';
import styles from '../components/expenses.module.css';
import { ReceiptAiAnalysisCard } from '../components/ReceiptAiAnalysisCard';
import { ReceiptTiles } from '../components/ReceiptTiles';
import {
  type DecidedExpense,
  useDeleteSupervisorExpense,
  useSubmitSupervisorExpense,
  useSupervisorExpense,
} from '../data/expenses';
import { paymentMethodLabels } from '../rules/expense';

const LIST = '/lideranca/despesas';

/**
 * The layout stays outside the query state, so the title and back button are there while loading;
 * until the category name is known the title is 'Despesa'.
 */
export function ExpenseDetailPage() {
  const { id = '' } = useParams();
  const expense = useSupervisorExpense(id);
  return (
    <LeadershipLayout title={expense.data?.category?.nome ?? 'Despesa'} showBackButton backTo={LIST} narrow>
      <QueryState query={expense} loading={<PageSpinner />}>
        {(found) => (found ? <ExpenseDetails expense={found} /> : <ExpenseNotFound />)}
      </QueryState>
    </LeadershipLayout>
  );
}

function ExpenseDetails({ expense }: { expense: DecidedExpense }) {
  const { isLeader } = useIsLeader();
  const { attachments } = expense;
  // The analysis card covers the first receipt only. It is undefined when there are no attachments
  // or the first has no analysis yet, and then no card is drawn.
  const analysis = attachments[0]?.ai_analysis;
  // Searches every attachment, unlike the card's analysis. The strict comparison with false leaves
  // out receipts that were not analysed or have no result. With a first receipt that passed and a
  // second that failed, the card shows the first while the policy alert quotes the second.
  const refused = attachments.find(
    ({ ai_analysis }) => ai_analysis?.validation_passed === false,
  )?.ai_analysis;
  // False unless the expense is rejected at present, so an old rejection step is not shown once
  // the status has moved on. A rejected expense without such a step gives undefined, which also
  // hides the alert. With several rejections the first in the order of the steps is taken.
  const rejection =
    expense.status === 'rejected' && expense.steps.find(({ action }) => action === 'rejected');
  return (
    <>
      {rejection && (
        <Alert color="red" icon={<IconAlertTriangle aria-hidden />} title="Despesa rejeitada">
          {rejection.comment && <p>{rejection.comment}</p>}
          {rejection.actor_name}, {formatDate(rejection.created_at)} às {formatTime(rejection.created_at)}
        </Alert>
      )}
      {expense.policy_flag === 'outside_policy' && (
        <Alert color="red" icon={<IconAlertTriangle aria-hidden />} title="Despesa fora da política">
          {refused?.validation_message || 'Esta despesa foi marcada para revisão'}
        </Alert>
      )}
      <Section>
        <div className={parts.toolbar} data-spread>
          <div>
            <Text c="dimmed">{formatLongDay(expense.expense_date)}</Text>
            <div className={styles.total}>{formatMoney(expense.amount)}</div>
          </div>
          <ExpenseStatusBadge status={expense.status} />
        </div>
        <FactList
          facts={[
            ['Categoria', expense.category?.nome],
            ['Forma de pagamento', paymentMethodLabels[expense.payment_method] ?? expense.payment_method],
            ['Fornecedor', expense.supplier],
            ['Local', joinFilled([expense.city, expense.state], ' - ')],
            ['Observações', expense.notes],
          ]}
        />
      </Section>
      {attachments.length > 0 && <ReceiptTiles receipts={attachments} />}
      {analysis && <ReceiptAiAnalysisCard aiAnalysis={analysis} />}
      <Text size="sm" c="dimmed">
        Criado em {formatDate(expense.created_at)} às {formatTime(expense.created_at)}
      </Text>
      {isLeader && (
        <ExpenseApprovalActions expenseId={expense.id} isSubmitted={expense.status === 'submitted'} />
      )}
      {expense.status === 'draft' && <DraftActions id={expense.id} />}
    </>
  );
}

/** A phone's width is just enough for the main button's words. */
const besideMain = { flex: 'none' };

/**
 * Rendered for drafts only, by the parent's status check. Delete and submit have separate
 * mutations so that each button shows its own progress.
 */
function DraftActions({ id }: { id: string }) {
  const navigate = useNavigate();
  const remove = useDeleteSupervisorExpense();
  const submit = useSubmitSupervisorExpense();

  async function askToDelete() {
    // Navigation hangs on success: if the deletion fails, the user stays on the expense, which
    // still exists. Declining the question does nothing.
    if (await askToDeleteExpense()) remove.mutate(id, { onSuccess: () => navigate(LIST) });
  }

  return (
    <ActionBar>
      <ActionIcon
        color="red"
        aria-label="Excluir despesa"
        style={besideMain}
        loading={remove.isPending}
        onClick={askToDelete}
      >
        <IconTrash size={20} aria-hidden />
      </ActionIcon>
      <Button variant="default" px="sm" style={besideMain} component={Link} to={`${LIST}/${id}/editar`}>
        Editar
      </Button>
      <Button px="xs" loading={submit.isPending} onClick={() => submit.mutate(id)}>
        Enviar para Aprovação
      </Button>
    </ActionBar>
  );
}
