-- Runs last: every table above gets its rule, and visitors keep only what was meant for them.

call private.secure_tables();

revoke all on all tables in schema public from anon;
revoke all on all sequences in schema public from anon;
revoke execute on all functions in schema public from public, anon;
grant select, insert, update, delete on all tables in schema public to authenticated, service_role;
grant usage on all sequences in schema public to authenticated, service_role;
grant execute on all functions in schema public to authenticated, service_role;
grant select (id, logo_url, nome_fantasia, razao_social) on empresa_configuracoes to anon;

/* A view with its owner's rights would let everybody write through it. */
do $$
declare
  name regclass;
begin
  for name in select oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'v' loop
    execute format('revoke insert, update, delete on %s from authenticated', name);
  end loop;
end $$;
