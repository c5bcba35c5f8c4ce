/*
 * Proposes leads by the rules of a form. The mode decides which function gives a customer his
 * reason, and a customer without a reason is no lead. The filters on seller, city, state and
 * credit are applied before that, and leadsOf then gets the rest with the weights and limits of
 * the form. In the mode for target items the products and combos are looked up first, because
 * their names go into the reason and the offer.
 */
import { normalizeText } from '../../src/shared/text';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { type LeadFacts, type Reason, reasonOf, usualWeights, type Weights } from './shared/leadScores';
import { buyersOf, crmCompanyOf, fetchLeadFacts, leadsOf, wholeWithin } from './shared/proposeLeads';

type Body = {
  modo?: string;
  periodo_dias?: number;
  itens_alvo?: string[];
  combos_fixos_alvo?: string[];
  combos_variaveis_alvo?: string[];
  filtros?: { vendedor_id?: string; cidade?: string; uf?: string };
  regras_credito?: { incluir_bloqueados?: boolean; limite_alerta_percentual?: number };
  limite_resultados?: number;
  config?: Partial<Weights>;
};

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;
/**
 * Anything that isn't a UUID is dropped, so one malformed id doesn't make the queries fail; what
 * is no list counts as empty.
 */
const ids = (given: unknown): string[] =>
  Array.isArray(given) ? given.filter((id) => typeof id === 'string' && UUID.test(id)) : [];

/** Finds customers worth a call by the rules of the form, out of the company's own sales and credit. */
const generateLeads: EdgeFunction = async (request, context) => {
  const body: Body = await bodyOf(request);
  const company = await crmCompanyOf(context);
  if (!company) return Response.json({ error: 'Empresa não encontrada' }, { status: 403 });
  const { modo = 'inativos' } = body;
  const filtros = body.filtros ?? {};
  const regras_credito = body.regras_credito ?? {};
  const weightOf = (name: keyof Weights) => wholeWithin(body.config?.[name], usualWeights[name], 0, 100);
  const days = wholeWithin(body.periodo_dias, 90, 1, 3650);
  const city = normalizeText(filtros.cidade ?? '').trim();
  // An empty filter lets everyone through. Part of a city's name is enough, and blocked customers
  // stay out unless the form says exactly true.
  const isWanted = (facts: LeadFacts) =>
    (!filtros.vendedor_id || facts.vendedores.includes(filtros.vendedor_id)) &&
    (!city || normalizeText(facts.cidade ?? '').includes(city)) &&
    (!filtros.uf || facts.uf?.toUpperCase() === filtros.uf.toUpperCase()) &&
    (regras_credito.incluir_bloqueados === true || facts.status_credito !== 'BLOQUEADO');

  // Holds for a mode that neither branch below knows: whoever has a reason is proposed, however
  // recent the last purchase.
  let choose = (facts: LeadFacts): Reason | null => reasonOf(facts, days);
  let offered: { nome: string; motivo: string }[] = [];
  if (modo === 'inativos') {
    // The period is a lower bound here: with 90 days, a customer at 89 is out and one at 90 is in.
    // Null passes too.
    choose = (facts) => (facts.dias === null || facts.dias >= days ? reasonOf(facts, days) : null);
  } else if (modo === 'itens_alvo') {
    const targets = {
      products: ids(body.itens_alvo),
      combos: ids(body.combos_fixos_alvo),
      groupCombos: ids(body.combos_variaveis_alvo),
    };
    // Only what belongs to this company gives a name. The sorting settles which name the reason
    // shows and which three are offered.
    const named = await context.asService<{ nome: string }>(
      `select nome from produtos where tenant_id = $1 and id = any ($2)
       union all select nome from combos where tenant_id = $1 and id = any ($3)
       union all select nome from combos_grupo where tenant_id = $1 and id = any ($4)
       order by nome`,
      [company.tenant_id, targets.products, targets.combos, targets.groupCombos],
    );
    // Without this, ids that match nothing would make customers appear to lack a product that has
    // no name.
    if (named.length === 0) return Response.json({ leads: [] });
    const buyers = await buyersOf(context, company.tenant_id, targets, days);
    // Three names give "Falta no mix: " with the first one and " e mais 2".
    const others = named.length > 1 ? ` e mais ${named.length - 1}` : '';
    const missing = { tipo: 'mix', motivo: `Falta no mix: ${named[0]!.nome}${others}` };
    offered = named.slice(0, 3).map(({ nome }) => ({ nome, motivo: `Não comprou em ${days} dias` }));
    choose = (facts) => {
      if (buyers.has(facts.id)) return null;
      // For a blocked customer the missing item isn't the point, so the usual reason is given, and
      // without one he is left out.
      return facts.status_credito === 'BLOQUEADO' ? reasonOf(facts, days) : missing;
    };
  }

  const found = (await fetchLeadFacts(context, company.tenant_id)).filter(isWanted).flatMap((facts) => {
    const reason = choose(facts);
    return reason ? { facts, reason } : [];
  });
  const leads = await leadsOf(context, company.tenant_id, found, {
    weights: {
      peso_recencia: weightOf('peso_recencia'),
      peso_frequencia: weightOf('peso_frequencia'),
      peso_ticket: weightOf('peso_ticket'),
      peso_credito: weightOf('peso_credito'),
    },
    alertPercent: wholeWithin(regras_credito.limite_alerta_percentual, 30, 0, 100),
    limit: wholeWithin(body.limite_resultados, 100, 1, 1000),
    offered,
  });
  return Response.json({ leads });
};
export default generateLeads;
