/*
 * Covers the stored user context and the two checks that guard downloaded catalogs: whether they
 * may be used, and whether they belong to another user or tenant. The context tests write through
 * `patchOfflineContext` or put raw text into the storage, then read back what the module makes of
 * it. The tables at the end change one thing at a time against a record that passes.
 */
import { beforeEach, expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { freshDevice, type MemoryStorage } from '../testing/freshDevice';
import type { OfflineContext } from './offlineContext';

let storage: MemoryStorage;
/**
 * Loaded inside each test, after the device has been set up, as the key-value store beneath keeps
 * its state in module variables.
 */
const contexts = () => import('./offlineContext');
const readiness = () => import('./catalogReadiness');

beforeEach(() => {
  storage = freshDevice();
});

test('a snapshot of an earlier version is taken over once, and opens the app only after a profile is known', async () => {
  const { loadOfflineContext, isOfflineContextUsable, patchOfflineContext } = await contexts();
  // No context pointer exists yet, so the user is found through this last fallback.
  storage.setItem('app:lastUserId', 'ana');
  storage.setItem(
    'offline:userSnapshot:ana',
    JSON.stringify({
      userId: 'ana',
      email: 'ana@a.br',
      vendedor: { id: asVendedorId('v1'), nome: 'Ana' },
      tenant: { tenant: { id: 't1' }, tenantRole: 'member' },
      updatedAt: 5,
    }),
  );
  const migrated = loadOfflineContext();
  expect(migrated).toMatchObject({ version: 2, tenantId: 't1', vendedor: { ativo: true }, profile: null });
  // The old record is gone, so a second load can only be served from the new one.
  expect(storage.getItem('offline:userSnapshot:ana')).toBeNull();
  expect(isOfflineContextUsable(migrated)).toBe(false);
  // An empty profile is enough to get in: a missing flag doesn't block, only an explicit `false`
  // does. Before this patch the profile was `null`, which does block.
  patchOfflineContext('ana', { profile: {} });
  expect(isOfflineContextUsable(loadOfflineContext('ana'), 'ana')).toBe(true);
});

test('a patch keeps what it does not name and clears what it names as null', async () => {
  const { loadOfflineContext, patchOfflineContext } = await contexts();
  // `ativo` is left out on purpose and must be filled in as `true`, while `tenantId` must be
  // derived from the tenant object.
  patchOfflineContext('ana', {
    email: 'ana@a.br',
    tenant: { tenant: { id: 't1' } as never, tenantRole: 'admin' },
    vendedor: { id: asVendedorId('v1'), nome: 'Ana', cargo: null, codigo: null },
  });
  expect(loadOfflineContext()).toMatchObject({
    tenantId: 't1',
    tenantRole: 'admin',
    vendedor: { ativo: true },
  });
  // A single `tenant: null` has to clear tenant, id and role together. The email isn't named and
  // stays, and the explicit `ativo: false` wins over the default.
  patchOfflineContext('ana', {
    tenant: null,
    vendedor: { id: asVendedorId('v1'), nome: 'Ana', cargo: null, codigo: null, ativo: false },
  });
  expect(loadOfflineContext()).toMatchObject({
    email: 'ana@a.br',
    tenant: null,
    tenantId: null,
    tenantRole: null,
    vendedor: { ativo: false },
  });
});

/**
 * Usable although `tenant` is `null`: the check asks only for `tenantId`. Each row below spoils
 * one field of it.
 */
const complete: OfflineContext = {
  version: 2,
  userId: 'ana',
  email: null,
  nome: null,
  tenantId: 't1',
  tenant: null,
  tenantRole: null,
  vendedor: null,
  isAdmin: null,
  profile: { aprovado: true, ativo: true },
  updatedAt: 1,
};

test.each([
  ['complete', {}, true],
  ['of another user', { userId: 'bia' }, false],
  ['without a tenant', { tenantId: null }, false],
  ['without a profile', { profile: null }, false],
  ['not approved', { profile: { aprovado: false, ativo: true } }, false],
  ['switched off', { profile: { aprovado: true, ativo: false } }, false],
])('a context %s: usable offline = %s', async (_name, changes, expected) => {
  const { isOfflineContextUsable } = await contexts();
  expect(isOfflineContextUsable({ ...complete, ...changes }, 'ana')).toBe(expected);
});

// `changes` is `null` for no record, a string for raw text, or an object laid over a record of
// user `ana` and tenant `t1`. The last column is the expected reason, where `null` means not
// blocked. A record stamped without a tenant passes only if none is asked for.
test.each([
  ['nothing downloaded', null, 'ana', 't1', 'sem-readiness'],
  ['damaged record', '{"version":2', 'ana', 't1', 'sem-readiness'],
  ['earlier version', { version: 1 }, 'ana', 't1', 'versao-antiga'],
  ['a critical table missing', { criticalOk: false }, 'ana', 't1', 'critico-incompleto'],
  ['another user', {}, 'bia', 't1', 'usuario-diferente'],
  ['another tenant', {}, 'ana', 't2', 'tenant-diferente'],
  ['stamped without a tenant', { tenantId: null }, 'ana', 't1', 'tenant-diferente'],
  ['stamped without a tenant, none asked for', { tenantId: null }, 'ana', null, null],
  ['the own one', {}, 'ana', 't1', null],
])('the catalog is blocked: %s', async (_name, changes, userId, tenantId, expected) => {
  const { catalogBlockReason } = await readiness();
  const record = { version: 2, userId: 'ana', tenantId: 't1', criticalOk: true };
  if (changes) {
    // Raw text goes in untouched, since stringifying the damaged record would turn it into valid
    // JSON.
    const text = typeof changes === 'string' ? changes : JSON.stringify({ ...record, ...changes });
    storage.setItem('offline:catalogReadiness', text);
  }
  expect(catalogBlockReason(userId, tenantId)).toBe(expected);
});

// The data found is compared with `ana` and `t1`. What isn't known doesn't count as a difference:
// no record at all, or a user without a tenant, gives `false`.
test.each([
  ['no record', null, null, null, false],
  ['same user and tenant', { userId: 'ana', tenantId: 't1' }, null, null, false],
  ['another tenant', { userId: 'ana', tenantId: 't2' }, null, null, true],
  ['only a readiness record of another user', null, { userId: 'bia', tenantId: 't1' }, null, true],
  ['only the user is known', null, null, 'ana', false],
])('data of another scope on the device: %s', async (_name, last, ready, legacy, expected) => {
  const { resolveStoredCatalogScope, isStoredScopeDifferent } = await readiness();
  expect(isStoredScopeDifferent(resolveStoredCatalogScope(last, ready, legacy), 'ana', 't1')).toBe(expected);
});
