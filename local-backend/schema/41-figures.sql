-- What counts in a figure, said once: whoever shows one asks here. The app's own sums do so in shared/orderFigures.ts.

/* Drafts and cancelled orders are no sales. */
create function private.is_sale(p_status text) returns boolean language sql immutable as $$
  select p_status not in ('draft', 'rascunho', 'cancelled', 'cancelado')
$$;

/*
 * What counts towards a goal: gross, and everything that was not cancelled, as the salesperson has already done his
 * part. The reports count net sales instead.
 */
create function private.counts_for_goal(p_status text) returns boolean language sql immutable as $$
  select p_status not in ('cancelled', 'cancelado')
$$;

/* What was given away is no sale. */
create function private.net_value(o pedidos) returns numeric language sql immutable as $$
  select greatest(0, coalesce(o.valor_total, 0) - coalesce(o.valor_bonificacao, 0))
$$;

/* What customers bought. `p_team` is null for the whole company. */
create function private.sales_of(p_tenant_id uuid, p_team uuid[])
returns table (pedido_id uuid, cliente_id uuid, at timestamptz, net numeric) language sql stable as $$
  select o.id, o.cliente_id, o.data_pedido, private.net_value(o) from pedidos o
  where o.tenant_id = p_tenant_id and o.cliente_id is not null and private.is_sale(o.status)
    and private.net_value(o) > 0 and (p_team is null or o.vendedor_id = any (p_team))
$$;

/* A line of three boxes of 24 holds 72 pieces. */
create function private.pieces(i itens_pedido) returns numeric language sql immutable as $$
  select coalesce(i.quantidade, 0) * coalesce(nullif(i.fator_conversao, 0), 1)
$$;

create function private.is_unpaid(bill boletos) returns boolean language sql immutable as $$
  select bill.data_pagamento is null and lower(bill.status) not in ('pago', 'baixado', 'cancelado')
$$;

/* A bill that is partly paid counts with what is left of it. */
create function private.open_value(bill boletos) returns numeric language sql immutable as $$
  select coalesce(bill.valor_saldo, bill.valor, 0)
$$;

/* Somebody stood in the shop, whether or not he sold. The app writes "realizada" only with an order. */
create function private.was_visited(p_status text) returns boolean language sql immutable as $$
  select p_status in ('realizada', 'venda_sem_sucesso')
$$;

/* The active customers whom these salespeople serve: those linked to them, or whose only salesperson they are. */
create function private.portfolio(p_vendedores uuid[]) returns table (vendedor_id uuid, cliente_id uuid)
language sql stable as $$
  select l.vendedor_id, l.cliente_id from clientes_vendedores l join clientes c on c.id = l.cliente_id
  where l.ativo and c.status = 'ativo' and l.vendedor_id = any (p_vendedores)
  union all
  select c.vendedor_id, c.id from clientes c
  where c.status = 'ativo' and c.vendedor_id = any (p_vendedores)
    and not exists (select from clientes_vendedores l where l.cliente_id = c.id and l.ativo)
$$;
