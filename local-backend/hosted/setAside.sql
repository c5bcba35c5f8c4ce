-- What an earlier version left makes room for the new one: rights and routines go, tables wait with their rows.

do $$
declare
  found record;
begin
  if to_regnamespace('anterior') is not null or to_regnamespace('anterior_private') is not null then
    raise exception 'The schema "anterior" still holds what the last change had no place for: look through it, then drop it.';
  end if;
  create schema anterior;

  for found in
    select format('drop view if exists %s cascade', c.oid::regclass) as statement
    from pg_class c where c.relnamespace = 'public'::regnamespace and c.relkind = 'v'
      and not exists (select from pg_depend where objid = c.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  -- With them go the policies, triggers and defaults that call them, those on the project's own tables included.
  for found in
    select format('drop routine if exists %s cascade', p.oid::regprocedure) as statement
    from pg_proc p join pg_namespace n on n.oid = p.pronamespace
    where n.nspname in ('public', 'private') and not exists (select from pg_depend where objid = p.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  for found in
    select schemaname, tablename from pg_publication_tables
    where pubname = 'supabase_realtime' and schemaname = 'public'
  loop
    execute format('alter publication supabase_realtime drop table %I.%I', found.schemaname, found.tablename);
  end loop;
  for found in
    select format('alter table %s set schema anterior', c.oid::regclass) as statement
    from pg_class c where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p')
      and not exists (select from pg_depend where objid = c.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  for found in
    select format('alter type %s set schema anterior', t.oid::regtype) as statement
    from pg_type t where t.typnamespace = 'public'::regnamespace and t.typtype in ('e', 'd')
      and not exists (select from pg_depend where objid = t.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  if to_regnamespace('private') is not null then
    alter schema private rename to anterior_private;
  end if;
end $$;
