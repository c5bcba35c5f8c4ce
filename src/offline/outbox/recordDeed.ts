import { insertRow } from '@/backend/rowWrites';
import { newId } from '@/shared/ids';
import { enqueueMutation } from './mutationQueue';
import { sendOrQueue } from './sendOrQueue';

/**
 * Writes who did what into a history. The deed itself is done: a line that breaks now must not leave it without its
 * record, and what is refused doesn't undo it. Answers whether the record is there or on its way.
 */
export async function recordDeed(
  table: 'historico_aprovacoes' | 'expense_approvals',
  columns: Record<string, unknown>,
): Promise<boolean> {
  const row = { ...columns, id: newId() };
  try {
    await sendOrQueue<unknown>(
      true,
      () => insertRow(table, row as never),
      () => enqueueMutation({ type: 'insert', table, data: row }),
    );
    return true;
  } catch (error) {
    console.error(`Error recording in ${table}:`, error);
    return false;
  }
}
