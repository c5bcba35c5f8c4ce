/*
 * Writes the target shares per product line, shelf counts, suggestion settings and pairs of
 * related products, then marks existing order lines as suggested. The shelf counts and everything
 * about suggestions read pedidos and itens_pedido, so the orders must be stored first; without
 * them those queries find no rows. Order matters inside addMix too: the final insert picks lines
 * by the suggestion_run_id that the update before it sets, and takes its offers from the
 * affinities inserted earlier. The queries number rows by a fixed order and use remainders instead
 * of chance, so the same orders give the same result.
 */
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';

/** The share of sales that the office wants of each line. */
const bands: Record<string, [number, number]> = {
  Mercearia: [25, 45],
  Bebidas: [20, 35],
  Limpeza: [5, 15],
  Higiene: [10, 20],
  Premium: [10, 25],
};

/**
 * The two names are beginnings of product names, so 'Café Torrado' also finds a longer name.
 * Position counts as well: the last pair is stored inactive, so a pair appended below it would
 * switch this one on and itself off.
 */
const affinities = [
  ['Cerveja Pilsen', 'Copo Descartável', 'cross_sell', 1.4],
  ['Arroz Tipo 1', 'Feijão Carioca', 'complementar', 1.8],
  ['Macarrão Espaguete', 'Extrato de Tomate', 'complementar', 1.5],
  ['Farinha de Trigo', 'Manteiga com Sal', 'complementar', 1.6],
  ['Café Torrado', 'Café Gourmet', 'upsell', 1.3],
  ['Cerveja Pilsen', 'Cerveja de Trigo', 'upsell', 1.1],
  ['Sabão em Pó', 'Amaciante Concentrado', 'cross_sell', 1.7],
  ['Refrigerante Cola', 'Refrigerante Limão', 'substituto', 0.8],
  ['Chocolate ao Leite', 'Biscoito Recheado', 'cross_sell', 0.9],
  ['Energético Original', 'Cerveja Sem Álcool', 'cross_sell', 0.7],
] as const;

/** What the office decided about lines, suggestions and products that go together. */
export async function addMix(
  db: Writer,
  calendar: Calendar,
  { tenantId }: People,
  { lines, products }: Catalog,
) {
  // Each line's nome must be a key of bands, since a missing one throws at the index. Bebidas, for
  // example, gets 20 as minimum and 35 as maximum.
  await insertRows(
    db,
    'mix_comercial_config',
    lines.map(({ id, nome }) => ({
      tenant_id: tenantId,
      linha_produto_id: id,
      percentual_minimo: bands[nome]![0],
      percentual_maximo: bands[nome]![1],
    })),
  );
  // What was counted on the shelves this week, among the goods that those shops live on.
  await db.query(
    `insert into stock_checks (tenant_id, cliente_id, produto_id, quantidade_estoque, data_registro)
     select $1, cliente_id, produto_id, (place * 3 + codigo::int) % 9, $2::timestamptz - interval '1 day' * (1 + place % 4)
     from (
       select c.id as cliente_id, c.codigo, i.produto_id,
         row_number() over (partition by c.id order by sum(i.valor_total) desc, i.produto_id)::int as place
       from clientes c join pedidos o on o.cliente_id = c.id join itens_pedido i on i.pedido_id = o.id
       where c.tenant_id = $1 and c.codigo::int % 3 = 0 and o.data_pedido > $2::timestamptz - interval '60 days'
       group by c.id, i.produto_id
     ) goods where place <= 3`,
    [tenantId, calendar.now],
  );
  await insertRows(db, 'smart_order_config', [{ tenant_id: tenantId }]);
  // Takes the first match in catalog order, although several sizes or makers may share the
  // beginning. A name that matches nothing throws here, before any pair is inserted.
  const first = (name: string) => products.find(({ nome }) => nome.startsWith(name))!.id;
  // The last query of addMix offers the two active pairs with the highest score, so these scores
  // decide what appears there: 1.8 and 1.7 bring in Feijão Carioca and Amaciante Concentrado.
  await insertRows(
    db,
    'product_affinity',
    affinities.map(([origin, offered, tipo_relacao, score], index) => ({
      tenant_id: tenantId,
      produto_origem_id: first(origin),
      produto_destino_id: first(offered),
      tipo_relacao,
      score,
      ativo: index !== affinities.length - 1,
    })),
  );
  // Some lines came from suggestions, and most were taken as they were proposed.
  await db.query(
    `update itens_pedido i set suggestion_run_id = i.pedido_id,
       quantidade_sugerida = case when place % 3 = 0 then i.quantidade + 2 else i.quantidade end,
       aceitou_sugestao = place % 3 <> 0
     from pedidos o, (
       select i.id, row_number() over (order by o.numero, i.produto_codigo) as place
       from itens_pedido i join pedidos o on o.id = i.pedido_id where i.tenant_id = $1 and not i.is_bonificado) numbered
     where o.id = i.pedido_id and numbered.id = i.id and place % 14 = 0`,
    [tenantId],
  );
  // Beside what was taken stood something else that the shop usually buys, and offers: now and then one is taken.
  await db.query(
    `insert into private.sugestoes_mostradas (tenant_id, vendedor_id, cliente_id, dia, quantidades, ofertas)
     select o.tenant_id, o.vendedor_id, o.cliente_id, o.data_pedido::date,
       coalesce((
         select jsonb_build_object(other.produto_id, 6)
         from itens_pedido other join pedidos before on before.id = other.pedido_id
         where before.cliente_id = o.cliente_id and before.data_pedido < o.data_pedido
         order by before.data_pedido desc, other.produto_codigo limit 1), '{}')
         || coalesce(jsonb_object_agg(i.produto_id, i.quantidade_sugerida) filter (where not is_offer), '{}'),
       coalesce(array_agg(i.produto_id) filter (where is_offer), '{}') || array(
         select a.produto_destino_id from product_affinity a where a.tenant_id = o.tenant_id and a.ativo
         order by a.score desc limit 2)
     from pedidos o join itens_pedido i on i.pedido_id = o.id and i.suggestion_run_id is not null
     cross join lateral (select right(o.numero, 1) in ('3', '7') as is_offer) kind
     where o.tenant_id = $1 and o.data_pedido > $2::timestamptz - interval '62 days'
     group by o.id
     on conflict do nothing`,
    [tenantId, calendar.now],
  );
}
