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
 * The offers that have given a customer's own order the discount on its total, as they stood then. They go on giving it
 * when somebody changes the order, as far as what it holds reaches them.
 */
create table private.descontos_portal (
  pedido_id uuid not null references pedidos on delete cascade,
  cliente_id uuid not null,
  /* Of the combo or the band, which may be gone. */
  id uuid not null,
  /* "volume": a band, for each line of the one product; "fixo": all of the products; "grupo": so many of any. */
  tipo text not null,
  produtos uuid[] not null,
  percentual numeric not null,
  quantidade_minima numeric,
  quantidade_maxima numeric,
  primary key (pedido_id, id, produtos)
);

/* The combos and volume discounts that are open to the order's customer today. */
create function private.portal_offers(p_order pedidos) returns private.descontos_portal[]
language sql stable security definer set search_path = public as $$
  select array(
    select row(p_order.id, p_order.cliente_id, id, tipo, produtos, percentual, minima, maxima)::private.descontos_portal
    from (
      -- The first policy aimed at the customer, else at the product, else at its group; its bands alone count.
      select band.id, 'volume', array[p.id], band.percentual_desconto, band.quantidade_minima, band.quantidade_maxima
      from produtos p
      cross join lateral (
        select policy.id from politicas_desconto policy
        where policy.tenant_id = p_order.tenant_id and policy.ativo and policy.permitir_desconto_b2b
          and current_date between policy.data_inicio and policy.data_fim
          and (policy.cliente_id = p_order.cliente_id or policy.produto_id = p.id or policy.grupo_id = p.grupo_id)
        order by
          case when policy.cliente_id = p_order.cliente_id then 0 when policy.produto_id = p.id then 1 else 2 end,
          policy.prioridade desc nulls last, policy.id
        limit 1) chosen
      join faixas_desconto band on band.politica_id = chosen.id
      where p.id in (select produto_id from itens_pedido where pedido_id = p_order.id)
      union all
      select id, tipo, produtos, desconto_percentual, minima, null from (
        select c.id, 'fixo' as tipo, array(select produto_id from combos_itens where combo_id = c.id) as produtos,
          c.desconto_percentual, null::numeric as minima, c.data_inicio, c.data_fim
        from combos c where c.tenant_id = p_order.tenant_id and c.ativo and c.permitir_desconto_b2b
        union all
        select g.id, 'grupo', array(select produto_id from combos_grupo_produtos where combo_grupo_id = g.id),
          g.desconto_percentual, coalesce(nullif(g.quantidade_minima, 0), 1), g.data_inicio, g.data_fim
        from combos_grupo g where g.tenant_id = p_order.tenant_id and g.ativo and g.permitir_desconto_b2b) combo
      where desconto_percentual > 0
        and current_date between coalesce(data_inicio, current_date) and coalesce(data_fim, current_date)
    ) offer (id, tipo, produtos, percentual, minima, maxima))
$$;

/*
 * What these offers take off the total of these lines (`produto_id`, `quantidade`, `valor`), each in whole cents. They
 * don't exclude one another.
 */
create function private.portal_savings(p_offers private.descontos_portal[], p_lines jsonb)
returns table (tipo text, produtos uuid[], percentual numeric, desconto numeric) language sql immutable as $$
  with lines as (select * from jsonb_to_recordset(p_lines) line (produto_id uuid, quantidade numeric, valor numeric))
  select band.tipo, band.produtos, band.percentual, round(l.valor * band.percentual / 100, 2)
  from lines l
  cross join lateral (
    select * from unnest(p_offers) offer
    where offer.tipo = 'volume' and offer.produtos = array[l.produto_id]
      and l.quantidade between quantidade_minima and coalesce(quantidade_maxima, l.quantidade)
    order by quantidade_minima, id limit 1) band
  union all
  select offer.tipo, offer.produtos, offer.percentual, round(held.value * offer.percentual / 100, 2)
  from unnest(p_offers) offer
  cross join lateral (
    select sum(valor) as value, sum(quantidade) as quantity, array_agg(produto_id) as products
    from lines where produto_id = any (offer.produtos)) held
  where offer.tipo = 'fixo' and offer.produtos <@ held.products
    or offer.tipo = 'grupo' and held.quantity >= offer.quantidade_minima
$$;

/* What the portal asks for an order: its lines, less today's offers. Null where something is not for sale. */
create function private.portal_total(p_order pedidos) returns numeric
language sql stable security definer set search_path = public as $$
  with lines as materialized (select * from private.portal_lines(p_order))
  select case when bool_and(valor is not null) then greatest(0, sum(valor) - (
    select coalesce(sum(desconto), 0)
    from private.portal_savings(private.portal_offers(p_order), (select jsonb_agg(l) from lines l)))) end
  from lines
$$;

/* Of a volume discount all bands are kept: with another quantity the customer would have got another. */
create function private.remember_portal_offers(p_pedido_id uuid) returns void
language sql security definer set search_path = public as $$
  insert into private.descontos_portal
  select offer.* from pedidos o
  cross join lateral private.portal_offers(o) as today (offers)
  cross join lateral unnest(offers) offer
  where o.id = p_pedido_id and (offer.tipo, offer.produtos) in (
    select tipo, produtos from private.portal_savings(offers, (select jsonb_agg(l) from private.portal_lines(o) l))
    where desconto > 0)
  on conflict do nothing
$$;

/*
 * Orders from before these offers were kept know only their total: its discount falls on all of their goods alike. It may
 * have been given for their quantities, so each has a band of 0 %, which keeps it from being given again on the line.
 */
create function private.promised_offers(p_order pedidos) returns setof private.descontos_portal
language sql stable security definer set search_path = public as $$
  with earlier as (
    select array_agg(distinct i.produto_id) as produtos,
      100 * (1 - p_order.valor_total / nullif(sum(i.valor_total), 0)) as percentual
    from itens_pedido i left join private.termos_itens t on t.item_pedido_id = i.id
    where i.pedido_id = p_order.id and p_order.origem = 'b2b' and p_order.cliente_id is not null
      and private.is_placed(p_order.status) and not private.awaits_approval(p_order)
      and not exists (select from private.descontos_portal where pedido_id = p_order.id)
    having bool_and(t.item_pedido_id is null or t.origem is not distinct from 'portal')
      and sum(i.valor_total) - p_order.valor_total > 0.01 * (1 + count(*)))
  select * from private.descontos_portal where pedido_id = p_order.id and cliente_id = p_order.cliente_id
  union all
  select p_order.id, p_order.cliente_id, p_order.id, 'grupo', produtos, percentual, 1, null from earlier
  union all
  select p_order.id, p_order.cliente_id, product, 'volume', array[product], 0, 0, null
  from earlier cross join unnest(produtos) product where product is not null
$$;

/* For the form, which announces what an edit will leave of the discount. */
create function descontos_portal_pedido(p_pedido_id uuid) returns table (
  id uuid, tipo text, produtos uuid[], percentual numeric, quantidade_minima numeric, quantidade_maxima numeric)
language plpgsql stable security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  return query
    select d.id, d.tipo, d.produtos, d.percentual, d.quantidade_minima, d.quantidade_maxima
    from pedidos o cross join lateral private.promised_offers(o) d where o.id = p_pedido_id
    order by d.quantidade_minima, d.id;
end $$;

/* What a customer's own order reaches of its offers as it stands now. Gifts and the goods of other offers get nothing. */
create function private.promised_savings(p_pedido_id uuid)
returns table (tipo text, produtos uuid[], percentual numeric, desconto numeric)
language sql stable security definer set search_path = public as $$
  select * from private.portal_savings(
    array(
      select d from private.descontos_portal d join pedidos o on o.id = d.pedido_id and o.cliente_id = d.cliente_id
      where o.id = p_pedido_id),
    (select jsonb_agg(l) from (
      select produto_id, quantidade, valor_total as valor from itens_pedido i
      where pedido_id = p_pedido_id and private.is_plain(i)) l))
$$;

/* What comes off its total. */
create function private.portal_discount(p_pedido_id uuid) returns numeric
language sql stable security definer set search_path = public as $$
  select least(coalesce(sum(desconto), 0), (
    select sum(valor_total) from itens_pedido i where pedido_id = p_pedido_id and private.is_plain(i)))
  from private.promised_savings(p_pedido_id)
$$;

/* How much of that falls on one product, in percent. */
create function private.portal_percent(p_pedido_id uuid, p_produto_id uuid) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(max(percentual) filter (where tipo = 'volume'), 0)
    + coalesce(sum(percentual) filter (where tipo <> 'volume'), 0)
  from private.promised_savings(p_pedido_id) where p_produto_id = any (produtos)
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

