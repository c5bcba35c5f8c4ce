-- How sales should spread over the product lines, what the smart order rests on, and the figures about both.

/* The share of sales that a line should have, in percent. */
create table mix_comercial_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  linha_produto_id uuid not null unique references linhas_produto on delete cascade,
  percentual_minimo numeric not null default 0,
  percentual_maximo numeric not null default 100,
  created_at timestamptz not null default now()
);

/* How products are suggested to one type of customer. */
create table mix_ideal_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tipo_cliente_id uuid not null unique references tipos_cliente on delete cascade,
  limite_sugestoes integer not null default 10,
  periodo_analise_dias integer not null default 90,
  modo text not null default 'hibrido',
  peso_historico integer not null default 40,
  peso_similares integer not null default 30,
  peso_cross_sell integer not null default 30,
  dias_sem_compra_alerta integer not null default 30,
  ativo boolean not null default true,
  percentual_acrescimo_volume integer default 10,
  usar_ticket_medio boolean default false,
  quantidade_minima_sugestao integer default 1,
  created_at timestamptz not null default now()
);

create table smart_order_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  preset text not null default 'balanced',
  modo_historico text not null default 'pedidos',
  num_pedidos_historico integer not null default 5,
  dias_historico integer not null default 90,
  peso_recencia boolean not null default false,
  percentual_estoque_seguranca numeric not null default 10,
  arredondar_embalagem boolean not null default true,
  tratamento_sem_historico text not null default 'mix_ideal',
  lead_time_padrao integer not null default 2,
  nbo_habilitado boolean not null default true,
  nbo_cross_sell boolean not null default true,
  nbo_upsell boolean not null default true,
  nbo_combos boolean not null default true,
  exigir_motivo_override boolean not null default false,
  created_at timestamptz not null default now(),
  unique (tenant_id)
);

/*
 * What the smart order has shown of a customer's day, with the quantities, and what else it offered him: only so is known
 * what nobody took. The last two months are enough.
 */
create table private.sugestoes_mostradas (
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  cliente_id uuid not null references clientes on delete cascade,
  dia date not null default current_date,
  quantidades jsonb not null default '{}',
  ofertas uuid[] not null default '{}',
  primary key (vendedor_id, cliente_id, dia)
);
create index on private.sugestoes_mostradas (tenant_id, dia);
create index on private.sugestoes_mostradas (cliente_id);
grant select, insert, update, delete on private.sugestoes_mostradas to service_role;

/* Each product taken asks for suggestions anew: what was shown first counts. */
create function private.note_suggestions(p_cliente_id uuid, p_login uuid, p_quantidades jsonb, p_ofertas uuid[])
returns void language sql set search_path = public as $$
  insert into private.sugestoes_mostradas as shown (tenant_id, vendedor_id, cliente_id, quantidades, ofertas)
  select v.tenant_id, v.id, p_cliente_id, p_quantidades, p_ofertas
  from vendedores v where v.id = get_vendedor_responsavel(p_cliente_id, p_login)
  on conflict (vendedor_id, cliente_id, dia) do update set
    quantidades = excluded.quantidades || shown.quantidades,
    ofertas = array(select unnest(shown.ofertas) union select unnest(excluded.ofertas))
$$;

/* Who buys the first product should be offered the second. */
create table product_affinity (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_origem_id uuid not null references produtos on delete cascade,
  produto_destino_id uuid not null references produtos on delete cascade,
  tipo_relacao text not null default 'cross_sell',
  score numeric default 1,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, produto_origem_id, produto_destino_id)
);

call private.allow(
  'mix_comercial_config, mix_ideal_config, smart_order_config, product_affinity', reads => 'staff', writes => 'admins');

/*
 * The sums of a month from which the analysis of the mix makes its figures: totals, sales by line, what each
 * salesperson sold, and the newest hundred orders with what they hold of the basic line.
 */
create function get_mix_indicadores(
  p_inicio timestamptz, p_antes timestamptz, p_inicio_anterior timestamptz, p_linha_basica uuid default null
) returns jsonb language sql stable as $$
  with orders as materialized (
    select id, numero, cliente_id, vendedor_id, valor_total, data_pedido from pedidos
    where data_pedido >= p_inicio and data_pedido < p_antes and private.counts_for_goal(status)
  ), lines as materialized (
    select o.id, o.vendedor_id, p.linha_produto_id, coalesce(i.valor_total, 0) as valor,
      i.preco_unitario as preco, i.quantidade, coalesce(p.custo, 0) * i.fator_conversao as custo
    from orders o join itens_pedido i on i.pedido_id = o.id left join produtos p on p.id = i.produto_id
  ), totals as (
    select vendedor_id, count(*) as pedidos, sum(valor_total) as faturamento from orders group by 1
  ), details as (
    select vendedor_id,
      sum((preco - custo) / preco * 100 * quantidade) filter (where preco > 0) as margem,
      sum(quantidade) filter (where preco > 0) as quantidade,
      count(linha_produto_id) as itens,
      count(*) filter (where l.ativo and l.id <> p_linha_basica) as premium
    from lines left join linhas_produto l on l.id = linha_produto_id group by 1
  )
  select jsonb_build_object(
    'pedidos', (select count(*) from orders),
    'faturamento', (select coalesce(sum(valor_total), 0) from orders),
    'anterior', (
      select jsonb_build_object('pedidos', count(*), 'faturamento', coalesce(sum(valor_total), 0)) from pedidos
      where data_pedido >= p_inicio_anterior and data_pedido < p_inicio and private.counts_for_goal(status)),
    'linhas', (select coalesce(jsonb_object_agg(linha_produto_id, valor), '{}') from (
      select linha_produto_id, sum(valor) as valor from lines where linha_produto_id is not null group by 1) sums),
    'vendedores', (select coalesce(jsonb_agg(jsonb_build_object(
        'id', v.id, 'nome', v.nome, 'pedidos', t.pedidos, 'faturamento', t.faturamento,
        'margem', coalesce(d.margem, 0), 'quantidade', coalesce(d.quantidade, 0),
        'itens', coalesce(d.itens, 0), 'premium', coalesce(d.premium, 0)) order by v.nome, v.id), '[]')
      from totals t join vendedores v on v.id = t.vendedor_id left join details d on d.vendedor_id = v.id
      where v.user_id is not null or v.tipo = 'interno'),
    'recentes', (select coalesce(jsonb_agg(jsonb_build_object(
        'id', o.id, 'numero', o.numero, 'valor', o.valor_total, 'data', o.data_pedido,
        'cliente', coalesce(nullif(c.nome_fantasia, ''), c.razao_social), 'vendedor', v.nome,
        'itens', s.todos, 'basico', s.basico) order by o.data_pedido desc, o.id), '[]')
      from (select * from orders order by data_pedido desc, id limit 100) o
      left join clientes c on c.id = o.cliente_id
      left join vendedores v on v.id = o.vendedor_id
      cross join lateral (
        select coalesce(sum(valor), 0) as todos,
          coalesce(sum(valor) filter (where linha_produto_id = p_linha_basica), 0) as basico
        from lines where lines.id = o.id) s))
$$;

/*
 * For each active customer, how many of the products that his type should carry he has bought since a day; of the
 * lines where the type names no product, and of all lines where it names none either. To compile so large a plan
 * takes longer than to run it.
 */
create function get_mix_cobertura(p_desde timestamptz) returns jsonb language sql stable set jit = off as $$
  with customers as materialized (
    select id, codigo, coalesce(nullif(nome_fantasia, ''), razao_social) as nome, tipo_cliente_id
    from clientes where status = 'ativo' and tipo_cliente_id is not null
  ), lines as materialized (
    select o.cliente_id, i.produto_id, i.valor_total, o.data_pedido
    from pedidos o join itens_pedido i on i.pedido_id = o.id
    where o.data_pedido >= p_desde and private.counts_for_goal(o.status)
  ), purchases as (
    select cliente_id, sum(valor_total) as valor, max(data_pedido) as ultima from lines group by 1
  ), ideal_products as (
    select tipo_cliente_id, produto_id from mix_ideal_produtos where ativo
  ), ideal_lines as (
    select distinct tipo_cliente_id, linha_produto_id from mix_ideal_tipo_cliente
    where ativo and linha_produto_id is not null
    union all
    select t.id, l.id from tipos_cliente t cross join linhas_produto l
    where l.ativo and not exists (
      select from mix_ideal_tipo_cliente m where m.tipo_cliente_id = t.id and m.ativo and m.linha_produto_id is not null)
  ), ideal as materialized (
    select tipo_cliente_id, true as by_products, count(*) as total from ideal_products group by 1
    union all
    select tipo_cliente_id, false, count(*) from ideal_lines
    where tipo_cliente_id not in (select tipo_cliente_id from ideal_products) group by 1
  ), reached as (
    select b.cliente_id, count(distinct b.produto_id) as products
    from lines b join customers c on c.id = b.cliente_id
    join ideal_products i on i.tipo_cliente_id = c.tipo_cliente_id and i.produto_id = b.produto_id
    group by 1
  ), reached_lines as (
    select b.cliente_id, count(distinct p.linha_produto_id) as lines
    from lines b join customers c on c.id = b.cliente_id
    join ideal on ideal.tipo_cliente_id = c.tipo_cliente_id and not ideal.by_products
    join produtos p on p.id = b.produto_id
    join ideal_lines i on i.tipo_cliente_id = c.tipo_cliente_id and i.linha_produto_id = p.linha_produto_id
    group by 1
  ), sellers as (
    select distinct on (l.cliente_id) l.cliente_id, coalesce(nullif(v.nome, ''), 'N/A') as nome
    from clientes_vendedores l join vendedores v on v.id = l.vendedor_id
    where l.ativo order by l.cliente_id, l.data_vinculo desc, l.id
  )
  select coalesce(jsonb_agg(jsonb_build_object(
    'cliente_id', c.id, 'cliente_codigo', c.codigo, 'cliente_nome', c.nome, 'tipo_cliente_id', c.tipo_cliente_id,
    'tipo_cliente_nome', coalesce(nullif(t.descricao, ''), 'N/A'),
    'produtos_comprados', coalesce(case when ideal.by_products then r.products else rl.lines end, 0),
    'produtos_total', ideal.total, 'por_linha', not ideal.by_products, 'valor_comprado', coalesce(b.valor, 0),
    'ultima_compra', b.ultima, 'vendedor_nome', s.nome) order by c.nome, c.id), '[]')
  from customers c
  join ideal on ideal.tipo_cliente_id = c.tipo_cliente_id
  left join tipos_cliente t on t.id = c.tipo_cliente_id
  left join purchases b on b.cliente_id = c.id
  left join reached r on r.cliente_id = c.id
  left join reached_lines rl on rl.cliente_id = c.id
  left join sellers s on s.cliente_id = c.id
$$;

/*
 * A count on a shelf tells how long it will last, by the same reckoning as the smart order: what the shop consumes,
 * against the days until it can be served again. The newest count replaces what an older one warned of.
 */
create function private.warn_of_rupture() returns trigger language plpgsql security definer set search_path = public as $$
declare
  per_day numeric;
  served_in integer;
  days_left numeric;
  share numeric;
begin
  if new.data_registro < now() - interval '30 days' or exists (
    select from stock_checks where cliente_id = new.cliente_id and produto_id = new.produto_id
      and data_registro > new.data_registro)
  then
    return null;
  end if;
  update rupture_alerts set resolvido_em = now()
  where cliente_id = new.cliente_id and produto_id = new.produto_id and resolvido_em is null;

  with rules as (
    select coalesce(max(modo_historico), 'pedidos') as mode, coalesce(max(num_pedidos_historico), 5) as orders,
      coalesce(max(dias_historico), 90) as days, coalesce(max(lead_time_padrao), 2) as lead_time
    from smart_order_config where tenant_id = new.tenant_id
  ), past as (
    select id, row_number() over (order by data_pedido desc, id) as place, current_date - data_pedido::date as days_ago
    from pedidos
    where cliente_id = new.cliente_id and private.is_sale(status) and data_pedido > now() - interval '1 year'
  ), counted as (
    select past.* from past, rules
    where case when mode = 'dias' then days_ago <= rules.days else place <= rules.orders end
  )
  select sum(private.pieces(i)) / greatest(7, (select max(days_ago) from counted)),
    (select lead_time from rules) + case (select frequencia_atendimento from clientes where id = new.cliente_id)
      when 'quinzenal' then 14 when '21_dias' then 21 when 'mensal' then 28 else 7 end
  into per_day, served_in
  from counted join itens_pedido i on i.pedido_id = counted.id where i.produto_id = new.produto_id;
  if coalesce(per_day, 0) <= 0 then
    return null;
  end if;
  days_left := greatest(new.quantidade_estoque, 0) / per_day;
  share := days_left / served_in;
  if share < 1 then
    insert into rupture_alerts (
      tenant_id, vendedor_id, cliente_id, produto_id, nivel_risco, dias_cobertura_atual, data_estimada_ruptura,
      estoque_pdv, consumo_medio_diario)
    values (
      new.tenant_id, private.customer_salesperson(new.cliente_id), new.cliente_id, new.produto_id,
      case when share < 0.3 then 'critico' when share < 0.6 then 'medio' else 'baixo' end, round(days_left, 1),
      new.data_registro::date + floor(days_left)::integer, new.quantidade_estoque, round(per_day, 2));
  end if;
  return null;
end $$;
-- What is filled in from elsewhere is history.
create trigger warn_of_rupture after insert on stock_checks for each row
when (not private.is_system()) execute function private.warn_of_rupture();
