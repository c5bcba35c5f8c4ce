-- What administrators start on the sales intelligence page. The same orders always give the same findings.

/* The company's own limits, or the usual ones. */
create function private.intelligence_of(p_tenant_id uuid) returns intelligence_config language sql stable as $$
  select coalesce(
    (select c from intelligence_config c where tenant_id = p_tenant_id),
    jsonb_populate_record(null::intelligence_config, '{"evento_queda_threshold": 20, "evento_churn_dias_inativo": 45,
      "evento_crescimento_threshold": 50, "evento_desconto_threshold": 15, "forecast_horizonte_meses": 3,
      "notificar_eventos_criticos": true}'))
$$;

/* Groups everybody who bought within a year: the segments of the reports, those next to each other taken together. */
create function private.cluster_customers(p_tenant_id uuid) returns void language plpgsql as $$
begin
  create temp table found on commit drop as
  select *, case
    when segment = 'Campeões' then 'Campeões'
    when segment in ('Leais', 'Potencial Leal') then 'Fiéis'
    when segment in ('Clientes Novos', 'Promissores', 'Precisam Atenção') then 'Em Desenvolvimento'
    when segment in ('Não Posso Perder', 'Em Risco') then 'Se Afastando'
    else 'Adormecidos' end as place
  from private.rfm_of(p_tenant_id, null);

  insert into customer_clusters as c (
    tenant_id, nome, descricao, cor, risco_churn, potencial_alto, total_clientes, valor_total_periodo, calculado_em)
  select p_tenant_id, nome, descricao, cor, risco, potencial, count(cliente_id), coalesce(sum(monetary), 0), now()
  from (values
    ('Campeões', 'Compram muito, com frequência e há pouco tempo', '#1b7445', false, true),
    ('Fiéis', 'Voltam sempre, com bom volume', '#1f5fbf', false, false),
    ('Em Desenvolvimento', 'Compraram há pouco tempo e ainda podem crescer', '#7442b8', false, true),
    ('Se Afastando', 'Compravam bem e há tempo não voltam', '#b93229', true, false),
    ('Adormecidos', 'Compram pouco e há tempo não voltam', '#8f5700', true, false)
  ) kinds (nome, descricao, cor, risco, potencial) left join found on place = nome
  group by nome, descricao, cor, risco, potencial
  on conflict (tenant_id, nome) do update set total_clientes = excluded.total_clientes,
    valor_total_periodo = excluded.valor_total_periodo, calculado_em = excluded.calculado_em;

  delete from cluster_membership where tenant_id = p_tenant_id;
  delete from customer_clusters where tenant_id = p_tenant_id and calculado_em <> now();
  insert into cluster_membership (
    tenant_id, cluster_id, cliente_id, rfm_score, ticket_medio, frequencia_compras, dias_desde_ultima_compra)
  select p_tenant_id, c.id, cliente_id, concat(r, f, m), round(monetary / frequency, 2), frequency, recency
  from found join customer_clusters c on c.tenant_id = p_tenant_id and c.nome = place;
  drop table found;
end $$;

/* One notice for each salesperson whose customers are meant, and one for each administrator. */
create function private.tell_of_events(p_tenant_id uuid, p_eventos uuid[]) returns void language sql as $$
  with urgent as (
    select e.vendedor_id, e.cliente_id, coalesce(c.nome_fantasia, c.razao_social) as nome
    from sales_events e join clientes c on c.id = e.cliente_id
    where e.id = any (p_eventos) and e.prioridade in ('alto', 'critico')
  ), told as (
    select v.user_id, cliente_id, u.nome from urgent u join vendedores v on v.id = u.vendedor_id and v.ativo
    where v.user_id is not null
    union
    select m.user_id, cliente_id, nome from urgent
    join tenant_members m on m.tenant_id = p_tenant_id and m.ativo
    join user_roles r on r.user_id = m.user_id and r.role = 'admin'
  )
  insert into notificacoes (tenant_id, usuario_id, titulo, mensagem, tipo)
  select p_tenant_id, user_id,
    case count(*) when 1 then '1 cliente pede atenção' else format('%s clientes pedem atenção', count(*)) end,
    array_to_string((array_agg(nome order by nome, cliente_id))[1:3], ', ')
      || case when count(*) > 3 then format(' e mais %s', count(*) - 3) else '' end,
    'eventos'
  from told group by user_id
$$;

/* Volumes of thirty days against the average of the ninety before, discounts and lines of sixty days. An event stays open for as long as it is true. */
create function private.detect_sales_events(p_tenant_id uuid) returns void language plpgsql as $$
declare
  config intelligence_config := private.intelligence_of(p_tenant_id);
  opened uuid[];
begin
  create temp table found on commit drop as
  with sales as (
    select s.*, o.vendedor_id from private.sales_of(p_tenant_id, null) s
    join pedidos o on o.id = s.pedido_id join clientes c on c.id = s.cliente_id and c.status = 'ativo'
    where at >= now() - interval '1 year'
  ), totals as (
    select cliente_id, (array_agg(vendedor_id order by at desc, pedido_id))[1] as vendedor_id,
      current_date - max(at)::date as days_away, sum(net) / count(*) as ticket,
      coalesce(sum(net) filter (where at >= now() - interval '30 days'), 0) as latest,
      round(coalesce(sum(net) filter (
        where at >= now() - interval '120 days' and at < now() - interval '30 days'), 0) / 3, 2) as earlier
    from sales group by 1
  ), goods as (
    select cliente_id,
      sum(i.valor_total * i.percentual_desconto) filter (where at >= now() - interval '60 days')
        / nullif(sum(i.valor_total) filter (where at >= now() - interval '60 days'), 0) as discount,
      count(distinct p.linha_produto_id) filter (where at >= now() - interval '60 days') as lines,
      count(distinct p.linha_produto_id) filter (
        where at >= now() - interval '120 days' and at < now() - interval '60 days') as earlier_lines
    from sales join itens_pedido i on i.pedido_id = sales.pedido_id left join produtos p on p.id = i.produto_id
    group by 1
  ), measured as (
    select *, (latest - earlier) * 100 / nullif(earlier, 0) as change from totals join goods using (cliente_id)
  )
  select cliente_id, vendedor_id, e.*
  from measured cross join lateral (values
    ('risco_churn', days_away > config.evento_churn_dias_inativo,
      format('Sem comprar há %s dias', days_away),
      format('O limite da empresa é de %s dias sem compra.', config.evento_churn_dias_inativo),
      ticket, 0, null::numeric,
      case when days_away > config.evento_churn_dias_inativo * 2 then 'critico' else 'alto' end),
    ('queda_volume', latest > 0 and change < -config.evento_queda_threshold,
      format('Compras caíram %s%%', round(-change)), 'Últimos 30 dias contra a média mensal dos 90 anteriores.',
      earlier, latest, round(change, 1), case when change < -60 then 'alto' else 'medio' end),
    ('crescimento_anormal', change > config.evento_crescimento_threshold,
      format('Compras subiram %s%%', round(change)), 'Últimos 30 dias contra a média mensal dos 90 anteriores.',
      earlier, latest, round(change, 1), 'baixo'),
    ('desconto_excessivo', discount > config.evento_desconto_threshold,
      format('Desconto médio de %s%%', replace(round(discount, 1)::text, '.', ',')),
      format('O limite da empresa é de %s%%.', replace(config.evento_desconto_threshold::text, '.', ',')),
      config.evento_desconto_threshold, round(discount, 2), null, 'medio'),
    ('mix_empobrecido', lines > 0 and lines < earlier_lines,
      'Compra menos linhas de produtos',
      format('Eram %s linhas de produtos, agora são %s.', earlier_lines, lines),
      earlier_lines, lines, null, case when earlier_lines - lines > 1 then 'medio' else 'baixo' end)
  ) e (tipo, is_true, titulo, descricao, referencia, detectado, variacao, prioridade)
  where is_true;

  with closed as (
    update sales_events e set status = 'resolvido'
    where e.tenant_id = p_tenant_id and e.status = 'pendente' and e.tipo_evento in (
      'risco_churn', 'queda_volume', 'crescimento_anormal', 'desconto_excessivo', 'mix_empobrecido')
    and not exists (select from found f where f.cliente_id = e.cliente_id and f.tipo = e.tipo_evento)
    returning id
  )
  -- What nobody has taken up goes with its reason; it was never turned down.
  delete from recommend_actions a using closed where a.evento_id = closed.id and a.status = 'sugerida';
  update sales_events e
  set titulo = f.titulo, descricao = f.descricao, valor_referencia = f.referencia, valor_detectado = f.detectado,
    variacao_percentual = f.variacao, prioridade = f.prioridade
  from found f
  where e.tenant_id = p_tenant_id and e.status = 'pendente' and f.cliente_id = e.cliente_id and f.tipo = e.tipo_evento;
  with inserted as (
    insert into sales_events (
      tenant_id, cliente_id, vendedor_id, tipo_evento, titulo, descricao, valor_referencia, valor_detectado,
      variacao_percentual, prioridade)
    select p_tenant_id, cliente_id, vendedor_id, tipo, titulo, descricao, referencia, detectado, variacao, prioridade
    from found f
    where not exists (
      select from sales_events e
      where e.tenant_id = p_tenant_id and e.status = 'pendente' and e.cliente_id = f.cliente_id and e.tipo_evento = f.tipo)
    order by cliente_id, tipo
    returning id)
  select array_agg(id) into opened from inserted;
  if config.notificar_eventos_criticos then perform private.tell_of_events(p_tenant_id, opened); end if;
  drop table found;
end $$;

/*
 * The last six whole months, the latest weighing most, moved on by their trend and by what the same month of last year
 * was above or below its year. The running month is the first one, so that it can be compared with what was sold.
 */
create function private.generate_forecast(p_tenant_id uuid) returns void language sql as $$
  delete from forecast_results where tenant_id = p_tenant_id and cliente_id is null and vendedor_id is null;
  with months as (
    select date_trunc('month', at) as month, sum(net) as total, min(at) as first_at
    from private.sales_of(p_tenant_id, null)
    where at >= date_trunc('month', now()) - interval '13 months' and at < date_trunc('month', now())
    group by 1
  ), whole as (
    -- The month in which the records begin is mostly a part of one.
    select *, extract(year from age(date_trunc('month', now()), month)) * 12
      + extract(month from age(date_trunc('month', now()), month)) as back
    from months
    where month > (select min(month) from months) or (select count(*) from months) = 1
  ), fitted as (
    select sum(total * (7 - back)) / sum(7 - back) as mean, coalesce(regr_slope(total, -back), 0)::numeric as slope,
      coalesce(stddev_samp(total), avg(total) * 0.25) as spread, count(*) as months,
      sum((7 - back) * back) / sum(7 - back) as centre
    from whole where back <= 6
  ), ahead as (
    select step, date_trunc('month', now()) + make_interval(months => step) as month
    from generate_series(0, greatest(1, least(12, (private.intelligence_of(p_tenant_id)).forecast_horizonte_meses)) - 1)
      step
  ), seasons as (
    select ahead.*, coalesce((
      select greatest(0.7, least(1.3, same.total / nullif((select avg(total) from whole), 0)))
      from whole same where same.month = ahead.month - interval '1 year' and (select count(*) from whole) >= 12), 1) as season
    from ahead
  ), predicted as (
    -- A trend of few months is half noise.
    select seasons.*, fitted.*, greatest(0, (mean + slope * 0.5 * (centre + step)) * season) as value
    from seasons cross join fitted where mean is not null
  )
  insert into forecast_results (
    tenant_id, periodo_referencia, valor_previsto, valor_min, valor_max, tendencia, confianca)
  select p_tenant_id, to_char(month, 'YYYY-MM'), round(value, 2),
    round(greatest(0, value - 1.96 * spread * sqrt(1 + step / 6.0)), 2),
    round(value + 1.96 * spread * sqrt(1 + step / 6.0), 2),
    case when slope > mean * 0.02 then 'subindo' when slope < -mean * 0.02 then 'descendo' else 'estavel' end,
    case when months >= 5 and spread < mean * 0.15 then 'Confiança alta' when months >= 3 and spread < mean * 0.35 then 'Confiança média'
      else 'Confiança baixa' end
  from predicted order by month
$$;

/* How often salespeople took up what was proposed for each kind of event. */
create table private.aprendizado_acoes (
  tenant_id uuid not null references tenants on delete cascade,
  tipo_evento text not null,
  decididas integer not null,
  aceitas integer not null,
  primary key (tenant_id, tipo_evento)
);
grant select, insert, update on private.aprendizado_acoes to service_role;

create function private.apply_learning(p_tenant_id uuid) returns void language sql as $$
  insert into private.aprendizado_acoes
  select p_tenant_id, e.tipo_evento, count(*), count(*) filter (where a.status not in ('dispensada', 'rejeitada'))
  from recommend_actions a join sales_events e on e.id = a.evento_id
  where a.tenant_id = p_tenant_id and a.status <> 'sugerida'
  group by 2
  on conflict (tenant_id, tipo_evento) do update set decididas = excluded.decididas, aceitas = excluded.aceitas
$$;

/* One proposal for each open event. Kinds that are mostly turned down come with a lower priority. */
create function private.generate_recommend_actions(p_tenant_id uuid) returns void language sql as $$
  insert into recommend_actions (
    tenant_id, vendedor_id, cliente_id, evento_id, titulo, descricao, prioridade, prazo_execucao, valor_potencial)
  select p_tenant_id, e.vendedor_id, e.cliente_id, e.id, kind.titulo, kind.descricao, priority,
    current_date + case priority when 'critico' then 2 when 'alto' then 5 when 'medio' then 10 else 15 end,
    case when e.tipo_evento in ('risco_churn', 'queda_volume')
      then round(greatest(0, e.valor_referencia - coalesce(e.valor_detectado, 0)), 2) end
  from sales_events e
  join (values
    ('risco_churn', 'Reativar cliente', 'Visite ou ligue com uma oferta dos produtos que ele costumava levar.'),
    ('queda_volume', 'Recuperar volume de compra', 'Confira o estoque da loja e reponha os itens que saíram do pedido.'),
    ('crescimento_anormal', 'Aproveitar o crescimento', 'Entenda o que mudou e negocie um pedido programado.'),
    ('desconto_excessivo', 'Rever descontos', 'Troque parte do desconto por prazo ou bonificação.'),
    ('mix_empobrecido', 'Ampliar o mix', 'Ofereça de novo as linhas que deixaram de ser compradas.')
  ) kind (tipo, titulo, descricao) on kind.tipo = e.tipo_evento
  left join private.aprendizado_acoes l on l.tenant_id = p_tenant_id and l.tipo_evento = e.tipo_evento
  cross join lateral (select case
    when l.decididas >= 5 and l.aceitas < l.decididas * 0.2 then
      case e.prioridade when 'critico' then 'alto' when 'alto' then 'medio' else 'baixo' end
    else coalesce(e.prioridade, 'medio') end as priority) judged
  where e.tenant_id = p_tenant_id and e.status = 'pendente'
    and not exists (select from recommend_actions a where a.evento_id = e.id)
  order by e.created_at, e.id
$$;

/* The running month so far, against the same share of what was forecast for it. */
create function private.generate_executive_snapshot(p_tenant_id uuid) returns void language sql as $$
  insert into executive_snapshots (
    tenant_id, periodo_referencia, faturamento_realizado, variacao_faturamento, total_clientes_ativos, ticket_medio,
    taxa_adocao_sugestoes)
  select p_tenant_id, to_char(now(), 'YYYY-MM'), total, round((total - expected) * 100 / nullif(expected, 0), 1),
    (select count(distinct cliente_id) from private.sales_of(p_tenant_id, null) where at >= now() - interval '90 days'),
    ticket, coalesce((
      select round(count(*) filter (where status not in ('dispensada', 'rejeitada')) * 100.0 / nullif(count(*), 0), 1)
      from recommend_actions where tenant_id = p_tenant_id and status <> 'sugerida'), 0)
  from (
    select coalesce(sum(net), 0) as total, coalesce(round(avg(net), 2), 0) as ticket
    from private.sales_of(p_tenant_id, null) where at >= date_trunc('month', now())
  ) month cross join (
    -- Whole days that are over, and of today what has passed of the hours in which orders come. The first day tells nothing.
    select case when extract(day from now()) > 1 then
      max(valor_previsto) * (extract(day from now()) - 1 + greatest(0, least(1, (extract(hour from now()) - 8) / 10)))
      / extract(day from date_trunc('month', now()) + interval '1 month - 1 day') end as expected
    from forecast_results
    where tenant_id = p_tenant_id and cliente_id is null and vendedor_id is null
      and periodo_referencia = to_char(now(), 'YYYY-MM')
  ) forecast
  on conflict (tenant_id, periodo_referencia) do update set
    faturamento_realizado = excluded.faturamento_realizado, variacao_faturamento = excluded.variacao_faturamento,
    total_clientes_ativos = excluded.total_clientes_ativos, ticket_medio = excluded.ticket_medio,
    taxa_adocao_sugestoes = excluded.taxa_adocao_sugestoes, calculado_em = now()
$$;

/* When each company's night was begun, whether or not it came to its end: what fails waits for the next one. */
create table private.noites_analisadas (
  tenant_id uuid primary key references tenants on delete cascade,
  iniciada_em timestamptz not null
);
grant select, insert, update on private.noites_analisadas to service_role;

/* A company whose turn it is; each gets one a night, from two o'clock on, when nobody works. */
create function private.begin_night() returns uuid language sql as $$
  with night as (select date_trunc('day', now() - interval '2 hours') + interval '2 hours' as since)
  insert into private.noites_analisadas as n
  select t.id, now() from tenants t cross join night
  where t.ativo and t.created_at < since
    and not exists (select from private.noites_analisadas where tenant_id = t.id and iniciada_em >= since)
  order by t.id limit 1
  on conflict (tenant_id) do update set iniciada_em = excluded.iniciada_em
    where n.iniciada_em < (select since from night)
  returning tenant_id
$$;

/* On the first of a month every budget begins it, also that of whoever has not opened the app yet. */
create function private.begin_flex_month() returns void language sql as $$
  select private.flex_account_in(tenant_id, vendedor_id)
  from (select * from flex_account where reference_month < to_char(now(), 'YYYY-MM') order by vendedor_id) accounts
$$;
