-- Customers, who serves them, their own logins, and prospects.

create table tipos_cliente (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  descricao text not null,
  ativo boolean not null default true,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table clientes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  razao_social text not null check (length(razao_social) <= 500),
  nome_fantasia text,
  cidade text,
  uf text,
  bairro text,
  endereco text,
  numero text,
  complemento text,
  cep text,
  cnpj_cpf text,
  inscricao_estadual text,
  telefone text,
  email text,
  status text not null default 'ativo',
  tabela_preco_id uuid references tabelas_preco,
  condicao_pagamento_id uuid references condicoes_pagamento,
  forma_pagamento_id uuid references formas_pagamento,
  tipo_cliente_id uuid references tipos_cliente,
  calcula_st text,
  vendedor_id uuid references vendedores,
  latitude numeric,
  longitude numeric,
  limite_credito numeric default 0,
  frequencia_atendimento text,
  quinzena_inicio text,
  dias_atendimento text[] default '{}',
  campos_custom jsonb default '{}',
  saldo_devedor numeric default 0,
  restringir_tabela_preco boolean,
  ativo boolean generated always as (status = 'ativo') stored,
  frequencia_visita_dias integer,
  proxima_visita_data date,
  vendedor_codigo text,
  canal text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table clientes_vendedores (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid not null references clientes on delete cascade,
  vendedor_id uuid not null references vendedores,
  ativo boolean not null default true,
  data_vinculo timestamptz not null default now()
);

create table clientes_usuarios (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  cliente_id uuid not null references clientes,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  unique (cliente_id, user_id)
);

create table solicitacoes_b2b (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  cliente_id uuid not null references clientes on delete cascade,
  status text not null default 'pendente',
  motivo_rejeicao text,
  processado_por uuid,
  processado_em timestamptz,
  created_at timestamptz not null default now()
);

create table clientes_prospeccao (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid references vendedores,
  cnpj text,
  inscricao_estadual text,
  nome text not null,
  nome_fantasia text,
  logradouro text,
  numero text,
  complemento text,
  bairro text,
  cep text,
  cidade text,
  estado text,
  telefone text,
  email text,
  contato text,
  responsavel text,
  observacao text,
  latitude numeric,
  longitude numeric,
  status text not null default 'pendente',
  submetido_em timestamptz default now(),
  aprovado_por uuid,
  aprovado_em timestamptz,
  rejeitado_por uuid,
  rejeitado_em timestamptz,
  motivo_rejeicao text,
  exportado boolean not null default false,
  export_erro text,
  export_tentativas integer not null default 0,
  created_at timestamptz not null default now()
);

create unique index clientes_vendedores_ativo_key on clientes_vendedores (cliente_id, vendedor_id) where ativo;
create index on clientes_vendedores (vendedor_id, cliente_id) where ativo;
create index on clientes (tenant_id, razao_social, id);
create index on clientes (vendedor_id);
create trigger touch before update on clientes for each row execute function private.touch_updated_at();
alter publication supabase_realtime add table clientes_vendedores;

call private.make_searchable(
  'clientes', 'codigo', 'razao_social', 'nome_fantasia', 'cnpj_cpf', 'cidade', 'bairro', 'telefone');

call private.allow('tipos_cliente', reads => 'staff', writes => 'admins');
call private.allow(
  'clientes', reads => 'staff, customer', writes => 'admins', inserts => 'staff', updates => 'portfolio');
/* Asked once for each statement, and not for every row of an import. */
create function private.guard_registration() returns trigger language plpgsql as $$
begin
  if not is_admin() and exists (
    select from empresa_configuracoes where tenant_id = current_tenant_id() and not permitir_cadastro_cliente)
  then
    raise exception 'A empresa desativou o cadastro de clientes pelos vendedores.' using errcode = '42501';
  end if;
  return null;
end $$;
create trigger guard_registration before insert on clientes for each statement
  when (current_user = 'authenticated') execute function private.guard_registration();

/* Whether a customer may buy, what he owes and whatever else no form offers is for the office and the ERP to say. */
create function private.guard_customer() returns trigger language plpgsql as $$
begin
  if not is_admin() then
    raise exception 'Somente administradores podem alterar a situação, o saldo e os dados internos de um cliente.'
      using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_customer before update on clientes for each row
  when (current_user = 'authenticated'
    and (new.status, new.saldo_devedor, new.calcula_st, new.frequencia_visita_dias, new.proxima_visita_data,
      new.vendedor_codigo, new.canal, new.created_at)
    is distinct from (old.status, old.saldo_devedor, old.calcula_st, old.frequencia_visita_dias, old.proxima_visita_data,
      old.vendedor_codigo, old.canal, old.created_at))
  execute function private.guard_customer();

/* In a new customer they stay at their defaults, and he is nobody's or of the caller's team. Once a statement, too. */
create function private.guard_new_customers() returns trigger language plpgsql as $$
begin
  if not is_admin() and exists (
    select from written
    where status <> 'ativo' or saldo_devedor <> 0 or created_at <> now()
      or num_nonnulls(calcula_st, frequencia_visita_dias, proxima_visita_data, vendedor_codigo, canal) > 0
      or vendedor_id is not null and vendedor_id not in (select private.my_team()))
  then
    raise exception 'Somente administradores definem a situação, o saldo, o vendedor e os dados internos de um cliente.'
      using errcode = '42501';
  end if;
  return null;
end $$;
create trigger guard_new_customers after insert on clientes referencing new table as written for each statement
  when (current_user = 'authenticated') execute function private.guard_new_customers();
call private.allow('clientes_usuarios', reads => 'staff, own', writes => 'admins');
/* A link to a stranger's login would take it out of the hands of his own company. */
create policy known_logins on clientes_usuarios as restrictive for insert to authenticated
  with check (user_id in (select private.tenant_user_ids()));
create policy known_logins_stay on clientes_usuarios as restrictive for update to authenticated
  using (true) with check (user_id in (select private.tenant_user_ids()));
call private.allow('clientes_prospeccao', reads => 'staff', writes => 'team', inserts => 'staff');

/* Administrators hand customers out; everybody else takes those whom nobody serves. */
call private.allow('clientes_vendedores', reads => 'staff', writes => 'admins');
create function private.is_served_by_others(p_cliente_id uuid, p_vendedor_id uuid) returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return exists (
    select from clientes_vendedores
    where cliente_id = p_cliente_id and ativo and vendedor_id <> p_vendedor_id
  ) or exists (
    -- Until somebody is linked, the salesperson in the record serves him.
    select from clientes c join vendedores v on v.id = c.vendedor_id and v.ativo
    where c.id = p_cliente_id and v.id <> p_vendedor_id
      and not exists (select from clientes_vendedores where cliente_id = c.id and ativo));
end $$;
create policy take_free_customers on clientes_vendedores for insert to authenticated with check (
  tenant_id = (select current_tenant_id()) and vendedor_id in (select private.my_team())
  and not private.is_served_by_others(cliente_id, vendedor_id));
create policy retake_free_customers on clientes_vendedores for update to authenticated using (
  tenant_id = (select current_tenant_id()) and vendedor_id in (select private.my_team())
  and not private.is_served_by_others(cliente_id, vendedor_id));

/*
 * Products and prices as the company's customers may know them: without costs, margins and ceilings. Row security
 * hides whole rows only, so they read these views in place of the tables.
 */
create view portal_produtos with (security_barrier) as
  select id, codigo, nome, descricao, unidade, categoria, preco_base, estoque_disponivel, grupo_id, imagem_url,
    em_promocao, descricao_promocao, data_inicio_promocao, data_fim_promocao, ativo, visivel_b2b
  from produtos
  where visivel_b2b and tenant_id = (select current_tenant_id());
create view portal_precos with (security_barrier) as
  select p.id, p.produto_id, p.tabela_preco_id, p.preco
  from precos_produto p join produtos on produtos.id = p.produto_id and produtos.visivel_b2b
  where p.tenant_id = (select current_tenant_id())
    and p.tabela_preco_id in (select tabela_preco_id from clientes where id = any (my_customer_ids()));

/*
 * Anybody registers prospects and sends them again; what becomes of them is for administrators to say. What they approved
 * goes to the ERP as it was.
 */
create function private.decide_prospects() returns trigger language plpgsql as $$
begin
  if not is_admin() then
    if tg_op <> 'INSERT' and old.status = 'aprovado' then
      raise exception 'Uma prospecção aprovada não muda mais.' using errcode = '42501';
    elsif tg_op <> 'DELETE' and new.status in ('aprovado', 'rejeitado')
      and (tg_op = 'INSERT' or new.status <> old.status)
    then
      raise exception 'Somente administradores decidem sobre prospecções.' using errcode = '42501';
    end if;
  end if;
  return case when tg_op = 'DELETE' then old else new end;
end $$;
create trigger decide_prospects before insert or update or delete on clientes_prospeccao
  for each row when (current_user = 'authenticated') execute function private.decide_prospects();

/* A login that asks for access has no company yet: the customer tells which one it is. */
create function private.take_customer_tenant() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.tenant_id := coalesce((select tenant_id from clientes where id = new.cliente_id), new.tenant_id);
  return new;
end $$;
create trigger take_customer_tenant before insert on solicitacoes_b2b
  for each row execute function private.take_customer_tenant();
create policy ask_for_oneself on solicitacoes_b2b for insert to authenticated
  with check (user_id = (select auth.uid()) and status = 'pendente' and processado_por is null);
create policy own_or_company on solicitacoes_b2b for select to authenticated
  using (user_id = (select auth.uid()) or (select is_staff()) and tenant_id = (select current_tenant_id()));
create policy admins_decide on solicitacoes_b2b for update to authenticated
  using ((select is_admin()) and tenant_id = (select current_tenant_id()));

/* With the access that it gives, or not at all: somebody else may reject the request at the same moment. */
create function aprovar_solicitacao_b2b(p_id uuid) returns void language plpgsql as $$
declare
  request solicitacoes_b2b;
begin
  update solicitacoes_b2b set status = 'aprovado', processado_por = auth.uid(), processado_em = now()
  where id = p_id and status = 'pendente' returning * into request;
  if not found then
    raise exception 'Esta solicitação já foi decidida por outra pessoa' using errcode = 'P0002';
  end if;
  insert into clientes_usuarios (cliente_id, user_id) values (request.cliente_id, request.user_id)
  on conflict (cliente_id, user_id) do nothing;
  insert into user_roles (user_id, role) values (request.user_id, 'cliente') on conflict (user_id, role) do nothing;
  update profiles set aprovado = true where id = request.user_id;
end $$;

/* Whole rows are made for the page alone: a company has thousands of customers. */
create function buscar_clientes_filtrados(
  p_cliente_ids uuid[] default null, p_search text default null, p_letter text default null,
  p_tipo_ids uuid[] default null, p_include_inactive boolean default false,
  p_offset integer default 0, p_limit integer default 50
) returns table (data jsonb, total_count integer) language sql stable as $$
  with found as materialized (
    select c.id, c.razao_social
    from clientes c
    where (p_cliente_ids is null or c.id = any (p_cliente_ids))
      and (p_tipo_ids is null or c.tipo_cliente_id = any (p_tipo_ids))
      and (p_include_inactive or c.status = 'ativo')
      and (nullif(p_letter, '') is null or upper(left(c.razao_social, 1)) = upper(p_letter))
      and c.busca like all (private.search_patterns(p_search))
  )
  select to_jsonb(c), (select count(*) from found)::integer
  from (select id from found order by razao_social, id offset p_offset limit p_limit) page
  join clientes c using (id)
  order by c.razao_social, c.id
$$;

create function get_letras_clientes() returns table (letra text) language sql stable as $$
  select distinct upper(left(razao_social, 1)) from clientes
  where status = 'ativo' and razao_social <> '' order by 1
$$;

/* Those whom the caller may take: a record that names a colleague leaves only administrators the choice. */
create function get_clientes_sem_vinculo() returns setof uuid language sql stable as $$
  select id from clientes
  where id not in (select cliente_id from clientes_vendedores where ativo)
    and ((select is_admin()) or vendedor_id is null or vendedor_id in (select private.my_team())
      or vendedor_id in (select id from vendedores where not ativo))
  order by id
$$;
