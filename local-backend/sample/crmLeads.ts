/*
 * Fills crm_leads for each CRM company by running the shared lead scoring over the tenant's own
 * figures, then records one completed campaign send. Facts become candidates with a reason, the
 * candidates are scored in two groups, and the place in the joined list decides which lead gets a
 * salesperson and a later status. Conversations, contacts and accounts must be stored before,
 * since the talks are read from them.
 */
import { figuresOf, reasonOf, usualWeights } from '../functions/shared/leadScores';
import { fetchLeadFacts, leadsOf } from '../functions/shared/proposeLeads';
import type { RowsOf } from '../server/functionRoutes';
import { insertRows, type Writer } from './insertRows';

const DAYS = 45;
const COUNT = 18;

/** What became of some of them since they were found. */
const later: Record<number, { status: string; motivo_perda?: string; observacoes?: string }> = {
  3: { status: 'EM_CONTATO', observacoes: 'Pediu para ligar na segunda pela manhã.' },
  6: { status: 'EM_CONTATO' },
  9: { status: 'CONVERTIDO' },
  12: { status: 'PERDIDO', motivo_perda: 'Fechou contrato com outro fornecedor até março.' },
};

/** Customers worth a call, found in the sample's own sales; those who write to the company come first. */
export async function addCrmLeads(db: Writer) {
  // The shared functions take a query function that returns bare rows, while db.query wraps them
  // in an object.
  const asService: RowsOf = async <Row>(sql: string, values?: unknown[]) =>
    (await db.query<Row>(sql, values)).rows;
  const companies = await asService<{ id: string; tenant_id: string }>(
    'select id, tenant_id from crm_companies order by name',
  );
  for (const { id: company_id, tenant_id } of companies) {
    const talks = await asService<{ cliente_id: string }>(
      `select a.cliente_id from crm_conversations t join crm_contacts c on c.id = t.contact_id
         join crm_accounts a on a.id = c.account_id
       where t.company_id = $1 and a.cliente_id is not null order by t.last_message_at desc limit 3`,
      [company_id],
    );
    const isTalking = (id: string) => talks.some(({ cliente_id }) => cliente_id === id);
    const facts = (await fetchLeadFacts({ asService }, tenant_id)).filter(({ dias }) => dias !== null);
    // A customer in a talk is kept even without a reason, and then gets 'oportunidade' with its
    // figures as text. The others need a reason and at least 45 days: 44 drops out.
    const found = facts.flatMap((one) => {
      const reason = reasonOf(one, DAYS);
      if (isTalking(one.id))
        return { facts: one, reason: reason ?? { tipo: 'oportunidade', motivo: figuresOf(one) } };
      return reason && (one.dias ?? 0) >= DAYS ? { facts: one, reason } : [];
    });
    // The limit is handed over with each of the two calls below, not shared between them.
    const rules = { weights: usualWeights, alertPercent: 30, limit: COUNT };
    const talking = found.filter(({ facts: { id } }) => isTalking(id));
    const others = found.filter(({ facts: { id } }) => !isTalking(id));
    const leads = [
      ...(await leadsOf({ asService }, tenant_id, talking, rules)),
      ...(await leadsOf({ asService }, tenant_id, others, rules)),
    ];
    const sellers = new Map(facts.map(({ id, vendedores }) => [id, vendedores[0]]));
    // Places 0, 3, 6 and so on get the customer's first salesperson. The keys of `later` are
    // multiples of 3 too, so the leads that moved on are among those. The spread comes last
    // because it must replace 'NOVO'.
    await insertRows(
      db,
      'crm_leads',
      leads.map((lead, place) => ({
        company_id,
        cliente_id: lead.cliente_id,
        vendedor_id: place % 3 === 0 ? (sellers.get(lead.cliente_id) as never) : null,
        score: lead.score,
        score_explicacao: lead.score_explicacao,
        motivo: lead.motivo,
        tipo: lead.tipo,
        sugestoes_produtos: lead.sugestoes_produtos,
        valor_sugerido: lead.valor_sugerido,
        status: 'NOVO',
        ...later[place],
      })),
    );
    // Without contacts array_agg gives null and no send is written; the same happens when the
    // company lacks the template named here.
    await db.query(
      `insert into crm_campaign_sends (
         company_id, template_id, name, target_type, target_ids, total_recipients, status, sent_count, created_at)
       select $1, t.id, 'Novidades do mês', 'contacts', c.ids, cardinality(c.ids), 'completed', cardinality(c.ids),
         now() - interval '12 days'
       from crm_campaign_templates t, (select array_agg(id) as ids from crm_contacts where company_id = $1) c
       where t.company_id = $1 and t.name = 'Apresentação' and c.ids is not null`,
      [company_id],
    );
  }
}
