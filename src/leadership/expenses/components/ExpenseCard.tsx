/*
 * Shows one expense as a card: a link to its page with category, amount, supplier, time and
 * status, and beside that link a menu for drafts. The first attachment stands for all the
 * receipts, giving both the check's mark and the small picture. Editing is a plain navigation from
 * here, while deletion is handed back to the parent through `onDelete`.
 */
import { IconPaperclip, IconPencil, IconTrash } from '@tabler/icons-react';
import { Link, useNavigate } from 'react-router';
import { RowMenu } from '@/kit/lists/RowMenu';
import parts from '@/kit/look/parts.module.css';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import type { SupervisorExpense } from '../rules/expense';
import { ExpenseStatusBadge } from './ExpenseStatusBadge';
import { iconOfCategory } from './expenseIcons';
import styles from './expenses.module.css';
import { ReceiptAiBadge } from './ReceiptAiBadge';

type Props = { expense: SupervisorExpense; onDelete: () => void };

/**
 * The time is cut to its first five characters, so '14:35:00' reads '14:35'. An empty supplier
 * becomes 'Sem fornecedor'.
 */
export function ExpenseCard({ expense, onDelete }: Props) {
  const navigate = useNavigate();
  const { id, category, attachments } = expense;
  // An expense without a category still gets a picture, since `iconOfCategory` answers an
  // undefined key with the receipt icon.
  const Icon = iconOfCategory(category?.icone);
  const name = category?.nome ?? 'Despesa';
  // Undefined for an expense without attachments, and then the check's mark, the paperclip count
  // and the picture are all left out.
  const [receipt] = attachments;
  return (
    <div className={styles.card}>
      <Link to={`/lideranca/despesas/${id}`} className={styles.open}>
        <span className={styles.icon} aria-hidden>
          <Icon size={22} />
        </span>
        <span className={styles.what}>
          <div>
            <strong>{name}</strong>
            <strong data-figures>{formatMoney(expense.amount)}</strong>
          </div>
          <span className={parts.quiet}>
            {joinFilled([expense.supplier || 'Sem fornecedor', expense.expense_time?.slice(0, 5)], ' • ')}
          </span>
          <div className={styles.marks}>
            <span className={parts.line}>
              <ExpenseStatusBadge status={expense.status} />
              {receipt && <ReceiptAiBadge compact aiAnalysis={receipt.ai_analysis} />}
            </span>
            {receipt && (
              <span className={parts.quiet}>
                <IconPaperclip size={14} aria-hidden /> {attachments.length}
              </span>
            )}
          </div>
        </span>
        {receipt && (
          <EvidencePicture kept={receipt.thumb_url || receipt.file_url} alt="Comprovante" size={48} />
        )}
      </Link>
      {expense.status === 'draft' && (
        <RowMenu
          label={`Ações de ${name}`}
          items={[
            {
              label: 'Editar',
              icon: IconPencil,
              // The menu stands next to the link, not inside it, so pressing an entry does not
              // also open the expense.
              onClick: () => navigate(`/lideranca/despesas/${id}/editar`),
            },
            { label: 'Excluir', icon: IconTrash, danger: true, onClick: onDelete },
          ]}
        />
      )}
    </div>
  );
}
