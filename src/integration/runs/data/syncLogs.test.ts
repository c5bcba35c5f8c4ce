/*
 * Runs cancelRun against a test backend and reads both tables back with direct queries. It covers
 * a running run whose source has waiting jobs, and a finished run that must keep its result.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { cancelRun } from './syncLogs';

let company: Awaited<ReturnType<typeof openTestBackend>>;
// The order matters: the backend has to be open before a member can be added, and the member must
// exist before the sign-in. cancelRun works through the same supabase client, so it acts as this
// admin.
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
});
afterAll(() => company.close());

test('cancelling ends the waiting jobs of the same source, and no run that has finished', async () => {
  const { db, tenantId } = company;
  // Both jobs share the name 'ERP' and differ in type, so the test shows that the name alone
  // doesn't decide.
  await db.query(
    `insert into sync_queue (tenant_id, source_type, source_name) values ($1, 'db', 'ERP'), ($1, 'api', 'ERP')`,
    [tenantId],
  );
  const { rows } = await db.query<{ id: string }>(
    `insert into sync_logs (tenant_id, source_type, source_name, status)
     values ($1, 'database', 'ERP', 'running'), ($1, 'database', 'Outro', 'success') returning id`,
    [tenantId],
  );
  const [running, finished] = rows.map(({ id }) => id);
  // Without a source_id the jobs are matched by name and type; 'database' becomes 'db', which
  // leaves the 'api' job pending.
  await cancelRun({ id: running!, source_id: null, source_name: 'ERP', source_type: 'database' });
  await expect(
    cancelRun({ id: finished!, source_id: null, source_name: 'Outro', source_type: 'database' }),
  ).rejects.toThrow('já havia terminado');
  // Sorted by name, 'ERP' comes before 'Outro': the first was cancelled, the second kept its
  // success.
  expect((await db.query('select status from sync_logs order by source_name')).rows).toEqual([
    { status: 'error' },
    { status: 'success' },
  ]);
  expect((await db.query('select source_type, status from sync_queue order by source_type')).rows).toEqual([
    { source_type: 'api', status: 'pending' },
    { source_type: 'db', status: 'failed' },
  ]);
});
