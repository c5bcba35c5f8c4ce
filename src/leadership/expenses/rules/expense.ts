/*
 * Holds the types, labels and small calculations that the expense screens and reports share.
 * Nothing here reads or writes data: a form's fields are first tested by canSaveExpense and then
 * turned into columns by columnsOf, and a chosen period becomes the pair of days that a query
 * filters by.
 */
import type { Row } from '@/backend/types';
import { addDays, type DayKey, dateOfDay, dayKeyOf, todayKey } from '@/shared/dates';
import { withoutAccents } from '@/shared/text';
import type { ReceiptAnalysis } from './receipt';

export type ExpenseCategory = Row<'expense_categories'>;
/**
 * Replaces the column's general type with the shape of the analysis; this is a statement to the
 * compiler and checks nothing at run time.
 */
export type ExpenseAttachment = Omit<Row<'expense_attachments'>, 'ai_analysis'> & {
  ai_analysis: ReceiptAnalysis | null;
};
export type SupervisorExpense = Row<'supervisor_expenses'> & {
  category: Pick<
    ExpenseCategory,
    'id' | 'codigo' | 'nome' | 'icone' | 'requires_receipt' | 'max_amount' | 'daily_limit'
  > | null;
  attachments: ExpenseAttachment[];
};

type Look = { label: string; tone: string };
export const expenseStatuses = {
  draft: { label: 'Rascunho', tone: 'neutral' },
  submitted: { label: 'Enviado', tone: 'info' },
  in_review: { label: 'Em análise', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'success' },
  rejected: { label: 'Rejeitado', tone: 'danger' },
  paid: { label: 'Pago', tone: 'success' },
  integrated: { label: 'Integrado', tone: 'neutral' },
} satisfies Record<string, Look>;
export type ExpenseStatus = keyof typeof expenseStatuses;

/**
 * A status without an entry, which the database may hold since it is plain text here, is shown as
 * a draft instead of breaking the screen.
 */
export const lookOfStatus = (status: string): Look =>
  (expenseStatuses as Record<string, Look>)[status] ?? expenseStatuses.draft;

export const paymentMethodLabels: Record<string, string> = {
  cash: 'Dinheiro',
  corporate_card: 'Cartão Corporativo',
  personal_card: 'Cartão Pessoal',
  pix: 'PIX',
};

export const periodLabels = {
  today: 'Hoje',
  week: 'Esta semana',
  month: 'Este mês',
  all: 'Todas',
};
export type ExpensePeriod = keyof typeof periodLabels;

/** Both days belong to the period; weeks begin on Sunday. */
export function boundsOf(period: ExpensePeriod, now = new Date()): { startDate?: DayKey; endDate?: DayKey } {
  const today = todayKey(now);
  if (period === 'today') return { startDate: today, endDate: today };
  if (period === 'week') {
    // getDay is 0 on Sunday, so it equals the days to go back. On a Wednesday it is 3: the week
    // starts three days earlier and ends on the Saturday, three days later.
    const startDate = addDays(today, -dateOfDay(today).getDay());
    return { startDate, endDate: addDays(startDate, 6) };
  }
  if (period === 'month') {
    // Day 0 of the next month is the last day of this one, whatever its length: in February it
    // gives the 28th or 29th. In December, month 12 rolls over into the next year by itself.
    return {
      startDate: dayKeyOf(new Date(now.getFullYear(), now.getMonth(), 1)),
      endDate: dayKeyOf(new Date(now.getFullYear(), now.getMonth() + 1, 0)),
    };
  }
  // For 'all', no bounds at all, which a query reads as no filter on the date.
  return {};
}

/**
 * Number guards against amounts that arrive as text, where + would join them: '10' and '5' give
 * 15. An empty list gives 0.
 */
export const sumOf = (expenses: readonly { amount: number }[]) =>
  expenses.reduce((sum, { amount }) => sum + Number(amount), 0);

/** The readable part of a receipt's name in the storage. */
export const sanitizeReceiptFileName = (name: string) =>
  withoutAccents(name)
    .replace(/[^A-Za-z0-9._-]/g, '_')
    .replace(/_+/g, '_')
    .replace(/^_|_$/g, '');

export type ExpenseFields = {
  category: Pick<ExpenseCategory, 'id' | 'requires_receipt'> | null;
  amount: number;
  paymentMethod: string | null;
  supplier: string;
  notes: string;
};

/**
 * The second argument is the number of receipts, which counts only if the category requires one.
 * An amount of 0 or NaN fails.
 */
export const canSaveExpense = ({ category, amount, paymentMethod }: ExpenseFields, receipts: number) =>
  category !== null && amount > 0 && paymentMethod !== null && (!category.requires_receipt || receipts > 0);

/**
 * Call it only after canSaveExpense has agreed: a null category would throw here. Empty texts are
 * stored as null.
 */
export const columnsOf = ({ category, amount, paymentMethod, supplier, notes }: ExpenseFields) => ({
  category_id: category!.id,
  amount,
  payment_method: paymentMethod!,
  supplier: supplier || null,
  notes: notes || null,
});
