/*
 * Fills the pricing module from the catalog: settings, commercial policies and tax rules first,
 * then unit costs, price tables with an item per costed product, and the approvals that fit the
 * tables' stages. The later rows are computed from the earlier ones in memory, so policies, rules
 * and costs must exist before the table items. Two analyses then run in the database on the
 * tenant's data, and records of a trained model close the sequence.
 */
import type { Insert } from '../../src/backend/types';
import { newTableItem } from '../../src/pricing/rules/tableItems';
import { ctuOf } from '../../src/pricing/rules/unitCost';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import { cents, createRandom } from './random';

/**
 * The position matters: the table at the same index below is calculated with this policy, so the
 * third table uses 'Grandes Redes'.
 */
const policies = [
  { nome: 'Atacado', comissao_pct: 2, rebate_pct: 1, verba_pct: 0.5, mc_min_pct: 4, mc_alvo_pct: 9 },
  { nome: 'Varejo', comissao_pct: 3, rebate_pct: 0, verba_pct: 1, mc_min_pct: 6, mc_alvo_pct: 12 },
  { nome: 'Grandes Redes', comissao_pct: 1.5, rebate_pct: 3, verba_pct: 2, mc_min_pct: 3, mc_alvo_pct: 7 },
];

/** State of destination, ICMS. */
const taxes = [
  ['SP', 12],
  ['MG', 12],
  ['PR', 12],
  ['RJ', 12],
  ['BA', 7],
] as const;

/** What each product costs, the rules of its price, and tables at each step of their way. */
export async function addPricing(
  db: Writer,
  calendar: Calendar,
  { tenantId, adminId }: People,
  { products }: Catalog,
) {
  // Of its own, so that the rest of the sample stays as it is.
  const random = createRandom(65);
  // Draws a new id at each call, so adding or moving a call changes the ids and costs drawn after
  // it. Fields come last and would override the id or tenant.
  const row = <T extends object>(fields: T) => ({ id: random.id(), tenant_id: tenantId, ...fields });
  const feePct = 0.8;
  await insertRows(db, 'pricing_settings', [row({ taxa_cobranca_pct: feePct, uf_origem_padrao: 'SP' })]);
  // The two limits are defaults, which a policy could replace with its own because it is spread
  // after them.
  const policyRows = policies.map((policy) =>
    row({
      desconto_max_sem_aprovacao_pct: 5,
      desconto_max_com_aprovacao_pct: 12,
      ...policy,
    }),
  );
  await insertRows(db, 'pricing_politica_comercial', policyRows);
  // Sales inside the state take a CFOP beginning with 5, those to other states one beginning with
  // 6. The rule for SP has to stay first, since the table items are calculated with rules[0].
  const rules = taxes.map(([uf_destino, icms_pct]) =>
    row({
      uf_origem: 'SP',
      uf_destino,
      cfop: uf_destino === 'SP' ? '5102' : '6102',
      regime: 'LUCRO_REAL',
      icms_pct,
      pis_pct: 1.65,
      cofins_pct: 7.6,
      ipi_pct: 0,
      vigencia_inicio: calendar.day(-200),
    }),
  );
  await insertRows(db, 'pricing_regras_fiscais', rules);

  // The newest products still wait for their cost.
  const costs = products.slice(0, -6).map((product, index) => {
    // Products at index 5, 42, 79 and so on cost more than they sell for; the others cost 56 to 66
    // percent of their price.
    const share = index % 37 === 5 ? 1.04 : random.between(0.56, 0.66);
    // The smaller parts add about 5.3 percent of the price to cmu. At a price of 10.00 and a share
    // of 0.6 they are 0.25, 0.10, 0.04, 0.06 and 0.08 beside 6.00.
    const parts = {
      cmu: cents(product.price * share),
      clu: cents(product.price * 0.025),
      csu: cents(product.price * 0.01),
      custo_perda: cents(product.price * 0.004),
      custo_estoque: cents(product.price * 0.006),
      custo_prazo: cents(product.price * 0.008),
    };
    return row({
      produto_id: product.id,
      ...parts,
      ctu: ctuOf(parts),
      data_calculo: calendar.at(-12, 10),
    });
  });
  await insertRows(db, 'pricing_ctu_snapshot', costs);

  const step = (action: string, day: number) => ({
    action,
    user_name: 'admin@exemplo.com.br',
    timestamp: calendar.at(day, 15),
  });
  const sent = [step('Enviado para aprovação', -8)];
  // One table for each stage, and the index sets its dates: validity starts on days -6, 14 and 34,
  // creation falls on days -9, -8 and -7. The first is thus valid from the day it was published.
  const tables = [
    {
      nome: 'Atacado vigente',
      canal: 'ATACADO',
      status: 'PUBLICADO',
      log_auditoria: [...sent, step('Aprovado', -7), step('Publicado', -6)],
      aprovado_em: calendar.at(-7, 15),
      publicado_em: calendar.at(-6, 15),
    },
    {
      nome: 'Varejo próximo trimestre',
      canal: 'VAREJO',
      status: 'EM_APROVACAO',
      log_auditoria: [step('Enviado para aprovação', -1)],
    },
    { nome: 'Food service em estudo', canal: 'FOODSERVICE', status: 'RASCUNHO' },
  ].map((table, index) =>
    row({ ...table, vigencia_inicio: calendar.day(index * 20 - 6), created_at: calendar.at(index - 9, 9) }),
  );
  await insertRows(db, 'pricing_tabelas', tables as Insert<'pricing_tabelas'>[]);
  // Every table gets an item for every product with a cost; the six newest products have none and
  // so are missing from all three.
  await insertRows(
    db,
    'pricing_tabelas_itens',
    tables.flatMap((table, index) =>
      costs.map((cost) =>
        row({
          tabela_id: table.id,
          ...newTableItem(cost, { policy: policyRows[index]!, rule: rules[0]!, feePct }),
        }),
      ),
    ),
  );
  // Days and hour repeat those of the tables' audit log, so both must be changed together. The
  // fields in decided come last and add the status and, once approved, who approved and when.
  const request = (index: number, day: number, decided: object) =>
    row({
      tipo: 'TABELA_PRECO',
      referencia_id: tables[index]!.id,
      referencia_tipo: tables[index]!.nome,
      dados_antes: { status: 'RASCUNHO' },
      dados_depois: { status: 'EM_APROVACAO' },
      solicitado_por: adminId,
      solicitado_em: calendar.at(day, 15),
      ...decided,
    });
  await insertRows(db, 'pricing_aprovacoes', [
    request(0, -8, { status: 'APROVADO', aprovado_por: adminId, aprovado_em: calendar.at(-7, 15) }),
    request(1, -1, { status: 'PENDENTE' }),
  ]);

  await insertRows(db, 'intelligence_config', [row({ modulo_ativo: true })]);
  // The rest of the night's work comes last, when all orders are there.
  for (const analysis of ['cluster_customers', 'generate_forecast']) {
    // A function name can't be passed as a query parameter, so it is put into the text from the
    // fixed list above; the tenant is passed as one.
    await db.query(`select private.${analysis}($1)`, [tenantId]);
  }
  await insertRows(db, 'ml_models', [
    row({ tipo: 'aceite', modo: 'shadow', versao: 'aceite-3', treinado_em: calendar.at(-20, 14) }),
  ]);
  // Starts at 13:30, half an hour before the model's treinado_em on the same day.
  await insertRows(db, 'ml_training_runs', [
    row({ tipo: 'aceite', iniciado_em: calendar.at(-20, 13.5), status: 'sucesso' }),
  ]);
}
