-- What the platform's operator needs beside the companies themselves.

/*
 * Tries at the master password since `desde`, by the address that they came from. One that has opened the console stays
 * open to its people, however many strangers guess.
 */
create table private.console_tentativas (
  endereco text primary key default '',
  tentativas integer not null,
  desde timestamptz not null default now(),
  aberto_em timestamptz
);

/* Opens one company to the operator for whom it was made, for as long as his console was open to him. */
create table private.passes_empresa (
  hash text primary key,
  user_id uuid not null references auth.users on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  valido_ate timestamptz not null,
  -- Tells under which master password it was made.
  senha text not null default ''
);
/* Customers found by people without a login since `desde`, by the address that they came from. */
create table private.busca_tentativas (
  endereco text primary key,
  tentativas integer not null,
  desde timestamptz not null default now()
);
grant select, insert, update, delete on private.busca_tentativas, private.console_tentativas, private.passes_empresa to service_role;

/* The pass that the request carries opens nothing any more. */
create function leave_entered_company() returns void
language sql volatile security definer set search_path = private, public as $$
  delete from passes_empresa
  where user_id = auth.uid() and hash = private.pass_hash(private.sent_pass())
$$;

/*
 * Takes a company away with all that it has. Its tables refer to each other in every direction, so each is emptied as
 * soon as no other one holds it back. Answers the files that are left, which only the storage itself can delete.
 */
create function private.remove_company(p_tenant_id uuid) returns table (bucket_id text, name text)
language plpgsql security definer set search_path = public as $$
declare
  people uuid[] := array(
    select user_id from (
      select user_id from tenant_members where tenant_id = p_tenant_id
      union select user_id from clientes_usuarios where tenant_id = p_tenant_id) own
    where not private.belongs_elsewhere(user_id, p_tenant_id));
  waiting regclass[] := array(
    select oid from pg_class
    where relnamespace = 'public'::regnamespace and relkind in ('r', 'p') and private.has_column(oid, 'tenant_id'));
  held regclass[];
  tbl regclass;
begin
  loop
    held := '{}';
    foreach tbl in array waiting loop
      begin
        execute format('delete from %s where tenant_id = $1', tbl) using p_tenant_id;
      exception when foreign_key_violation or restrict_violation then
        held := held || tbl;
      end;
    end loop;
    exit when cardinality(held) in (0, cardinality(waiting));
    waiting := held;
  end loop;
  delete from tenants where id = p_tenant_id;
  return query
    select o.bucket_id, o.name from storage.objects o
    where split_part(o.name, '/', 1) = p_tenant_id::text or o.owner = any (people);
end $$;

/*
 * The login of this address that a company had let in and that nobody has any more, so that whoever was removed can be
 * registered again. Never that of a buyer, who keeps his password and his supplier, of an operator inside a company, or
 * one that no company has approved: anybody may have signed up with the address.
 */
create function private.former_login(p_email text) returns uuid
language sql stable security definer set search_path = public as $$
  select u.id from auth.users u join profiles p on p.id = u.id
  where lower(u.email) = lower(p_email) and p.aprovado
    and not exists (select from tenant_members where user_id = u.id)
    and not exists (select from user_roles where user_id = u.id and role = 'cliente')
    and not exists (select from clientes_usuarios where user_id = u.id)
    and not exists (select from solicitacoes_b2b where user_id = u.id)
    and not exists (select from private.passes_empresa where user_id = u.id)
$$;
