-- How salespeople and promoters come to their login, and what goes with it.

/*
 * The logins that companies have let in as colleagues. Whoever asked for the customers' portal was let in to buy: his
 * address, which he typed himself, makes him no salesperson.
 */
create view private.colegas as
  select m.tenant_id, m.user_id, lower(p.email) as email
  from tenant_members m join profiles p on p.id = m.user_id
  where m.ativo and p.aprovado
    and not exists (select from user_roles where user_id = m.user_id and role = 'cliente')
    and not exists (select from clientes_usuarios where user_id = m.user_id)
    and not exists (select from solicitacoes_b2b where user_id = m.user_id)
    -- Whoever holds a link that names nobody may type a colleague's address, where no e-mail has to confirm it.
    and not exists (
      select from tenant_invitations i join auth.users u on u.id = i.accepted_by
      where i.accepted_by = m.user_id and i.tenant_id = m.tenant_id and i.email is null and i.role = 'user'
        and to_jsonb(u) ->> 'confirmation_sent_at' is null);

/* Both work with the login of the same e-mail address as soon as the company has one. */
create function private.link_by_email() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  login uuid;
begin
  select user_id into login from private.colegas where tenant_id = new.tenant_id and email = lower(trim(new.email));
  -- A login works for one salesperson only.
  if tg_table_name = 'promotores' or not exists (select from vendedores where user_id = login) then
    new.user_id := login;
  end if;
  return new;
end $$;
create trigger link_by_email before insert or update of email on vendedores
  for each row when (new.user_id is null and new.ativo) execute function private.link_by_email();
create trigger link_by_email before insert or update of email on promotores
  for each row when (new.user_id is null) execute function private.link_by_email();

/* The other way round: the login comes last. Touching the address makes the records look again. */
create function private.link_new_login() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  login uuid := coalesce(to_jsonb(new) ->> 'user_id', to_jsonb(new) ->> 'id');
  own record;
begin
  for own in select * from private.colegas where user_id = login loop
    update vendedores set email = email
    where id = (
      select id from vendedores
      where tenant_id = own.tenant_id and user_id is null and ativo and lower(trim(email)) = own.email
      order by codigo limit 1);
    update promotores set email = email
    where tenant_id = own.tenant_id and user_id is null and lower(trim(email)) = own.email;
  end loop;
  return null;
end $$;
create trigger link_new_login after insert on tenant_members
  for each row when (new.ativo) execute function private.link_new_login();
-- Only on a change: whom the office has unlinked could else link himself again by writing what stands there.
create trigger link_returned_login after update of ativo on tenant_members
  for each row when (new.ativo and old.ativo is not true) execute function private.link_new_login();
create trigger link_new_login after update of aprovado, email on profiles
  for each row when (new.aprovado and (old.aprovado, old.email) is distinct from (new.aprovado, new.email))
  execute function private.link_new_login();

/* Earlier versions of the app give a salesperson without a login one that doesn't exist. */
create function private.keep_real_login() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not exists (select from auth.users where id = new.user_id) then
    new.user_id := null;
  end if;
  return new;
end $$;
create trigger keep_real_login before insert or update of user_id on vendedores
  for each row when (new.user_id is not null) execute function private.keep_real_login();

/*
 * Goals and visits name the login. Those of a salesperson who has none wait under his own id, and go with him to
 * whatever login he gets.
 */
create function private.name_login() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.vendedor_id := coalesce(
    (select user_id from vendedores where id = new.vendedor_id and tenant_id = new.tenant_id), new.vendedor_id);
  return new;
end $$;
create trigger name_login before insert on metas_vendas for each row execute function private.name_login();
create trigger name_login before insert on metas_produtos for each row execute function private.name_login();
create trigger name_login before insert on roteiros_visita for each row execute function private.name_login();

create function private.take_work_along() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  former uuid := coalesce(old.user_id, old.id);
  present uuid := coalesce(new.user_id, new.id);
begin
  update metas_vendas t set vendedor_id = present
  where tenant_id = new.tenant_id and vendedor_id = former and not exists (
    select from metas_vendas where tenant_id = new.tenant_id and vendedor_id = present and (ano, mes) = (t.ano, t.mes));
  update metas_produtos t set vendedor_id = present
  where tenant_id = new.tenant_id and vendedor_id = former and not exists (
    select from metas_produtos
    where tenant_id = new.tenant_id and vendedor_id = present and (produto_id, ano, mes) = (t.produto_id, t.ano, t.mes));
  update roteiros_visita set vendedor_id = present where tenant_id = new.tenant_id and vendedor_id = former;
  return null;
end $$;
-- Of any column: another trigger may have set the login.
create trigger take_work_along after update on vendedores
  for each row when (new.user_id is distinct from old.user_id) execute function private.take_work_along();
