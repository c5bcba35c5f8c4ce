-- Orders that go to the ERP by themselves.

/* Before `complete_order`, which takes an order without an origin for a typed one. A backup's may still have to go. */
create function private.call_imported() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.is_system() and private.brings_facts() and current_setting('app.order_backup', true) is distinct from 'on' then
    new.origem := coalesce(new.origem, 'afvm');
  elsif not private.is_system() and not is_admin() then
    new.origem := nullif(new.origem, 'afvm');
  end if;
  return new;
end $$;
create trigger call_imported before insert on pedidos for each row execute function private.call_imported();

/*
 * Prices that nobody has accepted yet must not be invoiced, and what came from the ERP is there already. What was begun
 * is finished, whatever an import has told about its first part, until the ERP has invoiced it: then it takes no more lines.
 */
create function private.can_go_to_erp(o pedidos) returns boolean language sql immutable as $$
  select o.enviado_erp_em is null and (o.envio_erp_desde is not null and coalesce(o.situacao_codigo, 0) not in (272, 273)
      and o.status not in ('cancelled', 'invoiced', 'Faturado', 'shipped', 'delivered', 'completed')
    or o.status in ('pending', 'approved') and (not o.requer_aprovacao_preco or o.aprovado_por is not null)
      and o.origem is distinct from 'afvm' and coalesce(o.numero_pedido_erp, '') = '' and coalesce(o.situacao_codigo, 0) = 0)
$$;
create index on pedidos (tenant_id) where envio_erp_desde is not null;

/* How far an order has got that goes in pieces: its header, then each line. */
create table private.remessas_erp (
  pedido_id uuid primary key references pedidos on delete cascade,
  /* As it was begun. Not jsonb, which would sort the keys. */
  payload json,
  aceitas integer not null default 0,
  /* The piece after those was posted, and the ERP may have it although it never said so. */
  em_duvida boolean not null default false,
  /* The try that is sending it, as its row in the history, and until when that counts as alive. */
  tentativa uuid unique,
  viva_ate timestamptz
);
grant select, insert, update, delete on private.remessas_erp to service_role;

/* Twice as long as an answer is waited for. */
create function private.erp_try_lives_until() returns timestamptz language sql stable as $$
  select now() + interval '2 minutes'
$$;

/* Gives an order to one sender: no row where it can't go, and no try where somebody else is sending it. */
create function private.begin_erp_try(p_pedido_id uuid)
returns table (tentativa uuid, payload json, aceitas integer, em_duvida boolean, comecado boolean)
language plpgsql set search_path = public as $$
#variable_conflict use_column
declare
  was_begun boolean;
begin
  select o.envio_erp_desde is not null into was_begun from pedidos o
  where o.id = p_pedido_id and private.can_go_to_erp(o) for no key update;
  if not found then
    return;
  end if;
  update pedidos set envio_erp_desde = now() where id = p_pedido_id and not was_begun;
  return query
    insert into private.remessas_erp as r (pedido_id, tentativa, viva_ate)
    values (p_pedido_id, gen_random_uuid(), private.erp_try_lives_until())
    on conflict (pedido_id) do update set tentativa = excluded.tentativa, viva_ate = excluded.viva_ate
      where r.tentativa is null or r.viva_ate < now()
    returning r.tentativa, r.payload, r.aceitas, r.em_duvida, was_begun;
  if not found then
    return next;
  end if;
end $$;

/* Order and history change in one step: whenever the server stops, they tell the same. */
create function private.end_erp_try(
  p_pedido_id uuid, p_try uuid, p_error text, p_http_status integer, p_response text,
  p_status_after text, p_is_in_doubt boolean, p_stays_begun boolean) returns void
language plpgsql set search_path = public as $$
begin
  update erp_export_log set success = p_error is null, error = p_error, http_status = p_http_status,
    response_body = p_response
  where id = p_try;
  perform from pedidos where id = p_pedido_id for no key update;
  update private.remessas_erp set tentativa = null, viva_ate = null, em_duvida = p_is_in_doubt where tentativa = p_try;
  if not found then
    return;
  elsif p_error is null then
    delete from private.remessas_erp where pedido_id = p_pedido_id;
    update pedidos set enviado_erp_em = now(),
      status = case when status in ('pending', 'approved') then p_status_after else status end
    where id = p_pedido_id;
  end if;
  update pedidos set envio_erp_desde = null where id = p_pedido_id and (p_error is null or not p_stays_begun);
end $$;

/*
 * What the ERP holds, whole or in part, must not become another order here. Only the administration cancels it: somebody
 * has to do the same in the ERP.
 */
create function private.guard_erp_order() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  is_edit boolean := tg_argv[0] = 'edit';
begin
  if private.brings_facts() or not is_edit and (
    (old.status, new.status) = ('pending', 'approved') or new.status = 'cancelled' and is_admin())
  then
    return new;
  elsif old.envio_erp_desde is not null then
    raise exception 'Este pedido já começou a ser enviado ao ERP e não pode mais ser alterado. Só um administrador pode cancelá-lo.'
      using errcode = '23514';
  elsif not is_admin() and (is_edit or new.status in ('draft', 'rascunho', 'pending_approval', 'cancelled')) then
    raise exception 'Este pedido já foi enviado ao ERP e não pode mais ser alterado.' using errcode = '23514';
  end if;
  return new;
end $$;
-- Whether they change or not: a save that changes only lines writes these columns, too.
create trigger hold_erp_terms before update of cliente_id, condicao_pagamento_id, forma_pagamento_id, tabela_preco_id,
  filial_id, operacao_id, ordem_compra, observacoes, data_entrega on pedidos for each row
  when (coalesce(old.envio_erp_desde, old.enviado_erp_em) is not null) execute function private.guard_erp_order('edit');
create trigger hold_erp_status before update of status on pedidos for each row
  when (coalesce(old.envio_erp_desde, old.enviado_erp_em) is not null and old.status <> new.status)
  execute function private.guard_erp_order('step');

/* Only the sender knows how far it is: neither a person nor a backup of another day. */
create function private.keep_erp_mark() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.is_system() then
    new.envio_erp_desde := old.envio_erp_desde;
  end if;
  return new;
end $$;
create trigger keep_erp_mark before insert or update of envio_erp_desde on pedidos for each row
  execute function private.keep_erp_mark();

/* What each company that sends by itself has done last; one that has just begun waits for its next time of day. */
create table private.envios_erp (
  tenant_id uuid primary key references tenants on delete cascade,
  ultimo timestamptz not null default now(),
  avisado_em date
);
grant select, insert, update, delete on private.envios_erp to service_role;

/*
 * The companies whose time has come, with the orders that are old enough. Without times of day it always has. Of two
 * processes one gets a time of day; an order that both see is sent by the first to take it. What has failed is tried
 * again an hour later. What a stop broke off goes on at any time, also where it was sent by hand.
 */
create function private.begin_erp_exports(p_under_way uuid[]) returns table (tenant_id uuid, pedidos uuid[])
language plpgsql set search_path = public as $$
#variable_conflict use_column
begin
  delete from private.envios_erp e
  where not exists (select from empresa_configuracoes c where c.tenant_id = e.tenant_id and c.erp_envio_automatico);
  insert into private.envios_erp (tenant_id)
  select c.tenant_id from empresa_configuracoes c where c.erp_envio_automatico
    and not exists (select from private.envios_erp e where e.tenant_id = c.tenant_id)
  on conflict do nothing;
  return query
    with settings as (
      select c.tenant_id, coalesce(c.erp_envio_intervalo_min, 0) * interval '1 minute' as delay,
        case jsonb_typeof(c.erp_envio_horarios) when 'array' then c.erp_envio_horarios else '[]' end as times
      from empresa_configuracoes c join tenants t on t.id = c.tenant_id
      where c.erp_envio_automatico and t.ativo and c.tenant_id <> all (p_under_way)
    ), moved as (
      update private.envios_erp e set ultimo = now() from settings s
      where s.tenant_id = e.tenant_id and exists (
        select from jsonb_array_elements_text(s.times) at_time, generate_series(0, 1) days_ago
        where case when at_time ~ '^([01]\d|2[0-3]):[0-5]\d$' then
          ((now() at time zone 'America/Sao_Paulo')::date - days_ago + at_time::time) at time zone 'America/Sao_Paulo'
            between e.ultimo and now() end)
      returning e.tenant_id
    ), broken_off as (
      update private.remessas_erp r set tentativa = null, viva_ate = null
      from pedidos o join tenants t on t.id = o.tenant_id
      where o.id = r.pedido_id and r.viva_ate < now() and private.can_go_to_erp(o)
        and t.ativo and t.id <> all (p_under_way)
      returning o.tenant_id, o.id, o.created_at
    ), due as (
      select o.tenant_id, o.id, o.created_at
      from settings s join pedidos o on o.tenant_id = s.tenant_id
      left join tabelas_preco l on l.id = o.tabela_preco_id
      where (s.times = '[]' or s.tenant_id in (select tenant_id from moved))
        and private.can_go_to_erp(o) and greatest(o.created_at, o.data_pedido) <= now() - s.delay
        and l.codigo is distinct from '0' and not exists (
          select from erp_export_log f
          where f.tenant_id = o.tenant_id and not f.success and f.executed_at > now() - interval '1 hour'
            and coalesce(f.pedido_numero, o.numero) = o.numero)
    )
    select tenant_id, array_agg(id order by created_at, id) from (table due union table broken_off) o group by 1;
end $$;

/* Once a day is enough: the history has the rest. */
create function private.tell_erp_failure(p_tenant_id uuid, p_number integer, p_reason text) returns void
language sql set search_path = public as $$
  with told as (
    update private.envios_erp set avisado_em = current_date
    where tenant_id = p_tenant_id and avisado_em is distinct from current_date returning tenant_id)
  insert into notificacoes (tenant_id, usuario_id, titulo, mensagem, tipo)
  select m.tenant_id, m.user_id, case p_number when 1 then '1 pedido não chegou ao ERP'
    else format('%s pedidos não chegaram ao ERP', p_number) end,
    p_reason || '. Veja o histórico em Exportação ERP.', 'erp'
  from told join tenant_members m using (tenant_id)
  where m.ativo and exists (select from user_roles r where r.user_id = m.user_id and r.role = 'admin')
$$;
