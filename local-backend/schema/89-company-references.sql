/*
 * A foreign key knows rows, not companies: a price that names another company's product would block that company's
 * own. So every table checks that what its rows refer to is of their company, and no key that people type is shared
 * between companies. What belongs to no company is everybody's. Once a statement, since imports write thousands of rows.
 */

/* The company of a row as an expression; null for tables that belong to none, such as logins. */
create function private.company_of(p_table regclass, p_row text) returns text language plpgsql stable as $$
declare
  parent record;
begin
  if private.has_column(p_table, 'tenant_id') then
    return p_row || '.tenant_id';
  elsif not exists (select from private.table_rights where name = p_table::text) then
    return null;
  end if;
  parent := private.parent_of(p_table);
  return format('(select %s from %s %s where %3$s.id = %s.%I)',
    private.company_of(parent.table_name, p_row || '_p'), parent.table_name, p_row || '_p', p_row, parent.column_name);
end $$;

/* A company may have several CRMs, each with members of its own. Null for tables that are no CRM's. */
create function private.crm_of(p_table regclass, p_row text) returns text language plpgsql stable as $$
declare
  parent record;
begin
  if private.refers_to(p_table, 'company_id', 'crm_companies') then
    return p_row || '.company_id';
  elsif p_table::text not like 'crm\_%' or private.has_column(p_table, 'tenant_id') then
    return null;
  end if;
  parent := private.parent_of(p_table);
  return format('(select %s from %s %s where %3$s.id = %s.%I)',
    private.crm_of(parent.table_name, p_row || '_p'), parent.table_name, p_row || '_p', p_row, parent.column_name);
end $$;

create procedure private.hold_references(p_table regclass) language plpgsql as $$
declare
  reference record;
  checks text := '';
  own text := private.company_of(p_table, 'w');
  own_crm text := private.crm_of(p_table, 'w');
begin
  for reference in
    select a.attname as column_name, f.confrelid::regclass as target, private.company_of(f.confrelid, 't') as company,
      private.crm_of(f.confrelid, 't') as crm
    from pg_constraint f join pg_attribute a on a.attrelid = f.conrelid and a.attnum = f.conkey[1]
    where f.conrelid = p_table and f.contype = 'f' and f.confrelid::regclass::text not like 'auth.%'
      and f.confrelid <> 'public.tenants'::regclass and own is not null
    order by a.attnum
  loop
    continue when reference.company is null or own like '%w.' || reference.column_name || ')';
    checks := checks || format(
      $check$
      if exists (select from written w join %1$s t on t.id = w.%2$I where coalesce(%3$s, %4$s) is distinct from %4$s%7$s) then
        raise exception 'O registro indicado em %5$s.%6$s não pertence à sua empresa.' using errcode = '23503';
      end if;$check$,
      reference.target, reference.column_name, reference.company, own, p_table, reference.column_name,
      ' or ' || reference.crm || ' is distinct from ' || own_crm);
  end loop;
  if checks <> '' then
    execute format(
      $function$create or replace function private.%1$I() returns trigger
      language plpgsql security definer set search_path = public as $body$
      begin %2$s
        return null;
      end $body$;
      create or replace trigger company_on_insert after insert on %3$s referencing new table as written
        for each statement execute function private.%1$I();
      create or replace trigger company_on_update after update on %3$s referencing new table as written
        for each statement execute function private.%1$I();$function$,
      'hold_' || p_table, checks, p_table);
  end if;
end $$;

/* Ids and what the database makes up itself are unique everywhere; a code that people type is so in its company. */
create procedure private.refuse_shared_key(p_table regclass) language plpgsql as $$
declare
  shared text;
begin
  select i.indexrelid::regclass into shared from pg_index i
  where i.indrelid = p_table and i.indisunique and private.company_of(p_table, 'w') is not null
    and not exists (
      select from pg_attribute a where a.attrelid = p_table and a.attnum = any (i.indkey::int2[])
        and (a.atttypid = 'uuid'::regtype or a.atthasdef or a.attidentity <> ''))
  limit 1;
  if shared is not null then
    raise exception 'The key % of table % would be shared by all companies: add tenant_id to it', shared, p_table;
  end if;
end $$;

/*
 * "NaN" and "infinity" are numbers and dates for the database, and pass every comparison that a rule makes: one of
 * them in a quantity is a stock that no later movement mends. No company counts beyond a quadrillion either.
 */
create procedure private.require_finite(p_table regclass) language plpgsql as $$
declare
  checks text;
begin
  select string_agg(
    format(case when a.atttypid in ('numeric'::regtype, 'real'::regtype, 'double precision'::regtype)
      then 'abs(%I) < 1e15' else 'isfinite(%I)' end, a.attname), ' and ' order by a.attnum)
  into checks
  from pg_attribute a
  where a.attrelid = p_table and a.attnum > 0 and not a.attisdropped and a.attgenerated = ''
    and a.atttypid in (
      'numeric'::regtype, 'real'::regtype, 'double precision'::regtype, 'date'::regtype, 'timestamp'::regtype,
      'timestamptz'::regtype);
  if checks is not null then
    execute format('alter table %s drop constraint if exists finite_values', p_table);
    execute format('alter table %s add constraint finite_values check (%s)', p_table, checks);
  end if;
end $$;

create procedure private.hold_company(p_table regclass) language plpgsql as $$
begin
  call private.require_finite(p_table);
  call private.refuse_shared_key(p_table);
  call private.hold_references(p_table);
end $$;

do $$
declare
  tbl regclass;
begin
  for tbl in
    select oid::regclass from pg_class
    where relnamespace = 'public'::regnamespace and relkind = 'r' order by relname
  loop
    call private.hold_company(tbl);
  end loop;
end $$;
