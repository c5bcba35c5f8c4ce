-- What an ERP may bring, and is otherwise worked out each night from the orders that are there.

/* The history names customer and product twice, by code and by id; a source brings either. */
create function private.complete_history() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  buyer clientes;
  product produtos;
begin
  new.data := coalesce(new.data, new.datapedido, new.data_pedido);
  new.datapedido := coalesce(new.datapedido, new.data);
  new.data_pedido := coalesce(new.data_pedido, new.data);
  new.produto := coalesce(new.produto, new.produto_codigo);
  if new.cliente_id is not null then
    select * into buyer from clientes where id = new.cliente_id;
  else
    -- Systems that count their customers drop the zeros in front.
    select * into buyer from clientes
    where tenant_id = new.tenant_id and ltrim(codigo, '0') = ltrim(trim(new.cliente), '0')
    order by codigo = new.cliente desc limit 1;
  end if;
  new.cliente_id := buyer.id;
  new.cliente := coalesce(buyer.codigo, new.cliente);
  if new.produto_id is not null then
    select * into product from produtos where id = new.produto_id;
  else
    select * into product from produtos where tenant_id = new.tenant_id and codigo = trim(new.produto);
  end if;
  new.produto_id := product.id;
  new.produto := coalesce(product.codigo, new.produto);
  new.produto_codigo := new.produto;
  new.produto_nome := coalesce(product.nome, new.produto_nome);
  return new;
end $$;
create index on clientes (tenant_id, ltrim(codigo, '0'));
create trigger complete_history before insert or update on pedido_historico
  for each row execute function private.complete_history();

/*
 * An ERP that brings its sales also brings the app's orders, under numbers of its own: up to its last sale the history
 * is its own, and only what is newer comes from the orders.
 */
create function private.fill_purchase_history(p_tenant_id uuid) returns void language plpgsql as $$
declare
  known_until date := (
    select max(data) from pedido_historico where tenant_id = p_tenant_id and pedido_id is null and data <= current_date);
begin
  -- Customers and products that came after their sales.
  update pedido_historico set cliente = cliente
  where tenant_id = p_tenant_id and pedido_id is null and (
    cliente_id is null and exists (
      select from clientes where tenant_id = p_tenant_id and ltrim(codigo, '0') = ltrim(trim(pedido_historico.cliente), '0'))
    or produto_id is null and exists (
      select from produtos where tenant_id = p_tenant_id and codigo = trim(pedido_historico.produto)));
  delete from pedido_historico h using pedidos o
  where h.tenant_id = p_tenant_id and o.id = h.pedido_id
    and (not private.is_sale(o.status) or o.updated_at > h.created_at or h.data <= known_until);
  insert into pedido_historico (
    tenant_id, pedido_id, pedido, cliente, cliente_id, produto, produto_id, quantidade, valortotal, data, created_at)
  select o.tenant_id, o.id, nullif(right(regexp_replace(o.numero, '\D', '', 'g'), 15), '')::bigint, c.codigo, c.id,
    p.codigo, p.id, sum(i.quantidade * i.fator_conversao), sum(i.valor_total), o.data_pedido::date, clock_timestamp()
  from pedidos o
  join clientes c on c.id = o.cliente_id
  join itens_pedido i on i.pedido_id = o.id and not i.is_bonificado and i.quantidade > 0
  join produtos p on p.id = i.produto_id
  where o.tenant_id = p_tenant_id and private.is_sale(o.status) and o.data_pedido >= now() - interval '2 years'
    and (known_until is null or o.data_pedido::date > known_until)
    and not exists (select from pedido_historico h where h.pedido_id = o.id)
  group by o.id, c.id, p.id;
end $$;

/* A curve that came from outside stays; what was worked out here is known by being the last one written. */
create table private.curvas_abc (
  produto_id uuid primary key references produtos on delete cascade,
  curva text
);
grant select, insert, update, delete on private.curvas_abc to service_role;

create function private.fill_abc_curve(p_tenant_id uuid) returns void language sql as $$
  with found as (
    select (item ->> 'id')::uuid as id, item ->> 'classe' as curva
    from analytics_snapshot s cross join jsonb_array_elements(s.payload -> 'items') item
    where s.tenant_id = p_tenant_id and s.kind = 'abc_produtos' and s.vendedor_id is null
  ), changed as (
    update produtos p set curva_abc = f.curva
    from produtos known left join found f on f.id = known.id left join private.curvas_abc own on own.produto_id = known.id
    where known.id = p.id and p.tenant_id = p_tenant_id and p.curva_abc is distinct from f.curva
      and (p.curva_abc is null or p.curva_abc = own.curva)
    returning p.id, p.curva_abc
  )
  insert into private.curvas_abc select * from changed
  on conflict (produto_id) do update set curva = excluded.curva
$$;

/*
 * The score that the order form shows, kept for the sales of the last weeks: how many of the lines and products that the
 * customer's type must have the order holds. A score worked out here bears the id of its order; others came from outside.
 */
create function private.fill_mix_scores(p_tenant_id uuid) returns void language sql set jit = off as $$
  delete from pedido_mix_score s using pedidos o
  where o.tenant_id = p_tenant_id and o.id = s.id and not private.is_sale(o.status);
  with wanted as materialized (
    select tipo_cliente_id, linha_produto_id, null::uuid as produto_id from mix_ideal_tipo_cliente
    where tenant_id = p_tenant_id and ativo and tipo_item = 'BASE'
    union all
    select tipo_cliente_id, null, produto_id from mix_ideal_produtos
    where tenant_id = p_tenant_id and ativo and tipo_item = 'BASE'
  ), orders as materialized (
    select o.id, o.data_pedido, c.tipo_cliente_id, array_agg(distinct p.id) as produtos,
      array_agg(distinct p.linha_produto_id) as linhas
    from pedidos o join clientes c on c.id = o.cliente_id
    join itens_pedido i on i.pedido_id = o.id and i.quantidade > 0 join produtos p on p.id = i.produto_id
    where o.tenant_id = p_tenant_id and private.is_sale(o.status) and o.data_pedido >= now() - interval '40 days'
    group by 1, 2, 3
  ), scores as (
    select o.id, o.data_pedido, round(100 * avg(
      (coalesce(w.linha_produto_id = any (o.linhas), false) or coalesce(w.produto_id = any (o.produtos), false))::int)) as share
    from orders o join wanted w using (tipo_cliente_id) group by 1, 2
  )
  insert into pedido_mix_score as s (id, tenant_id, pedido_id, percentual_mix, status, created_at)
  select id, p_tenant_id, id, share, case when share >= 80 then 'VERDE' when share >= 50 then 'AMARELO' else 'VERMELHO' end,
    data_pedido
  from scores where not exists (select from pedido_mix_score other where other.pedido_id = scores.id and other.id <> scores.id)
  on conflict (id) do update set (percentual_mix, status) = (excluded.percentual_mix, excluded.status)
  where s.percentual_mix <> excluded.percentual_mix
$$;

/*
 * How the smart order served each salesperson, this month and the last: what orders hold of its suggestions, what they
 * left out of them, and which of its offers were taken. The mix is that of each customer who bought: which of the lines
 * that his type should have, or of all lines, were in the month's orders.
 */
create function private.fill_smart_order_kpis(p_tenant_id uuid) returns void language sql set jit = off as $$
  delete from private.sugestoes_mostradas
  where tenant_id = p_tenant_id and dia < date_trunc('month', now()) - interval '1 month';
  with orders as materialized (
    select id, vendedor_id, cliente_id, data_pedido::date as dia, to_char(data_pedido, 'YYYY-MM') as mes from pedidos
    where tenant_id = p_tenant_id and vendedor_id is not null and private.is_sale(status)
      and data_pedido >= date_trunc('month', now()) - interval '1 month'
  ), shown as materialized (
    select vendedor_id, cliente_id, dia, to_char(dia, 'YYYY-MM') as mes, quantidades, ofertas
    from private.sugestoes_mostradas where tenant_id = p_tenant_id
  ), lines as materialized (
    select o.*, i.quantidade, i.produto_id, coalesce(i.produto_id = any (s.ofertas), false) as is_offer,
      -- Nobody orders more, and sums of what a sender has made up would fit no column.
      case when i.quantidade_sugerida > 0 and i.quantidade_sugerida <= 1000000 then i.quantidade_sugerida end as sugerida
    from orders o join itens_pedido i on i.pedido_id = o.id left join shown s using (vendedor_id, cliente_id, dia)
  ), refused as materialized (
    select s.vendedor_id, s.cliente_id, s.dia, s.mes, count(*) as itens, sum(item.value::numeric) as sugerido
    from shown s cross join jsonb_each_text(s.quantidades) item
    where exists (select from orders where (vendedor_id, cliente_id, dia) = (s.vendedor_id, s.cliente_id, s.dia))
      and not exists (
        select from lines where (vendedor_id, cliente_id, dia) = (s.vendedor_id, s.cliente_id, s.dia)
          and produto_id = item.key::uuid)
    group by 1, 2, 3, 4
  ), offers as (
    select s.vendedor_id, s.mes, sum(cardinality(s.ofertas)) as mostradas, sum((
      select count(distinct produto_id) from lines
      where (vendedor_id, cliente_id, dia) = (s.vendedor_id, s.cliente_id, s.dia) and is_offer and sugerida is not null)) as aceitas
    from shown s group by 1, 2
  ), used as (
    select id, vendedor_id, cliente_id, dia, mes, bool_or(sugerida is not null) as tem,
      count(*) filter (where sugerida is not null and not is_offer) as itens,
      count(*) filter (where quantidade = sugerida and not is_offer) as aceitos,
      coalesce(sum(sugerida) filter (where not is_offer), 0) as sugerido,
      coalesce(sum(quantidade) filter (where sugerida is not null and not is_offer), 0) as comprado,
      coalesce(sum(abs(quantidade - sugerida)) filter (where not is_offer), 0) as erro
    from lines group by 1, 2, 3, 4, 5
  ), sums as (
    select vendedor_id, mes, count(*) as pedidos, count(*) filter (where tem or s.dia is not null) as com_sugestao,
      count(*) filter (where u.itens > 0 and u.itens = aceitos and r.dia is null) as aplicou_tudo,
      sum(u.itens) as itens, sum(aceitos) as aceitos, sum(u.sugerido) as sugerido, sum(comprado) as comprado, sum(erro) as erro
    from used u left join refused r using (vendedor_id, cliente_id, dia, mes)
    left join shown s using (vendedor_id, cliente_id, dia, mes)
    group by 1, 2
  ), left_out as (
    select vendedor_id, mes, sum(itens) as itens, sum(sugerido) as sugerido from refused group by 1, 2
  ), basic as (
    select distinct tipo_cliente_id, linha_produto_id from mix_ideal_tipo_cliente
    where tenant_id = p_tenant_id and ativo and tipo_item = 'BASE'
  ), buyers as (
    select l.vendedor_id, l.mes, l.cliente_id, c.tipo_cliente_id, array_agg(distinct p.linha_produto_id) as linhas
    from lines l join clientes c on c.id = l.cliente_id join produtos p on p.id = l.produto_id
    group by 1, 2, 3, 4
  ), wanted as (
    select b.vendedor_id, b.mes, b.cliente_id, coalesce(w.linha_produto_id = any (b.linhas), false) as tem
    from buyers b cross join lateral (
      select linha_produto_id from basic where tipo_cliente_id = b.tipo_cliente_id
      union all
      select id from linhas_produto
      where tenant_id = p_tenant_id and ativo and not exists (select from basic where tipo_cliente_id = b.tipo_cliente_id)
    ) w
  ), scores as (
    select vendedor_id, mes, avg(score) as score from (
      select vendedor_id, mes, cliente_id, avg(tem::int) * 100 as score from wanted group by 1, 2, 3) customers
    group by 1, 2
  )
  insert into smart_order_kpis as k (
    tenant_id, vendedor_id, periodo_referencia, total_pedidos, pedidos_com_sugestao, pedidos_aplicou_tudo,
    total_itens_sugeridos, itens_aceitos, itens_editados, itens_zerados, soma_sugerido, soma_comprado, soma_erro_absoluto,
    total_nbo_exibidos, nbo_aceitos, mix_score_medio)
  select p_tenant_id, vendedor_id, mes, pedidos, com_sugestao, aplicou_tudo, s.itens + coalesce(l.itens, 0), aceitos,
    s.itens - aceitos, coalesce(l.itens, 0), s.sugerido + coalesce(l.sugerido, 0), comprado, erro + coalesce(l.sugerido, 0),
    coalesce(mostradas, 0), coalesce(aceitas, 0), round(coalesce(score, 0), 1)
  from sums s left join left_out l using (vendedor_id, mes) left join offers using (vendedor_id, mes)
  left join scores using (vendedor_id, mes)
  where com_sugestao > 0
  on conflict (tenant_id, vendedor_id, periodo_referencia) do update set
    (total_pedidos, pedidos_com_sugestao, pedidos_aplicou_tudo, total_itens_sugeridos, itens_aceitos, itens_editados,
      itens_zerados, soma_sugerido, soma_comprado, soma_erro_absoluto, total_nbo_exibidos, nbo_aceitos, mix_score_medio)
    = (excluded.total_pedidos, excluded.pedidos_com_sugestao, excluded.pedidos_aplicou_tudo, excluded.total_itens_sugeridos,
      excluded.itens_aceitos, excluded.itens_editados, excluded.itens_zerados, excluded.soma_sugerido,
      excluded.soma_comprado, excluded.soma_erro_absoluto, excluded.total_nbo_exibidos, excluded.nbo_aceitos,
      excluded.mix_score_medio)
$$;

/* After the company's analyses, whose curve it takes over. */
create function private.fill_figures(p_tenant_id uuid) returns void language plpgsql as $$
begin
  perform private.fill_purchase_history(p_tenant_id);
  perform private.fill_abc_curve(p_tenant_id);
  perform private.fill_mix_scores(p_tenant_id);
  perform private.fill_smart_order_kpis(p_tenant_id);
end $$;
