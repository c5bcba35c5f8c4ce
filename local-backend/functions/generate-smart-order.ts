/*
 * Builds a proposed order for one customer and notes what was proposed. Two streams meet in it:
 * needs, which replenishment works out from past purchases and shelf readings, and offers, which
 * come from the type's mix and from related products the shop doesn't have yet. The ids of both
 * are gathered before products are read, so prices, stock and packaging come from a single query.
 * Both streams then take the same shape, are sorted together and are stored through asService
 * before the answer goes out. The reads go through asCaller.
 */
import { createHash } from 'node:crypto';
import {
  type SmartOrderSettings,
  usualSmartOrderSettings,
} from '../../src/mix/admin/rules/smartOrderSettings';
import type { EdgeFunction, RowsOf } from '../server/functionRoutes';
import { inPackages, type Need, type Purchase, replenishment } from './shared/replenishment';

type Customer = {
  tipo_cliente_id: string | null;
  frequencia_atendimento: string | null;
  /**
   * Null when the company has saved none; the usual settings then take their place as a whole.
   */
  settings: SmartOrderSettings | null;
  /**
   * Null when the customer's type has no row of its own, which counts as a mix that is switched
   * on.
   */
  mix: {
    ativo: boolean;
    limite_sugestoes: number;
    dias_sem_compra_alerta: number;
    quantidade_minima_sugestao: number | null;
  } | null;
};

type Product = {
  id: string;
  codigo: string;
  nome: string;
  categoria: string | null;
  /**
   * From the price table in the request, else the base price, else 0.
   */
  preco: number;
  estoque: number | null;
  /**
   * The largest conversion factor among the product's active units, or 1 when it has none.
   */
  box: number;
  em_promocao: boolean;
  /**
   * The latest count taken in this shop; null means that nobody counted, which is not the same as
   * 0.
   */
  shelf: number | null;
  shelf_days: number | null;
};

/** Proposed although the shop never bought it. */
type Offer = { produto_id: string; kind: string; quantity: number | null; reason: string };

/**
 * Days between visits. A frequency that isn't listed, or none, is taken as 7 where this is read.
 */
const VISIT_INTERVALS: Record<string, number> = { semanal: 7, quinzenal: 14, '21_dias': 21, mensal: 28 };
/**
 * Written straight into the query's limit, which is possible because it is a constant and no
 * input.
 */
const MOST_OPPORTUNITIES = 8;

/** The same question gets the same run, so that a repeated call changes nothing in the order. */
function runIdOf(question: string): string {
  // Lays the hash out as a UUID: the digits at positions 12 and 16 give way to the fixed 4 and 8
  // that mark version and variant, and the rest of the first 32 is kept.
  const hex = createHash('sha256').update(question).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-8${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

/**
 * Place 1 is the latest order, with the id breaking ties between equal dates. Quantities are
 * multiplied by their conversion factor before they are added, so 2 boxes of 12 and 3 single units
 * in one order make 27.
 */
const readPurchases = (rows: RowsOf, customerId: string) =>
  rows<Purchase>(
    `select i.produto_id, o.place::int as "order", o.days::int as "daysAgo",
       sum(i.quantidade * i.fator_conversao)::float8 as units
     from (
       select id, row_number() over (order by data_pedido desc, id) as place, current_date - data_pedido::date as days
       from pedidos where cliente_id = $1 and private.is_sale(status) and data_pedido > now() - interval '1 year'
     ) o join itens_pedido i on i.pedido_id = o.id
     where i.produto_id is not null
     group by 1, 2, 3`,
    [customerId],
  );

/**
 * A customer without a type gets no rows, since nothing equals null.
 */
const readMixOffers = (rows: RowsOf, typeId: string | null) =>
  rows<Offer>(
    `select produto_id, 'mix_ideal' as kind, quantidade_sugerida::float8 as quantity,
       coalesce(nullif(motivo, ''), 'Faz parte do mix ideal deste tipo de cliente') as reason
     from mix_ideal_produtos where tipo_cliente_id = $1 and ativo order by prioridade, id`,
    [typeId],
  );

/** What goes with the products that the shop buys, or has in this order. */
const readOpportunities = (rows: RowsOf, known: string[], wanted: string[], settings: SmartOrderSettings) =>
  rows<Offer>(
    `with related as (
       select a.produto_destino_id as produto_id, a.score,
         case when a.tipo_relacao = 'upsell' then 'nbo_upsell' else 'nbo_cross' end as kind, null::float8 as quantity,
         case a.tipo_relacao when 'upsell' then 'Versão superior de ' when 'substituto' then 'No lugar de '
           else 'Quem compra também leva: ' end || o.nome as reason
       from product_affinity a join produtos o on o.id = a.produto_origem_id
       where a.ativo and a.produto_origem_id = any ($1::uuid[])
         and (a.tipo_relacao <> 'substituto' or o.estoque_disponivel <= 0)
       union all
       select other.produto_id, 0.5, 'nbo_combo', other.quantidade::float8, 'Completa o combo ' || c.nome
       from combos c join combos_itens other on other.combo_id = c.id
       where c.ativo and current_date between coalesce(c.data_inicio, current_date) and coalesce(c.data_fim, current_date)
         and (select count(*) filter (where i.produto_id = any ($1::uuid[])) * 2 >= count(*)
              from combos_itens i where i.combo_id = c.id)
     ), best as (
       select distinct on (r.produto_id) r.*
       from related r join produtos p on p.id = r.produto_id and p.ativo and p.estoque_disponivel > 0
       where r.kind = any ($2::text[]) and not r.produto_id = any ($1::uuid[])
       order by r.produto_id, r.score desc, r.kind
     )
     select produto_id, kind, quantity, reason from best order by score desc, produto_id limit ${MOST_OPPORTUNITIES}`,
    [known, wanted.length > 0 && settings.nbo_habilitado ? wanted : []],
  );

/**
 * Inactive products don't come back, so whoever looks one up by id must expect to find nothing.
 * Without a price table the join matches no row and the base price holds. The lateral join takes
 * just the latest shelf count of this shop.
 */
const readProducts = (rows: RowsOf, ids: string[], customerId: string, tableId: string | null) =>
  rows<Product>(
    `select p.id, p.codigo, p.nome, p.categoria, coalesce(t.preco, p.preco_base, 0)::float8 as preco,
       p.estoque_disponivel::float8 as estoque,
       coalesce((select max(fator_conversao) from produtos_unidades u where u.produto_id = p.id and u.ativo), 1)::float8 as box,
       coalesce(p.em_promocao, false) as em_promocao,
       s.quantidade_estoque::float8 as shelf, (current_date - s.data_registro::date)::int as shelf_days
     from produtos p
     left join precos_produto t on t.produto_id = p.id and t.tabela_preco_id::text = $3
     left join lateral (
       select quantidade_estoque, data_registro from stock_checks
       where cliente_id = $2 and produto_id = p.id order by data_registro desc, id limit 1
     ) s on true
     where p.ativo and p.id = any ($1::uuid[])`,
    [ids, customerId, tableId],
  );

/** What shops take at once, those of the same type first. */
const readUsualQuantities = (rows: RowsOf, ids: string[], typeId: string | null) =>
  rows<{ produto_id: string; units: number }>(
    `select i.produto_id, coalesce(
       avg(i.quantidade * i.fator_conversao) filter (where c.tipo_cliente_id = $2),
       avg(i.quantidade * i.fator_conversao))::float8 as units
     from itens_pedido i join pedidos o on o.id = i.pedido_id join clientes c on c.id = o.cliente_id
     where i.produto_id = any ($1::uuid[]) and private.is_sale(o.status)
       and o.data_pedido > now() - interval '180 days'
     group by 1`,
    [ids, typeId],
  );

/**
 * The Swedish format writes a date as year-month-day, and the time zone settles which day it is in
 * São Paulo. Negative days go back: -1 is yesterday.
 */
const dayAfter = (days: number, now: number) =>
  new Date(now + days * 86_400_000).toLocaleDateString('sv-SE', { timeZone: 'America/Sao_Paulo' });

/**
 * The order in which the kinds appear in the answer. A new kind must be entered here, or indexOf
 * gives -1 and it sorts before all others.
 */
const KIND_ORDER = [
  'ruptura',
  'recorrente',
  'reativacao',
  'mix_ideal',
  'nbo_cross',
  'nbo_upsell',
  'nbo_combo',
];

/** Proposes an order from what the shop buys and has on its shelf, what its type should carry, and what goes with both. */
const suggestOrder: EdgeFunction = async (request, { asCaller, asService, claims }) => {
  const body = (await request.json().catch(() => null)) as {
    cliente_id?: unknown;
    itens_atuais?: { produto_id?: unknown }[];
    tabela_preco_id?: unknown;
  } | null;
  if (typeof body?.cliente_id !== 'string') {
    return Response.json({ error: 'Informe o cliente' }, { status: 400 });
  }
  const customerId = body.cliente_id;
  // Without staff rights no row comes back either, so the answer is the same 404 as for an unknown
  // customer. Comparing as text means that a malformed id ends here and doesn't reach the later
  // queries.
  const [customer] = await asCaller<Customer>(
    `select c.tipo_cliente_id, c.frequencia_atendimento, to_jsonb(s) as settings, to_jsonb(m) as mix
     from clientes c
     left join smart_order_config s on s.tenant_id = c.tenant_id
     left join mix_ideal_config m on m.tipo_cliente_id = c.tipo_cliente_id
     where c.id::text = $1 and is_staff()`,
    [customerId],
  );
  if (!customer) return Response.json({ error: 'Cliente não encontrado' }, { status: 404 });
  const settings = customer.settings ?? usualSmartOrderSettings;
  const { mix, tipo_cliente_id: typeId } = customer;

  // The ids are cast to uuid[] further on, where one bad entry would fail the whole query. An item
  // without a product becomes the text 'undefined' and is dropped by the pattern.
  const inOrder = (Array.isArray(body.itens_atuais) ? body.itens_atuais : [])
    .map((item) => String(item?.produto_id))
    .filter((id) => /^[0-9a-f-]{36}$/i.test(id));
  const purchases = await readPurchases(asCaller, customerId);
  const bought = new Set(purchases.map(({ produto_id }) => produto_id));
  // What the shop has bought or is ordering now is the starting point for related products and is
  // itself not offered as new.
  const known = [...new Set([...bought, ...inOrder])];
  const isMixShown = mix?.ativo !== false && settings.tratamento_sem_historico !== 'ocultar';
  // Known products go before the cut, so they don't take up places: of 12 in the mix with 5 known,
  // 7 remain under a limit of 10.
  const mixOffers = (isMixShown ? await readMixOffers(asCaller, typeId) : [])
    .filter(({ produto_id }) => !known.includes(produto_id))
    .slice(0, mix?.limite_sugestoes ?? 10);
  // A substitute comes up only when the product it replaces is out of stock, and it falls under
  // the cross-sell switch because it carries that kind. A combo counts once at least half of its
  // items are known: 2 of 4 will do, 1 of 3 won't. A product related in several ways keeps its
  // best score. With nbo_habilitado off the list of kinds is empty and nothing is returned.
  const opportunities = await readOpportunities(
    asCaller,
    known,
    [
      ...(settings.nbo_cross_sell ? ['nbo_cross'] : []),
      ...(settings.nbo_upsell ? ['nbo_upsell'] : []),
      ...(settings.nbo_combos ? ['nbo_combo'] : []),
    ],
    settings,
  );
  const inMix = new Set(mixOffers.map(({ produto_id }) => produto_id));
  // A product in both lists stays as part of the mix, so it isn't proposed twice.
  const offers = [...mixOffers, ...opportunities.filter(({ produto_id }) => !inMix.has(produto_id))];
  const offeredIds = offers.map(({ produto_id }) => produto_id);
  // Products already in the order are left out here, and that is what later removes their needs
  // from the answer.
  const products = new Map(
    (
      await readProducts(
        asCaller,
        [...new Set([...bought, ...offeredIds])].filter((id) => !inOrder.includes(id)),
        customerId,
        typeof body.tabela_preco_id === 'string' ? body.tabela_preco_id : null,
      )
    ).map((product) => [product.id, product]),
  );
  // Only offers need this; for products bought before, the quantity comes from replenishment.
  const usual = new Map(
    (await readUsualQuantities(asCaller, offeredIds, typeId)).map(({ produto_id, units }) => [
      produto_id,
      units,
    ]),
  );

  // Products without a count are absent from the map, while a count of 0 stays in it as a real
  // reading.
  const readings = new Map(
    [...products.values()].flatMap(({ id, shelf, shelf_days }) =>
      shelf === null ? [] : [[id, { units: shelf, daysAgo: shelf_days ?? 0 }] as const],
    ),
  );
  // The visit interval and the days until a product counts as forgotten belong to the customer and
  // his type, so they are added to the company's settings.
  const needs = replenishment(purchases, readings, {
    ...settings,
    visitInterval: VISIT_INTERVALS[customer.frequencia_atendimento ?? ''] ?? 7,
    daysUntilForgotten: mix?.dias_sem_compra_alerta ?? 30,
  });
  const now = Date.now();
  // Purchases hold one row for each order, so the smallest distance wins: bought 40 and 12 days
  // ago gives 12.
  const lastBought = new Map<string, number>();
  for (const { produto_id, daysAgo } of purchases)
    lastBought.set(produto_id, Math.min(daysAgo, lastBought.get(produto_id) ?? daysAgo));

  // Fractions are rounded up if packages don't matter: 7.2 units become 8.
  const common = (product: Product, units: number) => ({
    produto_id: product.id,
    codigo: product.codigo,
    nome: product.nome,
    categoria: product.categoria,
    preco_venda: product.preco,
    quantidade_sugerida: settings.arredondar_embalagem ? inPackages(units, product.box) : Math.ceil(units),
    quantidade_minima: 1,
    badges: product.em_promocao ? ['Promoção'] : [],
    estoque_atual_pdv: product.shelf,
    estoque_disponivel: product.estoque,
  });
  // Expects a product that was bought within the past year, since the date of the last purchase is
  // read without a check. The day of running out is rounded down and given only with a risk: 2.6
  // days left means the day after tomorrow.
  const ofNeed = (product: Product, need: Need) => ({
    ...common(product, need.units),
    tipo_sugestao: need.kind as string,
    ...(need.risk && { nivel_risco: need.risk }),
    motivo: need.reason,
    consumo_medio_diario: Math.round(need.perDay * 100) / 100,
    dias_cobertura: Math.round(need.coveredDays),
    dias_cobertura_atual: need.daysLeft,
    data_estimada_ruptura: need.risk ? dayAfter(Math.floor(need.daysLeft), now) : null,
    ultima_compra_data: dayAfter(-lastBought.get(product.id)!, now),
    base_calculo: 'consumo',
  });
  const ofOffer = (product: Product, { kind, quantity, reason }: Offer) => {
    const isMix = kind === 'mix_ideal';
    // The offer's own quantity comes first, then what shops usually take, then the type's minimum,
    // then 1. A quantity of 0 counts as given and isn't replaced.
    const units = quantity ?? usual.get(product.id) ?? mix?.quantidade_minima_sugestao ?? 1;
    const offer = common(product, units);
    // With 'mostrar_zero' a product of the mix is still shown, but the quantity is left for the
    // user to fill in. The zeros for consumption and cover stand for a product without purchases
    // to measure.
    return {
      ...offer,
      quantidade_sugerida:
        isMix && settings.tratamento_sem_historico === 'mostrar_zero' ? 0 : offer.quantidade_sugerida,
      tipo_sugestao: kind,
      motivo: reason,
      consumo_medio_diario: 0,
      dias_cobertura: 0,
      dias_cobertura_atual: 0,
      data_estimada_ruptura: null,
      ultima_compra_data: null,
      base_calculo: isMix ? 'mix_ideal' : 'minima',
    };
  };

  // Needs and offers whose product wasn't read are dropped. Within a kind, what runs out soonest
  // comes first; offers all have a cover of 0, so the stable sort keeps them in the order of their
  // queries.
  const sugestoes = [
    ...[...needs].flatMap(([id, need]) => {
      const product = products.get(id);
      return product ? [ofNeed(product, need)] : [];
    }),
    ...offers.flatMap((offer) => {
      const product = products.get(offer.produto_id);
      return product ? [ofOffer(product, offer)] : [];
    }),
  ].sort(
    (a, b) =>
      KIND_ORDER.indexOf(a.tipo_sugestao) - KIND_ORDER.indexOf(b.tipo_sugestao) ||
      a.dias_cobertura_atual - b.dias_cobertura_atual,
  );
  const isOpportunity = ({ tipo_sugestao }: { tipo_sugestao: string }) => tipo_sugestao.startsWith('nbo_');
  // Two groups are handed over: quantities by product for needs and mix, and plain ids for the
  // opportunities. Lines with quantity 0 aren't noted in the first group. The call is awaited, so
  // if it fails the caller gets no proposal.
  await asService('select private.note_suggestions($1, $2, $3, $4)', [
    customerId,
    claims.sub ?? null,
    JSON.stringify(
      Object.fromEntries(
        sugestoes
          .filter((each) => !isOpportunity(each) && each.quantidade_sugerida > 0)
          .map(({ produto_id, quantidade_sugerida }) => [produto_id, quantidade_sugerida]),
      ),
    ),
    sugestoes.filter(isOpportunity).map(({ produto_id }) => produto_id),
  ]);
  // Counts lines and not units, over the same list that is sent.
  const countOf = (...kinds: string[]) =>
    sugestoes.filter(({ tipo_sugestao }) => kinds.includes(tipo_sugestao)).length;
  // The total leaves lines with quantity 0 without effect. The run id is made from the body as it
  // was sent, so the same items in another order give another run.
  return Response.json({
    sugestoes,
    resumo: {
      total_recorrentes: countOf('recorrente', 'reativacao'),
      total_ruptura: countOf('ruptura'),
      total_mix: countOf('mix_ideal'),
      total_nbo: countOf('nbo_cross', 'nbo_upsell', 'nbo_combo'),
      valor_total_sugerido: sugestoes.reduce(
        (sum, each) => sum + each.preco_venda * each.quantidade_sugerida,
        0,
      ),
    },
    config: {
      preset: settings.preset,
      dias_cobertura: VISIT_INTERVALS[customer.frequencia_atendimento ?? ''] ?? 7,
      estoque_seguranca: settings.percentual_estoque_seguranca,
    },
    suggestion_run_id: runIdOf(JSON.stringify(body)),
  });
};

export default suggestOrder;
