-- The words in which each table says who reads and who writes it. 90-security.sql makes them row security.

create table private.table_rights (
  name text primary key,
  reads text not null,
  inserts text not null,
  updates text not null,
  deletes text not null,
  parent text
);

/*
 * Stands beside each table: `call private.allow('visitas', reads => 'staff', writes => 'team')`. Whoever is not
 * named may not. `inserts`, `updates` and `deletes` differ from `writes` where they are given. `parent` names the
 * column of the row that a child belongs to, where several could be it. docs/local-backend.md lists the words.
 */
create procedure private.allow(
  tables text, reads text, writes text, inserts text default null, updates text default null,
  deletes text default null, parent text default null
) language sql as $$
  insert into private.table_rights
  select name, reads, coalesce(inserts, writes), coalesce(updates, writes), coalesce(deletes, writes), parent
  from regexp_split_to_table(tables, '\s*,\s*') name
  on conflict (name) do update set
    (reads, inserts, updates, deletes, parent)
      = (excluded.reads, excluded.inserts, excluded.updates, excluded.deletes, excluded.parent)
$$;

/* The caller as a salesperson and, where he leads, everybody below him. */
create function private.my_team() returns setof uuid
language plpgsql stable security definer set search_path = public as $$
declare
  me record;
begin
  select * into me from vendedores where user_id = auth.uid() and ativo and tenant_id = (select current_tenant_id());
  if found then
    return next me.id;
    if private.leads(me.cargo) then
      return query select get_subordinados_todos(me.id);
    end if;
  end if;
end $$;

/* What names these people by their login. Whoever of the company sells nothing still is himself. */
create function private.my_team_logins() returns setof uuid
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select auth.uid() where is_staff()
    union select coalesce(user_id, id) from vendedores where id in (select private.my_team());
end $$;

/* The customers whom that team serves. The salesperson in the record counts until somebody is linked. */
create function private.my_portfolio() returns setof uuid
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select cliente_id from clientes_vendedores where ativo and vendedor_id in (select private.my_team())
    union all
    select id from clientes
    where vendedor_id in (select private.my_team())
      and not exists (select from clientes_vendedores where cliente_id = clientes.id and ativo);
end $$;

/* The CRM has members and roles of its own; the company's administrators appoint them. */
create function private.my_crm_companies(variadic roles text[]) returns setof uuid
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select id from crm_companies
    where tenant_id = (select current_tenant_id()) and is_staff() and (is_admin() or exists (
      select from crm_company_members where company_id = crm_companies.id and user_id = auth.uid() and role = any (roles)));
end $$;

/* The row that a child vanishes with. A child of two must say whose rights it has. */
create function private.parent_of(p_table regclass, out column_name text, out table_name regclass)
language plpgsql stable as $$
declare
  given text := (select parent from private.table_rights where name = p_table::text);
  candidates text;
begin
  select min(a.attname), min(f.confrelid::oid)::regclass, string_agg(a.attname, ', ' order by a.attname)
  into column_name, table_name, candidates
  from pg_constraint f join pg_attribute a on a.attrelid = f.conrelid and a.attnum = f.conkey[1]
  where f.conrelid = p_table and f.contype = 'f' and f.confrelid <> 'public.tenants'::regclass
    and f.confrelid::regclass::text not like 'auth.%'
    and (a.attname = given or given is null and f.confdeltype = 'c' and a.attnotnull);
  if column_name is null then
    raise exception 'Table % has no row that it belongs to: give it tenant_id, or name the column with parent =>', p_table;
  elsif candidates like '%,%' then
    raise exception 'Table % could follow each of %: name one with parent =>', p_table, candidates;
  end if;
end $$;

create function private.has_column(p_table regclass, p_column text) returns boolean language sql stable as $$
  select exists (select from pg_attribute where attrelid = p_table and attname = p_column and not attisdropped)
$$;

create function private.refers_to(p_table regclass, p_column text, p_target regclass) returns boolean
language sql stable as $$
  select exists (
    select from pg_constraint f join pg_attribute a on a.attrelid = f.conrelid and a.attnum = f.conkey[1]
    where f.conrelid = p_table and f.contype = 'f' and f.confrelid = p_target and a.attname = p_column)
$$;

/* Whom a column names: a salesperson's or promoter's record where it refers to one, a login everywhere else. */
create function private.names_salesperson(p_table regclass, p_column text) returns boolean
language plpgsql stable as $$
begin
  return p_table = 'public.vendedores'::regclass and p_column = 'id'
    or private.refers_to(p_table, p_column, 'public.vendedores');
end $$;

/* One word, such as `staff`, `own:usuario_id` or `customers if visivel_b2b`, as a condition on the table's rows. */
create function private.condition_of(p_table regclass, p_verb text, p_word text) returns text
language plpgsql stable as $$
declare
  parts text[] := regexp_match(trim(p_word), '^(\w+)(?::(\w+))?(?: if (\w+))?$');
  word text := parts[1];
  named text := parts[2];
  parent record;
  condition text;
begin
  if word in ('own', 'team') and named is null then
    select string_agg(name, ', ') into named from unnest('{vendedor_id,user_id,usuario_id}'::text[]) name
    where private.has_column(p_table, name);
    if named is null or named like '%,%' then
      raise exception 'Table %: say whose rows they are, as in %:vendedor_id', p_table, word;
    end if;
  elsif word in ('portfolio', 'customer') then
    named := coalesce(named, case p_table when 'public.clientes'::regclass then 'id' else 'cliente_id' end);
  elsif word like 'crm%' then
    named := coalesce(named, case p_table when 'public.crm_companies'::regclass then 'id' else 'company_id' end);
  end if;
  if named is not null and not private.has_column(p_table, named) then
    raise exception 'Table % has no column %, which its rights speak of', p_table, named;
  end if;

  condition := case word
    when 'nobody' then 'false'
    when 'admins' then '(select is_admin())'
    when 'leaders' then '(select is_admin_or_leader())'
    when 'staff' then '(select is_staff())'
    when 'customers' then '(select my_customer_ids()) is not null'
    when 'customer' then format('%I = any ((select my_customer_ids())::uuid[])', named)
    when 'own' then case when private.names_salesperson(p_table, named)
      then format('%I = (select id from vendedores where user_id = (select auth.uid()))', named)
      else format('%I = (select auth.uid())', named) end
    when 'team' then format('((select is_admin()) or %I in (select private.%s()))', named,
      case when private.names_salesperson(p_table, named) then 'my_team'
        when private.refers_to(p_table, named, 'public.promotores') then 'my_team_promoters'
        else 'my_team_logins' end)
    when 'portfolio' then format('((select is_admin()) or %I in (select private.my_portfolio()))', named)
    when 'crm' then format(
      $c$%I in (select private.my_crm_companies('owner', 'admin', 'supervisor', 'attendant'))$c$, named)
    when 'crm_supervisors' then format(
      $c$%I in (select private.my_crm_companies('owner', 'admin', 'supervisor'))$c$, named)
    when 'crm_admins' then format($c$%I in (select private.my_crm_companies('owner', 'admin'))$c$, named)
    when 'parent' then null
  end;
  if word = 'parent' then
    parent := private.parent_of(p_table);
    -- Reading goes by the parent's own row security; writing a child is changing its parent.
    -- Looked up for each row: a set of all parents would cost more than most reads of children.
    condition := format('exists (select from %1$s where %1$s.id = %2$s.%3$I%4$s)',
      parent.table_name, p_table, parent.column_name,
      case when p_verb <> 'reads' then format(' and (%s)', private.rows_for(parent.table_name, 'updates')) else '' end);
  elsif condition is null then
    raise exception 'Table %: the rights know no word "%"', p_table, p_word;
  end if;
  return condition || case when parts[3] is null then '' else format(' and %I', parts[3]) end;
end $$;

/* Which rows of a table the caller may read, insert, update or delete. */
create function private.rows_for(p_table regclass, p_verb text) returns text language plpgsql stable as $$
declare
  words text := (select to_jsonb(r) ->> p_verb from private.table_rights r where name = p_table::text);
  allowed text;
begin
  select string_agg(private.condition_of(p_table, p_verb, word), ' or ' order by position) into allowed
  from unnest(string_to_array(words, ',')) with ordinality given (word, position);
  if allowed is null then
    raise exception 'Table % does not say who reads and who writes it: call private.allow(''%'', reads => …, writes => …) beside it',
      p_table, p_table;
  elsif private.has_column(p_table, 'tenant_id') then
    return format('tenant_id = (select current_tenant_id()) and (%s)', allowed);
  end if;
  return format('%s and (%s)', private.condition_of(p_table, 'reads', 'parent'), allowed);
end $$;

/* A table with permissive policies of its own has said who may what; narrower rights are restrictive ones. */
create procedure private.secure_tables() language plpgsql as $$
declare
  tbl regclass;
  stale text;
begin
  for tbl in
    select oid::regclass from pg_class
    where relnamespace = 'public'::regnamespace and relkind in ('r', 'p') order by relname
  loop
    execute format('alter table %s enable row level security', tbl);
    if private.has_column(tbl, 'tenant_id') then
      execute format('alter table %s alter tenant_id set default current_tenant_id()', tbl);
    end if;
    for stale in select polname from pg_policy where polrelid = tbl and polname like 'allowed %' loop
      execute format('drop policy %I on %s', stale, tbl);
    end loop;
    continue when exists (select from pg_policy where polrelid = tbl and polpermissive)
      and not exists (select from private.table_rights where name = tbl::text);
    execute format(
      'create policy "allowed reads" on %1$s for select to authenticated using (%2$s);
       create policy "allowed inserts" on %1$s for insert to authenticated with check (%3$s);
       create policy "allowed updates" on %1$s for update to authenticated using (%4$s);
       create policy "allowed deletes" on %1$s for delete to authenticated using (%5$s);',
      tbl, private.rows_for(tbl, 'reads'), private.rows_for(tbl, 'inserts'), private.rows_for(tbl, 'updates'),
      private.rows_for(tbl, 'deletes'));
  end loop;
end $$;
