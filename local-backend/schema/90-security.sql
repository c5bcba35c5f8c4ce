-- Runs last: every table above gets its rule, and visitors keep only what was meant for them.

call private.secure_tables();

revoke all on all tables in schema public from anon;
revoke all on all sequences in schema public from anon;
revoke execute on all functions in schema public from public, anon;
grant select, insert, update, delete on all tables in schema public to authenticated, service_role;
grant usage on all sequences in schema public to authenticated, service_role;
grant execute on all functions in schema public to authenticated, service_role;
grant select (id, logo_url, nome_fantasia, razao_social) on empresa_configuracoes to anon;
grant select on loja_vitrines, loja_produtos, loja_campanhas, loja_cupons, loja_combos to anon;
grant execute on function preco_com_markup, get_empresa_do_convite to anon;

/*
 * People may type SQL of their own, so in `private` they can call only what row security asks on their behalf, and
 * helpers that have no rights but the caller's. Everything else runs inside procedures that check who is asking.
 */
revoke execute on all routines in schema private from public, anon, authenticated;
grant execute on all routines in schema private to service_role;
grant execute on function private.first_company to anon;
do $$
declare
  routine regprocedure;
begin
  for routine in
    select oid from pg_proc
    where pronamespace = 'private'::regnamespace and prokind = 'f' and prorettype <> 'trigger'::regtype
      and (not prosecdef or oid in (
        select refobjid from pg_depend where classid = 'pg_policy'::regclass and refclassid = 'pg_proc'::regclass))
  loop
    execute format('grant execute on function %s to authenticated', routine);
  end loop;
end $$;
-- The importer says so of the orders that it brings. Of anybody but an administrator it is not believed.
grant execute on function private.mark_facts to authenticated;

/* A view with its owner's rights would let everybody write through it. */
do $$
declare
  name regclass;
begin
  for name in select oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'v' loop
    execute format('revoke insert, update, delete on %s from authenticated', name);
  end loop;
end $$;
