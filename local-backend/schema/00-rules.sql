-- Who may see and write what, for all subjects at once. The functions read tables that later files make.

-- Out of the API's reach: secrets, running numbers, helpers.
create schema private;
grant usage on schema private to authenticated, service_role;

create function private.sent_pass() returns text language sql stable as $$
  select nullif(current_setting('request.headers', true), '')::jsonb ->> 'x-company-pass'
$$;

create function private.pass_hash(pass text) returns text language sql immutable as $$
  select encode(sha256(convert_to(pass, 'utf8')), 'hex')
$$;

/*
 * The company that a platform operator has entered from his console; his requests carry its pass. One that has ended
 * is refused aloud: with no company, or his own, every list would quietly show something else.
 */
create function private.entered_company() returns uuid
language plpgsql stable security definer set search_path = private, public as $$
declare
  pass text := private.sent_pass();
  company uuid;
begin
  if pass is null then
    return null;
  end if;
  select tenant_id into company from passes_empresa
  where hash = private.pass_hash(pass) and user_id = auth.uid() and valido_ate > now();
  if company is null then
    raise exception 'O acesso a esta empresa terminou. Entre nela de novo pelo console.' using errcode = '42501';
  end if;
  return company;
end $$;

/* The company whose rows the caller works with. Nobody who waits for approval or was switched off has one. */
create function current_tenant_id() returns uuid
language plpgsql stable security definer set search_path = public as $$
begin
  if not exists (select from profiles where id = auth.uid() and aprovado and ativo) then
    return null;
  end if;
  return coalesce(
    private.entered_company(),
    (select tenant_id from tenant_members where user_id = auth.uid() and ativo order by created_at, id limit 1),
    (select tenant_id from clientes_usuarios where user_id = auth.uid() and ativo order by created_at, id limit 1));
end $$;

/*
 * The role names no company: it counts only where its holder is one of the people, not a customer, or has entered as
 * the platform's operator.
 */
create function is_admin() returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return exists (select from user_roles where user_id = auth.uid() and role = 'admin')
    and exists (
      select from (
        select private.entered_company() as tenant_id
        union select tenant_id from tenant_members where user_id = auth.uid() and ativo) own
      where tenant_id = current_tenant_id());
end $$;

create function private.leads(p_cargo text) returns boolean language sql immutable as $$
  select p_cargo in ('diretor', 'gerente', 'coordenador')
$$;

/* Leaders decide on prices and settle matters beside the administrators. */
create function is_admin_or_leader() returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return is_admin() or exists (
    select from vendedores
    where user_id = auth.uid() and ativo and tenant_id = current_tenant_id() and private.leads(cargo));
end $$;

/*
 * The company's own people: administrators, salespeople, and members who buy for none of its customers. Who has
 * asked for the customers' portal is a customer too, also when the login was let in before the request. What runs
 * without a login is the company's own work.
 */
create function is_staff() returns boolean
language plpgsql stable security definer set search_path = public as $$
begin
  return private.is_system() or is_admin()
    or exists (select from vendedores where user_id = auth.uid() and ativo and tenant_id = current_tenant_id())
    or exists (select from tenant_members where user_id = auth.uid() and ativo and tenant_id = current_tenant_id())
      and not exists (select from user_roles where user_id = auth.uid() and role = 'cliente')
      and not exists (select from clientes_usuarios where user_id = auth.uid())
      and not exists (select from solicitacoes_b2b where user_id = auth.uid());
end $$;

/* No login behind the call: an edge function with the service key, a scheduler, the sample. */
create function private.is_system() returns boolean language sql stable as $$
  select auth.uid() is null and coalesce(auth.role(), '') not in ('anon', 'authenticated')
$$;

/* The customers a customer's own login stands for; null for the company's people, who see all of them. */
create function my_customer_ids() returns uuid[]
language plpgsql stable security definer set search_path = public as $$
begin
  if is_staff() then
    return null;
  end if;
  return array(
    select cliente_id from clientes_usuarios
    where user_id = auth.uid() and ativo and tenant_id = current_tenant_id());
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
