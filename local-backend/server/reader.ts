import { PGlite } from '@electric-sql/pglite';
import type { Claims } from './claims';
import { type Database, withClaims } from './database';

export type ReadAnswer = { columns: string[]; rows: unknown[][] };

export class TooSlow extends Error {}

const MOST_SECONDS = 20;
/** About ten seconds of the database inside this process, in the units of its planner. */
const MOST_COST = 2_000_000;

/** Runs one statement that can change nothing. */
export async function readAs(db: Database, claims: Claims, sql: string): Promise<ReadAnswer> {
  if (db instanceof PGlite) await refuseSlow(db, sql);
  return withClaims(db, claims, claims.role, async (tx) => {
    await tx.exec(`set transaction read only; set local statement_timeout = '${MOST_SECONDS}s'`);
    const { fields, rows } = await tx.query<unknown[]>(sql, [], { rowMode: 'array' });
    return { columns: fields.map(({ name }) => name), rows };
  });
}

/**
 * Nothing stops a statement that runs inside this process, and everybody else waits for it: what the planner expects
 * to take long is refused before it begins. It is asked without row security, whose conditions it takes for far
 * narrower than they are.
 */
async function refuseSlow(db: Database, sql: string): Promise<void> {
  const plan = await withClaims(db, {}, 'service_role', (tx) =>
    tx.query<{ 'QUERY PLAN': { Plan: { 'Total Cost': number } }[] }>(`explain (format json) ${sql}`),
  );
  const cost = plan.rows[0]?.['QUERY PLAN'][0]?.Plan['Total Cost'] ?? Number.POSITIVE_INFINITY;
  if (cost > MOST_COST) throw new TooSlow(`Expected cost: ${cost}`);
}
