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
      given.forma_pagamento_id, given.data_entrega, given.valor_total, given.observacoes, 'pending', 'b2b');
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
    return saved;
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
  return saved;
end $$;
