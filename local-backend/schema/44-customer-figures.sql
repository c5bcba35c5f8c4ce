-- What customers bought, what they owe and how they are doing. Lists of ids have an order: they are read in pages.

create function get_clientes_que_nao_compraram(
  p_produto_ids uuid[] default null, p_grupo_ids uuid[] default null, p_dias integer default null
) returns setof uuid language sql stable as $$
  -- The products first: with them at hand, their lines are found by the index.
  with asked as materialized (
    select id from produtos where id = any (p_produto_ids) or grupo_id = any (p_grupo_ids)
  ), buyers as materialized (
    select distinct o.cliente_id
    from itens_pedido i join pedidos o on o.id = i.pedido_id
    where i.produto_id = any (array(select id from asked))
      and o.cliente_id is not null and private.is_sale(o.status)
      and (p_dias is null or o.data_pedido >= now() - make_interval(days => p_dias))
  )
  select id from clientes where id not in (select cliente_id from buyers) order by id
$$;

create function get_clientes_ultima_compra() returns table (cliente_id uuid, ultima_compra timestamptz)
language sql stable as $$
  select o.cliente_id, max(o.data_pedido) from pedidos o
  where o.cliente_id is not null and private.is_sale(o.status) and private.net_value(o) > 0
  group by o.cliente_id
$$;

create function get_clientes_boletos_vencidos_ids() returns setof uuid language sql stable as $$
  select distinct cliente_id from boletos b where private.is_unpaid(b) and data_vencimento < current_date
  order by 1
$$;

create function get_clientes_boletos_abertos_ids() returns setof uuid language sql stable as $$
  select distinct cliente_id from boletos b where private.is_unpaid(b) order by 1
$$;

create function get_boletos_vencidos_resumo()
returns table (cliente_id uuid, dias_atraso integer, valor_total numeric, quantidade integer)
language sql stable as $$
  select b.cliente_id, max(current_date - b.data_vencimento), sum(private.open_value(b)), count(*)::integer
  from boletos b
  where private.is_unpaid(b) and b.data_vencimento < current_date
  group by b.cliente_id
$$;

/*
 * The score starts at 100 and loses points for what a salesperson should act on. Visits are counted through the
 * routes of all salespeople.
 */
create function get_cliente_saude(p_cliente_id uuid) returns jsonb language plpgsql stable as $$
declare
  customer clientes;
  this_month timestamptz := date_trunc('month', now());
  recency integer;
  frequency numeric;
  orders integer;
  ticket numeric;
  billed record;
  series jsonb;
  sku_count integer;
  category_count integer;
  dropped jsonb;
  debt record;
  visits record;
  alerts jsonb := '[]';
  score integer := 100;
begin
  select * into customer from clientes where id = p_cliente_id;
  if not found then
    return jsonb_build_object('error', 'Cliente não encontrado');
  end if;

  select count(*), current_date - max(at)::date,
    round((max(at)::date - min(at)::date)::numeric / nullif(count(*) - 1, 0), 1), coalesce(round(avg(net), 2), 0)
  into orders, recency, frequency, ticket
  from private.sales_of(customer.tenant_id, null) where cliente_id = p_cliente_id;

  select
    coalesce(sum(net) filter (where at >= this_month), 0) as current_month,
    coalesce(sum(net) filter (where at >= this_month - interval '1 month' and at < this_month), 0) as last_month,
    coalesce(sum(net) filter (where at >= this_month - interval '3 months' and at < this_month), 0) / 3 as average,
    coalesce(sum(net) filter (where at >= date_trunc('year', now())), 0) as year,
    coalesce(sum(net) filter (
      where at >= this_month - interval '12 months' and at < this_month - interval '11 months'), 0) as year_before
  into billed
  from private.sales_of(customer.tenant_id, null) where cliente_id = p_cliente_id;

  select jsonb_agg(jsonb_build_object('mes', to_char(month, 'MM/YYYY'), 'faturamento', coalesce((
    select sum(net) from private.sales_of(customer.tenant_id, null)
    where cliente_id = p_cliente_id and at >= month and at < month + interval '1 month'), 0)) order by month)
  into series
  from generate_series(this_month - interval '11 months', this_month, interval '1 month') month;

  with bought as (
    select p.id, p.nome, coalesce(p.grupo_id::text, p.categoria) as category, max(o.data_pedido)::date as last_day
    from pedidos o join itens_pedido i on i.pedido_id = o.id join produtos p on p.id = i.produto_id
    where o.cliente_id = p_cliente_id and private.is_sale(o.status)
    group by p.id)
  select count(*) filter (where last_day >= current_date - 90),
    count(distinct category) filter (where last_day >= current_date - 90),
    coalesce((select jsonb_agg(item) from (
      select jsonb_build_object(
        'produto_id', id, 'nome', nome, 'dias_sem_comprar', current_date - last_day) as item
      from bought where last_day < current_date - 60 order by last_day desc, nome limit 10) newest), '[]')
  into sku_count, category_count, dropped
  from bought;

  select coalesce(sum(private.open_value(b)), 0) as total, count(*) as number,
    coalesce(max(current_date - data_vencimento), 0) as days
  into debt
  from boletos b where cliente_id = p_cliente_id and private.is_unpaid(b) and data_vencimento < current_date;

  select count(*) as number, count(pedido_id) as with_order into visits
  from roteiros_visita
  where cliente_id = p_cliente_id and private.was_visited(status)
    and data_programada >= this_month::date and data_programada <= current_date;

  if debt.number > 0 then
    score := score - least(40, 15 + debt.days);
    alerts := alerts || jsonb_build_object(
      'severidade', case when debt.days > 15 then 'alta' else 'media' end,
      'mensagem', format('%s título(s) vencido(s), o mais antigo há %s dia(s)', debt.number, debt.days));
  end if;
  if recency is null then
    score := score - 50;
  elsif recency > greatest(60, 1.5 * coalesce(frequency, 0)) then
    score := score - 35;
    alerts := alerts || jsonb_build_object('severidade', 'alta', 'mensagem', format('Sem comprar há %s dias', recency));
  elsif frequency > 0 and recency > 1.5 * frequency then
    score := score - 15;
    alerts := alerts || jsonb_build_object(
      'severidade', 'media', 'mensagem', format('Costuma comprar a cada %s dias e não compra há %s', round(frequency), recency));
  end if;
  if billed.average > 0 and billed.last_month < 0.7 * billed.average then
    score := score - 15;
    alerts := alerts || jsonb_build_object(
      'severidade', 'media', 'mensagem', 'Faturamento do último mês abaixo da média de três meses');
  end if;
  if jsonb_array_length(dropped) > 0 then
    score := score - least(10, 2 * jsonb_array_length(dropped));
    alerts := alerts || jsonb_build_object(
      'severidade', 'baixa', 'mensagem', format('%s produto(s) deixaram de ser comprados', jsonb_array_length(dropped)));
  end if;
  score := greatest(0, score);

  return jsonb_build_object(
    'status', case
      when recency > 120 then 'perdido'
      when recency is null then 'oportunidade'
      when score >= 80 then 'saudavel'
      when score >= 55 then 'atencao'
      else 'risco' end,
    'score', score,
    'alertas', alerts,
    'cliente', jsonb_build_object(
      'nome_fantasia', customer.nome_fantasia, 'razao_social', customer.razao_social, 'codigo', customer.codigo,
      'cidade', customer.cidade, 'uf', customer.uf, 'limite_credito', coalesce(customer.limite_credito, 0),
      'saldo_devedor', coalesce(customer.saldo_devedor, 0)),
    'compra', jsonb_build_object(
      'recencia_dias', recency, 'frequencia_media_dias', frequency, 'ticket_medio', ticket, 'qtd_pedidos', orders,
      'positivado_mes', billed.current_month > 0),
    'faturamento', jsonb_build_object(
      'mes_atual', billed.current_month, 'mes_anterior', billed.last_month, 'media_3m', round(billed.average, 2),
      'ytd', billed.year, 'mesmo_mes_ano_anterior', billed.year_before, 'serie_mensal', series),
    'mix', jsonb_build_object(
      'skus_ativos_90d', sku_count, 'categorias_90d', category_count, 'itens_abandonados', dropped),
    'risco', jsonb_build_object(
      'titulos_vencidos_valor', debt.total, 'titulos_vencidos_qtd', debt.number, 'max_atraso_dias', debt.days),
    'relacionamento', jsonb_build_object(
      'visitas_mes', visits.number, 'visitas_com_pedido', visits.with_order,
      'conversao', coalesce(round(visits.with_order::numeric / nullif(visits.number, 0), 4), 0)));
end $$;

/* Of these salespeople, or of the whole company. */
create function contar_clientes_ativos(p_vendedores uuid[] default null) returns integer language sql stable as $$
  select case when p_vendedores is null then (select count(*) from clientes where status = 'ativo')
    else (select count(distinct cliente_id) from private.portfolio(p_vendedores)) end::integer
$$;
