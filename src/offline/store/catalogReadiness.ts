import { parseJsonLeniently } from '@/shared/json';
import { CATALOG_STEPS } from '../rules/catalogLoad';
import { kvGet, kvRemove, kvSet } from './keyValue';
import { getOfflineScope } from './offlineContext';

/** The stamp of the last complete catalog download, and for whom it was made. */
export type CatalogReadiness = {
  version: 2;
  userId: string;
  tenantId: string | null;
  /** "todos": every customer of the tenant; "carteira": only the own portfolio. */
  scope: 'todos' | 'carteira';
  completedAt: number;
  criticalOk: boolean;
  /** Rows fetched, by table. */
  counts: Record<string, number>;
  failedSteps: string[];
  /** When the server gave the rows of each table: to the download, or to a screen that has read them anew since. */
  answeredAt?: Record<string, number>;
};

/** These texts reach users inside "Carga offline indisponível neste aparelho (…)". */
export type CatalogBlockReason =
  'sem-readiness' | 'versao-antiga' | 'critico-incompleto' | 'usuario-diferente' | 'tenant-diferente';

export type CatalogScope = { userId: string; tenantId: string | null };
export type StoredCatalogScope = CatalogScope & { tenantKnown: boolean };

type Id = string | null | undefined;

const READINESS_KEY = 'offline:catalogReadiness';
const SCOPE_KEY = 'offline:lastCatalogScope';

export function writeCatalogReadiness(record: Omit<CatalogReadiness, 'version'>) {
  kvSet(READINESS_KEY, JSON.stringify({ ...record, version: 2 }));
}

export const readCatalogReadiness = () => parseJsonLeniently<CatalogReadiness>(kvGet(READINESS_KEY));

export function noteTableRenewed(table: string, answeredAt: number) {
  const readiness = readCatalogReadiness();
  if (!readiness) return;
  writeCatalogReadiness({ ...readiness, answeredAt: { ...readiness.answeredAt, [table]: answeredAt } });
}

/** When the server gave the rows that the device holds of this table. */
export function tableAnsweredAt(table: string): number {
  const readiness = readCatalogReadiness();
  return readiness?.answeredAt?.[table] ?? readiness?.completedAt ?? 0;
}

export const clearCatalogReadiness = () => kvRemove(READINESS_KEY);

/** `null` when the catalog may be read. An id that isn't given isn't compared. */
export function catalogBlockReason(userId?: Id, tenantId?: Id): CatalogBlockReason | null {
  const readiness = readCatalogReadiness();
  if (!readiness) return 'sem-readiness';
  if (readiness.version !== 2) return 'versao-antiga';
  if (readiness.criticalOk !== true) return 'critico-incompleto';
  if (userId && readiness.userId !== userId) return 'usuario-diferente';
  if (tenantId && readiness.tenantId !== tenantId) return 'tenant-diferente';
  return null;
}

export const isCatalogReady = (userId: Id, tenantId: Id) => catalogBlockReason(userId, tenantId) === null;

/** When the catalog was completed; null also for one of an earlier version, which lacks tables of this one. */
export function wholeCatalogCompletedAt(userId: Id, tenantId: Id): number | null {
  const readiness = getUsableCatalogReadiness(userId, tenantId);
  const isWhole = readiness && CATALOG_STEPS.every((step) => step in readiness.counts);
  return isWhole ? readiness.completedAt : null;
}

export const getUsableCatalogReadiness = (userId: Id, tenantId: Id) =>
  isCatalogReady(userId, tenantId) ? readCatalogReadiness() : null;

export function isCatalogReadyForCurrentScope(): boolean {
  const { userId, tenantId } = getOfflineScope();
  return userId !== null && isCatalogReady(userId, tenantId);
}

/** Whether the catalog in use was loaded with this table: then an empty one is an answer, too. */
export function isInCatalog(table: string): boolean {
  const readiness = isCatalogReadyForCurrentScope() ? readCatalogReadiness() : null;
  return readiness?.counts[table] !== undefined && !readiness.failedSteps.includes(table);
}

export function rememberCatalogScope(userId: Id, tenantId: Id) {
  if (userId) kvSet(SCOPE_KEY, JSON.stringify({ userId, tenantId: tenantId ?? null }));
}

export function readLastCatalogScope(): CatalogScope | null {
  const scope = parseJsonLeniently<CatalogScope>(kvGet(SCOPE_KEY));
  return scope?.userId ? { userId: scope.userId, tenantId: scope.tenantId ?? null } : null;
}

/** Whose data the device already holds, as far as its records tell. */
export function resolveStoredCatalogScope(
  lastScope: CatalogScope | null | undefined,
  readiness: Pick<CatalogReadiness, 'userId' | 'tenantId'> | null | undefined,
  legacyUserId: Id,
): StoredCatalogScope | null {
  const known = [lastScope, readiness].find((record) => record?.userId);
  if (known) return { userId: known.userId, tenantId: known.tenantId ?? null, tenantKnown: true };
  return legacyUserId ? { userId: legacyUserId, tenantId: null, tenantKnown: false } : null;
}

export function isStoredScopeDifferent(
  scope: StoredCatalogScope | null | undefined,
  userId: Id,
  tenantId: Id,
): boolean {
  if (!scope) return false;
  if (scope.userId !== userId) return true;
  return scope.tenantKnown && (scope.tenantId ?? null) !== (tenantId ?? null);
}
