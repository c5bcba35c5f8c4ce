-- What fills a company's tables from outside and opens them to outside readers. Administrators' work throughout.

create function get_current_tenant_id() returns uuid language sql stable as $$ select current_tenant_id() $$;

/* Imports write business records: nothing that lets people in, gives rights or holds keys. */
create function private.importable_tables() returns text[] language sql immutable as $$
  select '{
    boletos, clientes, clientes_prospeccao, clientes_vendedores, condicao_forma, condicao_pag_tabela, condicoes_pagamento,
    desconto_maximo_uf_valor, desconto_maximo_vendedor, filiais, formas_pagamento, grupos_produtos, impostos_produto,
    itens_pedido, linhas_produto, metas_produtos, metas_vendas, operacoes, pedido_historico, pedidos, precos_produto,
    produtos, produtos_unidades, tabelas_preco, tipos_cliente, unidades_medida, vendedores}'::text[]
$$;

create function list_public_tables() returns table (table_name text)
language sql stable set search_path = public as $$
  select name from unnest(private.importable_tables()) name where is_staff() order by name
$$;

/* Logins are linked by people, not by a file. */
create function private.names_login(p_column text) returns boolean language sql immutable as $$
  select p_column ~ '(^|_)user_id$|^(aprovado|cancelado)_por$'
$$;

/* What the database works out itself can't be filled. */
create function get_table_columns(p_table_name text) returns table (column_name text, data_type text)
language sql stable security definer set search_path = public as $$
  select c.column_name::text, c.data_type::text
  from information_schema.columns c
  where c.table_schema = 'public' and c.table_name = p_table_name and c.is_generated = 'NEVER'
    and p_table_name = any (private.importable_tables()) and not private.names_login(c.column_name)
  order by c.ordinal_position
$$;

/* For the importer. */
create function private.importable_columns(p_table text)
returns table (name text, type text, required boolean, standard text)
language sql stable set search_path = public, pg_catalog as $$
  select a.attname::text, format_type(a.atttypid, null), a.attnotnull, pg_get_expr(d.adbin, d.adrelid)
  from pg_attribute a left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
  where a.attrelid = to_regclass('public.' || quote_ident(p_table)) and p_table = any (private.importable_tables())
    and a.attnum > 0 and not a.attisdropped and a.attgenerated = '' and a.attidentity = ''
    and a.attname not in ('id', 'tenant_id', 'created_at', 'updated_at')
    and not private.names_login(a.attname)
  order by a.attnum
$$;

/* What identifies a row where nobody has chosen it: the columns of each key, without the company. */
create function private.import_keys(p_table text) returns table (columns text[])
language sql stable set search_path = public, pg_catalog as $$
  select array_agg(a.attname::text order by a.attnum)
  from pg_index i join pg_attribute a on a.attrelid = i.indrelid and a.attnum = any (i.indkey::int2[])
  where i.indrelid = to_regclass('public.' || quote_ident(p_table)) and i.indisunique and not i.indisprimary
    and a.attname <> 'tenant_id'
  group by i.indexrelid
  union all
  select '{pedido,produto}' where p_table = 'pedido_historico'
$$;

/* How a table marks a record inactive, and which of its rows `t` may be marked so. No row where it has no way. */
create function private.off_switch(p_table text) returns table (name text, type text, off text, is_on text)
language sql stable set search_path = public as $$
  select c.name, c.type, way.off, way.is_on
  from (values
    (1, 'clientes', 'status', 'inativo', $c$t.status <> 'inativo'$c$),
    (1, 'boletos', 'status', 'cancelado', $c$t.status not in ('pago', 'cancelado')$c$),
    (1, 'condicao_pag_tabela', 'situacao', '0', $c$t.situacao is distinct from '0'$c$),
    (2, p_table, 'ativo', 'false', 't.ativo')) way (place, table_name, name, off, is_on)
  join private.importable_columns(p_table) c using (name)
  where way.table_name = p_table order by way.place limit 1
$$;

/* What imports have switched off, and what it was before: that alone comes back by an import. */
create table private.desativados_na_importacao (
  tenant_id uuid not null references tenants on delete cascade,
  tabela text not null,
  registro uuid not null,
  antes text,
  /* By a source of whole records. One that brings only a stock or a balance of such a record doesn't bring it back. */
  por_cadastro boolean not null,
  primary key (tenant_id, tabela, registro)
);
alter table private.desativados_na_importacao enable row level security;
create policy admins on private.desativados_na_importacao to authenticated
  using (tenant_id = (select current_tenant_id()) and (select is_admin()));
grant select, insert, update on private.desativados_na_importacao to authenticated;

/* Whoever sets the state of an inactive record, be it a person or a source, has decided it from then on. */
create function private.forget_switch_off() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from private.desativados_na_importacao
  where tenant_id = old.tenant_id and tabela = tg_table_name and registro = old.id;
  return null;
end $$;
do $$
declare
  way record;
begin
  for way in select * from unnest(private.importable_tables()) table_name, private.off_switch(table_name) loop
    execute format(
      'create trigger forget_switch_off after update of %2$I on %1$I for each row when (old.%2$I = %3$L)
       execute function private.forget_switch_off()', way.table_name, way.name, way.off);
  end loop;
end $$;

create function private.same_keys(p_keys text[]) returns text language sql immutable as $$
  select string_agg(format('p.%1$I = t.%1$I', name), ' and ') from unnest(p_keys) name
$$;

/*
 * Marks inactive what the source no longer has; `p_present` holds the keys of all that it has. Runs with the caller's
 * rights. A source that is empty, or has none of the stored records, is taken for a failed one.
 */
create function private.deactivate_absent(p_table text, p_keys text[], p_present jsonb, p_whole_records boolean)
returns integer language plpgsql set search_path = public as $$
declare
  way record;
  changed integer;
begin
  select * into way from private.off_switch(p_table);
  if not found then
    raise exception 'A tabela % não tem como marcar registros inativos.', p_table using errcode = '0A000';
  elsif cardinality(p_keys) = 0 or jsonb_array_length(p_present) = 0 then
    return 0;
  end if;
  execute format(
    'with present as materialized (select * from jsonb_populate_recordset(null::%1$I, $1)),
     absent as (
       update %1$I t set %2$I = %3$L from %1$I was
       where was.id = t.id and %4$s and t.tenant_id = (select current_tenant_id())
         and not exists (select from present p where %5$s)
         and exists (select from %1$I t join present p on %5$s)
       returning t.tenant_id, t.id, was.%2$I::text as before)
     insert into private.desativados_na_importacao select tenant_id, %1$L, id, before, $2 from absent
     on conflict (tenant_id, tabela, registro) do update set antes = excluded.antes, por_cadastro = $2',
    p_table, way.name, way.off, way.is_on, private.same_keys(p_keys))
  using p_present, p_whole_records;
  get diagnostics changed = row_count;
  return changed;
end $$;

/* What an import switched off and is there again becomes what it was, or what the source now says of it. */
create function private.reactivate_present(p_table text, p_keys text[], p_present jsonb, p_whole_records boolean)
returns void language plpgsql set search_path = public as $$
declare
  way record;
begin
  if not exists (select from private.desativados_na_importacao where tabela = p_table) then
    return;
  end if;
  select * into way from private.off_switch(p_table);
  execute format(
    'update %1$I t set %2$I = coalesce(p.%2$I, d.antes::%3$s)
     from jsonb_populate_recordset(null::%1$I, $1) p, private.desativados_na_importacao d
     where %4$s and (d.tenant_id, d.tabela, d.registro) = (t.tenant_id, %1$L, t.id) and ($2 or not d.por_cadastro) %5$s',
    p_table, way.name, way.type, private.same_keys(p_keys),
    -- A pair may have been linked anew meanwhile, and has one active link only.
    case p_table when 'clientes_vendedores' then
      'and not exists (
         select from clientes_vendedores l where (l.cliente_id, l.vendedor_id) = (t.cliente_id, t.vendedor_id)
           and (l.ativo, l.data_vinculo, l.id) > (t.ativo, t.data_vinculo, t.id))' end)
  using p_present, p_whole_records;
end $$;

create function private.keys_as_records(p_column text, p_keys text[]) returns jsonb language sql immutable as $$
  select coalesce(jsonb_agg(jsonb_build_object(p_column, key)), '[]') from unnest(p_keys) key
$$;

/* The same two for a file that was read whole on the administrator's screen. */
create function restore_present_records(p_table_name text, p_key_column text, p_imported_keys text[])
returns void language sql set search_path = public as $$
  select private.reactivate_present(
    p_table_name, array[p_key_column], private.keys_as_records(p_key_column, p_imported_keys), true)
$$;
create function soft_delete_absent_records(p_table_name text, p_key_column text, p_imported_keys text[], p_tenant_id uuid)
returns integer language plpgsql set search_path = public as $$
begin
  if not is_admin() or p_tenant_id is distinct from current_tenant_id() then
    raise exception 'Somente administradores da empresa podem desativar registros.' using errcode = '42501';
  end if;
  perform restore_present_records(p_table_name, p_key_column, p_imported_keys);
  return private.deactivate_absent(
    p_table_name, array[p_key_column], private.keys_as_records(p_key_column, p_imported_keys), true);
end $$;

/* After an import has written these products' stock. Runs with the caller's rights. */
create function note_imported_stock(p_product_ids uuid[]) returns void language sql set search_path = public as $$
  insert into private.estoques_importados
  select id, tenant_id, clock_timestamp() from produtos p
  where id = any (p_product_ids) and exists (select from movimentacoes_estoque where produto_id = p.id)
  order by id
  on conflict (produto_id) do update set em = excluded.em
$$;

create table external_db_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  host text not null,
  port integer not null default 5432,
  database_name text not null,
  username text not null,
  password text not null default '***PENDING***',
  ssl_mode text not null default 'require',
  ativo boolean not null default false,
  schedule_enabled boolean not null default false,
  schedule_frequency text not null default 'daily',
  schedule_time text not null default '06:00',
  schedule_days_of_week integer[] not null default '{1,2,3,4,5}',
  schedule_interval_minutes integer not null default 60,
  schedule_next_run_at timestamptz,
  created_at timestamptz not null default now()
);
call private.allow('external_db_config', reads => 'admins', writes => 'admins');

create table private.external_db_passwords (
  config_id uuid primary key references external_db_config on delete cascade,
  password text not null
);
grant select, insert, update on private.external_db_passwords to service_role;

/* A password that was written into the row goes where none can be read. */
create function private.hide_external_db_password() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into private.external_db_passwords values (new.id, new.password)
  on conflict (config_id) do update set password = excluded.password;
  update external_db_config set password = '***PENDING***' where id = new.id;
  return null;
end $$;
create trigger hide_password after insert or update of password on external_db_config
  for each row when (new.password not in ('***PENDING***', '********')) execute function private.hide_external_db_password();

/* It was typed for one server: another one has to be given its own. */
create function private.forget_external_db_password() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from private.external_db_passwords where config_id = new.id;
  return null;
end $$;
create trigger forget_password after update of host, port on external_db_config
  for each row when ((new.host, new.port) is distinct from (old.host, old.port))
  execute function private.forget_external_db_password();

create function store_external_db_password(p_config_id uuid, p_password text) returns void
language plpgsql security definer set search_path = public as $$
begin
  if not is_admin() or not exists (
    select from external_db_config where id = p_config_id and tenant_id = current_tenant_id()) then
    raise exception 'Somente administradores da empresa podem guardar a senha.' using errcode = '42501';
  end if;
  insert into private.external_db_passwords values (p_config_id, p_password)
  on conflict (config_id) do update set password = excluded.password;
end $$;

/* One connection is in use; choosing another ends the former one in the same moment. */
create function private.use_one_external_db() returns trigger language plpgsql set search_path = public as $$
begin
  update external_db_config set ativo = false where tenant_id = new.tenant_id and id <> new.id and ativo;
  return null;
end $$;
create trigger use_one after insert or update of ativo on external_db_config
  for each row when (new.ativo) execute function private.use_one_external_db();

create view external_db_config_safe with (security_invoker) as
  select id, tenant_id, nome, host, port, database_name, username, '********' as password, ssl_mode, ativo,
    schedule_enabled, schedule_frequency, schedule_time, schedule_days_of_week, schedule_interval_minutes,
    schedule_next_run_at, created_at
  from external_db_config;

create table custom_sqls (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  name text not null,
  sql text not null,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);
call private.allow('custom_sqls', reads => 'admins', writes => 'admins');

create table sync_custom_tables (
  tenant_id uuid not null references tenants on delete cascade,
  table_key text not null,
  table_label text not null,
  created_at timestamptz not null default now(),
  primary key (tenant_id, table_key)
);
call private.allow('sync_custom_tables', reads => 'admins', writes => 'admins');

create table sync_field_mappings (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  table_name text not null,
  source_table text not null,
  field_mappings jsonb not null default '{}',
  lookup_config jsonb default '{}',
  upsert_key text default '',
  dedup_strategy text default 'upsert',
  post_import_sql text,
  soft_delete_enabled boolean default false,
  schedule_enabled boolean default false,
  schedule_frequency text default 'daily',
  schedule_time text default '06:00',
  schedule_days_of_week integer[] default '{1,2,3,4,5}',
  schedule_interval_minutes integer default 60,
  -- Kept by what runs the schedule, unlike those of connections and REST sources.
  schedule_next_run_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, table_name)
);
create trigger touch_updated_at before update on sync_field_mappings
  for each row execute function private.touch_updated_at();
call private.allow('sync_field_mappings', reads => 'admins', writes => 'admins');

create function private.forget_next_run() returns trigger language plpgsql as $$
begin
  new.schedule_next_run_at := null;
  return new;
end $$;
create trigger new_schedule before update on sync_field_mappings for each row
  when ((old.schedule_enabled, old.schedule_frequency, old.schedule_time, old.schedule_days_of_week, old.schedule_interval_minutes)
    is distinct from (new.schedule_enabled, new.schedule_frequency, new.schedule_time, new.schedule_days_of_week, new.schedule_interval_minutes))
  execute function private.forget_next_run();

create table sync_schedule_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null unique references tenants on delete cascade,
  enabled boolean not null default false,
  frequency text not null default 'hourly',
  next_sync_at timestamptz,
  last_sync_at timestamptz
);
call private.allow('sync_schedule_config', reads => 'admins', writes => 'admins');

/* Whoever switches it on without a time means in an hour. */
create function private.plan_hourly_sync() returns trigger language plpgsql as $$
begin
  new.next_sync_at := case when new.enabled then coalesce(new.next_sync_at, now() + interval '1 hour') end;
  return new;
end $$;
create trigger plan_next before insert or update on sync_schedule_config
  for each row execute function private.plan_hourly_sync();

create table api_data_sources (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  url text not null,
  method text not null default 'GET',
  headers jsonb not null default '{}',
  body_template text,
  auth_type text not null default 'none',
  auth_config jsonb not null default '{}',
  response_path text,
  target_table text,
  upsert_key text default 'codigo',
  -- The order of its fields is that of the screen, which only `json` keeps.
  field_mappings json not null default '{}',
  on_missing_lookup text not null default 'warn',
  post_import_sql text,
  soft_delete_enabled boolean not null default false,
  truncate_before_insert boolean not null default false,
  ativo boolean not null default true,
  schedule_enabled boolean not null default false,
  schedule_frequency text not null default 'daily',
  schedule_time text not null default '06:00',
  schedule_days_of_week integer[] not null default '{1,2,3,4,5}',
  schedule_interval_minutes integer not null default 60,
  schedule_next_run_at timestamptz,
  last_sync_at timestamptz,
  last_sync_status text,
  last_sync_records integer,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create trigger touch_updated_at before update on api_data_sources
  for each row execute function private.touch_updated_at();
call private.allow('api_data_sources', reads => 'admins', writes => 'admins');

create table webhook_data_sources (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  description text,
  target_table text,
  field_mappings json not null default '{}',
  upsert_key text default 'codigo',
  post_import_sql text,
  soft_delete_enabled boolean not null default false,
  secret_token text not null default replace(gen_random_uuid()::text || gen_random_uuid()::text, '-', ''),
  ativo boolean not null default true,
  last_received_at timestamptz,
  last_received_status text,
  total_records_received integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create trigger touch_updated_at before update on webhook_data_sources
  for each row execute function private.touch_updated_at();
call private.allow('webhook_data_sources', reads => 'admins', writes => 'admins');

create table webhook_received_logs (
  id uuid primary key default gen_random_uuid(),
  webhook_source_id uuid not null references webhook_data_sources on delete cascade,
  received_at timestamptz not null default now(),
  records_received integer not null default 0,
  records_inserted integer not null default 0,
  records_errors integer not null default 0,
  records_deactivated integer not null default 0,
  ip_address text,
  status text not null,
  error_details jsonb
);
create index on webhook_received_logs (webhook_source_id, received_at desc);
call private.allow('webhook_received_logs', reads => 'parent', writes => 'nobody');

create table sync_queue (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  source_type text not null,
  source_id uuid,
  source_name text not null,
  target_table text,
  priority integer not null default 5,
  status text not null default 'pending',
  error_message text,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  started_at timestamptz,
  finished_at timestamptz
);
create index on sync_queue (tenant_id, created_at desc);
call private.allow('sync_queue', reads => 'admins', writes => 'admins');
alter publication supabase_realtime add table sync_queue;

create table sync_logs (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  source_id uuid,
  source_name text not null,
  source_type text not null,
  target_table text,
  status text not null default 'running',
  started_at timestamptz not null default now(),
  finished_at timestamptz,
  records_inserted integer not null default 0,
  records_updated integer not null default 0,
  records_deactivated integer not null default 0,
  records_errors integer not null default 0,
  records_total integer not null default 0,
  error_details jsonb
);
create index on sync_logs (tenant_id, started_at desc);
call private.allow('sync_logs', reads => 'admins', writes => 'admins');

create table csv_mapping_templates (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  name text not null,
  target_table text not null,
  field_mappings jsonb not null default '[]',
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);
call private.allow('csv_mapping_templates', reads => 'admins', writes => 'admins');

/* The key itself is shown once, on the screen that makes it. */
create table api_keys (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  name text not null,
  key_prefix text not null,
  key_hash text not null,
  permissions text[] not null default '{}',
  rate_limit integer not null default 60,
  is_active boolean not null default true,
  expires_at timestamptz,
  last_used_at timestamptz,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
-- Not unique: a company could otherwise find out another's keys, or block them.
create index on api_keys (key_hash);
call private.allow('api_keys', reads => 'admins', writes => 'admins');

create table api_access_logs (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  api_key_id uuid references api_keys on delete set null,
  endpoint text not null,
  status_code integer not null,
  response_time_ms integer,
  created_at timestamptz not null default now()
);
create index on api_access_logs (tenant_id, created_at desc);
create index on api_access_logs (api_key_id, created_at desc);
call private.allow('api_access_logs', reads => 'admins', writes => 'nobody');
