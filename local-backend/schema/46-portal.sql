-- What customers send from their portal.

/*
 * A customer's own order with its lines, in one step. Sent again, it is the same order; with other lines it is refused. It costs exactly what he saw:
 * where prices or offers have changed meanwhile, it is refused, and he sees the new total first.
 */
create function enviar_pedido_b2b(p_pedido jsonb, p_itens jsonb) returns pedidos
language plpgsql security definer set search_path = public as $$
declare
  given pedidos := jsonb_populate_record(null::pedidos, private.without_blanks(p_pedido));
  saved pedidos;
begin
  if not coalesce(given.cliente_id = any (my_customer_ids()), false) then
    raise exception 'Você não pode fazer pedidos para este cliente.' using errcode = '42501';
  elsif given.id is null then
    raise exception 'O pedido não tem identificação.' using errcode = '23502';
  elsif jsonb_typeof(p_itens) is distinct from 'array' or jsonb_array_length(p_itens) = 0 then
    raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
  end if;
  begin
    insert into pedidos (
      id, numero, cliente_id, cliente_codigo, tabela_preco_id, condicao_pagamento_id, forma_pagamento_id, data_entrega,
      valor_total, observacoes, status, origem)
    values (
      given.id, 'TEMP', given.cliente_id, given.cliente_codigo, given.tabela_preco_id, given.condicao_pagamento_id,
      given.forma_pagamento_id,
      -- Nothing is delivered before it was ordered.
      case when given.data_entrega < current_date then current_date else given.data_entrega end,
      given.valor_total, given.observacoes, 'pending', 'b2b');
  exception when unique_violation then
    select * into saved from pedidos where id = given.id and cliente_id = given.cliente_id;
    if not found then
      raise exception 'Não foi possível numerar o pedido. Tente novamente.' using errcode = '40001';
    elsif exists (
      select from (select produto_id, quantidade from itens_pedido where pedido_id = saved.id) held
      full join jsonb_populate_recordset(null::itens_pedido, p_itens) sent using (produto_id, quantidade)
      where held is null or sent is null)
    then
      raise exception 'Seu pedido % já tinha chegado. Confira o carrinho antes de pedir mais.', saved.numero
        using errcode = '23514';
    end if;
    return private.shown_order(saved.id);
  end;
  insert into itens_pedido (
    pedido_id, produto_id, produto_codigo, quantidade, preco_unitario, valor_total, percentual_desconto,
    percentual_flexibilidade)
  select given.id, i.produto_id, i.produto_codigo, i.quantidade, i.preco_unitario, i.valor_total, 0, 0
  from jsonb_array_elements(p_itens) with ordinality as line (fields, position)
  cross join jsonb_populate_record(null::itens_pedido, private.without_blanks(line.fields)) i
  order by line.position;

  select * into saved from pedidos where id = given.id;
  if saved.status <> 'pending' or saved.valor_total is distinct from private.portal_total(saved) then
    raise exception 'Preços ou descontos mudaram. Confira o novo total e finalize de novo.' using errcode = '23514';
  end if;
  return private.shown_order(saved.id);
end $$;
/* The order's lines at today's prices of the portal; those of goods that it doesn't sell have no value. */
create function private.portal_lines(p_order pedidos)
returns table (produto_id uuid, grupo_id uuid, quantidade numeric, valor numeric, valor_pedido numeric)
language sql stable security definer set search_path = public as $$
  select i.produto_id, p.grupo_id, i.quantidade,
    -- Nothing is sold in crumbs that cost less than a cent.
    case when p.ativo and p.visivel_b2b and not i.quantidade * coalesce(own.preco, p.preco_base) between 0.000001 and 0.005
      then round(i.quantidade * coalesce(own.preco, p.preco_base), 2) end,
    i.valor_total
  from itens_pedido i left join produtos p on p.id = i.produto_id
  left join clientes c on c.id = p_order.cliente_id
  left join precos_produto own on own.tabela_preco_id = c.tabela_preco_id and own.produto_id = p.id
  where i.pedido_id = p_order.id
$$;

/*
 * What the portal asks for an order: its lines, less the combos and volume discounts that are open to customers. Those
 * are taken off the total, each in whole cents, and don't exclude one another. Null where something is not for sale.
 */
create function private.portal_total(p_order pedidos) returns numeric
language sql stable security definer set search_path = public as $$
  with lines as materialized (select * from private.portal_lines(p_order)),
  -- The first policy aimed at the customer, else at the product, else at its group; its bands alone count.
  volume as (
    select coalesce(sum(round(l.valor * band.percentual_desconto / 100, 2)), 0) as discount
    from lines l
    cross join lateral (
      select policy.id from politicas_desconto policy
      where policy.tenant_id = p_order.tenant_id and policy.ativo and policy.permitir_desconto_b2b
        and current_date between policy.data_inicio and policy.data_fim
        and (policy.cliente_id = p_order.cliente_id or policy.produto_id = l.produto_id
          or policy.grupo_id = l.grupo_id)
      order by
        case when policy.cliente_id = p_order.cliente_id then 0 when policy.produto_id = l.produto_id then 1 else 2 end,
        policy.prioridade desc nulls last, policy.id
      limit 1) chosen
    cross join lateral (
      select percentual_desconto from faixas_desconto
      where politica_id = chosen.id and l.quantidade >= quantidade_minima
        and l.quantidade <= coalesce(quantidade_maxima, l.quantidade)
      order by quantidade_minima, id limit 1) band),
  offers as (
    select c.desconto_percentual, c.data_inicio, c.data_fim,
      array(select produto_id from combos_itens where combo_id = c.id) as products, null::numeric as least_quantity
    from combos c where c.tenant_id = p_order.tenant_id and c.ativo and c.permitir_desconto_b2b
    union all
    select g.desconto_percentual, g.data_inicio, g.data_fim,
      array(select produto_id from combos_grupo_produtos where combo_grupo_id = g.id),
      coalesce(nullif(g.quantidade_minima, 0), 1)
    from combos_grupo g where g.tenant_id = p_order.tenant_id and g.ativo and g.permitir_desconto_b2b),
  combos as (
    select coalesce(sum(round(held.value * desconto_percentual / 100, 2)), 0) as discount
    from offers
    cross join lateral (
      select sum(valor) as value, sum(quantidade) as quantity, array_agg(produto_id) as products
      from lines where produto_id = any (offers.products)) held
    where desconto_percentual > 0
      and current_date between coalesce(data_inicio, current_date) and coalesce(data_fim, current_date)
      and case when least_quantity is null then offers.products <@ held.products else held.quantity >= least_quantity end)
  select case when bool_and(valor is not null)
    then greatest(0, sum(valor) - (select discount from volume) - (select discount from combos)) end
  from lines
$$;

/*
 * Whether a customer's own order costs what the portal asks of him, the whole and each line. Earlier versions of the app
 * rounded otherwise, by a cent a line; of many lines that cost hardly more, that would be all.
 */
create function private.pays_portal_price(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select coalesce(
    bool_and(coalesce(abs(valor_pedido - valor) <= 0.0101, false))
      and p_order.valor_total >= min(asked.total) - least(0.01 * (1 + count(*)), 0.01 + min(asked.total) / 100), false)
  from private.portal_lines(p_order), (select private.portal_total(p_order) as total) asked
$$;

