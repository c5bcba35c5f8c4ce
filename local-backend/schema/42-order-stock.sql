-- An order that was sent holds its goods back from others and moves its salesperson's budget; a draft or a
-- cancelled one does not.

/* When a product's stock was last imported: that figure has taken the place of whatever orders had taken before. */
create table private.estoques_importados (
  produto_id uuid primary key references produtos on delete cascade,
  tenant_id uuid not null,
  em timestamptz not null
);
alter table private.estoques_importados enable row level security;
create policy admins on private.estoques_importados to authenticated
  using (tenant_id = (select current_tenant_id()) and (select is_admin()))
  with check (tenant_id = (select current_tenant_id()) and (select is_admin())
    and exists (select from produtos where id = produto_id));
grant select, insert, update on private.estoques_importados to authenticated;

/* Books what the order holds too little or too much of; called again it finds nothing to do. */
create function private.settle_order_stock(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  holds boolean := (
    select private.is_placed(p.status)
      -- Everybody reserves unless he switched it off for himself.
      and not exists (
        select from configuracoes c
        where c.tenant_id = p.tenant_id and c.vendedor_id = p.digitado_por_user_id and not c.reservar_estoque_pedido)
    from pedidos p where p.id = p_pedido_id);
  change record;
begin
  select array_agg(product) as products, array_agg(missing) as missing into change
  from (
    select coalesce(held.produto_id, lines.produto_id) as product,
      greatest(coalesce(lines.quantity, 0) - coalesce(held.quantity, 0), -coalesce(held.returnable, 0)) as missing
    from (
      select produto_id, sum(taken) as quantity, sum(taken) filter (where em is null or created_at > em) as returnable
      from movimentacoes_estoque left join private.estoques_importados using (produto_id),
        lateral (select case tipo when 'reserva' then quantidade when 'devolucao' then -quantidade else 0 end) m (taken)
      where pedido_id = p_pedido_id group by produto_id) held
    full join (
      -- The line of a fixed combo has the factor 1 whatever its unit, and its boxes are full all the same.
      select produto_id, sum(quantidade * coalesce(case when combo_id is not null then (
        select nullif(u.fator_conversao, 0) from produtos_unidades u
        where u.produto_id = i.produto_id and u.unidade_id = i.unidade_id order by u.ativo desc limit 1) end,
        fator_conversao)) as quantity
      from itens_pedido i where holds and pedido_id = p_pedido_id and produto_id is not null
      group by produto_id) lines on lines.produto_id = held.produto_id) compared
  where missing <> 0;
  if change.products is null then
    return;
  end if;
  -- In the order of the ids, so that two orders of the same goods cannot wait for each other, and without keeping others
  -- from naming these products in their lines.
  perform from produtos where id = any (change.products) order by id for no key update;
  with moved as (
    -- Without a known stock there is nothing to count down from.
    update produtos p set estoque_disponivel = p.estoque_disponivel - c.missing
    from unnest(change.products, change.missing) c (product, missing)
    where p.id = c.product and p.estoque_disponivel is not null
    returning p.tenant_id, p.id, p.codigo, c.missing, p.estoque_disponivel as after)
  insert into movimentacoes_estoque (
    tenant_id, produto_id, produto_codigo, pedido_id, tipo, quantidade, quantidade_anterior, quantidade_posterior, created_at)
  select tenant_id, id, codigo, p_pedido_id, case when missing > 0 then 'reserva' else 'devolucao' end, abs(missing),
    after + missing, after, clock_timestamp()
  from moved;
end $$;

/* Accounts are locked before products here and everywhere, or two changes could wait for each other. */
create function private.follow_order_status() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if new.vendedor_id is distinct from old.vendedor_id then
    perform private.undo_order_flex(new.id);
  end if;
  perform private.settle_order_flex(new.id);
  if private.is_placed(new.status) <> private.is_placed(old.status) then
    perform private.settle_order_stock(new.id);
  end if;
  return null;
end $$;
create trigger follow_order_status after update of status, vendedor_id on pedidos for each row
  when (old.status is distinct from new.status or old.vendedor_id is distinct from new.vendedor_id)
  execute function private.follow_order_status();
