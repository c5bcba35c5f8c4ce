-- Orders that go to the ERP by themselves.

/* Before `complete_order`, which takes an order without an origin for a typed one. */
create function private.call_imported() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.is_system() and private.brings_facts() then
    new.origem := coalesce(new.origem, 'afvm');
  elsif not private.is_system() and not is_admin() then
    new.origem := nullif(new.origem, 'afvm');
  end if;
  return new;
end $$;
create trigger call_imported before insert on pedidos for each row execute function private.call_imported();

/* Prices that nobody has accepted yet must not be invoiced, and what came from the ERP is there already. */
create function private.can_go_to_erp(o pedidos) returns boolean language sql immutable as $$
  select o.enviado_erp_em is null and o.status in ('pending', 'approved')
    and (not o.requer_aprovacao_preco or o.aprovado_por is not null)
    and o.origem is distinct from 'afvm' and coalesce(o.numero_pedido_erp, '') = '' and coalesce(o.situacao_codigo, 0) = 0
$$;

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
 * again an hour later.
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
    )
    select o.tenant_id, array_agg(o.id order by o.created_at, o.id)
    from settings s join pedidos o on o.tenant_id = s.tenant_id
    left join tabelas_preco l on l.id = o.tabela_preco_id
    where (s.times = '[]' or s.tenant_id in (select tenant_id from moved))
      and private.can_go_to_erp(o) and greatest(o.created_at, o.data_pedido) <= now() - s.delay
      and l.codigo is distinct from '0' and not exists (
        select from erp_export_log f
        where f.tenant_id = o.tenant_id and not f.success and f.executed_at > now() - interval '1 hour'
          and coalesce(f.pedido_numero, o.numero) = o.numero)
    group by 1;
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
