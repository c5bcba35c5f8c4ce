import { isLeaderCargo } from '@/access/rules/cargos';
import type { VendedorId } from '@/shared/ids';

export type BootPath = 'fast-path-ready' | 'run-critical-sync' | 'offline-snapshot' | 'offline-no-catalog';

type BootFacts = {
  isOnline: boolean;
  catalogUsable: boolean;
  readinessCompletedAt: number | null;
  now?: number;
};

const sameLocalDay = (a: number, b: number) => new Date(a).toDateString() === new Date(b).toDateString();

/** How the app starts with what the device holds: prices change overnight, so a catalog serves for its day. */
export function decideBootPath({
  isOnline,
  catalogUsable,
  readinessCompletedAt,
  now = Date.now(),
}: BootFacts): BootPath {
  if (catalogUsable && readinessCompletedAt && sameLocalDay(readinessCompletedAt, now))
    return 'fast-path-ready';
  if (isOnline) return 'run-critical-sync';
  return catalogUsable ? 'offline-snapshot' : 'offline-no-catalog';
}

export type CatalogIdentity = { vendedorId: VendedorId | null; cargo: string | null; isAdmin: boolean };

/** Leaders and administrators carry every customer of the company, the others their own portfolio. */
export const seesEveryCustomer = ({ cargo, isAdmin }: Pick<CatalogIdentity, 'cargo' | 'isAdmin'>) =>
  isAdmin || isLeaderCargo(cargo);

/** Without a salesperson record a portfolio would be loaded empty, so the load waits until one is known. */
export const canLoadCatalog = (identity: CatalogIdentity) =>
  seesEveryCustomer(identity) || identity.vendedorId !== null;
