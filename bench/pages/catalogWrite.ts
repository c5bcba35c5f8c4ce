import { commitCatalogStaging, writeCatalogStaging } from '@/offline/store/catalogRows';
import { openOfflineDb } from '@/offline/store/database';

type Row = { id: string; [column: string]: unknown };
const TABLES = { produtos: 10_000, clientes: 5_000, precos_produto: 200_000 };
const ROUNDS = 2;

const uuid = (kind: number, n: number) => `${kind}0000000-0000-4000-8000-${n.toString(16).padStart(12, '0')}`;

const wideRow = (kind: number, n: number, columns: number): Row => ({
  id: uuid(kind, n),
  codigo: String(n),
  nome: `Registro de exemplo número ${n}`,
  ativo: true,
  created_at: '2026-01-01T00:00:00-03:00',
  ...Object.fromEntries(
    Array.from({ length: columns }, (_, i) => [`coluna_${i}`, i % 3 ? n * i : i % 2 ? null : `texto ${n}`]),
  ),
});

function buildCatalog(): Record<string, Row[]> {
  return {
    produtos: Array.from({ length: TABLES.produtos }, (_, n) => wideRow(1, n, 35)),
    clientes: Array.from({ length: TABLES.clientes }, (_, n) => wideRow(2, n, 35)),
    precos_produto: Array.from({ length: TABLES.precos_produto }, (_, n) => {
      const tabela_preco_id = uuid(3, Math.floor(n / TABLES.produtos));
      const produto_id = uuid(1, n % TABLES.produtos);
      const id = `${tabela_preco_id}:${produto_id}`;
      return {
        id,
        produto_id,
        tabela_preco_id,
        preco: n / 7,
        margem: 10,
        tolerancia_abaixo: 5,
        tolerancia_acima: 5,
      };
    }),
  };
}

/**
 * The same records into a store with the same key and index as the catalog's, every request issued before
 * waiting: no code around IndexedDB could be simpler. `plain` leaves out the index and what the catalog adds
 * to a row, to show what that layout costs.
 */
async function bareWrite(catalog: Record<string, Row[]>, plain = false): Promise<number> {
  const name = `bare-${crypto.randomUUID()}`;
  const opening = indexedDB.open(name, 1);
  opening.onupgradeneeded = () => {
    const store = opening.result.createObjectStore('rows', { keyPath: plain ? 'id' : '_pk' });
    if (!plain) store.createIndex('by-table', 'table');
  };
  await new Promise((resolve) => {
    opening.onsuccess = resolve;
  });
  const db = opening.result;
  const startedAt = performance.now();
  for (const [table, rows] of Object.entries(catalog)) {
    await new Promise<void>((resolve, reject) => {
      const transaction = db.transaction('rows', 'readwrite');
      const store = transaction.objectStore('rows');
      for (const row of rows) {
        store.put(plain ? row : { _pk: `${table}:${row.id}`, table, rowId: row.id, data: row, updatedAt: 1 });
      }
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
  }
  const took = performance.now() - startedAt;
  db.close();
  indexedDB.deleteDatabase(name);
  return took;
}

async function catalogWrite(catalog: Record<string, Row[]>): Promise<number> {
  const startedAt = performance.now();
  for (const [table, rows] of Object.entries(catalog)) await writeCatalogStaging(table, rows);
  await commitCatalogStaging(Object.keys(catalog));
  return performance.now() - startedAt;
}

/** Other work on the machine only ever adds time. */
const quickest = (values: number[]) => Math.min(...values);

export async function timeCatalogWrite() {
  const catalog = buildCatalog();
  const db = await openOfflineDb();
  const rounds: { bare: number; plain: number; first: number; again: number; read: number }[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const bare = await bareWrite(catalog);
    const first = await catalogWrite(catalog);
    const again = await catalogWrite(catalog);
    const startedAt = performance.now();
    const range = IDBKeyRange.bound('produtos:', 'produtos;');
    await db.getAll('catalogs', range);
    const read = performance.now() - startedAt;
    await db.clear('catalogs');
    rounds.push({ bare, plain: await bareWrite(catalog, true), first, again, read });
  }
  return {
    bareMs: quickest(rounds.map((round) => round.bare)),
    plainMs: quickest(rounds.map((round) => round.plain)),
    catalogMs: quickest(rounds.map((round) => round.first)),
    againMs: quickest(rounds.map((round) => round.again)),
    readMs: quickest(rounds.map((round) => round.read)),
  };
}
