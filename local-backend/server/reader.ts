import { PGlite } from '@electric-sql/pglite';
import type { Claims } from './claims';
import { type Database, withClaims } from './database';

export type ReadAnswer = { columns: string[]; rows: unknown[][] };

export class TooSlow extends Error {}

const MOST_SECONDS = 20;
/** Changes of a whole table are worth waiting for. */
const MOST_SECONDS_OF_CHANGES = 120;
/** About ten seconds of the database inside this process, in the units of its planner. */
const MOST_COST = 2_000_000;
/** About as long, where each step is one row looked at. */
const MOST_STEPS = 200_000_000;
/** Calls that take as long as so many rows: a power may have a hundred thousand digits. */
const dearCalls: readonly (readonly [RegExp, steps: number])[] = [
  [/\b(power|exp)\b|\^/i, 20_000],
  [/\b(ln|log)\b/i, 500],
  [/\bregexp_/i, 100],
  [/\b(md5|sqrt|string_agg)\b/i, 20],
];
/** A list may have been made of a whole table. */
const LONGEST_LIST = 20_000;

/** Runs one statement that can change nothing. */
export async function readAs(db: Database, claims: Claims, sql: string): Promise<ReadAnswer> {
  if (db instanceof PGlite) await refuseSlow(db, sql);
  return withClaims(db, claims, claims.role, async (tx) => {
    await tx.exec(`set transaction read only; set local statement_timeout = '${MOST_SECONDS}s'`);
    const { fields, rows } = await tx.query<unknown[]>(sql, [], { rowMode: 'array' });
    return { columns: fields.map(({ name }) => name), rows };
  });
}

/** Runs one statement that changes rows, as the person would himself. */
export async function changeAs(db: Database, person: Partial<Claims>, sql: string): Promise<void> {
  if (db instanceof PGlite) await refuseSlow(db, sql);
  await withClaims(db, person, 'authenticated', async (tx) => {
    await tx.exec(`set local statement_timeout = '${MOST_SECONDS_OF_CHANGES}s'`);
    await tx.query(sql);
  });
}

/**
 * Nothing stops a statement that runs inside this process, and everybody else waits for it: what the planner expects
 * to take long is refused before it begins, and what could take long although it expects otherwise. It is asked without
 * row security, whose conditions it takes for far narrower than they are.
 */
async function refuseSlow(db: Database, sql: string): Promise<void> {
  const { plan, sizes } = await withClaims(db, {}, 'service_role', async (tx) => {
    const plans = await tx.query<{ 'QUERY PLAN': { Plan: Plan }[] }>(`explain (format json) ${sql}`);
    const { rows } = await tx.query<{ name: string; rows: number }>(
      `select relname::text as name, reltuples as rows from pg_class where relkind = 'r'`,
    );
    return {
      plan: plans.rows[0]!['QUERY PLAN'][0]!.Plan,
      sizes: new Map(rows.map((table) => [table.name, table.rows])),
    };
  });
  if (plan['Total Cost'] > MOST_COST) throw new TooSlow(`Expected cost: ${plan['Total Cost']}`);
  const worst = worstCase(plan, sizes, JSON.stringify(plan)).steps;
  const steps = worst * Math.max(1, ...dearCalls.map(([call, dear]) => (call.test(sql) ? dear : 1)));
  if (steps > MOST_STEPS) throw new TooSlow(`Steps at worst: ${steps}`);
}

type Plan = {
  'Node Type': string;
  'Total Cost': number;
  'Plan Rows': number;
  'Relation Name'?: string;
  'CTE Name'?: string;
  'Index Cond'?: string;
  'Function Name'?: string;
  'Subplan Name'?: string;
  'Parent Relationship'?: string;
  Strategy?: string;
  Plans?: Plan[];
};

/**
 * How many rows a plan may go through, were none of its conditions to sort any out: the planner believes that many
 * conditions leave one row, and that a list has ten elements. Joins by an index or a key go by its estimate.
 */
function worstCase(plan: Plan, sizes: Map<string, number>, whole: string): { rows: number; steps: number } {
  const expected = plan['Plan Rows'];
  const children = (plan.Plans ?? []).map((child) => {
    const worst = worstCase(child, sizes, whole);
    // Named subqueries come first and are read further down, as "CTE name".
    if (child['Subplan Name']) sizes.set(child['Subplan Name'], worst.rows);
    return { child, ...worst };
  });
  const isSubplan = ({ child }: { child: Plan }) =>
    /^(SubPlan|InitPlan)$/.test(child['Parent Relationship'] ?? '');
  const inputs = children.filter((one) => !isSubplan(one));
  const [outer, inner] = inputs;
  const kind = plan['Node Type'];
  const table = plan['Relation Name'] ?? `CTE ${plan['CTE Name']}`;
  const list = plan['Function Name'];

  let rows = Math.max(expected, ...inputs.map((input) => input.rows));
  let steps = inputs.reduce((sum, input) => sum + input.steps, 0);
  if (kind === 'Nested Loop' && outer && inner) {
    rows = outer.rows * inner.rows;
    steps = outer.steps + outer.rows * Math.max(1, inner.rows);
  } else if (kind === 'Append') rows = inputs.reduce((sum, input) => sum + input.rows, 0);
  else if (kind === 'Limit' || (kind === 'Aggregate' && plan.Strategy === 'Plain')) rows = expected;
  else if (kind === 'ProjectSet') rows *= LONGEST_LIST;
  else if (list && list !== 'generate_series') rows = LONGEST_LIST;
  else if (!plan['Index Cond']) rows = Math.max(rows, sizes.get(table) ?? 0);

  for (const { child, steps: own } of children.filter(isSubplan)) {
    const isOnce =
      child['Parent Relationship'] === 'InitPlan' || whole.includes(`hashed ${child['Subplan Name']}`);
    steps += own * (isOnce ? 1 : Math.max(1, rows));
  }
  return { rows, steps: Math.max(steps, rows) };
}
