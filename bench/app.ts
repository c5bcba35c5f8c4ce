/*
 * Starts the sample backend over a kept data folder, fills it up to the wanted size, builds the
 * production app against it and serves that build from a second local server. The order matters:
 * rows go in through the running backend, and the build takes in that backend's address and key.
 * Filling counts what is there and adds what is missing, so a full folder costs a later run
 * little. Measures open the app through `signIn`, and `close` ends both servers.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BrowserContext, BrowserContextOptions, Page } from '@playwright/test';
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { build } from 'vite';
import { WebSocket } from 'ws';
import { samplePassword } from '../local-backend/sample/index.ts';
import { freePort } from '../scripts/freePort.ts';
import { type SampleBackend, startSampleBackend } from '../scripts/sampleBackend.ts';
import { createSiteServer } from '../scripts/siteServer.ts';
import type { Database } from '../src/backend/types.ts';

export type BenchApp = {
  /** The folder of the production build. */
  site: string;
  address: string;
  close: () => Promise<void>;
};

export const phone: BrowserContextOptions = {
  viewport: { width: 360, height: 780 },
  locale: 'pt-BR',
  timezoneId: 'America/Sao_Paulo',
};

const LONGEST_FILLING_MS = 180_000;

/**
 * Runs inside the page, so it can use browser globals but nothing from this module. All three must
 * hold: the readiness note is written, a service worker controls the page, and the cache can
 * answer for `/index.html`.
 */
const holdsTheApp = async () =>
  localStorage.getItem('offline:catalogReadiness') !== null &&
  navigator.serviceWorker.controller !== null &&
  (await caches.match('/index.html')) !== undefined;

/** Signs in and waits until the device holds all that the person works with. */
export async function signIn(context: BrowserContext, address: string, email: string): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${address}/auth`);
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Senha', { exact: true }).fill(samplePassword);
  await page.keyboard.press('Enter');
  // An account whose home is another path than `/` would time out here.
  await page.waitForURL(`${address}/`);
  // `waitForFunction` takes a promise for a yes.
  const deadline = Date.now() + LONGEST_FILLING_MS;
  while (!(await page.evaluate(holdsTheApp))) {
    if (Date.now() > deadline) throw new Error('The device did not receive all that it works with.');
    await page.waitForTimeout(250);
  }
  return page;
}

const root = fileURLToPath(new URL('..', import.meta.url));
const BATCH = 1_000;

/** Backend and site on free ports, with data that stays for the next run. */
export async function startBenchApp(share: number): Promise<BenchApp> {
  // An empty `DATA_DIR` counts as unset. Shares other than 1 get a folder of their own, so a quick
  // look leaves the full company alone.
  const folder = resolve(root, process.env.DATA_DIR || (share === 1 ? '.data/bench' : '.data/bench-small'));
  const backend = await startSampleBackend({
    folder,
    port: await freePort(),
    fresh: false,
    say: () => {},
  });
  await fillLargeCompany(backend, {
    products: 10_000 * share,
    customers: 5_000 * share,
    orders: 50_000 * share,
  });

  // Vite writes `VITE_` variables into the built code, so they must be set before `build`. The
  // backend's port may differ in each run, and an older build would still ask the old one.
  process.env.VITE_SUPABASE_URL = backend.url;
  process.env.VITE_SUPABASE_ANON_KEY = backend.anonKey;
  const site = join(folder, 'site');
  await build({ root, logLevel: 'error', build: { outDir: site, emptyOutDir: true } });
  const server = createSiteServer(site);
  await once(server.listen(0, 'localhost'), 'listening');
  const address = `http://localhost:${(server.address() as AddressInfo).port}`;

  return {
    site,
    address,
    async close() {
      server.closeAllConnections();
      server.close();
      await backend.close();
    },
  };
}

/**
 * Gives the same name the same UUID-shaped id in each run. It takes 32 hex digits of the hash and
 * puts a 4 and an 8 in the places of version and variant: `0123456789abcdef0123456789abcdef`
 * becomes `01234567-89ab-4def-8123-456789abcdef`.
 */
const madeUpId = (name: string) =>
  createHash('sha256')
    .update(name)
    .digest('hex')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5');

type BenchTable =
  | 'clientes'
  | 'hierarquia_comercial'
  | 'pedidos'
  | 'precos_produto'
  | 'produtos'
  | 'vendedores'
  | 'vitrine_produtos';

type Wanted = { products: number; customers: number; orders: number };

/** Copies of the sample's own products and customers under new names, until there are as many as asked for. */
async function fillLargeCompany(backend: SampleBackend, wanted: Wanted) {
  const client = createClient<Database>(backend.url, backend.anonKey, {
    auth: { persistSession: false },
    realtime: { transport: WebSocket as never },
  });
  const signIn = await client.auth.signInWithPassword({
    email: 'admin@exemplo.com.br',
    password: samplePassword,
  });
  if (signIn.error) throw signIn.error;

  // Sends 2,500 rows as 1,000, 1,000 and 500, and nothing for an empty list. A failed batch
  // throws, with the earlier batches already stored.
  const insert = async (table: BenchTable, rows: object[]) => {
    for (let from = 0; from < rows.length; from += BATCH) {
      const { error } = await client.from(table).insert(rows.slice(from, from + BATCH) as never);
      if (error) throw new Error(`${table}: ${error.message}`);
    }
  };
  // Makes only the missing rows: with 200 present and 10,000 wanted, 9,800 copies, and none once
  // there are enough. The source rows are taken in turn, so of 200 rows the first serves again at
  // `n` = 200. `original` is for the caller and must be dropped before inserting.
  const copies = <Row extends { id: string; codigo: string }>(
    rows: readonly Row[],
    present: number,
    count: number,
  ) =>
    Array.from({ length: Math.max(0, count - present) }, (_, n) => {
      const row = rows[n % rows.length]!;
      return { ...row, id: madeUpId(`${row.id} ${n}`), codigo: String(100_000 + n), original: row.id };
    });

  const products = await client.from('produtos').select('*', { count: 'exact' }).order('codigo').limit(200);
  const newProducts = copies(products.data!, products.count!, wanted.products);
  // The remainder by 97 keeps copies of one product apart: with 200 source rows, copies 0, 200 and
  // 400 of the first one end in 0, 6 and 12.
  await insert(
    'produtos',
    newProducts.map(({ original: _, busca: _kept, ...row }, n) => ({
      ...row,
      nome: `${row.nome} ${n % 97}`,
    })),
  );
  if (newProducts.length > 0) {
    const tables = await client.from('tabelas_preco').select('id, codigo, tenant_id');
    // One price for each pair of price table and new product, so three tables and 9,800 products
    // make 29,400 rows.
    const prices = tables.data!.flatMap((table) =>
      newProducts.map((product) => ({
        tenant_id: table.tenant_id,
        tabela_preco_id: table.id,
        tabela_preco_codigo: table.codigo,
        produto_id: product.id,
        produto_codigo: product.codigo,
        preco: product.preco_base,
      })),
    );
    await insert('precos_produto', prices);
  }
  const customers = await client.from('clientes').select('*', { count: 'exact' }).order('codigo').limit(200);
  await insert(
    'clientes',
    copies(customers.data!, customers.count!, wanted.customers).map(
      ({ original: _, ativo: _computed, busca: _kept, ...row }, n) => ({
        ...row,
        cnpj_cpf: String(10_000_000_000_000 + n),
        nome_fantasia: `${row.nome_fantasia} ${n % 97}`,
      }),
    ),
  );
  await fillShop(client, insert, products.data!);
  await fillLargeTeam(client, insert, wanted.orders);
}

/** As many offers as a well-stocked neighbour has. */
async function fillShop(
  client: SupabaseClient<Database>,
  insert: (table: BenchTable, rows: object[]) => Promise<void>,
  products: readonly { id: string; preco_base: number | null }[],
) {
  const shop = await client
    .from('vitrines')
    .select('id, vitrine_produtos(produto_id)')
    .eq('slug', 'emporio-da-praca')
    .single();
  if (shop.error) throw shop.error;
  const { id: vitrine_id, vitrine_produtos } = shop.data;
  // Products already on offer are left out, so a second run adds nothing twice.
  const offered = new Set(vitrine_produtos.map(({ produto_id }) => produto_id));
  await insert(
    'vitrine_produtos',
    products
      .filter(({ id }) => !offered.has(id))
      .map(({ id, preco_base }) => ({
        ...{ vitrine_id, produto_id: id, estoque_vitrine: 20 },
        preco_venda: preco_base,
      })),
  );
}

const TEAM = 50;
const ORDER_DAYS = 28;
const DAY_MS = 24 * 60 * 60_000;

/** One leader's salespeople, with what they sold in the last four weeks. */
async function fillLargeTeam(
  client: SupabaseClient<Database>,
  insert: (table: BenchTable, rows: object[]) => Promise<void>,
  orders: number,
) {
  const people = await client.from('vendedores').select('id, tenant_id').order('codigo');
  // Fifty people or more mean that the team is there from an earlier run, and its orders are not
  // added again. Otherwise the first person by code becomes the leader.
  if (people.data!.length >= TEAM) return;
  const { id: leader, tenant_id } = people.data![0]!;
  const team = Array.from({ length: TEAM }, (_, n) => ({
    id: madeUpId(`vendedor ${n}`),
    tenant_id,
    user_id: madeUpId(`login ${n}`),
    codigo: String(1_000 + n),
    nome: `Vendedor ${n + 1}`,
    cargo: 'vendedor',
  }));
  await insert('vendedores', team);
  await insert(
    'hierarquia_comercial',
    team.map(({ id }) => ({ tenant_id, vendedor_id: id, superior_id: leader })),
  );
  const customers = (await client.from('clientes').select('id').order('id').limit(1_000)).data!;
  // Orders go round the customers and the team in turn. Their ages spread over four weeks without
  // reaching the full 28 days: `n` = 0 is now, 498 is just under 14 days ago, 996 almost 28, and
  // 997 is now again.
  await insert(
    'pedidos',
    Array.from({ length: orders }, (_, n) => ({
      tenant_id,
      numero: `B${n}`,
      cliente_id: customers[n % customers.length]!.id,
      vendedor_id: team[n % TEAM]!.id,
      status: 'delivered',
      valor_total: 100 + (n % 900),
      data_pedido: new Date(Date.now() - ((n % 997) / 997) * ORDER_DAYS * DAY_MS).toISOString(),
    })),
  );
  // Taken before the refresh is asked for, so that a snapshot left from an earlier run can't end
  // the wait below. The row waited for is one without a `vendedor_id`.
  const asked = new Date().toISOString();
  await client.functions.invoke('refresh-analytics', { body: {} });
  for (;;) {
    const made = await client
      .from('analytics_snapshot')
      .select('id')
      .is('vendedor_id', null)
      .gt('computed_at', asked)
      .limit(1);
    if (made.error) throw made.error;
    if (made.data.length > 0) return;
    await new Promise((done) => setTimeout(done, 1_000));
  }
}
