import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
let tenantId: string;

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ tenant_id: string }>('select tenant_id from intelligence_config');
  tenantId = rows[0]!.tenant_id;
}, 120_000);
afterAll(() => db?.close());

/** With the rights of an edge function, which are less than the owner's. */
const run = (analysis: string) =>
  withClaims(db, {}, 'service_role', (tx) => tx.query(`select private.${analysis}($1)`, [tenantId]));
const rowsOf = async (sql: string) => (await db.query<Record<string, number>>(sql, [tenantId])).rows;

test('the analyses find the same again, and propose nothing twice', async () => {
  const analyses = [
    'cluster_customers',
    'detect_sales_events',
    'generate_forecast',
    'apply_learning',
    'generate_recommend_actions',
    'generate_executive_snapshot',
  ];
  const findings = async () => [
    await rowsOf(
      'select nome, total_clientes, valor_total_periodo from customer_clusters where tenant_id = $1 order by 1',
    ),
    await rowsOf(`select cliente_id, tipo_evento, titulo, prioridade from sales_events
      where tenant_id = $1 and status = 'pendente' order by 1, 2`),
    await rowsOf(
      'select periodo_referencia, valor_previsto, valor_min, valor_max from forecast_results where tenant_id = $1 order by 1',
    ),
    await rowsOf('select evento_id, prioridade from recommend_actions where tenant_id = $1 order by 1, 2'),
    await rowsOf(
      'select faturamento_realizado, variacao_faturamento, taxa_adocao_sugestoes from executive_snapshots where tenant_id = $1',
    ),
  ];
  for (const analysis of analyses) await run(analysis);
  const first = await findings();
  for (const analysis of analyses) await run(analysis);
  expect(await findings()).toEqual(first);
  expect(first.every((found) => found.length > 0)).toBe(true);
});

test('events follow the limits of the company', async () => {
  const countOf = async (type: string) =>
    (
      await rowsOf(`select count(*)::int as n from sales_events
      where tenant_id = $1 and status = 'pendente' and tipo_evento = '${type}'`)
    )[0]!.n!;
  const before = await countOf('queda_volume');
  await db.query('update intelligence_config set evento_queda_threshold = 70, evento_desconto_threshold = 0');
  await run('detect_sales_events');
  expect(await countOf('queda_volume')).toBeLessThan(before);
  expect(await countOf('desconto_excessivo')).toBeGreaterThan(0);
});
