-- Saving an order with its lines in one step. What it costs and whether it may go on is judged in 56-order-judge.sql.

/* Texts left empty by a form mean "none". */
create function private.without_blanks(fields jsonb) returns jsonb language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value) filter (where value <> '""'), '{}') from jsonb_each(fields)
$$;

/* Cents as devices round them, in double precision: the order shows the same figures in the form and ever after. */
create function private.device_cents(p_value double precision) returns numeric language sql immutable as $$
  select round(floor(p_value * 100 + 0.5)::numeric / 100, 2)
$$;

/* Goods are held back and the budget moves for it; a draft or a cancelled one does neither. */
create function private.is_placed(p_status text) returns boolean language sql immutable as $$
  select p_status not in ('draft', 'rascunho', 'cancelled')
$$;

create function private.awaits_approval(p_order pedidos) returns boolean language sql immutable as $$
  select p_order.status = 'pending_approval'
    or p_order.status = 'pending' and p_order.requer_aprovacao_preco and p_order.aprovado_por is null
$$;

/*
 * What was agreed for a stored line. A line without a row here, or without an origin, is yet to be judged; one that an
 * edit leaves alone keeps its row, whatever the office has changed since.
 */
create table private.termos_itens (
  item_pedido_id uuid primary key references itens_pedido on delete cascade,
  /* No reference, which each line would have checked anew: the row goes with its line. */
  pedido_id uuid not null,
  /* Where the price comes from: "tabela", "combo", "grupo", "campanha", "mix", "bonificacao" or "portal". */
  origem text,
  /* The honest price of one sale unit, before any discount. */
  referencia numeric,
  margem numeric,
  /* What the line spends of its salesperson's budget; below 0 it earns. */
  custo_flex numeric not null default 0,
  motivos text[] not null default '{}'
);
create index on private.termos_itens (pedido_id);

/* The edit that was stored last: sent again after a lost answer it is known. */
create table private.edicoes_pedido (
  pedido_id uuid primary key references pedidos on delete cascade,
  edicao_id uuid not null,
  /* The version that it has made. */
  updated_at timestamptz not null default now()
);

/*
 * By how much a unit's value may miss what its price and discount make. Stored discounts have two places, and earlier
 * versions of the app rounded each figure for itself. It shrinks with the net price: a huge price at 100 % off hides nothing.
 */
create function private.unit_rounding(p_price numeric, p_discount numeric) returns numeric language sql immutable as $$
  select 0.005 + p_price * least(1, (100 - coalesce(p_discount, 0)) / 5) * 0.00005
$$;

/*
 * Whose the order is, whole: values that follow from quantity, price and discount must do so, or it could cost what its
 * sender likes.
 */
create function private.check_order(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  saved pedidos;
  excessive text;
begin
  select * into saved from pedidos where id = p_pedido_id;
  if not exists (select from clientes where id = saved.cliente_id and tenant_id = saved.tenant_id) then
    raise exception 'O cliente não pertence à sua empresa.' using errcode = '42501';
  end if;
  if saved.vendedor_id is not null
    and not exists (select from vendedores where id = saved.vendedor_id and tenant_id = saved.tenant_id)
  then
    raise exception 'O vendedor não pertence à sua empresa.' using errcode = '42501';
  end if;
  if exists (
    select from itens_pedido i join produtos p on p.id = i.produto_id
    where i.pedido_id = p_pedido_id and p.tenant_id <> saved.tenant_id)
  then
    raise exception 'Um dos produtos não pertence à sua empresa.' using errcode = '42501';
  end if;
  select coalesce(p.codigo || ' - ' || p.nome, 'Produto ' || i.produto_codigo, 'Produto sem código') into excessive
  from itens_pedido i left join produtos p on p.id = i.produto_id
  where i.pedido_id = p_pedido_id and i.quantidade * i.fator_conversao > 1000000 limit 1;
  if found then
    raise exception '%: a quantidade passa de 1.000.000 de unidades.', excessive using errcode = '23514';
  end if;
  if exists (
      select from itens_pedido i
      where pedido_id = p_pedido_id and (
        quantidade <= 0 or preco_unitario < 0 or percentual_desconto not between 0 and 100
        or abs(coalesce(valor_total, 0) - quantidade * preco_unitario * (1 - percentual_desconto / 100))
          -- A price typed far below the table misses by as much as any other. It waits, so that nothing hides there.
          > 0.01 + quantidade * private.unit_rounding(
            preco_unitario, case when not private.is_plain(i) then percentual_desconto end)))
    or exists (
      select from itens_pedido where pedido_id = p_pedido_id
      having abs(coalesce(sum(valor_total), 0) - saved.valor_total) > 0.01 + count(*) * 0.005)
  then
    raise exception 'Os valores do pedido não conferem com seus itens.' using errcode = '23514';
  end if;
end $$;

/*
 * The lines that a device sends, as they are stored. What a product is called and what its unit holds is not for the
 * sender to say.
 */
create function private.given_lines(p_order pedidos, p_itens jsonb) returns setof itens_pedido
language plpgsql volatile set search_path = public as $$
begin
  return query
    select line.*
    from jsonb_array_elements(p_itens) with ordinality as given (fields, position)
    cross join lateral jsonb_populate_record(null::itens_pedido, private.without_blanks(given.fields)) i
    left join produtos p on p.tenant_id = p_order.tenant_id and p.id = coalesce(i.produto_id, (
      select id from produtos where tenant_id = p_order.tenant_id and codigo = trim(i.produto_codigo)))
    cross join lateral jsonb_populate_record(i, jsonb_build_object(
      'id', gen_random_uuid(), 'tenant_id', p_order.tenant_id, 'pedido_id', p_order.id,
      -- Lines written together keep the order of the form.
      'created_at', now() + given.position * interval '1 microsecond',
      'produto_id', coalesce(p.id, i.produto_id), 'produto_codigo', coalesce(p.codigo, i.produto_codigo),
      'valor_st', 0, 'valor_ipi', 0,
      -- The operation tells the ERP whether to bill the line.
      'campanha_operacao', case when i.is_bonificado then i.campanha_operacao
        when i.campanha_id is not null then (
          select nullif(operacao, '') from campanhas_comerciais
          where id = i.campanha_id and tenant_id = p_order.tenant_id and trim(cd_produto_ganha) = p.codigo and i.combo_id is null)
        else (
          select nullif(operacao, '') from combos_grupo_produtos
          where combo_grupo_id = i.combo_grupo_id and produto_id = p.id and operacao = i.campanha_operacao limit 1) end,
      'preco_unitario', coalesce(i.preco_unitario, 0), 'percentual_desconto', coalesce(i.percentual_desconto, 0),
      'percentual_flexibilidade', coalesce(i.percentual_flexibilidade, 0),
      'combo_grupo_aplicado', coalesce(i.combo_grupo_aplicado, false), 'is_bonificado', coalesce(i.is_bonificado, false),
      -- Less than a box of an unknown unit is no unit at all, or the ERP would take the pieces for boxes.
      'unidade_id', case when p.id is null or i.combo_id is not null or i.fator_conversao > 1 or exists (
        select from produtos_unidades where produto_id = p.id and unidade_id = i.unidade_id) then i.unidade_id end,
      'fator_conversao', case
        -- Combos, campaigns and gifts are priced by the base unit.
        when p.id is not null and (i.combo_id is not null and i.is_bonificado is not true or i.unidade_id is null
          and (i.combo_grupo_id is not null or i.campanha_id is not null or i.is_bonificado)) then 1
        else coalesce(
          (select nullif(fator_conversao, 0) from produtos_unidades
           where produto_id = p.id and unidade_id = i.unidade_id order by ativo desc limit 1),
          case when p.id is null then coalesce(nullif(i.fator_conversao, 0), 1) else greatest(i.fator_conversao, 1) end)
        end,
      -- Devices that have waited with the order for days don't say yet which combo gave the line.
      'combo_mix_bonus_id', case when i.is_bonificado then coalesce(i.combo_mix_bonus_id, case
        when not given.fields ? 'combo_mix_bonus_id' then (
          select m.id from combos_mix_bonus m
          join combos_mix_bonus_faixas tier on tier.combo_id = m.id
          join combos_mix_bonus_faixa_itens item on item.faixa_id = tier.id
          where m.tenant_id = p_order.tenant_id and m.ativo and item.produto_id = p.id
            and abs(coalesce(item.preco_unitario, 0) - i.preco_unitario) <= 0.005
          order by m.id limit 1) end) end)) line
    order by given.position;
end $$;

/* Sold by itself: no gift, and nothing that an offer gives. */
create function private.is_plain(i itens_pedido) returns boolean language sql immutable as $$
  select not i.is_bonificado and num_nonnulls(i.combo_id, i.combo_grupo_id, i.campanha_id) = 0
$$;

/* The line was agreed at a price that no table of its order has made, as in the portal or an import. */
create function private.has_own_price(i itens_pedido, p_referencia numeric) returns boolean language sql immutable as $$
  select i.preco_referencia is null and private.is_plain(i) and private.device_cents(i.preco_unitario) = p_referencia
$$;

/* What makes two lines the same: an edit leaves such a line as it was agreed. */
create function private.line_content(i itens_pedido) returns jsonb language sql immutable as $$
  select jsonb_build_array(
    i.produto_id, i.produto_codigo, i.unidade_id, i.fator_conversao, i.quantidade, i.preco_unitario,
    i.percentual_desconto, i.is_bonificado, i.combo_codigo, i.combo_grupo_id, i.campanha_id, i.combo_mix_bonus_id)
$$;

/*
 * Writes the lines of a new or changed order. A line that is the same as before stays, with what was agreed for it; one
 * whose quantity or discount has changed keeps its reference price. With rights of its own: nobody writes lines past
 * the checks. The caller has found the order with his.
 */
create function private.write_order_lines(p_order pedidos, p_itens jsonb) returns void
language plpgsql security definer set search_path = public as $$
declare
  before itens_pedido[] := array(select i from itens_pedido i where pedido_id = p_order.id);
  given itens_pedido[] := array(select i from private.given_lines(p_order, p_itens) i);
  earning uuid[] := private.earning_lines(p_order);
  earning_now uuid[];
  same_before uuid[];
  same_given uuid[];
  kept jsonb;
  own_priced uuid[];
begin
  if before <> '{}' then
    select coalesce(array_agg(b.id), '{}'), coalesce(array_agg(g.id), '{}') into same_before, same_given
    from (
      select id, private.line_content(i) as content,
        row_number() over (partition by private.line_content(i) order by created_at, id) as place
      from unnest(before) i) b
    join (
      select id, created_at, private.line_content(i) as content,
        row_number() over (partition by private.line_content(i) order by created_at) as place
      from unnest(given) i) g using (content, place);
    -- Lines of the same goods pair in their order: those of combos among themselves, one with a price of its own by that
    -- price. What a group has brought names no reference, and takes the place only of what the same group had brought.
    with changed as (
      select i.*, coalesce(t.referencia, i.preco_referencia) as referencia,
        case when i.preco_referencia is null and i.combo_grupo_id is null then t.referencia end as own_price,
        case when i.preco_referencia is null then i.combo_grupo_id end as brought_by
      from unnest(before) i left join private.termos_itens t on t.item_pedido_id = i.id
      where id <> all (same_before) and not is_bonificado
        and (preco_referencia is not null or combo_grupo_id is not null or private.has_own_price(i, t.referencia))
    ), sent as (
      select i.*, case when i.preco_referencia is not null or i.combo_grupo_id is null then (
          select own_price from changed
          where produto_id = i.produto_id and own_price = i.preco_unitario limit 1) end as own_price,
        case when i.preco_referencia is null then i.combo_grupo_id end as brought_by
      from unnest(given) i
      where id <> all (same_given) and not is_bonificado
        and (preco_referencia is not null or combo_grupo_id is not null or private.is_plain(i)))
    select jsonb_object_agg(g.id, b.referencia), array_agg(g.id) filter (where b.own_price is not null)
    into kept, own_priced
    from (
      select *, row_number() over (
        partition by produto_id, unidade_id, combo_id is null, own_price, brought_by order by created_at, id) as place
      from changed) b
    join (
      select *, row_number() over (
        partition by produto_id, unidade_id, combo_id is null, own_price, brought_by order by created_at) as place
      from sent) g
      on g.produto_id = b.produto_id and g.fator_conversao = b.fator_conversao and g.place = b.place
        and (g.unidade_id, g.combo_id is null, g.own_price, g.brought_by)
          is not distinct from (b.unidade_id, b.combo_id is null, b.own_price, b.brought_by);
    delete from itens_pedido where pedido_id = p_order.id and id <> all (same_before);
    update itens_pedido i set created_at = g.created_at, aceitou_sugestao = g.aceitou_sugestao,
      -- The form works it out anew from the rounded discount, and the order's total follows that.
      valor_total = g.valor_total
    from unnest(same_before, same_given) pair (before_id, given_id) join unnest(given) g on g.id = pair.given_id
    where i.id = pair.before_id;
    perform private.reopen_offers(p_order.id, before, given);
    perform private.reopen_discounts(p_order, before, given);
  end if;
  insert into itens_pedido select * from unnest(given) where same_given is null or id <> all (same_given);
  if own_priced is not null then
    -- By that the next edit knows them again.
    update itens_pedido i set preco_referencia = null where id = any (own_priced) and private.is_plain(i);
  end if;
  insert into private.termos_itens (item_pedido_id, pedido_id, referencia)
  select key::uuid, p_order.id, value::text::numeric from jsonb_each(kept) where value <> 'null';
  -- Whatever the edit has changed: an offer that it no longer earns is judged anew, and so is one that it earns again.
  if before <> '{}' then
    earning_now := private.earning_lines(p_order);
    update private.termos_itens set origem = null
    where pedido_id = p_order.id and (item_pedido_id = any (earning)) <> (item_pedido_id = any (earning_now))
      and (item_pedido_id = any (earning) or motivos <> '{}');
  end if;
end $$;

/*
 * What an order is worth: the total as the device worked it out, which `check_order` then holds against the lines,
 * the value given away, and the taxes on the rest in the customer's state. Each line keeps its own, for documents.
 */
create function private.sum_order(p_pedido_id uuid, p_valor_total numeric) returns void
language plpgsql security definer set search_path = public as $$
begin
  with taxed as materialized (
    select i.id, i.valor_total, i.is_bonificado,
      case when i.is_bonificado or coalesce(t.pc_aliq_icms_st, 0) = 0 or c.calcula_st = 'N' then 0
        else private.device_cents(greatest(0,
          i.valor_total::float8 * (1 + coalesce(t.pc_margem_va, 0)::float8 / 100) * (t.pc_aliq_icms_st::float8 / 100)
          - i.valor_total::float8 * (coalesce(t.pc_icms_int, 0)::float8 / 100))) end as st,
      case when i.is_bonificado or t.pc_ipi is null then 0
        else private.device_cents(i.valor_total::float8 * t.pc_ipi::float8 / 100) end as ipi
    from pedidos o
    join itens_pedido i on i.pedido_id = o.id
    left join clientes c on c.id = o.cliente_id
    left join produtos on produtos.id = i.produto_id
    left join impostos_produto t on t.tenant_id = o.tenant_id and t.uf = upper(trim(c.uf))
      and t.produto_codigo = case when produtos.codigo ~ '^[1-9][0-9]{0,17}$' then produtos.codigo::bigint end
    where o.id = p_pedido_id
  ), kept as (
    update itens_pedido i set valor_st = taxed.st, valor_ipi = taxed.ipi from taxed
    where taxed.id = i.id and (i.valor_st, i.valor_ipi) is distinct from (taxed.st, taxed.ipi))
  update pedidos set (valor_total, valor_bonificacao, valor_st, valor_ipi) = (
    select coalesce(p_valor_total, 0), coalesce(sum(valor_total) filter (where is_bonificado), 0),
      coalesce(sum(st), 0), coalesce(sum(ipi), 0)
    from taxed)
  where id = p_pedido_id;
end $$;

/*
 * The salesperson an order counts for, and whose budget pays: the one whom an administrator has chosen, else the caller
 * if he serves the customer, else whoever does. Customers ask it, too, who see no salespeople.
 */
create function get_vendedor_responsavel(
  p_cliente_id uuid, p_user_id uuid, p_vendedor_override uuid default null
) returns uuid language sql stable security definer set search_path = public as $$
  select seller.id
  from coalesce(
    (select id from vendedores where id = p_vendedor_override and (private.is_system() or is_admin())),
    (select vendedor_id from clientes_vendedores where cliente_id = p_cliente_id and ativo
     order by (vendedor_id = (select id from vendedores where user_id = p_user_id)) desc nulls last, data_vinculo, id
     limit 1),
    (select vendedor_id from clientes where id = p_cliente_id),
    (select id from vendedores where user_id = p_user_id)) chosen
  join vendedores seller on seller.id = chosen
  where (private.is_system() or seller.tenant_id = (select current_tenant_id()))
    and (is_staff() or p_cliente_id = any (my_customer_ids()))
$$;

/*
 * Both procedures run with rights of their own, since nobody may call the steps they are made of. So they ask
 * themselves what row security asks of everybody else. Their steps find rows by keys: planning them anew for each order
 * would take a quarter of its time.
 */
create function create_pedido_com_itens(p_pedido jsonb, p_itens jsonb) returns pedidos
language plpgsql security definer set search_path = public set plan_cache_mode = force_generic_plan as $$
declare
  given pedidos := jsonb_populate_record(null::pedidos, private.without_blanks(p_pedido));
  saved pedidos;
  broken_rule text;
begin
  if auth.uid() is null and not private.is_system() then
    raise exception 'Usuário não autenticado' using errcode = '28000';
  end if;
  if jsonb_typeof(p_itens) is distinct from 'array' or jsonb_array_length(p_itens) = 0 then
    raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
  end if;
  if given.tenant_id is not null and not private.is_system() and given.tenant_id is distinct from current_tenant_id() then
    raise exception 'O pedido não pertence à sua empresa.' using errcode = '42501';
  elsif not is_staff() and not coalesce(given.cliente_id = any (my_customer_ids()), false) then
    raise exception 'Você não pode fazer pedidos para este cliente.' using errcode = '42501';
  end if;

  begin
    -- A draft until it has been judged.
    insert into pedidos (
      tenant_id, idempotency_key, cliente_id, cliente_codigo, vendedor_id, condicao_pagamento_id, forma_pagamento_id,
      tabela_preco_id, filial_id, operacao_id, recommend_action_id, ordem_compra, observacoes, data_entrega,
      data_pedido, valor_total, status, requer_aprovacao_preco, latitude, longitude, origem, campos_custom)
    values (
      coalesce(given.tenant_id, current_tenant_id()), given.idempotency_key, given.cliente_id,
      -- He may have got another one since the device wrote it down.
      (select codigo from clientes where id = given.cliente_id),
      coalesce(
        -- Taken without a network by whoever served the customer until a week before: his device had not heard of the
        -- move. No date reaches back further than a week, or anybody could name one.
        (select v.id from vendedores v join clientes_vendedores l on l.vendedor_id = v.id
         where given.data_pedido is not null and v.id = given.vendedor_id and v.user_id = auth.uid()
           and l.cliente_id = given.cliente_id and greatest(given.data_pedido, now() - interval '7 days') < all (
             select data_vinculo + interval '7 days' from clientes_vendedores
             where cliente_id = given.cliente_id and ativo) limit 1),
        get_vendedor_responsavel(given.cliente_id, auth.uid(), given.vendedor_id)), given.condicao_pagamento_id,
      given.forma_pagamento_id, given.tabela_preco_id, given.filial_id, given.operacao_id, given.recommend_action_id,
      given.ordem_compra, given.observacoes, given.data_entrega, coalesce(given.data_pedido, now()),
      coalesce(given.valor_total, 0), 'draft', coalesce(given.requer_aprovacao_preco, false), given.latitude,
      given.longitude, given.origem, coalesce(given.campos_custom, '{}'))
    returning * into saved;
  exception when unique_violation then
    get stacked diagnostics broken_rule = constraint_name;
    -- Devices take 23505 as "this order has arrived already", so no other clash may carry that code.
    if broken_rule <> 'pedidos_idempotency_key_key' then
      raise exception 'Não foi possível numerar o pedido. Tente novamente.' using errcode = '40001';
    end if;
    raise exception 'duplicate idempotency_key: este pedido já foi enviado' using errcode = '23505';
  end;

  perform private.write_order_lines(saved, p_itens);
  perform private.sum_order(saved.id, given.valor_total);
  perform private.check_order(saved.id);
  perform private.remember_offers(saved.id, private.is_placed(coalesce(given.status, 'pending')));
  if private.is_placed(coalesce(given.status, 'pending')) then
    -- Only orders that had to wait on the device name their moment.
    perform private.judge_order(
      saved.id, case when given.data_pedido is null then 'online' else 'offline' end,
      given.status = 'pending_approval' or given.requer_aprovacao_preco);
  end if;
  return private.shown_order(saved.id);
end $$;

/*
 * Three keys of `p_pedido` are no columns: `versao`, the `updated_at` that was opened, `edicao_id`, by which an edit that
 * is sent again after a lost answer is known, and `edicoes_anteriores`, those of the same form that were never answered:
 * what one of them has written is no colleague's change.
 */
create function update_pedido_com_itens(p_pedido_id uuid, p_pedido jsonb, p_itens jsonb) returns void
language plpgsql security definer set search_path = public set plan_cache_mode = force_generic_plan as $$
declare
  fields jsonb := private.without_blanks(p_pedido);
  given pedidos := jsonb_populate_record(null::pedidos, fields);
  edit_id uuid := fields ->> 'edicao_id';
  stored pedidos;
  seller uuid;
  promised numeric := 0;
begin
  if jsonb_typeof(p_itens) is distinct from 'array' or jsonb_array_length(p_itens) = 0 then
    raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
  end if;
  select * into stored from pedidos
  where id = p_pedido_id and (private.is_system() or tenant_id = current_tenant_id() and (
    is_admin() or vendedor_id in (select private.my_team())
    or digitado_por_user_id in (select private.my_team_logins())))
  for no key update;
  if not found then
    raise exception 'Pedido não encontrado.' using errcode = 'P0002';
  elsif exists (select from private.edicoes_pedido where pedido_id = p_pedido_id and edicao_id = edit_id) then
    return;
  elsif stored.status not in ('draft', 'rascunho', 'pending', 'pending_approval') or stored.enviado_erp_em is not null then
    raise exception 'Este pedido já está em andamento e não pode mais ser alterado.' using errcode = '23514';
  elsif (fields ->> 'versao')::timestamptz <> stored.updated_at and not exists (
    select from private.edicoes_pedido e
    where e.pedido_id = p_pedido_id and e.updated_at = stored.updated_at
      and fields -> 'edicoes_anteriores' ? e.edicao_id::text)
  then
    raise exception 'O pedido mudou enquanto você o editava.' using errcode = 'PT409';
  end if;
  if edit_id is not null then
    insert into private.edicoes_pedido values (p_pedido_id, edit_id)
    on conflict (pedido_id) do update set edicao_id = excluded.edicao_id, updated_at = now();
  end if;

  seller := case
    when (private.is_system() or is_admin()) and given.vendedor_id is not null then given.vendedor_id
    when given.cliente_id is distinct from stored.cliente_id or stored.vendedor_id is null
      then get_vendedor_responsavel(given.cliente_id, auth.uid())
    else stored.vendedor_id end;
  if private.is_placed(stored.status) then
    perform private.recall_terms(stored);
    stored.valor_bonificacao := private.given_away(p_pedido_id);
  end if;
  perform private.write_order_lines(stored, p_itens);
  update pedidos set
    cliente_id = given.cliente_id, cliente_codigo = (select codigo from clientes where id = given.cliente_id),
    vendedor_id = seller, condicao_pagamento_id = given.condicao_pagamento_id,
    forma_pagamento_id = given.forma_pagamento_id, tabela_preco_id = given.tabela_preco_id,
    filial_id = given.filial_id, operacao_id = given.operacao_id, ordem_compra = given.ordem_compra,
    observacoes = given.observacoes, data_entrega = given.data_entrega, latitude = given.latitude,
    longitude = given.longitude
  where id = p_pedido_id;
  if stored.origem = 'b2b' then
    promised := private.portal_discount(p_pedido_id);
  end if;
  -- The portal's discount is not for the sender to name, nor to leave out.
  perform private.sum_order(p_pedido_id, case when promised > 0
    then (select sum(valor_total) from itens_pedido where pedido_id = p_pedido_id) else given.valor_total end);
  perform private.check_order(p_pedido_id);
  update pedidos set valor_total = valor_total - promised where id = p_pedido_id and promised > 0;
  perform private.remember_offers(p_pedido_id, private.is_placed(coalesce(given.status, 'pending')));
  if private.is_placed(coalesce(given.status, 'pending')) then
    perform private.judge_order(
      p_pedido_id, 'online', given.status = 'pending_approval' or given.requer_aprovacao_preco, stored);
  else
    update pedidos set status = 'draft', requer_aprovacao_preco = false, motivos_espera = null where id = p_pedido_id;
  end if;
end $$;

/* Open orders follow the tax rates of today; one that has gone to the ERP keeps those it went with. */
create function private.follow_taxes() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform private.sum_order(concerned.id, concerned.valor_total)
  from (
    select distinct o.id, o.valor_total
    from pedidos o
    join clientes c on c.id = o.cliente_id
    join itens_pedido i on i.pedido_id = o.id
    join changed t on t.tenant_id = o.tenant_id and t.produto_codigo::text = i.produto_codigo and t.uf = upper(trim(c.uf))
    where o.enviado_erp_em is null and o.status in ('draft', 'rascunho', 'pending', 'pending_approval', 'approved')
  ) concerned;
  return null;
end $$;
create trigger follow_taxes_insert after insert on impostos_produto referencing new table as changed
  for each statement execute function private.follow_taxes();
create trigger follow_taxes_update after update on impostos_produto referencing new table as changed
  for each statement execute function private.follow_taxes();
create trigger follow_taxes_delete after delete on impostos_produto referencing old table as changed
  for each statement execute function private.follow_taxes();
