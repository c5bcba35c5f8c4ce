import { createHmac } from 'node:crypto';
import type { Database } from '../../server/database';

/** Recognises the master password without telling it; only this project can make the mark. */
export const markOfMasterPassword = (serviceRoleKey: string) =>
  createHmac('sha256', serviceRoleKey)
    .update(`master ${process.env.SUPER_ADMIN_PASSWORD ?? ''}`)
    .digest('base64url');

/** A new master password comes with a restart, and ends what the old one has opened. */
export async function endFormerPasses(db: Database, serviceRoleKey: string): Promise<void> {
  await db.query('delete from private.passes_empresa where senha <> $1', [
    markOfMasterPassword(serviceRoleKey),
  ]);
}
