-- An order that was sent holds its goods back from others and moves its salesperson's budget; a draft or a
-- cancelled one does not.

create function private.move_stock(p_pedido_id uuid, p_produto_id uuid, p_tipo text, p_quantidade numeric)
returns void language plpgsql security definer set search_path = public as $$
declare
  product produtos;
  change numeric := case p_tipo when 'reserva' then -p_quantidade else p_quantidade end;
begin
  select * into product from produtos where id = p_produto_id for update;
  -- Without a known stock there is nothing to count down from.
  if product.estoque_disponivel is null then
    return;
  end if;
  update produtos set estoque_disponivel = estoque_disponivel + change where id = p_produto_id;
  insert into movimentacoes_estoque (
    tenant_id, produto_id, produto_codigo, pedido_id, tipo, quantidade, quantidade_anterior, quantidade_posterior)
  values (
    product.tenant_id, p_produto_id, product.codigo, p_pedido_id, p_tipo, p_quantidade,
    product.estoque_disponivel, product.estoque_disponivel + change);
end $$;

create function private.release_order_stock(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform private.move_stock(p_pedido_id, produto_id, 'devolucao', held)
  from (
    select produto_id,
      sum(case tipo when 'reserva' then quantidade when 'devolucao' then -quantidade else 0 end) as held
    from movimentacoes_estoque where pedido_id = p_pedido_id group by produto_id order by produto_id
  ) reserved
  where held > 0;
end $$;

create function private.reserve_order_stock(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
begin
  -- Everybody reserves unless he switched it off for himself.
  if exists (
    select from pedidos p join configuracoes c on c.tenant_id = p.tenant_id and c.vendedor_id = p.digitado_por_user_id
    where p.id = p_pedido_id and not c.reservar_estoque_pedido)
  then
    return;
  end if;
  -- In the order of the ids, so that two orders of the same goods cannot wait for each other.
  perform private.move_stock(p_pedido_id, produto_id, 'reserva', quantity)
  from (
    select produto_id, sum(quantidade * fator_conversao) as quantity
    from itens_pedido where pedido_id = p_pedido_id and produto_id is not null
    group by produto_id order by produto_id
  ) lines
  where quantity > 0;
end $$;

create function private.follow_order_status() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  held boolean := old.status not in ('draft', 'rascunho', 'cancelled');
  holds boolean := new.status not in ('draft', 'rascunho', 'cancelled');
begin
  if held and not holds then
    perform private.release_order_stock(new.id);
    perform private.undo_order_flex(new.id);
  elsif holds and not held then
    perform private.reserve_order_stock(new.id);
    perform private.settle_order_flex(new.id);
    perform private.hold_beyond_flex(new.id);
  elsif private.is_invoiced(new.status) then
    perform private.confirm_order_flex(new.id);
  end if;
  return null;
end $$;
create trigger follow_order_status after update of status on pedidos
  for each row when (old.status is distinct from new.status) execute function private.follow_order_status();
