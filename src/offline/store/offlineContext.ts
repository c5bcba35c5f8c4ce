/*
 * Keeps one JSON record per user in the key-value store, together with a pointer to the user last
 * saved, so that the identity can be read synchronously. Reads go through `readOfflineContext`,
 * which converts a record of the older shape when no current one is found. Writes end in
 * `saveOfflineContext`, which merges the given fields into the stored record and moves the
 * pointer. Where the browser's storage is unusable, values from an earlier run appear only after
 * `hydratePersistentKv` has finished.
 */
import type { Tenant } from '@/access/rules/tenant';
import type { VendedorId } from '@/shared/ids';
import { parseJsonLeniently } from '@/shared/json';
import { kvGet, kvRemove, kvSet } from './keyValue';

/** Who the signed-in user is, kept so that the app starts and passes its guards without a network. */

export type StoredVendedor = {
  id: VendedorId;
  cargo: string | null;
  nome: string;
  codigo: string | null;
  ativo: boolean;
};

export type OfflineContext = {
  version: 2;
  userId: string;
  email: string | null;
  nome: string | null;
  /**
   * Held apart from `tenant` because `isOfflineContextUsable` looks at the id alone.
   * `patchOfflineContext` keeps the two in step; a direct caller of `saveOfflineContext` must pass
   * both.
   */
  tenantId: string | null;
  tenant: Tenant | null;
  tenantRole: string | null;
  vendedor: StoredVendedor | null;
  /**
   * `null` means not known, as after a migration, which is different from `false`.
   */
  isAdmin: boolean | null;
  /**
   * `null` keeps the app closed offline, while an absent flag inside the object does not.
   */
  profile: { aprovado?: boolean; ativo?: boolean } | null;
  updatedAt: number;
};

export type OfflineContextFields = Partial<Omit<OfflineContext, 'version' | 'userId' | 'updatedAt'>>;

/**
 * What callers hand in: tenant and role travel as one value and the id can't be given, so the
 * three stored fields can't drift apart through a patch.
 */
export type OfflineContextPatch = Omit<
  OfflineContextFields,
  'tenantId' | 'tenant' | 'tenantRole' | 'vendedor'
> & {
  tenant?: { tenant: Tenant | null; tenantRole: string | null } | null;
  vendedor?: (Omit<StoredVendedor, 'ativo'> & { ativo?: boolean }) | null;
};

/** The shape in which earlier versions kept the user. */
export type OfflineUserSnapshot = {
  userId: string;
  email: string | null;
  nome: string | null;
  vendedor: StoredVendedor | null;
  tenant: { tenant: Tenant; tenantRole: string | null } | null;
  updatedAt: number;
};

const LAST_USER_KEY = 'offline:lastContextUserId';
const LEGACY_LAST_USER_KEY = 'offline:lastUserSnapshotId';
/**
 * Only read here. `clearOfflineContext` leaves it in place, so a user id can still be resolved
 * after clearing, though that user's context is gone.
 */
const SIGNED_IN_USER_KEY = 'app:lastUserId';
const contextKey = (userId: string) => `offline:context:${userId}`;
const legacyKey = (userId: string) => `offline:userSnapshot:${userId}`;

/**
 * Returns `null` if there is no snapshot or it names no user. The old shape knew nothing of a
 * profile, so the result isn't usable offline until a patch supplies one.
 */
function migrateLegacySnapshot(userId: string): OfflineContext | null {
  const snapshot = parseJsonLeniently<Partial<OfflineUserSnapshot>>(kvGet(legacyKey(userId)));
  if (!snapshot?.userId) return null;
  const tenant = snapshot.tenant?.tenant ?? null;
  const context: OfflineContext = {
    version: 2,
    userId: snapshot.userId,
    email: snapshot.email ?? null,
    nome: snapshot.nome ?? null,
    tenantId: tenant?.id ?? null,
    tenant,
    tenantRole: snapshot.tenant?.tenantRole ?? null,
    vendedor: snapshot.vendedor ? { ...snapshot.vendedor, ativo: true } : null,
    isAdmin: null,
    profile: null,
    updatedAt: snapshot.updatedAt ?? Date.now(),
  };
  // Written before the old record is removed: an interruption between the two leaves both, and the
  // next read finds the new one first.
  kvSet(contextKey(userId), JSON.stringify(context));
  kvRemove(legacyKey(userId));
  return context;
}

function readOfflineContext(userId: string): OfflineContext | null {
  const stored = parseJsonLeniently<OfflineContext>(kvGet(contextKey(userId)));
  // A record without a user id counts as missing and gives the older snapshot its chance.
  return stored?.userId ? stored : migrateLegacySnapshot(userId);
}

const resolveLastUserId = () =>
  kvGet(LAST_USER_KEY) || kvGet(LEGACY_LAST_USER_KEY) || kvGet(SIGNED_IN_USER_KEY) || null;

/** Without a user id: the context of the last user of this device. */
export function loadOfflineContext(userId?: string | null): OfflineContext | null {
  const id = userId || resolveLastUserId();
  const context = id ? readOfflineContext(id) : null;
  // With an id given, a record that names somebody else is withheld; without one, whatever the
  // pointer led to is returned.
  return userId && context?.userId !== userId ? null : context;
}

/** Fields that are absent keep their stored value; `null` clears one. */
export function saveOfflineContext(
  userId: string | null | undefined,
  fields: OfflineContextFields,
): OfflineContext | null {
  if (!userId) return null;
  const current = readOfflineContext(userId);
  // An `undefined` would overwrite the stored value in the spread below and then vanish from the
  // JSON: `{ email: undefined }` would lose the email.
  const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
  // Stored values first, then the given ones, then the three that no caller may set. Reading,
  // merging and writing happen without an `await`, so two saves in one window can't overwrite each
  // other's fields.
  const context: OfflineContext = {
    email: current?.email ?? null,
    nome: current?.nome ?? null,
    tenantId: current?.tenantId ?? null,
    tenant: current?.tenant ?? null,
    tenantRole: current?.tenantRole ?? null,
    vendedor: current?.vendedor ?? null,
    isAdmin: current?.isAdmin ?? null,
    profile: current?.profile ?? null,
    ...given,
    version: 2,
    userId,
    updatedAt: Date.now(),
  };
  kvSet(contextKey(userId), JSON.stringify(context));
  // Each save makes its user the one found by a load without an id.
  kvSet(LAST_USER_KEY, userId);
  return context;
}

export function patchOfflineContext(userId: string | null | undefined, patch: OfflineContextPatch) {
  const { tenant, vendedor, ...fields } = patch;
  const translated: OfflineContextFields = { ...fields };
  // `&&` lets `null` through as `null`, which clears the field; an absent `vendedor` never gets
  // this far.
  if (vendedor !== undefined)
    translated.vendedor = vendedor && { ...vendedor, ativo: vendedor.ativo ?? true };
  // An absent tenant touches nothing, whereas `null` writes `null` to all three fields. The `??
  // null` matters, since `undefined` would be filtered out on saving and the old value would stay.
  if (tenant !== undefined) {
    translated.tenant = tenant?.tenant ?? null;
    translated.tenantRole = tenant?.tenantRole ?? null;
    translated.tenantId = tenant?.tenant?.id ?? null;
  }
  saveOfflineContext(userId, translated);
}

/**
 * Gives the context in the older shape. Without a tenant object the role is left out too, even if
 * one is stored.
 */
export function getOfflineUserSnapshot(userId?: string | null): OfflineUserSnapshot | null {
  const context = loadOfflineContext(userId);
  if (!context) return null;
  const { email, nome, vendedor, tenant, tenantRole, updatedAt } = context;
  return {
    userId: context.userId,
    email,
    nome,
    vendedor,
    tenant: tenant ? { tenant, tenantRole } : null,
    updatedAt,
  };
}

/** Whether the app may be entered with this context alone, that is without asking the backend. */
export function isOfflineContextUsable(
  context: OfflineContext | null | undefined,
  userId?: string | null,
): context is OfflineContext {
  if (!context?.userId || (userId && context.userId !== userId)) return false;
  // Only an explicit `false` shuts the user out, so `{}` passes. The age of the record plays no
  // part.
  if (!context.profile || context.profile.aprovado === false || context.profile.ativo === false) return false;
  return Boolean(context.tenantId);
}

export function getOfflineScope(): { userId: string | null; tenantId: string | null } {
  const context = loadOfflineContext();
  return { userId: context?.userId ?? null, tenantId: context?.tenantId ?? null };
}

export function clearOfflineContext(userId?: string | null) {
  // Resolved before the pointers are removed below, or there would be no way to tell whose record
  // to delete.
  const id = userId || resolveLastUserId();
  if (id) {
    kvRemove(contextKey(id));
    // If the old snapshot stayed, the next read would migrate it and bring the user back.
    kvRemove(legacyKey(id));
  }
  // The pointers go even when the given id isn't the one they name.
  kvRemove(LAST_USER_KEY);
  kvRemove(LEGACY_LAST_USER_KEY);
}
