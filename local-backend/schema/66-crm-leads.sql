-- Customers worth a call, with the reason why.

create table crm_leads (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  cliente_id uuid not null references clientes,
  vendedor_id uuid references vendedores on delete set null,
  modo text not null default 'automatico',
  score numeric not null default 0,
  score_explicacao jsonb,
  motivo text,
  tipo text,
  sugestoes_produtos jsonb,
  valor_sugerido numeric,
  status text not null default 'NOVO',
  motivo_perda text,
  observacoes text,
  parametros_geracao jsonb,
  created_at timestamptz not null default now()
);
create index on crm_leads (company_id, cliente_id);

call private.allow('crm_leads', reads => 'crm', writes => 'crm', parent => 'company_id');

create table crm_leads_config (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null unique references crm_companies on delete cascade,
  peso_recencia integer not null default 30 check (peso_recencia between 0 and 100),
  peso_frequencia integer not null default 20 check (peso_frequencia between 0 and 100),
  peso_ticket integer not null default 20 check (peso_ticket between 0 and 100),
  peso_credito integer not null default 30 check (peso_credito between 0 and 100),
  limite_alerta_percentual integer not null default 30 check (limite_alerta_percentual between 0 and 100)
);

create table crm_lead_comments (
  id uuid primary key default gen_random_uuid(),
  lead_id uuid not null references crm_leads on delete cascade,
  user_id uuid not null default auth.uid(),
  content text not null,
  created_at timestamptz not null default now()
);
create index on crm_lead_comments (lead_id, created_at desc);

call private.allow('crm_leads_config', reads => 'crm', writes => 'crm', parent => 'company_id');
call private.allow('crm_lead_comments', reads => 'parent', writes => 'own', deletes => 'parent', parent => 'lead_id');

/* A limit of 0 means that none is set; from 80 % of it on, the next order may go over it. */
create view private.credito_clientes as
  select c.tenant_id, c.id as cliente_id,
    case
      when c.status = 'bloqueado' then 'BLOQUEADO'
      when late.days > 0 or c.limite_credito > 0 and c.saldo_devedor >= c.limite_credito * 0.8 then 'ALERTA'
      else 'OK' end as status_credito,
    coalesce(c.limite_credito, 0) as limite,
    greatest(coalesce(c.limite_credito, 0) - coalesce(c.saldo_devedor, 0), 0) as disponivel,
    coalesce(late.days, 0) as atraso_dias
  from clientes c
  left join lateral (
    select max(current_date - b.data_vencimento) as days
    from boletos b where b.cliente_id = c.id and b.data_vencimento < current_date and private.is_unpaid(b)
  ) late on true;
create view crm_credito_clientes with (security_barrier) as
  select cliente_id, status_credito, limite, disponivel, atraso_dias
  from private.credito_clientes
  where tenant_id = (select current_tenant_id()) and (select is_staff());

/* What speaks for and against calling each customer: a year of sales, and his credit. */
create function private.lead_facts(p_tenant uuid)
returns table (
  id uuid, codigo text, nome text, cidade text, uf text, vendedores uuid[],
  ultima_compra timestamptz, dias integer, pedidos integer, ritmo integer,
  ticket double precision, ticket_rank double precision, recente double precision, anterior double precision,
  status_credito text, disponivel double precision, limite double precision, atraso_dias integer
) language sql stable set search_path = public as $$
  with sales as (
    select cliente_id, max(data_pedido) as last,
      count(*) filter (where data_pedido >= now() - interval '365 days')::integer as orders,
      min(data_pedido) filter (where data_pedido >= now() - interval '365 days') as first,
      avg(private.net_value(o)) filter (where data_pedido >= now() - interval '365 days') as ticket,
      sum(private.net_value(o)) filter (where data_pedido >= now() - interval '60 days') as recent,
      sum(private.net_value(o)) filter (
        where data_pedido < now() - interval '60 days' and data_pedido >= now() - interval '120 days') as earlier
    from pedidos o
    where tenant_id = p_tenant and cliente_id is not null and private.is_sale(status) and private.net_value(o) > 0
    group by cliente_id
  ), ranked as (select *, percent_rank() over (order by coalesce(ticket, 0)) as place from sales),
  served as (
    select cliente_id, array_agg(vendedor_id) as people from clientes_vendedores
    where tenant_id = p_tenant and ativo group by cliente_id
  )
  select c.id, c.codigo, c.razao_social, c.cidade, c.uf, coalesce(v.people, '{}') || c.vendedor_id,
    s.last, current_date - s.last::date, coalesce(s.orders, 0),
    case when s.orders > 2 then greatest(1, (s.last::date - s.first::date) / (s.orders - 1)) end,
    coalesce(s.ticket, 0), coalesce(s.place, 0), coalesce(s.recent, 0), coalesce(s.earlier, 0),
    k.status_credito, k.disponivel, k.limite, k.atraso_dias
  from clientes c
  join private.credito_clientes k on k.cliente_id = c.id
  left join ranked s on s.cliente_id = c.id
  left join served v on v.cliente_id = c.id
  where c.tenant_id = p_tenant and c.status <> 'inativo'
$$;

/* Who bought any of these within so many days. */
create function private.buyers_of(
  p_tenant uuid, p_products uuid[], p_combos uuid[], p_group_combos uuid[], p_days integer
) returns setof uuid language sql stable set search_path = public as $$
  select distinct o.cliente_id
  from itens_pedido i join pedidos o on o.id = i.pedido_id
  where o.tenant_id = p_tenant and o.cliente_id is not null and private.is_sale(o.status)
    and (i.produto_id = any (p_products) or i.combo_id = any (p_combos) or i.combo_grupo_id = any (p_group_combos))
    and o.data_pedido >= now() - make_interval(days => p_days)
$$;

/* What to offer: what he used to buy and has not for a month, and what goes with what he buys. */
create function private.lead_products(p_tenant uuid, p_customers uuid[])
returns table (cliente_id uuid, nome text, motivo text) language sql stable set search_path = public as $$
  with bought as (
    select o.cliente_id, i.produto_id, count(distinct o.id) as times, max(o.data_pedido) as last
    from pedidos o join itens_pedido i on i.pedido_id = o.id
    where o.tenant_id = p_tenant and o.cliente_id = any (p_customers) and private.is_sale(o.status)
      and o.data_pedido >= now() - interval '365 days' and i.produto_id is not null and not i.is_bonificado
    group by 1, 2
  ), missed as (
    select b.cliente_id, p.nome, format('Comprou %s vezes, a última em %s', b.times, to_char(b.last, 'DD/MM/YYYY')) as why,
      row_number() over (partition by b.cliente_id order by b.times desc, p.nome, p.id) as place
    from bought b join produtos p on p.id = b.produto_id and p.ativo
    where b.times > 1 and b.last < now() - interval '30 days'
  ), related as (
    select distinct on (b.cliente_id) b.cliente_id, p.nome, 'Vai bem com ' || known.nome || ', que já compra' as why
    from bought b
    join product_affinity a on a.produto_origem_id = b.produto_id and a.ativo
    join produtos p on p.id = a.produto_destino_id and p.ativo
    join produtos known on known.id = b.produto_id
    where not exists (select from bought x where x.cliente_id = b.cliente_id and x.produto_id = p.id)
    order by b.cliente_id, a.score desc, p.nome, p.id
  )
  select cliente_id, nome, why from (
    select cliente_id, nome, why, place from missed where place <= 3
    union all select cliente_id, nome, why, 4 from related) offered
  order by cliente_id, place
$$;
grant select on private.credito_clientes to service_role;

/* A deal that was made from a lead has its id. Campaigns that chose the lead before still reach its customer. */
create table private.leads_convertidos (like crm_leads);
alter table private.leads_convertidos add primary key (id),
  add foreign key (company_id) references crm_companies on delete cascade,
  add foreign key (cliente_id) references clientes on delete cascade;
grant select on private.leads_convertidos to service_role;
create function private.keep_converted_lead() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into private.leads_convertidos select old.*
  where exists (select from crm_opportunities where id = old.id and company_id = old.company_id)
  on conflict (id) do nothing;
  return null;
end $$;
create trigger keep_converted after delete on crm_leads
  for each row execute function private.keep_converted_lead();

/* What was said about the lead goes on at the deal. */
create function private.take_lead_comments() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into crm_opportunity_comments (id, opportunity_id, user_id, content, created_at)
  select c.id, o.id, c.user_id, c.content, c.created_at
  from crm_lead_comments c join crm_opportunities o on o.id = c.lead_id
  where c.lead_id = old.id and o.company_id = old.company_id
  on conflict (id) do nothing;
  return old;
end $$;
create trigger take_comments before delete on crm_leads
  for each row execute function private.take_lead_comments();

create table crm_campaign_sends (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  template_id uuid references crm_campaign_templates on delete set null,
  name text not null,
  target_type text not null,
  target_ids uuid[] not null,
  total_recipients integer not null,
  sent_by uuid default auth.uid(),
  status text not null default 'pending',
  sent_count integer not null default 0,
  error_count integer not null default 0,
  /* Moves on with each message: one that stands still was interrupted. */
  working_since timestamptz,
  created_at timestamptz not null default now()
);
create index on crm_campaign_sends (company_id, created_at desc);

/* What was sent stays told: only the backend writes how a campaign goes on. */
call private.allow('crm_campaign_sends', reads => 'crm', writes => 'nobody', inserts => 'crm', parent => 'company_id');

create function private.begin_campaign_row() returns trigger language plpgsql as $$
begin
  if auth.uid() is not null then
    new.sent_by := auth.uid();
    new.status := 'pending';
    new.sent_count := 0;
    new.error_count := 0;
    new.working_since := null;
    new.total_recipients := cardinality(new.target_ids);
  end if;
  return new;
end $$;
create trigger begin_campaign_row before insert on crm_campaign_sends
  for each row execute function private.begin_campaign_row();
