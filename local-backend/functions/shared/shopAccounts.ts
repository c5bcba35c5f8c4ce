import { createHash, randomBytes } from 'node:crypto';
import type { RowsOf } from '../../server/functionRoutes';

/** Customers of the shops, who have no login of this system. */

const hashOf = (proof: string) => createHash('sha256').update(proof).digest('hex');

export async function startShopSession(asService: RowsOf, accountId: string): Promise<string> {
  const proof = randomBytes(32).toString('base64url');
  await asService('insert into private.loja_sessoes (hash, conta_id) values ($1, $2)', [
    hashOf(proof),
    accountId,
  ]);
  return proof;
}

/** Whose sign-in this proves; null for anything else. */
export async function accountOfProof(asService: RowsOf, proof: unknown): Promise<string | null> {
  if (typeof proof !== 'string') return null;
  const [session] = await asService<{ conta_id: string }>(
    'select conta_id from private.loja_sessoes where hash = $1 and valida_ate > now()',
    [hashOf(proof)],
  );
  return session?.conta_id ?? null;
}

export async function endShopSession(asService: RowsOf, proof: unknown): Promise<void> {
  if (typeof proof !== 'string') return;
  await asService('delete from private.loja_sessoes where hash = $1', [hashOf(proof)]);
}

/** A text of the request, cut to what a form would take. */
export const textOf = (value: unknown, most = 200) =>
  typeof value === 'string' ? value.replaceAll('\0', '').trim().slice(0, most) : '';

export const isUuid = (value: unknown): value is string =>
  typeof value === 'string' && /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(value);
