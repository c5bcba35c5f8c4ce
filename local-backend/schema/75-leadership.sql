-- What leaders see of their teams. The sums are made here, the thresholds stand in the app's rules.

/* How the smart order served each salesperson in a month. The night's run fills it. */
create table smart_order_kpis (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  periodo_referencia text not null,
  total_pedidos integer not null default 0,
  pedidos_com_sugestao integer not null default 0,
  pedidos_aplicou_tudo integer not null default 0,
  total_itens_sugeridos integer not null default 0,
  itens_aceitos integer not null default 0,
  itens_editados integer not null default 0,
  itens_zerados integer not null default 0,
  soma_sugerido numeric not null default 0,
  soma_comprado numeric not null default 0,
  soma_erro_absoluto numeric not null default 0,
  total_nbo_exibidos integer not null default 0,
  nbo_aceitos integer not null default 0,
  mix_score_medio numeric not null default 0,
  unique (tenant_id, vendedor_id, periodo_referencia)
);
call private.allow('smart_order_kpis', reads => 'team', writes => 'nobody');

/* How much of the ideal mix an order held. The night's run fills it. */
create table pedido_mix_score (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  pedido_id uuid not null references pedidos on delete cascade,
  percentual_mix numeric not null default 0,
  status text not null,
  created_at timestamptz not null default now()
);
create index on pedido_mix_score (created_at);
create index on pedido_mix_score (pedido_id);
call private.allow('pedido_mix_score', reads => 'staff', writes => 'nobody');

-- For the last order of each salesperson.
create index on pedidos (vendedor_id, created_at desc);

/* The first instant of a day on the clock of whoever asks. */
create function private.begin_of(p_dia date, p_fuso text) returns timestamptz language sql stable as $$
  select p_dia::timestamp at time zone p_fuso
$$;

create function private.trade_name(c clientes) returns text language sql immutable as $$
  select coalesce(nullif(c.nome_fantasia, ''), c.razao_social)
$$;

/*
 * The month of each salesperson from `p_inicio` up to, and without, `p_antes`. `faturado` is what the ERP has
 * answered for (`p_status`): up to `p_ate`, and in the whole time from `p_anterior` to the month.
 */
create function get_lideranca_desempenho(
  p_vendedores uuid[], p_anterior date, p_inicio date, p_ate date, p_antes date, p_status text[], p_fuso text
) returns jsonb language sql stable as $$
  with sales as (
    select vendedor_id,
      sum(valor_total) filter (where in_month and counts) as vendas,
      count(*) filter (where in_month and counts) as pedidos,
      count(distinct cliente_id) filter (where in_month and counts) as clientes,
      sum(valor_total) filter (where in_month and is_billed and data_pedido < private.begin_of(p_ate, p_fuso)) as faturado,
      count(*) filter (where in_month and is_billed and data_pedido < private.begin_of(p_ate, p_fuso)) as pedidos_faturados,
      sum(valor_total) filter (where not in_month and is_billed) as faturado_anterior
    from (
      select *, data_pedido >= private.begin_of(p_inicio, p_fuso) as in_month,
        private.counts_for_goal(status) as counts, status = any (p_status) as is_billed
      from pedidos
      where vendedor_id = any (p_vendedores) and data_pedido >= private.begin_of(p_anterior, p_fuso)
        and data_pedido < private.begin_of(p_antes, p_fuso)
    ) orders group by 1
  ), visits as (
    select vendedor_id, count(*) as programadas, count(*) filter (where private.was_visited(status)) as realizadas,
      count(pedido_id) filter (where private.was_visited(status)) as com_venda
    from roteiros_visita
    where vendedor_id in (select coalesce(user_id, id) from vendedores where id = any (p_vendedores))
      and data_programada >= p_inicio and data_programada < p_antes
    group by 1
  ), portfolios as (
    select vendedor_id, count(*) as carteira from private.portfolio(p_vendedores) group by 1
  )
  select coalesce(jsonb_agg(jsonb_build_object(
    'id', v.id, 'nome', v.nome, 'codigo', v.codigo, 'ativo', v.ativo is not false,
    'vendas', coalesce(s.vendas, 0), 'pedidos', coalesce(s.pedidos, 0), 'clientes', coalesce(s.clientes, 0),
    'faturado', coalesce(s.faturado, 0), 'pedidosFaturados', coalesce(s.pedidos_faturados, 0),
    'faturadoAnterior', coalesce(s.faturado_anterior, 0), 'carteira', coalesce(p.carteira, 0),
    'programadas', coalesce(r.programadas, 0), 'realizadas', coalesce(r.realizadas, 0),
    'comVenda', coalesce(r.com_venda, 0), 'meta', coalesce(m.valor_meta, 0)
  ) order by array_position(p_vendedores, v.id)), '[]')
  from vendedores v
  left join sales s on s.vendedor_id = v.id
  left join portfolios p on p.vendedor_id = v.id
  left join visits r on r.vendedor_id = coalesce(v.user_id, v.id)
  left join metas_vendas m on m.vendedor_id = coalesce(v.user_id, v.id)
    and m.ano = extract(year from p_inicio) and m.mes = extract(month from p_inicio)
  where v.id = any (p_vendedores)
$$;

/*
 * What a team sold, line by line. The price that a line is measured by is the one it was offered at; where none was
 * kept, that of the order's table, or of the first table that has one. A lower price is sold as a discount on it.
 */
create function private.team_lines(p_vendedores uuid[], p_inicio timestamptz, p_antes timestamptz, p_status text[])
returns table (vendedor_id uuid, produto_id uuid, fator numeric, preco numeric, tabela numeric, valor numeric)
language sql stable as $$
  select o.vendedor_id, i.produto_id, i.fator_conversao,
    i.preco_unitario * (1 - coalesce(i.percentual_desconto, 0) / 100),
    coalesce(nullif(i.preco_referencia, 0), i.fator_conversao * (
      select p.preco from precos_produto p where p.produto_id = i.produto_id and p.preco > 0
      order by p.tabela_preco_id = o.tabela_preco_id desc nulls last, p.tabela_preco_id limit 1)),
    coalesce(i.valor_total, 0)
  from pedidos o join itens_pedido i on i.pedido_id = o.id
  where o.vendedor_id = any (p_vendedores) and o.data_pedido >= p_inicio and o.data_pedido < p_antes
    and o.status = any (p_status)
$$;

/*
 * Each salesperson's sales of the days of this month that are over, against as many from `p_anterior` on; prices
 * against the table and last order; and the customers whose last visit is longer ago than `p_folga` times the days that
 * should lie between two. Who was never visited, or never sold, waits since he was registered. `p_desde` begins the orders from which a
 * customer's usual value is known.
 */
create function get_radar_excecoes(
  p_vendedores uuid[], p_anterior date, p_inicio date, p_antes date, p_desde date, p_hoje date,
  p_frequencia integer, p_folga numeric, p_status text[], p_fuso text
) returns jsonb language sql stable as $$
  with sales as (
    select vendedor_id,
      sum(valor_total) filter (where data_pedido >= private.begin_of(p_inicio, p_fuso)) as atual,
      sum(valor_total) filter (where data_pedido < private.begin_of(
        least(p_inicio, p_anterior + (p_hoje - p_inicio)), p_fuso)) as anterior
    from pedidos
    where vendedor_id = any (p_vendedores) and status = any (p_status)
      and data_pedido >= private.begin_of(p_anterior, p_fuso) and data_pedido < private.begin_of(p_hoje, p_fuso)
    group by 1
  ), prices as (
    select vendedor_id, sum((coalesce(preco, 0) - tabela) / tabela * 100) as desvio, count(*) as itens, sum(valor) as vendido
    from private.team_lines(
      p_vendedores, private.begin_of(p_inicio, p_fuso), private.begin_of(p_antes, p_fuso), p_status)
    where tabela > 0 group by 1
  ), links as materialized (
    select l.cliente_id, l.vendedor_id, c.codigo, private.trade_name(c) as nome,
      coalesce(nullif(c.frequencia_visita_dias, 0), p_frequencia) as frequencia,
      (c.created_at at time zone p_fuso)::date as cadastro
    from private.portfolio(p_vendedores) l join clientes c on c.id = l.cliente_id
  ), visits as (
    select cliente_id, max(data_programada) as ultima from roteiros_visita where private.was_visited(status) group by 1
  ), late as materialized (
    select l.*, v.ultima from links l left join visits v using (cliente_id)
    where p_hoje - coalesce(v.ultima, l.cadastro) > p_folga * l.frequencia
  ), usual as (
    select cliente_id, round(avg(valor_total), 2) as media from pedidos
    where status = any (p_status) and data_pedido >= private.begin_of(p_desde, p_fuso) group by 1
  )
  select jsonb_build_object(
    'vendedores', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'id', v.id, 'nome', v.nome, 'codigo', v.codigo, 'atual', coalesce(s.atual, 0),
        'anterior', coalesce(s.anterior, 0), 'desvio', coalesce(p.desvio, 0), 'itens', coalesce(p.itens, 0),
        'vendido', coalesce(p.vendido, 0), 'ultimoPedido', (coalesce((
          select o.created_at from pedidos o where o.vendedor_id = v.id
          order by o.created_at desc limit 1), v.created_at) at time zone p_fuso)::date
      ) order by array_position(p_vendedores, v.id)), '[]')
      from vendedores v left join sales s on s.vendedor_id = v.id left join prices p on p.vendedor_id = v.id
      where v.id = any (p_vendedores)),
    'clientes', (
      select coalesce(jsonb_agg(jsonb_build_array(
        l.cliente_id, l.codigo, l.nome, l.vendedor_id, l.ultima, l.frequencia, u.media, l.cadastro) order by l.nome, l.cliente_id), '[]')
      from late l left join usual u using (cliente_id)))
$$;

/*
 * The mix scores of each salesperson; for each type of customer its basic lines, or all lines where it has none, and
 * the customers who lack some of them, by their places; the strategic products and who sold which.
 */
create function get_radar_mix(
  p_vendedores uuid[], p_inicio date, p_antes date, p_status text[], p_fuso text
) returns jsonb language sql stable set jit = off as $$
  with bounds as (
    select private.begin_of(p_inicio, p_fuso) as first, private.begin_of(p_antes, p_fuso) as past
  ), scores as (
    select o.vendedor_id, count(*) as pedidos, sum(s.percentual_mix) as soma,
      count(*) filter (where s.status = 'VERMELHO') as vermelhos
    from pedido_mix_score s join pedidos o on o.id = s.pedido_id, bounds
    where o.vendedor_id = any (p_vendedores) and s.created_at >= first and s.created_at < past
    group by 1
  ), links as materialized (
    select l.cliente_id, l.vendedor_id, c.codigo, private.trade_name(c) as nome, c.tipo_cliente_id
    from private.portfolio(p_vendedores) l join clientes c on c.id = l.cliente_id
  ), basic as (
    select m.tipo_cliente_id, l.id, coalesce(nullif(l.nome, ''), 'Linha') as nome, min(m.prioridade) as ordem
    from mix_ideal_tipo_cliente m join linhas_produto l on l.id = m.linha_produto_id
    where m.ativo and m.tipo_item = 'BASE' group by 1, 2, 3
  ), wanted as materialized (
    select *, row_number() over (partition by tipo_cliente_id order by ordem, nome, id)::integer - 1 as place
    from (
      select * from basic
      union all
      select t.id, l.id, coalesce(nullif(l.nome, ''), 'Linha'), l.ordem from tipos_cliente t cross join linhas_produto l
      where l.ativo and t.id not in (select tipo_cliente_id from basic)
    ) lines
  ), traded as materialized (
    -- One walk for both questions: what customers bought from anybody, and what the team sold.
    select o.cliente_id, o.vendedor_id, i.produto_id, o.status = any (p_status) as is_bought,
      o.vendedor_id = any (p_vendedores) and o.data_pedido < past as is_sold
    from pedidos o join itens_pedido i on i.pedido_id = o.id, bounds
    where o.data_pedido >= first and (o.status = any (p_status) or o.vendedor_id = any (p_vendedores))
  ), bought as materialized (
    select t.cliente_id, p.linha_produto_id from traded t join produtos p on p.id = t.produto_id
    where t.is_bought and p.linha_produto_id is not null
    group by 1, 2
  ), lacking as (
    -- Laid beside each other and not joined: the planner expects few customers, and would compare all with all.
    select cliente_id, vendedor_id, codigo, nome, tipo_cliente_id, jsonb_agg(place order by place) as places
    from (
      select *, bool_or(place is null) over (partition by cliente_id, linha) as is_bought
      from (
        select l.cliente_id, l.vendedor_id, l.codigo, l.nome, l.tipo_cliente_id, w.id as linha, w.place
        from links l join wanted w using (tipo_cliente_id)
        union all
        select cliente_id, null, null, null, null, linha_produto_id, null from bought
      ) pairs
    ) judged
    where place is not null and not is_bought
    group by 1, 2, 3, 4, 5
  ), strategic as materialized (
    select id, codigo, nome, row_number() over (order by nome, id)::integer - 1 as place
    from produtos where papel_estrategico = 'ESTRATEGICO' and ativo
  ), sold as (
    select vendedor_id, jsonb_agg(place order by place) as places from (
      select vendedor_id, produto_id from traded where is_sold group by 1, 2
    ) pairs join strategic s on s.id = pairs.produto_id group by 1
  )
  select jsonb_build_object(
    'vendedores', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'id', v.id, 'nome', v.nome, 'codigo', v.codigo, 'pedidos', coalesce(s.pedidos, 0),
        'soma', coalesce(s.soma, 0), 'vermelhos', coalesce(s.vermelhos, 0),
        'carteira', (select count(*) from links l where l.vendedor_id = v.id),
        'vendidos', coalesce(sold.places, '[]')) order by array_position(p_vendedores, v.id)), '[]')
      from vendedores v left join scores s on s.vendedor_id = v.id left join sold on sold.vendedor_id = v.id
      where v.id = any (p_vendedores)),
    'linhas', (
      select coalesce(jsonb_object_agg(tipo_cliente_id, names), '{}')
      from (select tipo_cliente_id, jsonb_agg(nome order by place) as names from wanted group by 1) types),
    'clientes', (
      select coalesce(jsonb_agg(jsonb_build_array(
        cliente_id, codigo, nome, vendedor_id, tipo_cliente_id, places) order by nome, cliente_id), '[]')
      from lacking),
    'estrategicos', (select coalesce(jsonb_agg(jsonb_build_array(codigo, nome) order by place), '[]') from strategic))
$$;

/* How a team sold: premium lines, prices against the table, margin over cost. */
create function get_qualidade_vendas(p_vendedores uuid[], p_inicio date, p_antes date, p_status text[], p_fuso text)
returns jsonb language sql stable as $$
  with bounds as (
    select private.begin_of(p_inicio, p_fuso) as first, private.begin_of(p_antes, p_fuso) as past
  ), basic as (
    -- The line at place 0, or else the first: companies count their lines from 1.
    select id from linhas_produto where ativo order by ordem <> 0, ordem, id limit 1
  ), totals as (
    select vendedor_id, count(*) as pedidos, sum(valor_total) as vendas from pedidos, bounds
    where vendedor_id = any (p_vendedores) and data_pedido >= first and data_pedido < past and status = any (p_status)
    group by 1
  ), details as (
    select t.vendedor_id, count(*) as itens, count(*) filter (where l.ativo and l.id <> (select id from basic)) as premium,
      sum((t.preco - coalesce(p.custo, 0) * t.fator) / t.preco * 100) filter (where t.preco > 0) as margem,
      count(*) filter (where t.preco > 0) as com_preco,
      sum((coalesce(t.preco, 0) - t.tabela) / t.tabela * 100) filter (where t.tabela > 0) as desvio,
      count(*) filter (where t.tabela > 0) as com_tabela
    from private.team_lines(p_vendedores, (select first from bounds), (select past from bounds), p_status) t
    join produtos p on p.id = t.produto_id left join linhas_produto l on l.id = p.linha_produto_id
    group by 1
  )
  select coalesce(jsonb_agg(jsonb_build_object(
    'id', v.id, 'nome', v.nome, 'codigo', v.codigo, 'pedidos', t.pedidos, 'vendas', t.vendas,
    'itens', coalesce(d.itens, 0), 'premium', coalesce(d.premium, 0), 'margem', coalesce(d.margem, 0),
    'comPreco', coalesce(d.com_preco, 0), 'desvio', coalesce(d.desvio, 0), 'comTabela', coalesce(d.com_tabela, 0)
  ) order by array_position(p_vendedores, v.id)), '[]')
  from totals t join vendedores v on v.id = t.vendedor_id left join details d on d.vendedor_id = t.vendedor_id
$$;

/* The visits of these logins from one day to another, both counted, by person and by day, and why some came to nothing. */
create function get_visitas_equipe(p_logins uuid[], p_inicio date, p_fim date) returns jsonb language sql stable as $$
  with visits as materialized (
    select vendedor_id, data_programada as dia, status, motivo_nao_visita, motivo_sem_venda,
      private.was_visited(status) as feita, private.was_visited(status) and pedido_id is not null as vendida
    from roteiros_visita
    where vendedor_id = any (p_logins) and data_programada between p_inicio and p_fim
  )
  select jsonb_build_object(
    'porVendedor', (
      select coalesce(jsonb_agg(to_jsonb(people) order by people."vendedorNome", people."vendedorId"), '[]') from (
        select t.vendedor_id as "vendedorId",
          coalesce((select v.nome from vendedores v where coalesce(v.user_id, v.id) = t.vendedor_id limit 1), 'Desconhecido') as "vendedorNome",
          count(*) as programadas, count(*) filter (where feita) as realizadas,
          count(*) filter (where vendida) as "comVenda",
          count(*) filter (where status = 'nao_realizada') as "naoRealizadas"
        from visits t group by 1) people),
    'porDia', (
      select coalesce(jsonb_agg(to_jsonb(days) order by days.data), '[]') from (
        select dia as data, count(*) as programadas, count(*) filter (where feita) as realizadas,
          count(*) filter (where vendida) as "comVenda"
        from visits group by 1) days),
    'motivosNaoVisita', (
      select coalesce(jsonb_agg(jsonb_build_array(motivo, n) order by n desc, motivo), '[]') from (
        select motivo_nao_visita as motivo, count(*) as n from visits
        where status = 'nao_realizada' and motivo_nao_visita <> '' group by 1) reasons),
    'motivosSemVenda', (
      select coalesce(jsonb_agg(jsonb_build_array(motivo, n) order by n desc, motivo), '[]') from (
        select motivo_sem_venda as motivo, count(*) as n from visits
        where feita and not vendida and motivo_sem_venda <> '' group by 1) reasons))
$$;
