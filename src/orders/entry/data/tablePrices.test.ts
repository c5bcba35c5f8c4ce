/*
 * Checks the three answers of `readSavedPrices`: rows, an empty list and an error. The first
 * import puts an in-memory IndexedDB in place, so that the catalog rows can be written and read
 * without a browser.
 */
import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { writeCatalogReadiness } from '@/offline/store/catalogReadiness';
import { upsertCatalogRows } from '@/offline/store/catalogRows';
import { patchOfflineContext } from '@/offline/store/offlineContext';
import { readSavedPrices } from './tablePrices';

test('without a network no price is made up for a table that the device does not hold', async () => {
  patchOfflineContext('ana', { tenant: { tenant: { id: 't1' } as never, tenantRole: null } });
  writeCatalogReadiness({
    userId: 'ana',
    tenantId: 't1',
    scope: 'carteira',
    completedAt: 1,
    criticalOk: true,
    counts: {},
    failedSteps: [],
  });
  await upsertCatalogRows('clientes', [
    { id: 'c1', tabela_preco_id: 'priced' },
    { id: 'c2', tabela_preco_id: 'adjusted' },
  ] as never);
  // Prices are found by the prefix of their id, table first: `priced:a` belongs to table `priced`.
  await upsertCatalogRows('precos_produto', [{ id: 'priced:a', produto_id: 'a', preco: 9 }] as never);

  expect(await readSavedPrices('priced')).toMatchObject([{ preco: 9 }]);
  // A customer uses this table, so having no prices for it is a real answer.
  expect(await readSavedPrices('adjusted')).toEqual([]);
  // No customer row names this table, so the device can't know its prices.
  await expect(readSavedPrices('elsewhere')).rejects.toThrow('Sem conexão');
});
