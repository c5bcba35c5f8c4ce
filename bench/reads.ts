import { readFileSync } from 'node:fs';
import { fillSample } from '../local-backend/sample/index.ts';
import { withClaims } from '../local-backend/server/database.ts';
import { createTestDatabase } from '../local-backend/server/testDatabase.ts';

/**
 * `npm run bench:reads` times the heaviest reads of a company with 20,000 customers and 100,000 orders, on a PostgreSQL
 * server of its own. What counts is how many times a plain sum over the company's order lines each takes: that holds
 * on any machine.
 */
if (!process.env.DATABASE_URL)
  throw new Error('Esta medição precisa de um servidor: use "npm run bench:reads".');

const ADMIN = 'admin@exemplo.com.br';
const TAKES = 3;
const sold = `array['pending', 'approved', 'shipped', 'delivered', 'sent_to_erp']`;
const sellers = 'array(select id from vendedores)';
const zone = `'America/Sao_Paulo'`;
const months = `array[to_char(now(), 'YYYY-MM'), to_char(now() - interval '1 month', 'YYYY-MM')]`;

const SUM = 'select sum(i.valor_total) from itens_pedido i join pedidos o on o.id = i.pedido_id';
/** Each with the most sums that it may take. */
const reads: [sql: string, aim: number][] = [
  [`select get_positivacao(null, 'mes', 6)`, 3],
  [`select get_radar_mix(${sellers}, current_date - 90, current_date + 1, ${sold}, ${zone})`, 3],
  [`select get_mix_cobertura(now() - interval '90 days')`, 3],
  [`select get_mix_indicadores(now() - interval '30 days', now(), now() - interval '60 days')`, 2],
  [
    `select get_radar_excecoes(${sellers}, current_date - 60, current_date - 30, current_date + 1, current_date - 90,
      current_date, 30, 1.5, ${sold}, ${zone})`,
    1,
  ],
  [`select * from get_vendas_por_vendedor(now() - interval '1 year', now())`, 1],
  ['select get_ml_baseline()', 1],
  [
    `select * from get_clientes_que_nao_compraram(array(select id from produtos order by codigo limit 3), null, null)`,
    1,
  ],
  [`select * from flex_resumo_mensal(${months})`, 1],
  ['select * from buscar_clientes_filtrados()', 1],
];

const db = await createTestDatabase({ fill: fillSample });
let missed = 0;
try {
  await db.exec(readFileSync(new URL('./largeCompany.sql', import.meta.url), 'utf8'));
  await db.query('vacuum analyze');
  const { rows } = await db.query<{ id: string }>('select id from auth.users where email = $1', [ADMIN]);
  const size = await db.query(
    'select count(*) as orders, count(distinct tenant_id) as companies, (select count(*) from clientes) as customers from pedidos',
  );
  console.log(size.rows[0]);

  /** The quickest of several: the others also measure what else the machine does. */
  async function time(sql: string): Promise<number> {
    let quickest = Number.POSITIVE_INFINITY;
    for (let take = 0; take < TAKES; take++) {
      await withClaims(db, { sub: rows[0]!.id }, 'authenticated', async (tx) => {
        const started = performance.now();
        await tx.query(sql);
        quickest = Math.min(quickest, performance.now() - started);
      });
    }
    return quickest;
  }
  const sum = await time(SUM);
  console.log(`${sum.toFixed(0)} ms  a plain sum\n`);
  for (const [sql, aim] of reads) {
    const ms = await time(sql);
    const isMissed = !(ms / sum <= aim);
    if (isMissed) missed++;
    const name = /(?:select|from) (\w+)\(/.exec(sql)?.[1];
    console.log(
      `${isMissed ? 'MISSED ' : 'reached'} ${ms.toFixed(0).padStart(5)} ms  ${(ms / sum).toFixed(2)} × (${aim})  ${name}`,
    );
  }
} finally {
  await db.close();
}
if (missed > 0) process.exitCode = 1;
