import type { Writer } from './insertRows';
import type { People } from './people';

/** What the scheduler would have made last night, from the company's own orders. */
export async function addReports(db: Writer, { tenantId, team, secondTeam }: People) {
  for (const id of [null, ...[...team, secondTeam.leader, ...secondTeam.salespeople].map(({ id }) => id)]) {
    await db.query('select private.refresh_analytics($1, $2)', [tenantId, id]);
  }
}
