/*
 * Writes proposals for the tenant's principal contacts, two sales targets, and guided talks with
 * the objections met in them. Contacts, products, recommended actions and playbooks are read from
 * the database, so they have to be stored before this runs. The talks are copied from the actions
 * in SQL, and the objections then hang on the talks just written.
 */
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';

const TITLES = [
  'Abastecimento mensal de mercearia',
  'Linha de bebidas para o verão',
  'Mix de limpeza com entrega semanal',
  'Cestas de fim de ano',
];
/**
 * Goes by position with TITLES, whose length also limits the contacts fetched, so both lists need
 * the same length.
 */
const STATES = ['draft', 'sent', 'accepted', 'draft'];

/** Proposals to people of the CRM, targets, and guided talks that met objections. */
export async function addCrmSelling(db: Writer, calendar: Calendar, { tenantId, adminId }: People) {
  const { rows: contacts } = await db.query<{ id: string; company_id: string; account_id: string }>(
    `select c.id, c.company_id, c.account_id from crm_contacts c join crm_companies k on k.id = c.company_id
     where k.tenant_id = $1 and c.is_principal order by c.name limit $2`,
    [tenantId, TITLES.length],
  );
  const { rows: products } = await db.query<{
    id: string;
    codigo: string;
    nome: string;
    preco_base: number;
  }>(
    'select id, codigo, nome, preco_base::float from produtos where tenant_id = $1 and ativo order by codigo limit 12',
    [tenantId],
  );
  await insertRows(
    db,
    'crm_proposals',
    contacts.map(({ id, company_id, account_id }, index) => {
      // Each proposal takes its own three products, which is why twelve are fetched for four
      // titles: index 1 gets products 3 to 5. Its second item has place 1, so 24 units at 5% off,
      // or 24 × price × 0.95. With fewer products the later proposals get fewer items or none, and
      // a total of 0. Index and place are the last two digits of the id and must stay single
      // digits.
      const items = products.slice(index * 3, index * 3 + 3).map((product, place) => ({
        id: `00000000-0000-4000-8000-0000000067${index}${place}`,
        produto_id: product.id,
        description: `${product.codigo} - ${product.nome}`,
        quantity: 12 * (place + 1),
        unit_price: product.preco_base,
        discount_percent: place * 5,
        total_price: 12 * (place + 1) * product.preco_base * (1 - (place * 5) / 100),
      }));
      return {
        company_id,
        created_by: adminId,
        title: TITLES[index]!,
        contact_id: id,
        account_id,
        valid_until: calendar.day(15 - index * 4),
        total_value: items.reduce((sum, { total_price }) => sum + total_price, 0),
        status: STATES[index],
        content: { notes: 'Entrega em até dois dias úteis.\nPagamento em 28 dias.', items },
        created_at: calendar.at(-index * 3 - 1, 10),
      };
    }),
  );
  // Both targets go to the company of the first contact by name. At least one principal contact
  // must exist, or this line throws.
  const company_id = contacts[0]!.company_id;
  await insertRows(db, 'crm_sales_targets', [
    {
      company_id,
      period_type: 'monthly',
      period_start: `${calendar.month(0).text}-01`,
      target_value: 90_000,
      target_deals: 8,
    },
    {
      company_id,
      period_type: 'quarterly',
      period_start: `${calendar.month(-2).text}-01`,
      target_value: 60_000,
    },
  ]);
  // Actions without a playbook or still unanswered give no talk. The talk takes over the date of
  // its action.
  await db.query(
    `insert into lead_execucoes (tenant_id, playbook_id, recommend_action_id, cliente_id, vendedor_id, created_at)
     select a.tenant_id, a.playbook_id, a.id, a.cliente_id, a.vendedor_id, a.created_at from recommend_actions a
     where a.tenant_id = $1 and a.playbook_id is not null and a.status in ('aceita', 'convertida', 'dispensada')`,
    [tenantId],
  );
  // Must follow the insert above, whose rows it reads. Each talk gets the first two objections of
  // its playbook in alphabetical order; a playbook without objections yields no row.
  await db.query(
    `insert into lead_execucao_objecoes (tenant_id, execucao_id, objecao_id, created_at)
     select r.tenant_id, r.id, o.id, r.created_at
     from lead_execucoes r join lateral (
       select id from playbook_objecoes where playbook_id = r.playbook_id order by objecao limit 2) o on true
     where r.tenant_id = $1`,
    [tenantId],
  );
}
