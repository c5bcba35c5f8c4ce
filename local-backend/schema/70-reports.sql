-- Goals against sales, the figures of the reports page, and the analyses that are made each night.

/* What counts towards a goal. `p_antes` is the next month's first instant; without salespeople it is the whole company's sales. */
create function get_vendas_realizadas(p_inicio timestamptz, p_antes timestamptz, p_vendedores uuid[])
returns jsonb language sql stable as $$
  with sold as (
    select id, valor_total from pedidos
    where (p_vendedores is null or vendedor_id = any (p_vendedores))
      and data_pedido >= p_inicio and data_pedido < p_antes and private.counts_for_goal(status))
  select jsonb_build_object(
    'valorTotal', (select coalesce(sum(valor_total), 0) from sold),
    'quantidadePorProduto', (
      select coalesce(jsonb_object_agg(produto_id, quantidade), '{}') from (
        select i.produto_id, sum(private.pieces(i)) as quantidade
        from sold join itens_pedido i on i.pedido_id = sold.id
        where i.produto_id is not null
        group by 1) products))
$$;

/*
 * The same sums for everybody who may have a goal, by the login that goals name: a leader's with all below him, an
 * administrator's of the whole company, unless he sells himself. `acima` are those whose sums hold this one.
 */
create function get_vendas_realizadas_equipe(p_inicio timestamptz, p_antes timestamptz)
returns jsonb language sql stable as $$
  with recursive below as (
    select coalesce(user_id, id) as login, id as vendedor_id, private.leads(cargo) as leads from vendedores
    union
    select b.login, h.vendedor_id, true from below b join hierarquia_comercial h on h.superior_id = b.vendedor_id
    where b.leads and h.ativo
  ), admins as materialized (
    select user_id as login from user_roles where role = 'admin'
      and user_id not in (select user_id from vendedores where user_id is not null)
  ), counted as materialized (
    select login, vendedor_id from below where login not in (select login from admins)
    union all
    select a.login, v.id from admins a cross join vendedores v
  ), sold as materialized (
    select vendedor_id, sum(valor_total) as total from pedidos
    where data_pedido >= p_inicio and data_pedido < p_antes and private.counts_for_goal(status)
    group by 1
  ), above as (
    select coalesce(v.user_id, v.id) as login, jsonb_agg(c.login) as logins
    from counted c join vendedores v on v.id = c.vendedor_id
    where coalesce(v.user_id, v.id) <> c.login and coalesce(v.user_id, v.id) not in (select login from admins)
    group by 1
  )
  select coalesce(jsonb_object_agg(login, jsonb_build_object(
    'nome', (select nome from profiles where id = login), 'total', total, 'acima', coalesce(logins, '[]'))), '{}')
  from (select c.login, coalesce(sum(s.total), 0) as total from counted c left join sold s using (vendedor_id) group by 1) sums
  left join above using (login)
$$;

/* A salesperson and, where he leads, everybody below him; null for the whole company. */
create function private.team_of(p_vendedor_id uuid) returns uuid[] language sql stable as $$
  select array[id] || case when private.leads(cargo) then array(select get_subordinados_todos(id)) end
  from vendedores where id = p_vendedor_id
$$;

/* What was sold since a moment by one's team or, without a salesperson, by all whose orders the caller sees. */
create function get_vendas_desde(p_inicio timestamptz, p_equipe_de uuid default null) returns numeric
language sql stable as $$
  with team as materialized (select private.team_of(p_equipe_de) as ids)
  select coalesce(sum(private.net_value(o)), 0) from pedidos o, team
  where data_pedido >= p_inicio and private.counts_for_goal(status) and (ids is null or vendedor_id = any (ids))
$$;

/*
 * One walk through the period's orders for all charts. Days are those on the clock of who asks. Counted are those
 * named, or one with his team: whoever asks for his own needn't ask for the team first.
 */
create function get_relatorio_vendas(
  p_inicio timestamptz, p_fim timestamptz, p_fuso text, p_vendedores uuid[] default null, p_equipe_de uuid default null
) returns jsonb language sql stable as $$
  with team as materialized (
    select coalesce(p_vendedores, private.team_of(p_equipe_de)) as ids
  ), grouped as (
    select (data_pedido at time zone p_fuso)::date as dia, status, count(*) as todos,
      count(*) filter (where private.net_value(o) > 0) as pedidos, sum(private.net_value(o)) as total
    from pedidos o, team
    -- Moments of the client end at its last millisecond, those stored here go on to the microsecond.
    where data_pedido >= p_inicio and data_pedido < p_fim + interval '1 millisecond'
      and (ids is null or vendedor_id = any (ids))
    group by 1, 2
  ), sales as (select * from grouped where private.is_sale(status))
  select jsonb_build_object(
    'pendentes', (select coalesce(sum(todos), 0) from grouped where status = 'pending'),
    'dias', (select coalesce(jsonb_agg(day order by day ->> 'date'), '[]') from (
      select jsonb_build_object('date', dia, 'total', sum(total), 'count', sum(pedidos)) as day
      from sales group by dia) days),
    'status', (select coalesce(jsonb_agg(bucket), '[]') from (
      select jsonb_build_object('status', status, 'value', sum(total), 'count', sum(pedidos)) as bucket
      from sales group by status) buckets))
$$;

create function get_vendas_por_vendedor(
  p_inicio timestamptz, p_fim timestamptz, p_equipe_de uuid default null
) returns jsonb language sql stable as $$
  with team as materialized (select private.team_of(p_equipe_de) as ids)
  select coalesce(jsonb_agg(jsonb_build_object(
    'vendedor_id', id, 'nome', nome, 'totalVendas', total, 'totalPedidos', pedidos) order by total desc, nome, id), '[]')
  from (
    select v.id, v.nome, sum(private.net_value(o)) as total, count(*) as pedidos
    from pedidos o join vendedores v on v.id = o.vendedor_id, team
    where o.data_pedido >= p_inicio and o.data_pedido < p_fim + interval '1 millisecond'
      and private.is_sale(o.status) and private.net_value(o) > 0
      and (ids is null or v.id = any (ids))
    group by v.id) sellers
$$;

/* One analysis for the whole company (without a salesperson) and one for each team, a leader's with all below him. */
create table analytics_snapshot (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  kind text not null,
  vendedor_id uuid references vendedores on delete cascade,
  payload jsonb not null,
  computed_at timestamptz not null default now(),
  unique nulls not distinct (tenant_id, kind, vendedor_id)
);
call private.allow('analytics_snapshot', reads => 'staff', writes => 'nobody');

/* Recency, frequency and value of a year, each in fifths from 1 to 5, and the segment that they make. */
create function private.rfm_of(p_tenant_id uuid, p_team uuid[])
returns table (cliente_id uuid, recency integer, frequency bigint, monetary numeric, r integer, f integer, m integer, segment text)
language sql stable as $$
  with customers as (
    select s.cliente_id, current_date - max(at)::date as recency, count(*) as frequency, sum(net) as monetary
    from private.sales_of(p_tenant_id, p_team) s where at >= now() - interval '1 year'
    group by 1
  ), scored as (
    select c.*, ceil(cume_dist() over (order by c.recency desc) * 5)::integer as r,
      ceil(cume_dist() over (order by c.frequency) * 5)::integer as f,
      ceil(cume_dist() over (order by c.monetary) * 5)::integer as m
    from customers c
  )
  -- One letter for each pair of scores, from recency 1 to 5 and within it from frequency and value 1 to 5.
  select s.*, (array[
    'Campeões', 'Leais', 'Potencial Leal', 'Clientes Novos', 'Promissores', 'Precisam Atenção', 'Quase Dormindo',
    'Não Posso Perder', 'Em Risco', 'Hibernando', 'Perdidos'])[
      ascii(substr('KKGEDKJGCCIIFCCIIBBBHHBBA', (s.r - 1) * 5 + round((s.f + s.m) / 2.0)::integer, 1)) - 64]
  from scored s
$$;

create function private.analyse_rfm(p_tenant_id uuid, p_team uuid[]) returns jsonb language sql stable as $$
  with named as materialized (
    select s.*, coalesce(c.nome_fantasia, c.razao_social) as nome
    from private.rfm_of(p_tenant_id, p_team) s join clientes c on c.id = s.cliente_id)
  select jsonb_build_object(
    'customers', coalesce(jsonb_agg(jsonb_build_object(
      'cliente_id', cliente_id, 'nome', nome, 'r_score', r, 'f_score', f, 'm_score', m, 'rfm_score', concat(r, f, m),
      'recency', recency, 'frequency', frequency, 'monetary', monetary, 'segment', segment)
      order by monetary desc, cliente_id), '[]'),
    'summary', jsonb_build_object('totalCustomers', count(*), 'segments', (
      select coalesce(jsonb_agg(jsonb_build_object('name', segment, 'count', number)), '[]')
      from (select segment, count(*) as number from named group by 1) segments)))
  from named
$$;

/* What brings 80, the next 15 and the last 5 per cent of a year's revenue. */
create function private.analyse_abc(p_tenant_id uuid, p_team uuid[], p_of text) returns jsonb
language sql stable as $$
  with sales as (
    select * from private.sales_of(p_tenant_id, p_team) where at >= now() - interval '1 year'
  ), totals as (
    select p.id, p.codigo, p.nome, sum(i.valor_total) as total
    from sales join itens_pedido i on i.pedido_id = sales.pedido_id join produtos p on p.id = i.produto_id
    where p_of = 'produtos' and not i.is_bonificado
    group by p.id having sum(i.valor_total) > 0
    union all
    select c.id, c.codigo, coalesce(c.nome_fantasia, c.razao_social), sum(net)
    from sales join clientes c on c.id = sales.cliente_id
    where p_of = 'clientes'
    group by c.id
  ), shares as (
    select *, total * 100 / sum(total) over () as share,
      sum(total) over (order by total desc, id) * 100 / sum(total) over () as reached
    from totals
  ), classed as (
    -- Who crosses the line still belongs to the class above it.
    select *, case when reached - share < 80 then 'A' when reached - share < 95 then 'B' else 'C' end as class
    from shares
  ), classes as (
    select letter, jsonb_build_object(
      'count', count(id), 'total', coalesce(sum(total), 0), 'percentual', coalesce(round(sum(share), 4), 0),
      'percentualItens', coalesce(round(count(id) * 100.0 / nullif((select count(*) from classed), 0), 4), 0)) as sums
    from unnest('{A,B,C}'::text[]) letter left join classed on class = letter
    group by 1)
  select jsonb_build_object(
    'items', coalesce(jsonb_agg(jsonb_build_object(
      'id', id, 'codigo', codigo, 'nome', nome, 'valorTotal', total, 'percentual', round(share, 4),
      'percentualAcumulado', round(reached, 4), 'classe', class) order by total desc, id), '[]'),
    'summary', (select jsonb_object_agg('classe' || letter, sums) from classes),
    'totalGeral', coalesce(sum(total), 0), 'totalItens', count(*))
  from classed
$$;

/* What customers are worth, how many stay away, and how each is doing. */
create function private.analyse_customers(p_tenant_id uuid, p_team uuid[]) returns jsonb
language sql stable as $$
  with sales as materialized (
    select * from private.sales_of(p_tenant_id, p_team)
  ), customers as (
    select cliente_id, count(*) as orders, sum(net) as value, min(at) as first_at, max(at) as last_at,
      current_date - max(at)::date as days_away, current_date - min(at)::date as days_known,
      count(*) filter (where at >= now() - interval '180 days') as recent_orders,
      coalesce(sum(net) filter (where at >= now() - interval '90 days'), 0) as latest,
      coalesce(sum(net) filter (
        where at >= now() - interval '180 days' and at < now() - interval '90 days'), 0) as earlier
    from sales group by 1
  ), trends as (
    select *, case
      when latest > earlier * 1.1 then 'crescendo' when latest > earlier * 0.9 then 'estavel' else 'caindo' end as trend
    from customers
  ), scored as (
    -- Out of 100: 30 for recency, 25 each for frequency and value, 20 for the trend.
    select *, round(
      30 * greatest(0, least(1, (120 - days_away) / 100.0)) + 25 * least(1, recent_orders / 6.0)
      + 25 * cume_dist() over (order by value)::numeric
      + case trend when 'crescendo' then 20 when 'estavel' then 14 else 0 end) as score
    from trends
  ), judged as (
    select scored.*, case when score >= 70 then 'saudavel' when score >= 40 then 'atencao' else 'critico' end as health,
      -- Three years at the pace so far; a few weeks are too short to tell one.
      value / greatest(days_known, 90) * 3 * 365 as projected,
      coalesce(c.nome_fantasia, c.razao_social) as nome
    from scored join clientes c on c.id = cliente_id
  ), listed as (
    select row_number() over (order by value desc, cliente_id) as place, jsonb_build_object(
      'id', cliente_id, 'nome', nome, 'totalPedidos', orders, 'diasDesdeUltimaCompra', days_away,
      'ltvHistorico', value, 'ltvProjetado', round(projected, 2), 'ticketMedio', round(value / orders, 2),
      'healthScore', score, 'healthStatus', health, 'tendencia', trend) as customer
    from judged
  ), months as (
    select now() - make_interval(months => back) as until from generate_series(0, 5) back
  ), retention as (
    -- What the buyers of one month bought in the next one. The first weeks on record are no month to compare with.
    select until, (
      select sum(spent.now_net) * 100 / nullif(sum(spent.net), 0) from (
        select coalesce(sum(net) filter (where at >= until - interval '1 month'), 0) as now_net,
          coalesce(sum(net) filter (where at < until - interval '1 month'), 0) as net
        from sales where at >= until - interval '2 months' and at < until
        group by cliente_id) spent
      where spent.net > 0) as rate
    from months
    where until - interval '2 months' + interval '7 days' >= (select min(at) from sales)
  ), half_year as (
    select coalesce(sum(net) / nullif(count(distinct cliente_id), 0), 0) as arpu,
      sum(net) filter (where at >= now() - interval '3 months')
        / nullif(count(distinct cliente_id) filter (where at >= now() - interval '3 months'), 0) as latest,
      sum(net) filter (where at < now() - interval '3 months')
        / nullif(count(distinct cliente_id) filter (where at < now() - interval '3 months'), 0) as earlier
    from sales where at >= now() - interval '6 months')
  select jsonb_build_object(
    'ltvMedioHistorico', coalesce(round(avg(value), 2), 0),
    'ltvMedioProjetado', coalesce(round(avg(projected), 2), 0),
    'ltvPorSegmento', (
      select jsonb_agg(jsonb_build_object('segmento', label, 'clientes', number, 'ltv', total) order by place) from (
        select place, label, count(cliente_id) as number, coalesce(sum(value), 0) as total
        from (values (1, 'saudavel', 'Saudáveis'), (2, 'atencao', 'Atenção'), (3, 'critico', 'Críticos'))
          segment (place, name, label) left join judged on health = name
        group by 1, 2) segments),
    'churnRate', coalesce(round(count(*) filter (where days_away > 90) * 100.0 / nullif(count(*), 0), 2), 0),
    'clientesInativos', count(*) filter (where days_away > 90),
    'clientesAtivos', count(*) filter (where days_away <= 90),
    'diasMedioInatividade', coalesce(round(avg(days_away), 1), 0),
    'nrr', coalesce((select round(rate, 1) from retention where rate is not null order by until desc limit 1), 100),
    'arpu', (select round(arpu, 2) from half_year),
    'arpuVariacao', (select coalesce(round((latest / nullif(earlier, 0) - 1) * 100, 1), 0) from half_year),
    'frequenciaMediaCompra', coalesce(round(avg((last_at::date - first_at::date)::numeric / nullif(orders - 1, 0)), 1), 0),
    'tempoVidaMediaCliente', coalesce(round(avg(last_at::date - first_at::date) / 30.4, 1), 0),
    'ticketMedioGeral', coalesce(round(sum(value) / nullif(sum(orders), 0), 2), 0),
    'clientesSaudaveis', count(*) filter (where health = 'saudavel'),
    'clientesEmRisco', count(*) filter (where health = 'atencao'),
    'clientesCriticos', count(*) filter (where health = 'critico'),
    'topClientesPorLTV', (
      select coalesce(jsonb_agg(customer order by place), '[]') from listed where place <= 10),
    'allCustomers', (select coalesce(jsonb_agg(customer order by place), '[]') from listed),
    'nrrEvolution', (
      select coalesce(jsonb_agg(jsonb_build_object('mes', to_char(until, 'MM/YY'), 'nrr', round(rate, 1))
        order by until), '[]') from retention where rate is not null))
  from judged
$$;

/* The last weeks or months, the present one last. */
create function private.last_periods(p_granularidade text, p_periodos integer)
returns table (place integer, since timestamptz, until timestamptz) language sql stable as $$
  select place, (current_date + 1 - (p_periodos - place) * step)::timestamptz,
    (current_date + 1 - (p_periodos - place - 1) * step)::timestamptz
  from generate_series(0, p_periodos - 1) place,
    cast(case p_granularidade when 'mes' then '1 month' else '7 days' end as interval) step
$$;

create function private.described_periods(p_granularidade text, p_periodos integer) returns jsonb
language sql stable as $$
  select jsonb_agg(jsonb_build_object(
    'start', since, 'end', until - interval '1 millisecond', 'label', to_char(since, 'DD/MM')) order by place)
  from private.last_periods(p_granularidade, p_periodos)
$$;

/* In which of them each active customer of the portfolio bought, from whomever: orders and value by the period's place. */
create function private.positivation(
  p_tenant_id uuid, p_team uuid[], p_granularidade text, p_periodos integer
) returns table (id uuid, codigo text, nome text, rate numeric, status text, hits jsonb) language sql stable as $$
  with periods as materialized (
    select * from private.last_periods(p_granularidade, p_periodos)
  ), cells as (
    select cliente_id, place, count(*) as orders, sum(net) as value
    from private.sales_of(p_tenant_id, null) join periods on at >= since and at < until
    where at >= (select min(since) from periods)
    group by 1, 2
  ), bought as materialized (
    select cliente_id, count(*) as number, jsonb_object_agg(place, jsonb_build_array(orders, value)) as hits
    from cells group by 1
  ), portfolio as (
    select c.id, c.codigo, coalesce(nome_fantasia, razao_social) as nome from clientes c
    where tenant_id = p_tenant_id and c.status = 'ativo'
      and (p_team is null or c.id in (select cliente_id from private.portfolio(p_team)))
  )
  select p.id, codigo, nome, rate, case
    when rate >= 90 then 'excelente' when rate >= 70 then 'bom' when rate >= 40 then 'atencao'
    when rate > 0 then 'critico' else 'perdido' end, coalesce(hits, '{}')
  from portfolio p left join bought on cliente_id = p.id,
    lateral (select coalesce(number, 0) * 100.0 / p_periodos as rate) rated
$$;

/* The board as the reports keep it, with a cell for each period. */
create function private.analyse_positivation(
  p_tenant_id uuid, p_team uuid[], p_granularidade text default 'semana', p_periodos integer default 8
) returns jsonb language sql stable as $$
  -- The days stand in the list of periods: said again in each cell, they would double what travels.
  select jsonb_build_object(
    'periods', private.described_periods(p_granularidade, p_periodos),
    'summary', jsonb_build_object('totalClientes', count(*)),
    'clients', coalesce(jsonb_agg(jsonb_build_object(
      'cliente_id', id, 'nome', nome, 'codigo', codigo, 'hitRate', round(rate, 1), 'status', status, 'cells', (
        select jsonb_agg(jsonb_build_object(
          'hasHit', hit is not null, 'pedidos', coalesce(hit -> 0, '0'), 'valor', coalesce(hit -> 1, '0')) order by place)
        from generate_series(0, p_periodos - 1) place, lateral (select hits -> place::text as hit) found))
      order by rate desc, nome, id), '[]'))
  from private.positivation(p_tenant_id, p_team, p_granularidade, p_periodos)
$$;

/* How many customers of the nightly board stand in which state: the board itself holds a row for each of them. */
create function contar_positivacao(p_vendedor_id uuid default null) returns jsonb language sql stable as $$
  select jsonb_object_agg(state, number) from (
    select state, count(*) as number
    from analytics_snapshot, jsonb_array_elements_text(jsonb_path_query_array(payload, '$.clients[*].status')) state
    where tenant_id = (select current_tenant_id()) and kind = 'battleship'
      and vendedor_id is not distinct from p_vendedor_id
    group by 1) states
$$;

/* The board for other periods than the nightly one. Only periods with orders travel, each under its place. */
create function get_positivacao(p_vendedor_id uuid, p_granularidade text, p_periodos integer) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'periods', private.described_periods(p_granularidade, number),
    'clients', (
      select coalesce(jsonb_agg(jsonb_build_array(id, nome, codigo, status, round(rate, 1), hits)
        order by rate desc, nome, id), '[]')
      from private.positivation(
        (select current_tenant_id()), private.team_of(p_vendedor_id), p_granularidade, number)))
  from (select least(greatest(p_periodos, 1), 26) as number) asked
$$;

/* Makes one scope's analyses anew. */
create function private.refresh_analytics(p_tenant_id uuid, p_vendedor_id uuid default null) returns void
language plpgsql as $$
declare
  team uuid[] := private.team_of(p_vendedor_id);
begin
  insert into analytics_snapshot (tenant_id, vendedor_id, kind, payload) values
    (p_tenant_id, p_vendedor_id, 'rfm', private.analyse_rfm(p_tenant_id, team)),
    (p_tenant_id, p_vendedor_id, 'abc_produtos', private.analyse_abc(p_tenant_id, team, 'produtos')),
    (p_tenant_id, p_vendedor_id, 'abc_clientes', private.analyse_abc(p_tenant_id, team, 'clientes')),
    (p_tenant_id, p_vendedor_id, 'customer_metrics', private.analyse_customers(p_tenant_id, team)),
    (p_tenant_id, p_vendedor_id, 'battleship', private.analyse_positivation(p_tenant_id, team))
  on conflict (tenant_id, kind, vendedor_id) do update set payload = excluded.payload, computed_at = now();
end $$;
