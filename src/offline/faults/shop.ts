/*
 * Sets up a database with one tenant, two sellers, a customer and a product, and puts a backend in
 * front of it. `openShop` returns all of this with a `signIn` that fetches a session straight from
 * the backend, and `openSalesDay` builds its device on the result.
 */
import { createBackend } from '../../../local-backend/server/app';
import { createLogin } from '../../../local-backend/server/logins';
import { createTestDatabase } from '../../../local-backend/server/testDatabase';

/** The company whose salespeople are sent out into bad weather, on the real backend. */
export type Seller = { id: string; email: string; name: string };

/**
 * Used both to create the logins and to sign in, so the two cannot drift apart.
 */
const PASSWORD = 'exemplo123';
/**
 * The backend's public address, the requests below and the simulated device all use this one value
 * and have to agree on it.
 */
export const BACKEND_URL = 'http://backend.exemplo';
/** Where the client library keeps who is signed in. */
export const SESSION_KEY = 'sb-backend-auth-token';

export async function openShop() {
  const db = await createTestDatabase();
  const tenant = { id: crypto.randomUUID(), name: 'Distribuidora' };
  const ids = { cliente: crypto.randomUUID(), produto: crypto.randomUUID() };
  await db.query('insert into tenants (id, name) values ($1, $2)', [tenant.id, tenant.name]);
  const sellers: Seller[] = [];
  // Two names, because the result is cast to a pair and deeds choose seller 0 or 1.
  for (const name of ['ana', 'rui']) {
    const seller = { id: crypto.randomUUID(), email: `${name}@exemplo.com`, name };
    await createLogin(db, { id: seller.id, email: seller.email, password: PASSWORD });
    await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [tenant.id, seller.id]);
    // Everybody here is a promoter, too; one id serves both.
    await db.query(
      'insert into promotores (id, tenant_id, user_id, codigo, nome) values ($1, $2, $1, $3, $3)',
      [seller.id, tenant.id, name],
    );
    sellers.push(seller);
  }
  // Runs after the loop, so that it reaches the profiles of both sellers.
  await db.exec('update profiles set aprovado = true');
  await db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social) values ($1, $2, '1', 'Mercado')`,
    [ids.cliente, tenant.id],
  );
  await db.query(
    `insert into produtos (id, tenant_id, codigo, nome, preco_base) values ($1, $2, '1', 'Café', 10.5)`,
    [ids.produto, tenant.id],
  );

  const backend = await createBackend({ db, secret: 's'.repeat(32), publicUrl: BACKEND_URL });
  /** A session as the client library keeps it. */
  const signIn = async ({ email }: Seller): Promise<string> => {
    // Calls the backend directly and not through the device, so its network faults do not touch a
    // sign-in.
    const response = await backend.fetch(
      new Request(`${BACKEND_URL}/auth/v1/token?grant_type=password`, {
        method: 'POST',
        headers: { apikey: backend.context.anonKey, 'Content-Type': 'application/json' },
        body: JSON.stringify({ email, password: PASSWORD }),
      }),
    );
    if (!response.ok) throw new Error(await response.text());
    // Left as text, since it goes into `localStorage` unparsed.
    return response.text();
  };
  return { db, backend, tenant, ids, sellers: sellers as [Seller, Seller], signIn };
}

export type Shop = Awaited<ReturnType<typeof openShop>>;
