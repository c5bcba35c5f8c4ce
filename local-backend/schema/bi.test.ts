/*
 * Checks who can read a dashboard's widgets and who may save changes to a dashboard, against a
 * real test database. Setup creates one tenant and four people once, and the tests share them.
 * Rows are prepared directly on the connection, while each checked access goes through withClaims
 * as a signed-in person, so that the database itself decides.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

const TENANT = '00000000-0000-4000-8000-0000000000ff';
/**
 * Only the manager has the admin role, and the stranger is approved but belongs to no tenant. The
 * order matters twice: it gives the ids, and seenBy must list people in the same order.
 */
const people = ['maker', 'manager', 'seller', 'stranger'] as const;
/**
 * The place becomes the last digit, so maker ends in 1 and stranger in 4. A tenth person would
 * make the id too long for a uuid.
 */
const idOf = (person: (typeof people)[number]) =>
  `00000000-0000-4000-8000-00000000000${people.indexOf(person) + 1}`;
let db: Database;

beforeAll(async () => {
  db = await createTestDatabase();
  // The replica role keeps ordinary triggers and foreign key checks from firing, so profiles can
  // be inserted without logins behind them. It must go back to origin, or the tests would run
  // without those checks too.
  await db.exec(`
    set session_replication_role = replica;
    insert into tenants (id, name, slug) values ('${TENANT}', 'Nossa', 'nossa');
    ${people
      .map(
        (
          person,
        ) => `insert into profiles (id, nome, email, aprovado, ativo) values ('${idOf(person)}', '${person}', '${person}@x', true, true);
          ${person === 'stranger' ? '' : `insert into tenant_members (tenant_id, user_id) values ('${TENANT}', '${idOf(person)}');`}`,
      )
      .join('\n')}
    insert into vendedores (tenant_id, user_id, codigo, nome, cargo) values
      ('${TENANT}', '${idOf('manager')}', '1', 'G', 'gerente'), ('${TENANT}', '${idOf('seller')}', '2', 'V', 'vendedor');
    insert into user_roles (user_id, role) values ('${idOf('manager')}', 'admin');
    set session_replication_role = origin;`);
});
afterAll(() => db.close());

// The admin role opens nothing by itself: the manager sees neither the private dashboard nor the
// one for the seller. A job title narrows a public dashboard, whereas a listed person gets into
// one that is not public.
test.each([
  { name: 'private', is_public: false, cargos: [], ids: [], seenBy: ['maker'] },
  { name: 'public', is_public: true, cargos: [], ids: [], seenBy: ['maker', 'manager', 'seller'] },
  { name: 'for a job title', is_public: true, cargos: ['gerente'], ids: [], seenBy: ['maker', 'manager'] },
  {
    name: 'for one person',
    is_public: false,
    cargos: [],
    ids: [idOf('seller')],
    seenBy: ['maker', 'seller'],
  },
])(
  'a $name dashboard is seen with its widgets by $seenBy',
  async ({ name, is_public, cargos, ids, seenBy }) => {
    const { rows } = await db.query<{ id: string }>(
      `insert into bi_dashboards (tenant_id, user_id, name, is_public, allowed_cargos, allowed_user_ids)
     values ($1, $2, $3, $4, $5, $6) returning id`,
      [TENANT, idOf('maker'), name, is_public, cargos, ids],
    );
    await db.query(`insert into bi_widgets (dashboard_id, name, type) values ($1, 'Vendas', 'kpi')`, [
      rows[0]!.id,
    ]);
    const seen: string[] = [];
    for (const person of people) {
      // The empty select list is enough, since only the number of rows counts. Rows hidden from
      // the person are simply absent and raise no error.
      const found = await withClaims(
        db,
        { sub: idOf(person), role: 'authenticated' },
        'authenticated',
        (tx) => tx.query('select from bi_widgets where dashboard_id = $1', [rows[0]!.id]),
      );
      if (found.rows.length > 0) seen.push(person);
    }
    expect(seen).toEqual(seenBy);
  },
);

test('an administrator may keep a colleague’s dashboard from himself, and nobody else may change it', async () => {
  const { rows } = await db.query<{ id: string }>(
    `insert into bi_dashboards (tenant_id, user_id, name, is_public) values ($1, $2, 'Vendas', true) returning id`,
    [TENANT, idOf('maker')],
  );
  const save = (person: (typeof people)[number]) =>
    withClaims(db, { sub: idOf(person), role: 'authenticated' }, 'authenticated', (tx) =>
      tx.query<{ seen: boolean }>(`select salvar_bi_dashboard($1, 'Só meu', '', false, '{}', '{}') as seen`, [
        rows[0]!.id,
      ]),
    );
  // These three go first, while the dashboard is still public: the seller can see it and is
  // refused all the same, and so is the maker who owns it.
  for (const person of ['seller', 'stranger', 'maker'] as const) await expect(save(person)).rejects.toThrow();
  expect((await save('manager')).rows).toEqual([{ seen: false }]);
  // The first save took the dashboard out of the manager's own sight, so repeating the same call
  // now fails.
  await expect(save('manager')).rejects.toThrow('não é visível');
});
