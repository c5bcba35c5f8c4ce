-- What a company needs from its first day, so that the console alone sets it up.

/* Orders name a branch and an operation, which usually come from the ERP; a company without one begins with these. */
create function private.begin_company() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into filiais (tenant_id, codigo, nome)
  select new.tenant_id, '1', 'Matriz' where not exists (select from filiais where tenant_id = new.tenant_id);
  insert into operacoes (tenant_id, codigo, descricao)
  select new.tenant_id, '1', 'Venda' where not exists (select from operacoes where tenant_id = new.tenant_id);
  return null;
end $$;
create trigger begin_company after insert on empresa_configuracoes
  for each row execute function private.begin_company();

/* Each person's order form reads a row of his own; what an administrator decides there holds for the whole company. */
create function private.share_order_rules() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if is_admin() then
    insert into configuracoes (
      tenant_id, vendedor_id, bloquear_cliente_inadimplente, permitir_venda_sem_estoque,
      exigir_geolocalizacao_pedido, reservar_estoque_pedido)
    select new.tenant_id, user_id, new.bloquear_cliente_inadimplente, new.permitir_venda_sem_estoque,
      new.exigir_geolocalizacao_pedido, new.reservar_estoque_pedido
    from tenant_members where tenant_id = new.tenant_id and user_id <> new.vendedor_id
    order by user_id
    on conflict (tenant_id, vendedor_id) do update set
      bloquear_cliente_inadimplente = excluded.bloquear_cliente_inadimplente,
      permitir_venda_sem_estoque = excluded.permitir_venda_sem_estoque,
      exigir_geolocalizacao_pedido = excluded.exigir_geolocalizacao_pedido,
      reservar_estoque_pedido = excluded.reservar_estoque_pedido;
  end if;
  return null;
end $$;
create trigger share_order_rules after insert or update on configuracoes
  for each row when (current_user = 'authenticated') execute function private.share_order_rules();

/* Whoever joins later works by the same rules. */
create function private.take_order_rules() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into configuracoes (
    tenant_id, vendedor_id, bloquear_cliente_inadimplente, permitir_venda_sem_estoque,
    exigir_geolocalizacao_pedido, reservar_estoque_pedido)
  select c.tenant_id, new.user_id, c.bloquear_cliente_inadimplente, c.permitir_venda_sem_estoque,
    c.exigir_geolocalizacao_pedido, c.reservar_estoque_pedido
  from configuracoes c join user_roles r on r.user_id = c.vendedor_id and r.role = 'admin'
  where c.tenant_id = new.tenant_id
  order by c.updated_at desc
  limit 1
  on conflict do nothing;
  return null;
end $$;
create trigger take_order_rules after insert on tenant_members
  for each row execute function private.take_order_rules();

/*
 * The company as its CRM knows it, made on the first visit together with the stages of its pipeline. The lock keeps
 * two first visits at the same moment from making two.
 */
create function preparar_crm() returns uuid
language plpgsql security definer set search_path = public as $$
declare
  company uuid;
begin
  if not is_admin() then
    raise exception 'Somente administradores podem configurar o CRM.' using errcode = '42501';
  end if;
  perform from tenants where id = current_tenant_id() for update;
  select id into company from crm_companies where tenant_id = current_tenant_id() order by id limit 1;
  if company is null then
    insert into crm_companies (tenant_id, name, slug)
    select id, coalesce(
      (select nullif(trim(nome_fantasia), '') from empresa_configuracoes where tenant_id = tenants.id limit 1), name),
      'principal'
    from tenants where id = current_tenant_id()
    returning id into company;
  end if;
  -- Whoever sets it up has it: without a role most of its settings would stay hidden.
  insert into crm_company_members (company_id, user_id, role)
  select company, auth.uid(), 'owner'
  where not exists (select from crm_company_members where company_id = company and role in ('owner', 'admin'))
  on conflict (company_id, user_id) do update set role = 'owner';
  insert into crm_pipeline_stages (company_id, name, color, position)
  select company, name, color, position
  from (values
    ('Prospecção', '#6B7280', 0), ('Qualificação', '#3B82F6', 1), ('Proposta', '#F59E0B', 2),
    ('Negociação', '#8B5CF6', 3), ('Fechamento', '#10B981', 4)) as stage (name, color, position)
  where not exists (select from crm_pipeline_stages where company_id = company);
  return company;
end $$;

/* What a company still lacks before it can sell and follow its sales; null once all is there, and for everybody else. */
create function get_proximo_passo() returns text language sql stable as $$
  select case
    when not is_admin() then null
    -- With them come the branch and the operation that orders name.
    when not exists (select from empresa_configuracoes)
      and not (exists (select from filiais) and exists (select from operacoes)) then 'empresa'
    when not exists (select from vendedores) then 'vendedores'
    when not exists (select from tabelas_preco) then 'tabelas'
    when not exists (select from condicoes_pagamento) then 'condicoes'
    when not exists (select from formas_pagamento) then 'formas'
    when not exists (select from produtos) then 'produtos'
    when not exists (select from clientes) then 'clientes'
    when not exists (select from clientes_vendedores where ativo) then 'carteira'
    when not exists (select from metas_vendas) then 'metas'
  end
$$;
