-- What an earlier version left makes room for the new one, and waits with its rows in "descarte". Moving takes few locks,
-- of which a small project has few: what is no longer needed is dropped bit by bit once the new version stands.

do $$
declare
  found record;
begin
  if to_regnamespace('anterior') is not null or to_regnamespace('anterior_private') is not null then
    raise exception 'The schema "anterior" still holds what the last change had no place for: look through it, then drop it.';
  end if;
  create schema descarte;

  -- By name: one view may have gone with another before its turn comes.
  for found in
    select format('drop view if exists public.%I cascade', c.relname) as statement
    from pg_class c where c.relnamespace = 'public'::regnamespace and c.relkind = 'v'
      and not exists (select from pg_depend where objid = c.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  -- The project's own tables stay where they are, and would go on calling the old routines. Their triggers are not
  -- ours to drop, but go with what they call.
  for found in
    select distinct format('drop routine %s cascade', f.oid::regprocedure) as statement
    from pg_depend d
    join pg_proc f on d.refclassid = 'pg_proc'::regclass and f.oid = d.refobjid
    left join pg_policy p on d.classid = 'pg_policy'::regclass and p.oid = d.objid
    left join pg_trigger t on d.classid = 'pg_trigger'::regclass and t.oid = d.objid
    join pg_class c on c.oid = coalesce(p.polrelid, t.tgrelid)
    join pg_namespace home on home.oid = c.relnamespace
    join pg_namespace ours on ours.oid = f.pronamespace
    where ours.nspname in ('public', 'private') and home.nspname not in ('public', 'private')
      and not exists (select from pg_depend e where e.objid = f.oid and e.deptype = 'e')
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
    select format('alter routine %s set schema descarte', p.oid::regprocedure) as statement
    from pg_proc p where p.pronamespace = 'public'::regnamespace
      and not exists (select from pg_depend where objid = p.oid and deptype = 'e')
    union all
    select format('alter table %s set schema descarte', c.oid::regclass)
    from pg_class c where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p')
      and not exists (select from pg_depend where objid = c.oid and deptype = 'e')
    union all
    select format('alter type %s set schema descarte', t.oid::regtype)
    from pg_type t where t.typnamespace = 'public'::regnamespace and t.typtype in ('e', 'd')
      and not exists (select from pg_depend where objid = t.oid and deptype = 'e')
  loop
    execute found.statement;
  end loop;
  if to_regnamespace('private') is not null then
    alter schema private rename to descarte_private;
  end if;
end $$;
