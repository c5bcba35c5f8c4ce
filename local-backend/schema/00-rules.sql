-- Who may see and write what, for all subjects at once. The functions read tables that later files make.

-- Out of the API's reach: secrets, running numbers, helpers.
create schema private;
grant usage on schema private to authenticated, service_role;

/* The company whose rows the caller works with. Nobody who waits for approval or was switched off has one. */
create function current_tenant_id() returns uuid
language plpgsql stable security definer set search_path = public as $$
begin
  if not exists (select from profiles where id = auth.uid() and aprovado and ativo) then
    return null;
  end if;
  return coalesce(
    (select tenant_id from tenant_members where user_id = auth.uid() and ativo order by created_at, id limit 1),
    (select tenant_id from clientes_usuarios where user_id = auth.uid() and ativo order by created_at, id limit 1));
end $$;

/* The role names no company: it counts only where its holder is one of the people, not a customer. */
create function is_admin() returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return exists (select from user_roles where user_id = auth.uid() and role = 'admin')
    and exists (
      select from tenant_members where user_id = auth.uid() and ativo and tenant_id = current_tenant_id());
end $$;

/* Leaders decide on prices and settle matters beside the administrators. */
create function is_admin_or_leader() returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return is_admin() or exists (
    select from vendedores
    where user_id = auth.uid() and ativo and tenant_id = current_tenant_id()
      and cargo in ('diretor', 'gerente', 'coordenador'));
end $$;

/* No login behind the call: an edge function with the service key, a scheduler, the sample. */
create function private.is_system() returns boolean language sql stable as $$
  select auth.uid() is null and coalesce(auth.role(), '') not in ('anon', 'authenticated')
$$;

/*
 * The customers a customer's own login stands for; null for the company's people, who see all of them. Who has
 * asked for the customers' portal is a customer too, also when the login was let in before the request.
 */
create function my_customer_ids() returns uuid[]
language plpgsql stable security definer set search_path = public as $$
begin
  if not (
      exists (select from user_roles where user_id = auth.uid() and role = 'cliente')
      or exists (select from solicitacoes_b2b where user_id = auth.uid()))
    or is_admin()
    or exists (select from vendedores where user_id = auth.uid() and ativo and tenant_id = current_tenant_id())
  then
    return null;
  end if;
  return array(select cliente_id from clientes_usuarios where user_id = auth.uid() and ativo);
end $$;

/* Everybody whom the people of the caller's company deal with, also those who still wait for approval. */
create function private.tenant_user_ids() returns setof uuid
language plpgsql stable security definer set search_path = public as $$
declare
  own_tenant uuid := current_tenant_id();
begin
  return query
    select user_id from tenant_members where tenant_id = own_tenant
    union select user_id from clientes_usuarios where tenant_id = own_tenant
    union select user_id from solicitacoes_b2b where tenant_id = own_tenant;
end $$;

/* One login may serve several companies: none of them may then decide what it opens in the others. */
create function private.belongs_elsewhere(p_user_id uuid, p_tenant_id uuid) returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return exists (select from tenant_members where user_id = p_user_id and ativo and tenant_id <> p_tenant_id)
    or exists (select from clientes_usuarios where user_id = p_user_id and ativo and tenant_id <> p_tenant_id);
end $$;

/* The next number of a series within one company; waits for a parallel one, so none is given twice. */
create table private.numeradores (
  tenant_id uuid,
  serie text,
  ultimo bigint not null,
  primary key (tenant_id, serie)
);
create function private.next_number(p_tenant_id uuid, p_serie text) returns bigint
language sql security definer set search_path = private as $$
  insert into numeradores as n values (p_tenant_id, p_serie, 1)
  on conflict (tenant_id, serie) do update set ultimo = n.ultimo + 1
  returning ultimo
$$;

create function private.touch_updated_at() returns trigger language plpgsql as $$
begin
  new.updated_at := now();
  return new;
end $$;

create procedure private.restrict_writes(condition text, variadic tables text[]) language plpgsql as $$
declare
  name text;
begin
  foreach name in array tables loop
    execute format(
      'create policy writers_insert on %1$I as restrictive for insert to authenticated with check (%2$s);
       create policy writers_update on %1$I as restrictive for update to authenticated using (%2$s);
       create policy writers_delete on %1$I as restrictive for delete to authenticated using (%2$s);',
      name, condition);
  end loop;
end $$;
/* For tables that only the administration writes. */
create procedure private.only_admins_write(variadic tables text[]) language plpgsql as $$
begin
  call private.restrict_writes('(select is_admin())', variadic tables);
end $$;
/* For tables that all the company's people write, but not the customers with a login. */
create procedure private.only_staff_writes(variadic tables text[]) language plpgsql as $$
begin
  call private.restrict_writes('(select my_customer_ids()) is null', variadic tables);
end $$;

/*
 * The one rule for all tables: rows with a `tenant_id` belong to that company, which is also its default;
 * rows without one belong to the row that they vanish with. A subject that needs other rights creates its
 * own (permissive) policy beside the table, which is then left alone; narrower rights are restrictive ones.
 */
create procedure private.secure_tables() language plpgsql as $$
declare
  tbl record;
  parent record;
  rule text;
begin
  for tbl in
    select c.oid, c.relname as name,
      exists (select from pg_attribute where attrelid = c.oid and attname = 'tenant_id') as has_tenant,
      exists (select from pg_attribute where attrelid = c.oid and attname = 'cliente_id') as has_customer,
      exists (select from pg_policy where polrelid = c.oid and polpermissive) as has_rule,
      exists (select from pg_policy where polrelid = c.oid and polname = 'customers') as has_customer_rule
    from pg_class c
    where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p')
    order by c.relname
  loop
    execute format('alter table %I enable row level security', tbl.name);
    if tbl.has_tenant then
      execute format('alter table %I alter tenant_id set default current_tenant_id()', tbl.name);
    end if;
    if tbl.has_customer and not tbl.has_customer_rule then
      execute format(
        'create policy customers on %I as restrictive to authenticated
         using ((select my_customer_ids()) is null or cliente_id = any ((select my_customer_ids())::uuid[]))',
        tbl.name);
    end if;
    continue when tbl.has_rule;

    if tbl.has_tenant then
      rule := 'tenant_id = (select current_tenant_id())';
    else
      select a.attname as column_name, f.confrelid::regclass as table_name into parent
      from pg_constraint f
      join pg_attribute a on a.attrelid = f.conrelid and a.attnum = f.conkey[1]
      where f.conrelid = tbl.oid and f.contype = 'f' and f.confdeltype = 'c' and a.attnotnull;
      if not found then
        raise exception 'Table % has neither tenant_id nor a row that it vanishes with: give it a policy', tbl.name;
      end if;
      rule := format('%I in (select id from %s)', parent.column_name, parent.table_name);
    end if;
    execute format('create policy company on %I to authenticated using (%s) with check (%s)', tbl.name, rule, rule);
  end loop;
end $$;
