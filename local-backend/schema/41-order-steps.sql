-- How an order comes in, and which way it may go from there.

/*
 * Orders from an import, the ERP or a backup are facts: for the rest of the transaction nothing is held, refused or
 * charged anew. Only administrators' work is taken for one.
 */
create function private.mark_facts() returns boolean language sql security definer set search_path = public as $$
  select set_config('app.order_facts', 'on', true) = 'on'
$$;
create function private.brings_facts() returns boolean language sql stable as $$
  select private.is_system() or coalesce(current_setting('app.order_facts', true), '') = 'on' and is_admin()
$$;

/* What the logins of customers say their orders cost, until the lines arrive. */
create table private.totais_informados (
  pedido_id uuid primary key references pedidos on delete cascade deferrable initially deferred,
  valor_total numeric not null
);

/* Numbers a new order, and keeps of it only what its sender has a say in; the administration may import any. */
create function private.complete_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.tenant_id := coalesce(new.tenant_id, (select tenant_id from clientes where id = new.cliente_id));
  new.digitado_por_user_id := coalesce(auth.uid(), new.digitado_por_user_id);
  if private.is_system() or is_admin() then
    -- Written over a stored order, as from a backup, a row tells what has happened.
    perform private.mark_facts(), set_config('app.order_backup', 'on', true) from pedidos where id = new.id;
  else
    -- The customer may have got another code since the device wrote it down.
    new.cliente_codigo := (select codigo from clientes where id = new.cliente_id);
  end if;
  if not private.is_system() and not is_admin() then
    -- Phones with a wrong clock exist, and one order without a day stops every analysis.
    if new.data_pedido not between now() - interval '60 days' and now() + interval '1 day' then
      new.data_pedido := now();
    end if;
    -- A customer's login sends the order first and its lines after it: without them it is a draft.
    if my_customer_ids() is not null then
      insert into private.totais_informados values (new.id, coalesce(new.valor_total, 0));
      new.status := 'draft';
      new.origem := 'b2b';
      -- He buys at his own terms, and from whoever serves him.
      select tabela_preco_id, condicao_pagamento_id, forma_pagamento_id
      into new.tabela_preco_id, new.condicao_pagamento_id, new.forma_pagamento_id
      from clientes where id = new.cliente_id;
      new.vendedor_id := get_vendedor_responsavel(new.cliente_id, auth.uid());
      new.operacao_id := null;
      if exists (
        select from empresa_configuracoes where tenant_id = new.tenant_id and bloquear_digitacao_pedidos)
      then
        raise exception 'A digitação de pedidos está bloqueada pela empresa.' using errcode = '23514';
      elsif exists (select from clientes where id = new.cliente_id and lower(status) in ('bloqueado', 'inativo')) then
        raise exception 'Seu cadastro não está liberado para pedidos. Fale com o seu vendedor.' using errcode = '23514';
      end if;
    elsif new.status not in ('draft', 'rascunho', 'pending_approval') then
      -- What follows on "pending" is decided by others than the sender.
      new.status := 'pending';
    end if;
    -- Values come from the lines, the rest from approval and ERP.
    if my_customer_ids() is null and new.origem = 'b2b' then
      new.origem := null;
    end if;
    new.valor_total := 0;
    new.valor_bonificacao := null;
    new.valor_st := null;
    new.valor_ipi := null;
    new.aprovado_por := null;
    new.data_aprovacao := null;
    new.enviado_erp_em := null;
    new.numero_pedido_erp := null;
    new.situacao_codigo := null;
    new.motivos_espera := null;
  end if;
  new.origem := coalesce(new.origem, 'afv');
  -- Imported orders may hold numbers that the series has yet to reach.
  if coalesce(new.numero, 'TEMP') = 'TEMP' then
    loop
      new.numero := 'PED-' || lpad(private.next_number(new.tenant_id, 'pedido')::text, 6, '0');
      exit when not exists (select from pedidos where tenant_id = new.tenant_id and numero = new.numero);
    end loop;
  end if;
  return new;
end $$;
create trigger complete_order before insert on pedidos for each row execute function private.complete_order();

/* At the end of the transaction, since the lines are written after their order. */
create function private.require_lines() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.is_system() and not is_admin() and my_customer_ids() is null
    and exists (select from pedidos where id = new.id)
    and not exists (select from itens_pedido where pedido_id = new.id)
  then
    raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
  end if;
  return null;
end $$;
create constraint trigger require_lines after insert on pedidos deferrable initially deferred
  for each row execute function private.require_lines();

/* The lines of a customer's own order come in one piece, and send it. */
create function private.take_customer_lines() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  placed record;
  lines_total numeric;
begin
  if my_customer_ids() is null or is_admin() then
    return null;
  end if;
  for placed in
    select arrived.pedido_id as id, told.valor_total
    from (select distinct pedido_id from added) arrived
    left join private.totais_informados told on told.pedido_id = arrived.pedido_id and exists (
      select from pedidos
      where id = told.pedido_id and status = 'draft' and origem = 'b2b' and digitado_por_user_id = auth.uid())
  loop
    -- Inserting an order that exists does nothing but name a total anew.
    if placed.valor_total is null or exists (
      select from itens_pedido where pedido_id = placed.id and id not in (select id from added))
    then
      raise exception 'Este pedido já foi enviado.' using errcode = '42501';
    end if;
    delete from private.totais_informados where pedido_id = placed.id;
    -- The portal sells base units at full price; whatever else a line claims is not of its making.
    update itens_pedido i set
      produto_codigo = (select codigo from produtos where id = i.produto_id), unidade_id = null, fator_conversao = 1,
      percentual_desconto = 0, percentual_flexibilidade = 0, preco_referencia = null, is_bonificado = false,
      campanha_operacao = null, quantidade_sugerida = null,
      campanha_id = null, combo_mix_bonus_id = null, combo_id = null, combo_codigo = null, combo_grupo_id = null, combo_grupo_aplicado = false
    where pedido_id = placed.id;
    select coalesce(sum(valor_total), 0) into lines_total from itens_pedido where pedido_id = placed.id;
    perform private.sum_order(placed.id, lines_total);
    perform private.check_order(placed.id);
    if placed.valor_total not between 0 and lines_total + 0.01 then
      raise exception 'Os valores do pedido não conferem com seus itens.' using errcode = '23514';
    end if;
    update pedidos set valor_total = placed.valor_total where id = placed.id;
    perform private.remember_portal_offers(placed.id);
    perform private.judge_order(placed.id, 'portal');
  end loop;
  return null;
end $$;
create trigger take_customer_lines after insert on itens_pedido referencing new table as added
  for each statement execute function private.take_customer_lines();

/* What may still change about an order that was approved, sent or delivered. */
create function private.open_columns() returns text[] language sql immutable as $$
  select array[
    'status', 'motivo_cancelamento', 'data_cancelamento', 'cancelado_por', 'requer_aprovacao_preco',
    'aprovado_por', 'data_aprovacao', 'motivo_aprovacao', 'updated_at']
$$;

/*
 * What people may change about a stored order. The procedures that save, judge and export run with rights of their
 * own and pass; so does the administration, which restores whole orders from a file.
 */
create function private.guard_order() returns trigger language plpgsql as $$
declare
  awaits_approval boolean := old.status = 'pending_approval'
    or old.status = 'pending' and old.requer_aprovacao_preco and old.aprovado_por is null;
  is_decided boolean := new.aprovado_por is distinct from old.aprovado_por and new.aprovado_por is not null
    or awaits_approval and new.status not in ('pending_approval', 'draft', 'rascunho', 'cancelled')
      and (new.status <> old.status or not new.requer_aprovacao_preco);
begin
  -- An approval was given for what the order was before it went back.
  if new.status in ('draft', 'rascunho') and old.status not in ('draft', 'rascunho') then
    new.aprovado_por := null;
    new.data_aprovacao := null;
    new.motivo_aprovacao := null;
    is_decided := false;
  end if;
  if current_user <> 'authenticated' then
    return new;
  end if;
  new.motivos_espera := old.motivos_espera;
  if is_decided and not is_admin_or_leader() then
    raise exception 'Somente administradores e líderes podem aprovar pedidos.' using errcode = '42501';
  elsif is_decided then
    new.aprovado_por := auth.uid();
    new.data_aprovacao := coalesce(new.data_aprovacao, now());
  end if;
  if is_admin() then
    return new;
  end if;
  -- Another customer may have another salesperson; nobody but the administration chooses one.
  new.vendedor_id := case when new.cliente_id is distinct from old.cliente_id
    then get_vendedor_responsavel(new.cliente_id, auth.uid()) else old.vendedor_id end;

  if my_customer_ids() is not null
    or (old.tenant_id, old.numero, old.valor_total, old.valor_bonificacao, old.valor_st, old.valor_ipi, old.origem,
        old.digitado_por_user_id, old.data_pedido, old.enviado_erp_em, old.numero_pedido_erp, old.situacao_codigo, old.observacoes)
      is distinct from
       (new.tenant_id, new.numero, new.valor_total, new.valor_bonificacao, new.valor_st, new.valor_ipi, new.origem,
        new.digitado_por_user_id, new.data_pedido, new.enviado_erp_em, new.numero_pedido_erp, new.situacao_codigo, new.observacoes)
  then
    raise exception 'Estes dados do pedido não podem ser alterados diretamente.' using errcode = '42501';
  end if;
  -- Once it is under way, what was agreed stands: the rest of its life is a matter of steps and reasons.
  if (old.status not in ('draft', 'rascunho', 'pending', 'pending_approval') or new.status = 'approved')
    and to_jsonb(old) - private.open_columns() is distinct from to_jsonb(new) - private.open_columns()
  then
    raise exception 'Este pedido já está em andamento e não pode mais ser alterado.' using errcode = '42501';
  end if;
  -- What was sent to the ERP, delivered or cancelled goes no other way by hand.
  if new.status <> old.status and not exists (
    select from (values
      ('draft', 'pending'), ('draft', 'pending_approval'), ('draft', 'cancelled'),
      ('pending', 'draft'), ('pending', 'pending_approval'), ('pending', 'approved'), ('pending', 'cancelled'),
      ('pending_approval', 'draft'), ('pending_approval', 'cancelled'),
      -- Only for whoever may approve: the others were turned away above.
      ('pending_approval', 'pending'), ('pending_approval', 'approved'),
      ('approved', 'shipped'), ('approved', 'cancelled'),
      ('shipped', 'delivered')) as step (before, after)
    where before = replace(old.status, 'rascunho', 'draft') and after = replace(new.status, 'rascunho', 'draft'))
  then
    raise exception 'O pedido não pode mais passar para esta situação.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_order before update on pedidos for each row execute function private.guard_order();
