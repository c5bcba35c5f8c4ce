/*
 * Chooses the one notice for an ended import. The cases are tried in order and the first that fits
 * wins: a lost connection, invalid rows that were not to be skipped, no errors at all, and last a
 * split by whether anything was updated.
 */
import type { NoticeKind } from '@/shared/notices';

type Outcome = { updated: number; errors: readonly string[]; lostAfter: number | null };

/** How an import is told once it has ended. */
export function outcomeNotice(
  { updated, errors, lostAfter }: Outcome,
  invalid: number,
  isSkipped: boolean,
): { kind: NoticeKind; text: string } {
  // Compared with null, so that a loss after 0 counts too.
  if (lostAfter !== null) return { kind: 'error', text: errors.at(-1) ?? 'Conexão perdida' };
  if (!isSkipped && invalid > 0)
    return { kind: 'error', text: `Importação abortada: ${errors.length} erros de validação` };
  if (errors.length === 0)
    return { kind: 'success', text: `Importação concluída! ${updated} registros processados` };
  return updated > 0
    ? { kind: 'warning', text: `Importação concluída: ${updated} processados, ${invalid} ignorados` }
    : { kind: 'error', text: `Importação falhou com ${errors.length} erros` };
}
