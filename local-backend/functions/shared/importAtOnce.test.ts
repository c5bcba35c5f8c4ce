/*
 * Lets three importers write the same fifty records to one table at the same moment and checks
 * that each record is stored once. A company with one administrator is set up first, since the
 * import works for a company. The importers share the plan and the database but not their state,
 * so only the key `cnpj` can bring their writes together.
 */
import { afterAll, expect, test } from 'vitest';
import { rowsAs } from '../../server/database';
import { connectServer } from '../../server/serverDatabase';
import { createTestDatabase } from '../../server/testDatabase';
import { openImport } from './importRecords';

const COMPANY = '00000000-0000-4000-8000-0000000000a1';
const ADMIN = '00000000-0000-4000-8000-0000000000a2';

let db: Awaited<ReturnType<typeof createTestDatabase>>;
afterAll(() => db?.close());

test('a record that comes several times at once is stored once', async () => {
  db = await createTestDatabase();
  await db.exec(`
    insert into tenants (id, name, slug) values ('${COMPANY}', 'Nossa', 'nossa');
    insert into auth.users (id, email) values ('${ADMIN}', 'a@exemplo.com');
    insert into profiles (id, email, aprovado, ativo) values ('${ADMIN}', 'a@exemplo.com', true, true)
      on conflict (id) do update set aprovado = true, ativo = true;
    insert into tenant_members (tenant_id, user_id, ativo) values ('${COMPANY}', '${ADMIN}', true);
    insert into user_roles (user_id, role) values ('${ADMIN}', 'admin') on conflict do nothing;`);
  // The database inside this process serves one after the other anyway.
  const many = 'address' in db ? await connectServer(String(db.address)) : db;
  const openProspects = () =>
    openImport(
      {
        asService: rowsAs(many, {}, 'service_role'),
        asPerson: (sub) => rowsAs(many, { sub }, 'authenticated'),
      },
      {
        tenantId: COMPANY,
        table: 'clientes_prospeccao',
        fields: ['cnpj', 'nome'].map((name) => ({ source: name, target: name })),
        keys: ['cnpj'],
      },
    );
  const records = Array.from({ length: 50 }, (_, n) => ({ cnpj: `${n}`, nome: 'Mercado' }));
  // All three are open before the first write starts, so none can learn of another's rows while it
  // opens.
  const importers = await Promise.all([openProspects(), openProspects(), openProspects()]);
  await Promise.all(importers.map((importer) => importer.write(records)));
  const { rows } = await db.query('select count(*)::int as n from clientes_prospeccao');
  // Without an address `many` is `db` itself, which `afterAll` closes.
  if (many !== db) await many.close();
  // 3 × 50 = 150 records were sent; 50 rows may remain.
  expect(rows).toEqual([{ n: 50 }]);
}, 120_000);
