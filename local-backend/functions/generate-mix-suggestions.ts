/*
 * Suggests products to add to a customer's order. Two small checks come first, whether the caller
 * may see the customer and whether suggestions are switched on for his type; one query then does
 * the rest. It gathers reasons from several sources, each worth points, adds them up by product
 * and keeps the products with the most points. Values that the type has no setting for fall back
 * to defaults inside the query.
 */
import type { EdgeFunction } from '../server/functionRoutes';

type Suggestion = {
  produto_id: string;
  codigo: string;
  nome: string;
  /**
   * The product's base price; no price table is consulted here.
   */
  preco_venda: number;
  /**
   * A quantity recommended by hand comes first. Otherwise it is the customer's usual quantity plus
   * growth, 10 and 10 percent giving 11, scaled by his average order against the average of all
   * orders read if the type asks for that. The result never goes below the minimum, which is also
   * what a product gets that he hasn't bought.
   */
  quantidade_sugerida: number;
  /**
   * The sum of the points, cut at 100. With the default weights, two own orders give 2/3 of 40,
   * and one in ten orders of similar shops gives half of 30, so the score is 42. Priority 1 by
   * hand adds 47, and from priority 10 on it stays at 20.
   */
  score: number;
  motivo: string;
  /**
   * The kind of the reason with the most points, whose text becomes the motivo; on a tie the
   * alphabet decides.
   */
  tipo_motivo: string;
  /**
   * Says where the quantity came from: 'manual', 'historico', or 'minima' when neither gave one.
   */
  base_calculo: string;
};

/**
 * What this customer's mix lacks in the order, weighed as the office set it for his type: what he bought before, what
 * similar shops buy, what goes with the order, and what was recommended by hand.
 */
const suggestMix: EdgeFunction = async (request, { asCaller }) => {
  // A body that can't be read becomes null and gets the same answer as a missing customer.
  const body = (await request.json().catch(() => null)) as {
    cliente_id?: unknown;
    itens_atuais?: { produto_id?: unknown }[];
  } | null;
  if (typeof body?.cliente_id !== 'string') {
    return Response.json({ error: 'Informe o cliente' }, { status: 400 });
  }
  // These ids do two things in the query: they bring in what goes with them, and they are
  // themselves kept out of the result.
  const inOrder = (Array.isArray(body.itens_atuais) ? body.itens_atuais : []).map((item) =>
    String(item?.produto_id),
  );
  // The id is compared as text, so a malformed one finds nothing instead of failing in a cast. A
  // type without settings counts as switched on.
  const [customer] = await asCaller<{ is_on: boolean }>(
    `select coalesce(m.ativo, true) as is_on from clientes c
     left join mix_ideal_config m on m.tipo_cliente_id = c.tipo_cliente_id where c.id::text = $1 and is_staff()`,
    [body.cliente_id],
  );
  if (!customer) return Response.json({ error: 'Cliente não encontrado' }, { status: 404 });
  if (!customer.is_on) {
    return Response.json({
      sugestoes: [],
      mensagem: 'Sugestões de mix desativadas para este tipo de cliente',
    });
  }
  // The mode 'regras' leaves out past orders and affinities, and 'dados' leaves out what was
  // recommended by hand. A customer without a type is weighed by his own orders alone, since null
  // equals nothing in the join. The nullif and the greatest(1, ...) in sizes keep the divisions
  // from failing when there are no orders. Inactive products and those without stock are removed
  // before the limit, so they don't use up places.
  const sugestoes = await asCaller<Suggestion>(
    `with customer as (
       select c.id, c.tipo_cliente_id, coalesce(m.limite_sugestoes, 10) as most,
         coalesce(m.periodo_analise_dias, 90) as days, coalesce(m.modo, 'hibrido') as mode,
         coalesce(m.peso_historico, 40) as own_weight, coalesce(m.peso_similares, 30) as similar_weight,
         coalesce(m.peso_cross_sell, 30) as cross_weight, coalesce(m.dias_sem_compra_alerta, 30) as forgotten_days,
         1 + coalesce(m.percentual_acrescimo_volume, 10) / 100.0 as growth, m.usar_ticket_medio as by_ticket,
         coalesce(m.quantidade_minima_sugestao, 1) as least
       from clientes c left join mix_ideal_config m on m.tipo_cliente_id = c.tipo_cliente_id where c.id::text = $1
     ), orders as materialized (
       select o.id, o.data_pedido, o.valor_total, o.cliente_id = customer.id as own
       from customer join clientes c on c.id = customer.id or c.tipo_cliente_id = customer.tipo_cliente_id
       join pedidos o on o.cliente_id = c.id
       where private.is_sale(o.status) and o.data_pedido > now() - make_interval(days => customer.days)
         and customer.mode <> 'regras'
     ), sizes as (
       select coalesce(avg(valor_total) filter (where own) / nullif(avg(valor_total), 0), 1) as ticket,
         greatest(1, count(*) filter (where not own)) as others from orders
     ), sold as (
       select i.produto_id, count(distinct o.id) filter (where o.own) as times,
         count(distinct o.id) filter (where not o.own) as other_times,
         avg(i.quantidade * i.fator_conversao) filter (where o.own) as usual,
         current_date - max(o.data_pedido) filter (where o.own)::date as since
       from orders o join itens_pedido i on i.pedido_id = o.id group by 1
     ), reasons as (
       select produto_id, least(1, times / 3.0) * own_weight as points, usual,
         case when since > forgotten_days then 'reativacao' else 'historico' end as kind,
         case when since > forgotten_days then 'Não compra há ' || since || ' dias'
           else 'Comprado ' || times || 'x por este cliente' end as reason
       from sold, customer where times > 0
       union all
       select produto_id, least(1, other_times * 5.0 / others) * similar_weight, null, 'similares',
         'Clientes parecidos compram'
       from sold, customer, sizes where other_times > 0
       union all
       select a.produto_destino_id, least(1, a.score) * cross_weight, null, 'cross_sell', 'Combina com ' || p.nome
       from product_affinity a join produtos p on p.id = a.produto_origem_id, customer
       where a.ativo and a.tipo_relacao <> 'substituto' and a.produto_origem_id::text = any ($2::text[])
         and mode <> 'regras'
       union all
       select m.produto_id, greatest(20, 50 - m.prioridade * 3), m.quantidade_sugerida, 'recomendado',
         coalesce(nullif(m.motivo, ''), 'Recomendado para seu tipo de negócio')
       from mix_ideal_produtos m join customer using (tipo_cliente_id) where m.ativo and mode <> 'dados'
     ), best as (
       select produto_id, sum(points) as points, max(usual) filter (where kind in ('historico', 'reativacao')) as usual,
         max(usual) filter (where kind = 'recomendado') as fixed, (array_agg(kind order by points desc, kind))[1] as kind,
         (array_agg(reason order by points desc, kind))[1] as reason
       from reasons group by 1
     )
     select p.id as produto_id, p.codigo, p.nome, p.preco_base::float8 as preco_venda,
       greatest(least, round(coalesce(fixed, usual * growth * case when by_ticket then ticket else 1 end, 0)))::int
         as quantidade_sugerida,
       least(100, round(points))::int as score, reason as motivo, kind as tipo_motivo,
       case when fixed is not null then 'manual' when usual is not null then 'historico' else 'minima' end as base_calculo
     from best join produtos p on p.id = best.produto_id, customer, sizes
     where p.ativo and p.estoque_disponivel > 0 and not p.id::text = any ($2::text[])
     order by points desc, p.codigo
     limit (select most from customer)`,
    [body.cliente_id, inOrder],
  );
  // The message is added only to an empty list.
  return Response.json({
    sugestoes,
    ...(sugestoes.length === 0 && { mensagem: 'O pedido já tem o mix deste cliente' }),
  });
};

export default suggestMix;
