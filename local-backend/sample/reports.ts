import type { Writer } from './insertRows';
import type { People } from './people';

/** What the scheduler would have made last night, from all that the company holds. */
export async function addNight(db: Writer, { tenantId, team, secondTeam }: People) {
  for (const id of [null, ...[...team, secondTeam.leader, ...secondTeam.salespeople].map(({ id }) => id)]) {
    await db.query('select private.refresh_analytics($1, $2)', [tenantId, id]);
  }
  for (const analysis of ['fill_figures', 'generate_executive_snapshot'])
    await db.query(`select private.${analysis}($1)`, [tenantId]);
}
