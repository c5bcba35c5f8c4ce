/*
 * Turns a typed request into leads for the caller's company. The sentence is read piece by piece
 * for places, habits, credit, goods and time without purchase, and each piece found adds a test to
 * one list. Customers who pass the whole list, and whose credit isn't blocked, get a reason and go
 * to leadsOf, with the company's stored weights or the usual ones. A sentence that adds no test is
 * answered with an error, since an empty list would let everyone through.
 */
import { normalizeText } from '../../src/shared/text';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { fallOf, figuresOf, type LeadFacts, reasonOf, usualWeights, type Weights } from './shared/leadScores';
import { buyersOf, crmCompanyOf, fetchLeadFacts, leadsOf, wholeWithin } from './shared/proposeLeads';
import { readNames, UNCLEAR_NEGATION } from './shared/readNames';

const UFS = 'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' ');
/**
 * The keys serve twice: as names to look for in the sentence and as the way from a region to its
 * states.
 */
const regions: Record<string, string[]> = {
  sudeste: ['SP', 'RJ', 'MG', 'ES'],
  nordeste: ['AL', 'BA', 'CE', 'MA', 'PB', 'PE', 'PI', 'RN', 'SE'],
  'centro-oeste': ['DF', 'GO', 'MT', 'MS'],
  norte: ['AC', 'AM', 'AP', 'PA', 'RO', 'RR', 'TO'],
  sul: ['PR', 'SC', 'RS'],
};

type Condition = (facts: LeadFacts) => boolean;
type Product = { id: string; nome: string; categoria: string | null };

const USUAL_DAYS = 90;
const YEAR = 365;
const TOP = 0.7;
/** Few is what the quarter of customers buys that buys the fewest. */
const NARROW = 0.25;

/** Said of any customer and any purchase. */
const COMMON =
  /^(client|produt|iten|compr|dia|mes|mais|menos|pouc|diferent|nunca|sempr|ultim|histor|bom|para)/;
/**
 * Leaves the words that may name goods: "compraram cervejas" gives only 'cerveja'. Words of up to
 * three letters drop out, and the final s goes so that singular and plural meet.
 */
const goodsIn = (text: string) =>
  text
    .split(/[^a-z0-9]+/)
    .filter((word) => word.length > 3 && !COMMON.test(word))
    .map((word) => word.replace(/s$/, ''));

/** "há mais de 60 dias", "nos últimos 2 meses". */
function daysIn(asked: string): number | null {
  // Only the first number with a unit counts: "2 meses" gives 60 and "3 semanas" gives 21. Without
  // a match the result is null, and the caller puts in its own period.
  const [, count, unit] = /(\d+)\s*(dia|semana|mes|ano)/.exec(asked) ?? [];
  return count ? Number(count) * { dia: 1, semana: 7, mes: 30, ano: YEAR }[unit as 'dia'] : null;
}

/** Stands in for the language model: finds places, times, habits and goods in the sentence. */
const generateLeadsByText: EdgeFunction = async (request, context) => {
  const { prompt, limite_resultados } = await bodyOf(request);
  const company = await crmCompanyOf(context);
  if (!company) return Response.json({ error: 'Empresa não encontrada' });
  const typed = typeof prompt === 'string' ? prompt.trim() : '';
  const asked = normalizeText(typed);
  const customers = await fetchLeadFacts(context, company.tenant_id);
  const conditions: Condition[] = [];
  const add = (isNamed: boolean, condition: Condition) => isNamed && conditions.push(condition);
  const days = daysIn(asked) ?? USUAL_DAYS;

  const cities = [...new Set(customers.map(({ cidade }) => normalizeText(cidade ?? '')))];
  // In capitals: "se" and "pa" are words, too.
  const ufs = UFS.filter((uf) => new RegExp(`\\b${uf}\\b`).test(typed));
  const { named, isUnclear } = readNames(typed, { places: [...cities, ...ufs, ...Object.keys(regions)] });
  if (isUnclear) return Response.json({ error: UNCLEAR_NEGATION });
  const liesIn = (places: string[]): Condition => {
    // A region becomes its states and other names stay as they are, so 'sul' accepts a customer
    // whose uf is SC.
    const states = places.flatMap((place) => regions[place] ?? place);
    return ({ cidade, uf }) => places.includes(normalizeText(cidade ?? '')) || states.includes(uf ?? '');
  };
  const { wanted, leftOut } = named.places;
  // Cities and states make two conditions: a city named together with a state must match both,
  // while among several cities one is enough.
  const wantedCities = wanted.filter((place) => cities.includes(place));
  const wantedStates = wanted.filter((place) => !cities.includes(place));
  add(wantedCities.length > 0, liesIn(wantedCities));
  add(wantedStates.length > 0, liesIn(wantedStates));
  const isLeftOut = liesIn(leftOut);
  add(leftOut.length > 0, (facts) => !isLeftOut(facts));

  add(/diminu|queda|cai(u|ram|ndo)|reduz/.test(asked), (facts) => fallOf(facts) > 0);
  add(/ticket (medio )?alto|melhores|maiores|grandes/.test(asked), (facts) => facts.ticket_rank >= TOP);
  add(/credito/.test(asked), ({ status_credito }) => status_credito === 'OK');

  // With customers who bought 2, 3, 5 and 8 different products, percentile_disc at 0.25 gives 2,
  // and whoever is at or below 2 stays. Customers without a sale in the last 365 days aren't in
  // the count and don't pass.
  if (/poucos (produto|iten)/.test(asked)) {
    const rows = await context.asService<{ id: string }>(
      `with bought as (
         select o.cliente_id as id, count(distinct i.produto_id) as products
         from pedidos o join itens_pedido i on i.pedido_id = o.id
         where o.tenant_id = $1 and private.is_sale(o.status) and o.data_pedido >= now() - interval '365 days'
         group by o.cliente_id)
       select id from bought
       where products <= (select percentile_disc($2) within group (order by products) from bought)`,
      [company.tenant_id, NARROW],
    );
    const narrow = new Set(rows.map(({ id }) => id));
    add(true, ({ id }) => narrow.has(id));
  }

  const products = await context.asService<Product>(
    'select id, nome, categoria from produtos where tenant_id = $1 and ativo',
    [company.tenant_id],
  );
  let namesGoods = false;
  // "Compraram cervejas mas nunca compraram refrigerantes": each half speaks of goods of its own.
  for (const part of asked.split(/\b(?:mas|porem)\b|\be (?=nao|nunca)/)) {
    // A half that doesn't speak of buying names no goods.
    const goods = /compr/.test(part) ? goodsIn(part) : [];
    const meant = products.filter(({ nome, categoria }) =>
      goodsIn(normalizeText(`${categoria ?? ''} ${nome}`)).some((word) => goods.includes(word)),
    );
    // Words that fit no active product add no condition.
    if (meant.length === 0) continue;
    namesGoods = true;
    // The split above looks ahead to "nao" or "nunca" without consuming it, so the word is still
    // in its half and is found here.
    const isRefused = /\b(nao|nunca|sem)\b/.test(part);
    const targets = { products: meant.map(({ id }) => id) };
    // A period counts for the half it stands in; without one, the purchases of a year are looked
    // at.
    const buyers = await buyersOf(context, company.tenant_id, targets, daysIn(part) ?? YEAR);
    add(true, ({ id }) => buyers.has(id) !== isRefused);
  }
  const isAway = /inativ|parou|pararam|sumi|sem (compra|pedido)/.test(asked);
  // "Nao compra" means absence only if no goods were named; otherwise the loop has dealt with it.
  // A null dias passes as absent.
  add(isAway || (!namesGoods && /nao compra/.test(asked)), ({ dias }) => dias === null || dias >= days);

  if (conditions.length === 0) {
    return Response.json({
      error: 'Não entendi o pedido. Cite, por exemplo, uma cidade, um período sem compra ou um produto.',
    });
  }
  // A customer may fit the request although reasonOf finds nothing to say; his figures then serve
  // as the reason.
  const found = customers
    .filter((facts) => facts.status_credito !== 'BLOQUEADO' && conditions.every((holds) => holds(facts)))
    .map((facts) => ({
      facts,
      reason: reasonOf(facts, days) ?? { tipo: 'oportunidade', motivo: figuresOf(facts) },
    }));
  const [stored] = await context.asService<Weights & { limite_alerta_percentual: number }>(
    'select * from crm_leads_config where company_id = $1',
    [company.id],
  );
  const leads = await leadsOf(context, company.tenant_id, found, {
    weights: stored ?? usualWeights,
    alertPercent: stored?.limite_alerta_percentual ?? 30,
    limit: wholeWithin(limite_resultados, 50, 1, 1000),
  });
  return Response.json({ leads });
};
export default generateLeadsByText;
