import { FAILURES_UNTIL_DEAD, waitAfterFailures } from '@/shared/backoff';
import type { QueuedMutation } from './storedRecords';

/** What a failed attempt leaves behind: the next attempt's time, or an entry that waits for the user. */
export function afterFailure(failuresBefore: number, permanent: boolean, now = Date.now()) {
  const retries = failuresBefore + 1;
  const dead = permanent || retries >= FAILURES_UNTIL_DEAD;
  return { retries, dead, nextAttemptAt: dead ? null : now + waitAfterFailures(retries) };
}

/** No pause is this long: the phone's clock has been set back since the failure. */
const IMPOSSIBLE_PAUSE_MS = 2 * 60 * 60_000;

export const isDue = ({ nextAttemptAt }: { nextAttemptAt?: number | null }, now = Date.now()) =>
  (nextAttemptAt ?? 0) <= now || (nextAttemptAt ?? 0) > now + IMPOSSIBLE_PAUSE_MS;

/** Also when the time lies ahead: on a phone whose clock was set back it would else count as recent for days. */
export const isLongAgo = (time: number, maxAgeMs: number, now = Date.now()) =>
  Math.abs(now - time) > maxAgeMs;

const containsAny = (message: string, phrases: readonly string[]) => {
  const text = message.toLowerCase();
  return phrases.some((phrase) => text.includes(phrase));
};

/** A change found nothing to change. */
export const ROW_GONE = 'row to update not found';

const REFUSED_WRITE = [
  ROW_GONE,
  '22p02',
  '28000',
  '42501',
  '23503',
  '23514',
  'invalid input syntax',
  'permission denied',
  'row-level security',
  'violates foreign key',
];

/** Not the writes' list: an order whose product or customer is still on its way may succeed later. */
const REFUSED_ORDER = [
  '22p02',
  '28000',
  '42501',
  '23514',
  'invalid input syntax',
  'não autenticado',
  'nao autenticado',
  'permission denied',
  'violates row-level security',
  'não pertence',
  'nao pertence',
];

/** Sending the same again cannot succeed. */
export const isPermanentMutationError = (message: string) => containsAny(message, REFUSED_WRITE);
export const isPermanentOutboxError = (message: string) => containsAny(message, REFUSED_ORDER);

export const isMissingReference = (message: string) =>
  containsAny(message, ['23503', 'violates foreign key']);

export const SESSION_EXPIRED = 'Sessão expirada. Faça login novamente para enviar.';

const ORDER_FAILURE_TEXTS: readonly (readonly [phrases: readonly string[], text: string])[] = [
  [['22p02', 'invalid input syntax'], 'Dado inválido no pedido (identificador). Suporte precisa corrigir.'],
  [['28000', 'não autenticado', 'nao autenticado'], SESSION_EXPIRED],
  [['42501', 'permission denied', 'row-level security'], 'Sem permissão para enviar este pedido.'],
  [['não pertence', 'nao pertence', 'belongs_to_tenant'], 'Pedido de outra empresa/tenant.'],
];

export const describeOutboxError = (message: string) =>
  ORDER_FAILURE_TEXTS.find(([phrases]) => containsAny(message, phrases))?.[1] ?? message;

/** The backend refuses an order it already has, which proves that an earlier attempt arrived. */
export const isAlreadyThere = (error: { code?: string; message?: string } | null) =>
  error?.code === '23505' || containsAny(error?.message ?? '', ['idempotency', 'duplicate']);

/** The backend has looked at the order and said no: to its data, to its sender, or by a rule of its own. */
export const isOrderRefusal = (error: { code?: string } | null | undefined) =>
  /^(22|23|42501|P0)/.test(error?.code ?? '');

/**
 * Which attempt brought an order that the backend made at `madeAt`. That moment itself is too rough to be held against
 * the times of reads: the two clocks are known to agree within a second or two only.
 */
export const attemptThatArrived = (triedAt: readonly number[], madeAt: number) =>
  triedAt.toSorted((a, b) => Math.abs(a - madeAt) - Math.abs(b - madeAt))[0] ?? madeAt;

type RefusedWrite = Pick<QueuedMutation, 'type' | 'table' | 'lastError'>;

const WRITE_FAILURE_TEXTS: readonly (readonly [phrases: readonly string[], text: string])[] = [
  [[ROW_GONE], 'o registro foi excluído ou não está mais com você'],
  [['violates foreign key', '23503'], 'depende de um cadastro que não existe mais'],
  [['duplicate', '23505'], 'já existe um cadastro com o mesmo código'],
  [['permission denied', 'row-level security', '42501', '28000'], 'seu usuário não tem permissão'],
  [['invalid input syntax', '22p02', 'violates check', '23514'], 'um dos dados é inválido'],
];

const WRITTEN_THINGS: Record<string, string> = {
  clientes: 'Cliente',
  roteiros_visita: 'Visita',
  stock_checks: 'Estoque no PDV',
};
const WRITE_NAMES = { insert: 'inclusão', update: 'alteração', delete: 'exclusão' };

/** "Visita (inclusão): depende de um cadastro que não existe mais" */
export function describeRefusedWrite({ type, table, lastError }: RefusedWrite): string {
  const message = lastError ?? '';
  const reason = WRITE_FAILURE_TEXTS.find(([phrases]) => containsAny(message, phrases))?.[1] ?? message;
  return `${WRITTEN_THINGS[table] ?? table} (${WRITE_NAMES[type]}): ${reason}`;
}
