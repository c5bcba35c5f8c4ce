-- Playbooks lead a salesperson through a talk; a run is one such talk with one customer.

create table playbooks (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  categoria text not null,
  objetivo text,
  descricao text,
  prioridade text not null default 'medio',
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

create table playbook_etapas (
  id uuid primary key default gen_random_uuid(),
  playbook_id uuid not null references playbooks on delete cascade,
  ordem integer not null,
  titulo text not null,
  instrucoes text,
  obrigatoria boolean not null default false
);

create table playbook_scripts (
  id uuid primary key default gen_random_uuid(),
  playbook_id uuid not null references playbooks on delete cascade,
  tipo_script text not null,
  texto_base text not null
);

create table playbook_objecoes (
  id uuid primary key default gen_random_uuid(),
  playbook_id uuid not null references playbooks on delete cascade,
  objecao text not null,
  resposta_sugerida text not null
);

create table playbook_regras (
  id uuid primary key default gen_random_uuid(),
  playbook_id uuid not null references playbooks on delete cascade,
  criterio text not null,
  operador text not null,
  /* As typed. */
  valor text not null
);

create table lead_execucoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  playbook_id uuid not null references playbooks,
  recommend_action_id uuid references recommend_actions on delete set null,
  /* Smart leads vanish when they become a deal. */
  lead_id uuid,
  cliente_id uuid references clientes,
  vendedor_id uuid references vendedores,
  status text not null default 'em_andamento',
  /* Position among the playbook's steps, from 1. */
  etapa_atual integer not null default 1,
  resultado text,
  motivo_perda text,
  completed_at timestamptz,
  created_at timestamptz not null default now(),
  /* What it is about, kept when that is deleted: no second run for the same action, lead or talk with a customer. */
  assunto text not null default '',
  unique (tenant_id, assunto)
);
create index on lead_execucoes (playbook_id, cliente_id, created_at desc);
create index on lead_execucoes (tenant_id, created_at);

create table lead_execucao_interacoes (
  id uuid primary key default gen_random_uuid(),
  execucao_id uuid not null references lead_execucoes on delete cascade,
  etapa_id uuid references playbook_etapas on delete set null,
  canal text not null,
  retorno_cliente text not null,
  proximo_passo text,
  created_at timestamptz not null default now()
);

create table lead_execucao_objecoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  execucao_id uuid not null references lead_execucoes on delete cascade,
  objecao_id uuid not null references playbook_objecoes on delete cascade,
  created_at timestamptz not null default now(),
  unique (execucao_id, objecao_id)
);
create index on lead_execucao_objecoes (tenant_id, created_at);

alter table recommend_actions add foreign key (playbook_id) references playbooks on delete set null;

call private.allow('playbooks', reads => 'staff', writes => 'staff');
call private.allow(
  'playbook_etapas, playbook_scripts, playbook_objecoes, playbook_regras', reads => 'parent', writes => 'parent');
call private.allow('lead_execucoes', reads => 'staff', writes => 'staff', deletes => 'admins');
call private.allow('lead_execucao_interacoes', reads => 'parent', writes => 'parent', parent => 'execucao_id');
call private.allow('lead_execucao_objecoes', reads => 'staff', writes => 'staff');

create function private.name_run() returns trigger language plpgsql as $$
begin
  new.assunto := case
    when new.recommend_action_id is not null then 'action:' || new.recommend_action_id
    when new.lead_id is not null then 'lead:' || new.lead_id
    when new.cliente_id is not null then 'cliente:' || new.cliente_id || ':playbook:' || new.playbook_id
    else 'run:' || new.id end;
  return new;
end $$;
create trigger name_run before insert on lead_execucoes for each row execute function private.name_run();

/* "Risco de Churn" and "risco_churn" are the same kind, "Médio" and "medio" the same priority. */
create function private.rule_word(p_text text) returns text language sql immutable as $$
  select regexp_replace(regexp_replace(private.search_text(p_text), '\mde\M', '', 'g'), '[^a-z0-9]', '', 'g')
$$;

/* People type "120", "30%" or "1.200,5". */
create function private.rule_number(p_text text) returns numeric language sql immutable as $$
  select replace(replace(substring(p_text from '-?\d[\d.]*(?:,\d+)?'), '.', ''), ',', '.')::numeric
$$;

create function private.rule_holds(p_operator text, p_found numeric, p_wanted numeric) returns boolean
language sql immutable as $$
  select coalesce(case p_operator
    when '=' then p_found = p_wanted when '>' then p_found > p_wanted when '>=' then p_found >= p_wanted
    when '<' then p_found < p_wanted when '<=' then p_found <= p_wanted end, false)
$$;

/*
 * The playbook whose rules an action matches. Rules of one kind with "=" are alternatives, all others must hold
 * together; of several playbooks the most urgent wins, then the newest.
 */
create function private.playbook_for(p_action recommend_actions) returns uuid
language plpgsql stable security definer set search_path = public as $$
declare
  event sales_events;
  days numeric;
  answer uuid;
begin
  if not exists (select from playbooks where tenant_id = p_action.tenant_id and ativo) then
    return null;
  end if;
  select * into event from sales_events where id = p_action.evento_id;
  select current_date - max(at)::date into days from private.sales_of(p_action.tenant_id, null)
  where cliente_id = p_action.cliente_id;
  select p.id into answer
  from playbooks p join lateral (
    select bool_and(held) as fits
    from (
      select case when operador = '=' then bool_or(holds) else bool_and(holds) end as held
      from playbook_regras r cross join lateral (select coalesce(case r.criterio
        when 'tipo_evento' then r.operador = '=' and private.rule_word(r.valor) = private.rule_word(event.tipo_evento)
        when 'prioridade' then private.rule_holds(r.operador,
          array_position('{baixo,medio,alto,critico}'::text[], private.rule_word(p_action.prioridade)),
          array_position('{baixo,medio,alto,critico}'::text[], private.rule_word(r.valor)))
        when 'dias_inativo' then private.rule_holds(r.operador, days, private.rule_number(r.valor))
        when 'queda_percentual' then private.rule_holds(
          r.operador, greatest(0, -event.variacao_percentual), private.rule_number(r.valor))
        end, false) as holds) judged
      where r.playbook_id = p.id
      group by r.criterio, r.operador
    ) kinds
  ) rules on rules.fits
  where p.tenant_id = p_action.tenant_id and p.ativo
  order by array_position('{alto,medio,baixo}'::text[], p.prioridade), p.created_at desc, p.id
  limit 1;
  return answer;
end $$;

create function private.link_playbook() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.playbook_id := coalesce(new.playbook_id, private.playbook_for(new));
  return new;
end $$;
create trigger link_playbook before insert on recommend_actions
  for each row execute function private.link_playbook();

/*
 * An order taken from an action concludes it and counts as what it brought. Drafts bring nothing yet, and where all
 * its orders were cancelled the action waits again.
 */
create function private.count_action_orders() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  sold record;
begin
  select count(*) as orders, sum(private.net_value(o)) as total, string_agg(numero, ', ' order by numero) as numbers
  into sold from pedidos o
  where recommend_action_id = new.recommend_action_id and private.is_sale(status);
  if sold.orders > 0 then
    update recommend_actions set status = 'convertida', concluida_em = coalesce(concluida_em, now()),
      resultado = 'Pedido ' || sold.numbers, valor_realizado = sold.total
    where id = new.recommend_action_id;
  else
    update recommend_actions
    set status = 'aceita', concluida_em = null, resultado = null, valor_realizado = null
    where id = new.recommend_action_id and status = 'convertida' and resultado like 'Pedido %';
  end if;
  return null;
end $$;
create trigger count_action_order after insert or update of status, valor_total, valor_bonificacao, recommend_action_id on pedidos
  for each row when (new.recommend_action_id is not null) execute function private.count_action_orders();
