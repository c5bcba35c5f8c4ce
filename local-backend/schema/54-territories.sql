-- Who serves whom: requests to move a customer, and moves in batches.

create table rezoneamentos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid not null references clientes,
  vendedor_origem_id uuid references vendedores,
  vendedor_destino_id uuid references vendedores,
  motivo text,
  status text not null default 'pendente',
  criado_por uuid default auth.uid(),
  aprovado_por uuid,
  aprovado_em timestamptz,
  created_at timestamptz not null default now()
);
create index on rezoneamentos (tenant_id, created_at desc);

call private.allow('rezoneamentos', reads => 'staff', writes => 'admins', inserts => 'staff', deletes => 'nobody');
create policy ask_in_the_own_name on rezoneamentos as restrictive for insert to authenticated
  with check (criado_por = (select auth.uid()) and status = 'pendente');

/* Handing a customer on is for requests and batches, which keep the record and the portfolio links in step. */
create function private.guard_responsible() returns trigger language plpgsql as $$
begin
  if not is_admin() and (old.vendedor_id is not null or new.vendedor_id not in (select private.my_team())) then
    raise exception 'Para mudar um cliente de vendedor, abra uma solicitação de rezoneamento.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_responsible before update of vendedor_id on clientes for each row
  when (current_user = 'authenticated' and old.vendedor_id is distinct from new.vendedor_id)
  execute function private.guard_responsible();

/*
 * The office's orders go to the salesperson in the customer's record. Once others serve him, it names the first of them.
 * At the end of the transaction, since an import writes his links one after the other.
 */
create function private.follow_links() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  serving uuid[] := array(
    select vendedor_id from clientes_vendedores where cliente_id = new.cliente_id and ativo order by data_vinculo, id);
begin
  update clientes set vendedor_id = serving[1]
  where id = new.cliente_id and serving <> '{}' and vendedor_id <> all (serving);
  return null;
end $$;
create constraint trigger follow_links after insert or update on clientes_vendedores deferrable initially deferred
  for each row execute function private.follow_links();

/*
 * Each entry is `{cliente_id, vendedor_id, vinculos}`. The salesperson in the customer's record and the portfolio
 * links change together or not at all; `vinculos` are all who serve the customer from now on.
 */
create function private.move_customers(p_destinos jsonb) returns integer
language plpgsql security definer set search_path = public as $$
declare
  ids uuid[];
  moved integer;
begin
  select array_agg(distinct (d ->> 'cliente_id')::uuid) into ids from jsonb_array_elements(p_destinos) d;
  -- One at a time for each customer: two links of the same moment would leave him with both salespeople.
  perform from clientes where id = any (ids) and tenant_id = current_tenant_id() order by id for update;
  get diagnostics moved = row_count;
  if moved <> coalesce(cardinality(ids), 0) then
    raise exception 'Um dos clientes não existe mais.' using errcode = 'P0002';
  end if;
  update clientes c set vendedor_id = d.vendedor_id
  from jsonb_to_recordset(p_destinos) d(cliente_id uuid, vendedor_id uuid) where c.id = d.cliente_id;
  update clientes_vendedores set ativo = false where cliente_id = any (ids) and ativo;
  insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id)
  select distinct current_tenant_id(), d.cliente_id, link
  from jsonb_to_recordset(p_destinos) d(cliente_id uuid, vinculos uuid[]), unnest(d.vinculos) link;
  return moved;
end $$;

/* Administrators move everybody; a leader moves customers between people of his team. */
create function transferir_clientes(p_destinos jsonb) returns integer
language plpgsql security definer set search_path = public as $$
declare
  team uuid[];
begin
  if not is_admin() then
    select array_agg(id) into team from private.my_team() id;
    if not is_admin_or_leader() or exists (
      select from jsonb_to_recordset(p_destinos) d(cliente_id uuid, vendedor_id uuid, vinculos uuid[])
      left join clientes c on c.id = d.cliente_id
      where d.vendedor_id <> all (team) or c.vendedor_id <> all (team) or not d.vinculos <@ team
        or exists (
          select from clientes_vendedores l
          where l.cliente_id = d.cliente_id and l.ativo and l.vendedor_id <> all (team)))
    then
      raise exception 'Você só pode transferir clientes entre vendedores da sua equipe.' using errcode = '42501';
    end if;
  end if;
  return private.move_customers(p_destinos);
end $$;

create function aprovar_rezoneamento(p_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  request rezoneamentos;
begin
  if not is_admin() then
    raise exception 'Somente administradores aprovam rezoneamentos.' using errcode = '42501';
  end if;
  update rezoneamentos set status = 'aprovado', aprovado_por = auth.uid(), aprovado_em = now()
  where id = p_id and tenant_id = current_tenant_id() and status = 'pendente' returning * into request;
  if not found then
    raise exception 'Esta solicitação já foi decidida.' using errcode = 'P0002';
  elsif request.vendedor_destino_id is not null then
    perform private.move_customers(jsonb_build_array(jsonb_build_object(
      'cliente_id', request.cliente_id, 'vendedor_id', request.vendedor_destino_id,
      'vinculos', jsonb_build_array(request.vendedor_destino_id))));
  end if;
end $$;
