-- Typed queries and the dashboards made of them.

/*
 * What people may query in SQL of their own. A table with a password or key in it stays out as a whole: a query
 * could read a column in many ways. Those of `empresa_configuracoes` are always empty, their values lie in `private`.
 */
create function private.queryable_columns()
returns table (table_name text, column_name text, data_type text, place integer)
language sql stable security definer set search_path = public, pg_catalog as $$
  select c.relname::text, a.attname::text, format_type(a.atttypid, null), a.attnum::integer
  from pg_class c join pg_attribute a on a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped
  left join private.table_rights r on r.name = c.relname
  where r.reads is distinct from 'nobody' and c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p') and c.relrowsecurity
    and (c.relname = 'empresa_configuracoes' or not exists (
      select from pg_attribute s
      where s.attrelid = c.oid and not s.attisdropped
        and s.attname ~* 'senha|password|passwd|secret|token|api_?key|chave_api|key_hash|credencia|credential|auth_config'))
$$;

create table bi_dashboards (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null default auth.uid(),
  name text not null,
  description text,
  is_public boolean not null default false,
  layout jsonb not null default '[]',
  allowed_cargos text[] not null default '{}',
  allowed_user_ids uuid[] not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table bi_saved_queries (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null default auth.uid(),
  name text not null,
  description text,
  sql text not null,
  is_public boolean not null default false,
  chart_config jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table bi_widgets (
  id uuid primary key default gen_random_uuid(),
  dashboard_id uuid not null references bi_dashboards on delete cascade,
  name text not null,
  type text not null,
  query_id uuid references bi_saved_queries on delete set null,
  custom_sql text,
  chart_config jsonb not null default '{}',
  position jsonb not null default '{"x": 0, "y": 0, "w": 6, "h": 4}',
  parameters jsonb not null default '[]',
  refresh_interval integer,
  created_at timestamptz not null default clock_timestamp()
);

create table bi_dashboard_parameters (
  id uuid primary key default gen_random_uuid(),
  dashboard_id uuid not null references bi_dashboards on delete cascade,
  name text not null,
  label text not null,
  type text not null,
  options jsonb,
  default_value text,
  required boolean not null default true,
  order_index integer not null default 0,
  created_at timestamptz not null default clock_timestamp()
);

create index on bi_dashboards (tenant_id, updated_at desc);
create index on bi_saved_queries (tenant_id, updated_at desc);
create index on bi_widgets (dashboard_id);
create index on bi_dashboard_parameters (dashboard_id);
create trigger touch before update on bi_dashboards for each row execute function private.touch_updated_at();
create trigger touch before update on bi_saved_queries for each row execute function private.touch_updated_at();

call private.allow('bi_dashboards', reads => 'own', writes => 'admins');
call private.allow('bi_saved_queries', reads => 'own, admins if is_public', writes => 'own');
call private.allow('bi_widgets, bi_dashboard_parameters', reads => 'parent', writes => 'parent', parent => 'dashboard_id');

-- A shared one stands in every administrator's list: whoever may not query makes none.
create policy makers on bi_saved_queries as restrictive for insert to authenticated with check ((select is_admin()));
create policy makers_stay on bi_saved_queries as restrictive for update to authenticated using ((select is_admin()));

/* Who made it, and those whom it names by job title or login or, when it names nobody, everybody if it is public. */
create function private.shows_dashboard(d bi_dashboards) returns boolean language sql stable as $$
  select d.user_id = auth.uid() or case
    when d.allowed_cargos = '{}' and d.allowed_user_ids = '{}' then d.is_public
    else auth.uid() = any (d.allowed_user_ids) or exists (
      select from vendedores
      where user_id = auth.uid() and tenant_id = d.tenant_id and ativo and cargo = any (d.allowed_cargos)) end
$$;
create policy shared on bi_dashboards for select to authenticated using (
  tenant_id = (select current_tenant_id()) and (select is_staff()) and private.shows_dashboard(bi_dashboards));

/*
 * An administrator may keep a colleague's dashboard from everybody, himself included, which row security would refuse
 * as a change that loses its row. Tells whether he still sees it.
 */
create function salvar_bi_dashboard(
  p_id uuid, p_name text, p_description text, p_is_public boolean, p_allowed_cargos text[], p_allowed_user_ids uuid[],
  p_versao text default null
) returns boolean language plpgsql security definer set search_path = public as $$
declare
  found_one bi_dashboards;
begin
  select * into found_one from bi_dashboards where id = p_id and tenant_id = current_tenant_id() for update;
  if found_one.id is null or not (is_staff() and is_admin() and private.shows_dashboard(found_one)) then
    raise exception 'Este dashboard não existe mais ou não é visível para você.' using errcode = '42501';
  end if;
  perform private.expect_version('bi_dashboards', 'id', p_id, p_versao);
  update bi_dashboards set name = p_name, description = p_description, is_public = p_is_public,
    allowed_cargos = p_allowed_cargos, allowed_user_ids = p_allowed_user_ids
  where id = p_id returning * into found_one;
  return private.shows_dashboard(found_one);
end $$;
