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
