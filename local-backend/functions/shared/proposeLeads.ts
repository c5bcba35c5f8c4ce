/*
 * Turns customers that were already picked as leads into ranked rows for the screens. Callers pair
 * the facts of a tenant's customers with a reason; `leadsOf` scores those pairs, keeps the best
 * and only then looks up products to suggest for them. The company is read with the caller's own
 * rights, while facts, buyers and products are read as the service for whatever tenant id is
 * passed in.
 */
import type { FunctionContext } from '../../server/functionRoutes';
import { type LeadFacts, type Reason, scoreOf, suggestedValue, type Weights } from './leadScores';

/** The company of the member who calls; leads are made from all its customers and sales. */
export async function crmCompanyOf({ asCaller }: FunctionContext) {
  // A member of several companies gets the one created first; the id settles equal dates, so
  // repeated calls agree. Without any company the result is undefined.
  const [company] = await asCaller<{ id: string; tenant_id: string }>(
    `select id, tenant_id from crm_companies
     where id in (select private.my_crm_companies('owner', 'admin', 'supervisor', 'attendant'))
     order by created_at, id limit 1`,
  );
  return company;
}

type Service = Pick<FunctionContext, 'asService'>;

export const fetchLeadFacts = ({ asService }: Service, tenantId: string) =>
  asService<LeadFacts>('select * from private.lead_facts($1)', [tenantId]);

type Targets = { products: string[]; combos?: string[]; groupCombos?: string[] };

export async function buyersOf(
  { asService }: FunctionContext,
  tenantId: string,
  { products, combos = [], groupCombos = [] }: Targets,
  days: number,
): Promise<ReadonlySet<string>> {
  const rows = await asService<{ id: string }>('select private.buyers_of($1, $2, $3, $4, $5) as id', [
    tenantId,
    products,
    combos,
    groupCombos,
    days,
  ]);
  return new Set(rows.map(({ id }) => id));
}

export type Proposed = { facts: LeadFacts; reason: Reason };
type Product = { nome: string; motivo: string };
type Rules = {
  weights: Weights;
  alertPercent: number;
  limit: number;
  /** What to offer to everybody, before what each used to buy. */
  offered?: Product[];
};

/** The best of those found, as the screens show them before they are saved. */
export async function leadsOf(
  { asService }: Service,
  tenantId: string,
  found: readonly Proposed[],
  { weights, alertPercent, limit, offered = [] }: Rules,
) {
  // Equal scores go to the higher ticket, then to the smaller id, so the same facts give the same
  // order. Cutting here keeps the product query down to the customers that are shown.
  const best = found
    .map((one) => ({ ...one, ...scoreOf(one.facts, weights) }))
    .sort(
      (a, b) => b.score - a.score || b.facts.ticket - a.facts.ticket || (a.facts.id < b.facts.id ? -1 : 1),
    )
    .slice(0, limit);
  const products = new Map<string, Product[]>();
  for (const { cliente_id, ...product } of await asService<Product & { cliente_id: string }>(
    'select * from private.lead_products($1, $2)',
    [tenantId, best.map(({ facts }) => facts.id)],
  )) {
    products.set(cliente_id, [...(products.get(cliente_id) ?? []), product]);
  }
  // Offered products take the first of four places: with three offered, one of the customer's own
  // is left.
  return best.map(({ facts, reason, score, parts }) => ({
    cliente_id: facts.id,
    cliente_nome: facts.nome,
    cliente_codigo: facts.codigo,
    cliente_cidade: facts.cidade,
    cliente_uf: facts.uf,
    score,
    score_explicacao: parts,
    ...reason,
    sugestoes_produtos: [...offered, ...(products.get(facts.id) ?? [])].slice(0, 4),
    valor_sugerido: suggestedValue(facts, alertPercent),
    ultima_compra: facts.ultima_compra,
    credito: { status_credito: facts.status_credito, disponivel: facts.disponivel },
  }));
}

/** A whole number within its bounds, whatever was sent. */
export const wholeWithin = (value: unknown, usual: number, least: number, most: number) => {
  // Null and undefined take the usual value, and so does what isn't a number. With bounds 1 to 50,
  // "12.9" gives 12 and 80 gives 50.
  const number = Math.trunc(Number(value ?? usual));
  return Number.isFinite(number) ? Math.min(most, Math.max(least, number)) : usual;
};
