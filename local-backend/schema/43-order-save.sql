-- Saving an order with its lines in one step.

/*
 * The highest discount for a product: the narrowest rule counts, 100 is none. Of a customer's salespeople the first
 * counts, and the one who sells: without a network his device knows only his own ceilings.
 */
create function private.seller_ceiling(p_order pedidos, p_produto_id uuid) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(max(coalesce(rule.percentual_desconto, 100)), 100)
  from (
    select vendedor_id, row_number() over (order by data_vinculo, id) = 1 as is_first
    from clientes_vendedores where cliente_id = p_order.cliente_id and ativo) link
  left join lateral (
    select percentual_desconto from desconto_maximo_vendedor d
    where d.tenant_id = p_order.tenant_id
      and (d.vendedor_id is null or d.vendedor_id = link.vendedor_id)
      and (d.produto_id is null or d.produto_id = p_produto_id)
    order by d.vendedor_id is null, d.produto_id is null
    limit 1) rule on true
  where link.is_first or link.vendedor_id = (
    select id from vendedores where user_id = p_order.digitado_por_user_id limit 1)
$$;

/* The highest discount for an order of this value in the customer's state; null above the last band. */
create function private.state_ceiling(p_order pedidos) returns numeric
language sql stable security definer set search_path = public as $$
  select band.vl_desconto
  from desconto_maximo_uf_valor band join clientes c on c.id = p_order.cliente_id
  where band.tenant_id = p_order.tenant_id and band.ativo and trim(c.uf) <> ''
    and upper(trim(band.sg_uf)) in ('', upper(trim(c.uf)))
    and band.vl_pedido >= (
      select coalesce(sum(preco_unitario * quantidade) filter (where not is_bonificado), 0)
      from itens_pedido where pedido_id = p_order.id)
  order by band.vl_pedido, band.vl_desconto desc
  limit 1
$$;

/*
 * Values that follow from quantity, price and discount must do so, or an order could cost what its sender likes.
 * Stored discounts have two places, and earlier versions of the app rounded each figure for itself, which moves a
 * value by half a cent a unit.
 */
create function private.check_amounts(p_order pedidos) returns void
language plpgsql security definer set search_path = public as $$
begin
  if exists (
      select from itens_pedido
      where pedido_id = p_order.id and (
        quantidade <= 0 or preco_unitario < 0 or percentual_desconto not between 0 and 100
        or abs(coalesce(valor_total, 0) - quantidade * preco_unitario * (1 - percentual_desconto / 100))
          > 0.01 + quantidade * (0.005 + preco_unitario * 0.00005)))
    or exists (
      select from itens_pedido where pedido_id = p_order.id
      having abs(coalesce(sum(valor_total), 0) - p_order.valor_total) > 0.01 + count(*) * 0.005)
  then
    raise exception 'Os valores do pedido não conferem com seus itens.' using errcode = '23514';
  end if;
end $$;

/* What the payment condition adds to the prices of the order's table. */
create function private.condition_factor(p_order pedidos) returns numeric
language sql stable security definer set search_path = public as $$
  select 1 + coalesce((
    select term.pr_acrescimo
    from condicao_pag_tabela term
    join tabelas_preco t on t.codigo = term.tabela_preco_codigo
    join condicoes_pagamento c on c.codigo = term.condicao_pagamento_codigo
    where term.tenant_id = p_order.tenant_id and term.situacao = '1'
      and t.id = p_order.tabela_preco_id and c.id = p_order.condicao_pagamento_id
    order by term.id limit 1), 0) / 100
$$;

/* Today's price of the line's product in the order's table, for one of the line's sale units. */
create function private.table_price(p_order pedidos, p_line itens_pedido) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(nullif(u.preco, 0),
    case when own.id is null then p.preco_base * (1 + coalesce(t.percentual_ajuste, 0) / 100) else own.preco end
      * private.condition_factor(p_order)
      -- A box whose unit is gone still holds what it held; less than one base unit only a known unit holds.
      * coalesce(nullif(u.fator_conversao, 0), greatest(p_line.fator_conversao, 1)))
  from produtos p
  left join tabelas_preco t on t.id = p_order.tabela_preco_id
  left join precos_produto own on own.tabela_preco_id = t.id and own.produto_id = p.id
  left join produtos_unidades u on u.produto_id = p.id and u.unidade_id = p_line.unidade_id
  where p.tenant_id = p_order.tenant_id
    and (p.id = p_line.produto_id or p_line.produto_id is null and p.codigo = p_line.produto_codigo)
  order by u.ativo desc nulls last limit 1
$$;

create function private.codes_in(p_list text) returns text[] language sql immutable as $$
  select array(select trim(code) from unnest(string_to_array(p_list, ',')) code)
$$;

/*
 * Whether an offer held for the order: today, or on the day when it was taken. Orders from a device without a network
 * come in days later, but not weeks.
 */
create function private.held_for(p_order pedidos, p_first_day date, p_last_day date) returns boolean
language sql stable as $$
  select exists (
    select from unnest(array[greatest(p_order.data_pedido, now() - interval '7 days')::date, current_date]) day
    where day between coalesce(p_first_day, day) and coalesce(p_last_day, day))
$$;

/* How much of these products the order buys; gifts of campaigns are none of it. */
create function private.bought(p_order pedidos, p_codes text[]) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(sum(quantidade), 0) from itens_pedido
  where pedido_id = p_order.id and campanha_id is null and produto_codigo = any (p_codes)
$$;

/* How many units a campaign gives for what the order buys, by the terms that the order form goes by. */
create function private.campaign_gift(p_campaign campanhas_comerciais, p_order pedidos) returns numeric
language plpgsql stable security definer set search_path = public as $$
declare
  codes text[] := private.codes_in(p_campaign.cd_produto_compra);
  bought numeric := private.bought(p_order, codes);
  needed numeric := coalesce(p_campaign.qt_produto_compra, 0);
  least_each numeric := coalesce(p_campaign.qt_produto_minimo, 0);
begin
  if not p_campaign.ativo or not private.held_for(p_order, p_campaign.dt_inicio, p_campaign.dt_fim)
    or bought < greatest(needed, coalesce(p_campaign.qt_minima, 0))
    or coalesce(p_campaign.sg_uf, '') not in ('', '0') and not coalesce(
      (select trim(uf) from clientes where id = p_order.cliente_id) = any (private.codes_in(p_campaign.sg_uf)), false)
    or coalesce(p_campaign.cd_vendedores, '') not in ('', '0') and exists (
      select from vendedores where id = p_order.vendedor_id
        and trim(codigo) <> all (private.codes_in(p_campaign.cd_vendedores)))
    or coalesce(p_campaign.vl_minimo_pedido, 0) > (
      select coalesce(sum(valor_total), 0) from itens_pedido where pedido_id = p_order.id and campanha_id is null)
    or coalesce(p_campaign.cd_produto_minimo, '') not in ('', '0')
      and private.bought(p_order, array[trim(p_campaign.cd_produto_minimo)]) < least_each
    or coalesce(p_campaign.nr_produtos_minimo, 0) > (
      select count(distinct produto_codigo) from itens_pedido
      where pedido_id = p_order.id and campanha_id is null and quantidade > 1 and produto_codigo = any (codes))
    or coalesce(p_campaign.cd_produtos_minimos, '') not in ('', '0') and exists (
      select from unnest(private.codes_in(p_campaign.cd_produtos_minimos)) code
      where private.bought(p_order, array[code]) < greatest(least_each, 0.000001))
  then
    return 0;
  end if;
  return case p_campaign.id_opcao_qtd
    when 1 then floor(p_campaign.qt_produto_ganha * bought / nullif(needed, 0))
    when 2 then floor(bought / nullif(needed, 0)) * p_campaign.qt_produto_ganha
    when 3 then p_campaign.qt_produto_ganha
  end;
end $$;

/* Whether the customer is one of those for whom the combo is meant. */
create function private.gets_combo(p_order pedidos, p_combo_id uuid, p_escopo text) returns boolean
language sql stable security definer set search_path = public as $$
  select private.combo_visible(p_combo_id, p_escopo, uf, p_order.vendedor_id, id)
  from clientes where id = p_order.cliente_id
$$;

/* What the mix combos give for the order's purchase: the items of every tier that each has reached. */
create function private.mix_bonus_offers(p_order pedidos)
returns table (combo_id uuid, produto_id uuid, preco_unitario numeric, most numeric)
language sql stable security definer set search_path = public as $$
  select m.id, item.produto_id, coalesce(item.preco_unitario, 0), tier.qtd_bonus_maxima
  from combos_mix_bonus m
  join combos_mix_bonus_faixas tier on tier.combo_id = m.id and tier.qtd_venda_minima <= (
    select coalesce(sum(i.quantidade), 0) from itens_pedido i
    where i.pedido_id = p_order.id and not i.is_bonificado
      and i.produto_id in (select e.produto_id from combos_mix_bonus_elegiveis e where e.combo_id = m.id))
  join combos_mix_bonus_faixa_itens item on item.faixa_id = tier.id
  where m.tenant_id = p_order.tenant_id and m.ativo and private.held_for(p_order, m.data_inicio, m.data_fim)
    and private.gets_combo(p_order, m.id, 'combo_mix_bonus')
$$;

/*
 * The price at which a mix combo gives the line's product; null when the order takes more than its combos give. A line
 * doesn't say which combo gave it, so they are counted together, each as its best tier. A gift that was taken before
 * more was bought keeps the price of its own tier.
 */
create function private.mix_bonus_price(p_order pedidos, p_line itens_pedido) returns numeric
language sql stable security definer set search_path = public as $$
  with offers as (select * from private.mix_bonus_offers(p_order)),
  taken as (
    select i.produto_id, i.quantidade * i.fator_conversao as quantidade from itens_pedido i
    where i.pedido_id = p_order.id and i.is_bonificado and exists (
      select from offers o where o.produto_id = i.produto_id and abs(o.preco_unitario - i.preco_unitario) <= 0.005))
  select preco_unitario from offers
  where produto_id = p_line.produto_id
    and (select sum(quantidade) from taken where produto_id = p_line.produto_id) <= (
      select sum(most) from (
        select max(most) as most from offers o where o.produto_id = p_line.produto_id group by combo_id) best)
    and (select sum(quantidade) from taken) <= (
      select sum(most) from (select max(most) as most from offers group by combo_id) best)
  order by abs(preco_unitario - p_line.preco_unitario), preco_unitario limit 1
$$;

/* The price under which a combo, a campaign or a bonus gives the line; null where none of them does. */
create function private.special_price(p_order pedidos, p_line itens_pedido) returns numeric
language sql stable security definer set search_path = public as $$
  select case
    when p_line.is_bonificado then least(
      (select own.preco from precos_produto own
       join empresa_configuracoes e on e.tabela_preco_bonificacao_id = own.tabela_preco_id
       where e.tenant_id = p_order.tenant_id and own.produto_id = p_line.produto_id limit 1),
      private.mix_bonus_price(p_order, p_line))
    when p_line.campanha_id is not null then
      (select coalesce(c.vl_produto_ganha, 0) from campanhas_comerciais c
       where c.id = p_line.campanha_id and c.tenant_id = p_order.tenant_id
         and trim(c.cd_produto_ganha) = p_line.produto_codigo
         and private.campaign_gift(c, p_order) >= (
           select sum(quantidade * fator_conversao) from itens_pedido
           where pedido_id = p_order.id and campanha_id = c.id))
    when p_line.combo_id is not null then
      (select min(nullif(item.preco_unitario, 0)) * private.condition_factor(p_order)
       from combos c join combos_itens item on item.combo_id = c.id
       where c.tenant_id = p_order.tenant_id and c.codigo = p_line.combo_codigo
         and item.produto_id = p_line.produto_id)
    -- Goods that were on the order before the group have a unit, and keep the price of their table.
    when p_line.combo_grupo_id is not null and p_line.unidade_id is null then
      (select min(nullif(preco_unitario, 0)) * private.condition_factor(p_order)
       from combos_grupo_produtos
       where combo_grupo_id = p_line.combo_grupo_id and produto_id = p_line.produto_id)
  end
$$;

/* The highest discount that the quantity of a product earns. */
create function private.volume_discount(p_order pedidos, p_produto_id uuid, p_quantidade numeric) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(max(tier.percentual_desconto), 0)
  from politicas_desconto policy join faixas_desconto tier on tier.politica_id = policy.id
  where policy.tenant_id = p_order.tenant_id and policy.ativo
    and (policy.cliente_id = p_order.cliente_id or policy.produto_id = p_produto_id
      or policy.grupo_id = (select grupo_id from produtos where id = p_produto_id))
    and private.held_for(p_order, policy.data_inicio, policy.data_fim) and tier.quantidade_minima <= p_quantidade
$$;

/*
 * Whether something is sold further below today's price than the company allows without approval, price cut and
 * discount taken together. The sender's own reference price proves nothing, and neither does his word that a combo or
 * a campaign gives the goods. Such an order is never refused: it may have been taken before the price went up.
 */
create function private.is_underpriced(p_order pedidos, p_allowed_percent numeric) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from itens_pedido i left join combos_grupo g on g.id = i.combo_grupo_id
    cross join lateral (select case
      -- A group's discount falls on every line of its products, gifts included.
      when i.is_bonificado or i.campanha_id is not null then coalesce(g.desconto_percentual, 0)
      -- Whether its combo gives as much is judged beside this.
      when i.combo_id is not null then i.percentual_desconto
      else greatest(g.desconto_percentual, private.volume_discount(p_order, i.produto_id, i.quantidade),
        least(p_allowed_percent, private.state_ceiling(p_order), private.seller_ceiling(p_order, i.produto_id)))
    end as percent) allowed
    where i.pedido_id = p_order.id
      and i.preco_unitario * (1 - coalesce(i.percentual_desconto, 0) / 100) < -0.01 + (1 - allowed.percent / 100)
        * least(private.table_price(p_order, i), private.special_price(p_order, i)
          -- Gifts are priced by the base unit, and may be typed in boxes.
          * case when i.is_bonificado or i.campanha_id is not null then i.fator_conversao else 1 end)
      -- Nobody knows what goods of this code cost.
      or i.pedido_id = p_order.id and i.produto_id is null and trim(i.produto_codigo) <> '')
$$;

/*
 * Whether a combo is named for goods that it doesn't hold or a customer who doesn't get it, or its discount taken
 * without what earns it.
 */
create function private.misuses_combo(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from itens_pedido i
    where i.pedido_id = p_order.id and i.combo_id is not null and i.percentual_desconto > 0.01 + coalesce((
      select max(c.desconto_percentual) from combos c join combos_itens item on item.combo_id = c.id
      where c.tenant_id = p_order.tenant_id and c.codigo = i.combo_codigo and item.produto_id = i.produto_id
        and private.gets_combo(p_order, c.id, 'combo')), 0))
  -- The price of a combo is that of the whole kit.
  or exists (
    select from (select distinct combo_codigo from itens_pedido where pedido_id = p_order.id and combo_id is not null) used
    join combos c on c.tenant_id = p_order.tenant_id and c.codigo = used.combo_codigo
    join combos_itens item on item.combo_id = c.id
    left join lateral (
      select sum(quantidade) as quantity from itens_pedido
      where pedido_id = p_order.id and combo_codigo = c.codigo and produto_id = item.produto_id) line on true
    group by c.id
    having not c.ativo or not private.held_for(p_order, c.data_inicio, c.data_fim)
      or min(coalesce(line.quantity, 0) / nullif(item.quantidade, 0))
        < max(coalesce(line.quantity, 0) / nullif(item.quantidade, 0)) - 0.001)
  or exists (
    select from itens_pedido i join combos_grupo g on g.id = i.combo_grupo_id
    where i.pedido_id = p_order.id
    group by g.id
    having sum(i.quantidade) < g.quantidade_minima
      or not g.ativo or not private.held_for(p_order, g.data_inicio, g.data_fim)
      or not private.gets_combo(p_order, g.id, 'combo_grupo')
      or not bool_and(i.produto_id in (
        select produto_id from combos_grupo_produtos where combo_grupo_id = g.id)))
$$;

/* Whether the order gives away more than the company allows without approval; what a mix combo gives is free. */
create function private.gives_too_much(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from empresa_configuracoes e
    where e.tenant_id = p_order.tenant_id and e.controle_bonificacao_ativo
      and e.valor_maximo_bonificacao_sem_aprovacao > 0
      and e.valor_maximo_bonificacao_sem_aprovacao < (
        select sum(i.valor_total) from itens_pedido i
        where i.pedido_id = p_order.id and i.is_bonificado
          and private.mix_bonus_price(p_order, i) is distinct from i.preco_unitario))
$$;

/* Whether a discount for quantity covers this reduction. */
create function private.earns_volume_discount(
  p_order pedidos, p_produto_id uuid, p_grupo_id uuid, p_quantidade numeric, p_percentual numeric
) returns boolean language sql stable security definer set search_path = public as $$
  select exists (
    select from politicas_desconto policy join faixas_desconto tier on tier.politica_id = policy.id
    where policy.tenant_id = p_order.tenant_id and policy.ativo
      and (policy.cliente_id = p_order.cliente_id or policy.produto_id = p_produto_id
        or policy.grupo_id = p_grupo_id)
      -- An order that is changed or sent on a later day earns what holds then, too.
      and exists (
        select from unnest(array[p_order.data_pedido::date, current_date]) day
        where day between coalesce(policy.data_inicio, '-infinity') and coalesce(policy.data_fim, 'infinity'))
      and tier.quantidade_minima <= p_quantidade and tier.percentual_desconto >= p_percentual - 0.01)
$$;

/* The order's lines at today's prices of the portal; those of goods that it doesn't sell have no value. */
create function private.portal_lines(p_order pedidos)
returns table (produto_id uuid, grupo_id uuid, quantidade numeric, valor numeric, valor_pedido numeric)
language sql stable security definer set search_path = public as $$
  select i.produto_id, p.grupo_id, i.quantidade,
    case when p.ativo and p.visivel_b2b then round(i.quantidade * coalesce(own.preco, p.preco_base), 2) end,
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

/* Whether a customer's own order costs what the portal asks of him, the whole and each line. */
create function private.pays_portal_price(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select coalesce(
    bool_and(coalesce(valor_pedido >= valor - 0.0101, false))
      and p_order.valor_total >= private.portal_total(p_order) - 0.01 * (1 + count(*)), false)
  from private.portal_lines(p_order)
$$;

/* Whether the order has other prices than those of the one table that its customer may buy from. */
create function private.leaves_price_table(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from clientes c left join empresa_configuracoes e on e.tenant_id = c.tenant_id
    where c.id = p_order.cliente_id and c.tabela_preco_id <> p_order.tabela_preco_id
      and coalesce(c.restringir_tabela_preco, e.restringir_tabela_preco_cliente))
$$;

/* Whether the company wants to read the remarks first; those of customers' own orders are always filled in. */
create function private.needs_reading(p_order pedidos) returns boolean
language sql stable security definer set search_path = public as $$
  select trim(coalesce(p_order.observacoes, '')) <> '' and p_order.origem is distinct from 'b2b' and exists (
    select from empresa_configuracoes where tenant_id = p_order.tenant_id and aprovacao_pedido_com_observacao)
$$;

/* The rule of the company that the order breaks, as its sender reads it; null when it breaks none. */
create function private.broken_rule(p_order pedidos) returns text
language plpgsql stable security definer set search_path = public as $$
declare
  company empresa_configuracoes;
  condition condicoes_pagamento;
  customer_status text := (select lower(status) from clientes where id = p_order.cliente_id);
  owes boolean;
  least_value numeric;
begin
  select * into company from empresa_configuracoes where tenant_id = p_order.tenant_id;
  if company.bloquear_digitacao_pedidos then
    return 'A digitação de pedidos está bloqueada pela empresa.';
  elsif my_customer_ids() is not null then
    return null;
  elsif customer_status = 'bloqueado' then
    return 'Cliente bloqueado. Não é possível digitar pedidos para este cliente.';
  end if;

  select * into condition from condicoes_pagamento where id = p_order.condicao_pagamento_id;
  owes := exists (
    select from boletos b
    where b.cliente_id = p_order.cliente_id and private.is_unpaid(b) and b.data_vencimento < current_date);
  if owes and exists (
    select from configuracoes
    where vendedor_id = auth.uid() and tenant_id = current_tenant_id() and bloquear_cliente_inadimplente)
  then
    return 'Cliente com boletos vencidos: a empresa não permite novos pedidos.';
  elsif owes and condition.descricao !~* 'antecipad|[aàá]\s+vista' then
    return 'Cliente com títulos vencidos: escolha uma condição de pagamento antecipada.';
  end if;

  least_value := greatest(company.valor_minimo_pedido, case when company.condicao_pag_vinculada_tabela then (
    select term.vl_faixa_min from condicao_pag_tabela term join tabelas_preco t on t.codigo = term.tabela_preco_codigo
    where term.tenant_id = p_order.tenant_id and term.situacao = '1' and t.id = p_order.tabela_preco_id
      and term.condicao_pagamento_codigo = condition.codigo
    order by term.id limit 1) end);
  if p_order.valor_total < least_value then
    return format('O pedido mínimo é de R$ %s.', replace(round(least_value, 2)::text, '.', ','));
  elsif company.validar_valor_minimo_parcela
    and round(p_order.valor_total / greatest(condition.parcelas, 1), 2) < condition.valor_minimo_parcela
  then
    return format('A parcela mínima desta condição é de R$ %s.',
      replace(round(condition.valor_minimo_parcela, 2)::text, '.', ','));
  end if;
  return null;
end $$;

/*
 * Holds the order to the company's rules and every line to both ceilings, and for approval where the company asks for
 * one. Combos, campaigns and gifts have rules of their own, and so has a discount that the quantity earned. Refused is
 * what the sender's own form knows to be forbidden; where he wrote the order without a network, an approver decides.
 */
create function private.check_discounts(p_order pedidos, p_was_offline boolean default false) returns void
language plpgsql security definer set search_path = public as $$
declare
  line record;
  company empresa_configuracoes;
  for_state numeric := private.state_ceiling(p_order);
  for_seller numeric;
  without_approval numeric;
  broken text := case when not private.is_system() then private.broken_rule(p_order) end;
  is_portal_order boolean := p_order.origem = 'b2b' and private.pays_portal_price(p_order);
  needs_approval boolean;
begin
  select * into company from empresa_configuracoes where tenant_id = p_order.tenant_id;
  without_approval := coalesce(company.limite_flexibilidade_preco, 10);
  if broken is not null and not p_was_offline then
    raise exception '%', broken using errcode = '23514';
  end if;
  needs_approval := broken is not null;
  -- Nobody bargains with a customer who orders for himself: his price is that of the portal.
  if my_customer_ids() is not null then
    needs_approval := needs_approval or not is_portal_order;
  elsif not is_portal_order then
    needs_approval := needs_approval or private.misuses_combo(p_order) or private.gives_too_much(p_order)
      or private.needs_reading(p_order) or private.leaves_price_table(p_order)
      or private.is_underpriced(p_order, without_approval)
      or p_order.valor_total < (
        select sum(valor_total) - 0.01 * (1 + count(*)) from itens_pedido where pedido_id = p_order.id);
    for line in
      select i.*, coalesce(p.codigo, i.produto_codigo) as code, p.grupo_id,
        -- As the sender's form shows it; what it keeps silent about was found out above.
        greatest(coalesce(i.percentual_flexibilidade, 0), 0) + coalesce(i.percentual_desconto, 0) as reduction
      from itens_pedido i left join produtos p on p.id = i.produto_id
      left join combos_grupo g on g.id = i.combo_grupo_id
      where i.pedido_id = p_order.id and i.combo_id is null and i.campanha_id is null and not i.is_bonificado
        and (g.id is null or i.percentual_desconto > coalesce(g.desconto_percentual, 0) + 0.01)
    loop
      -- Prices are stored in cents, which moves the percentage of a cheap product a little.
      continue when line.reduction <= 0.01 or private.earns_volume_discount(
        p_order, line.produto_id, line.grupo_id, line.quantidade, line.reduction);
      for_seller := private.seller_ceiling(p_order, line.produto_id);
      needs_approval := needs_approval or line.reduction > least(without_approval, for_state, for_seller) + 0.01;
      continue when p_was_offline;
      -- The words after "desconto" choose the title that the salesperson reads, so the product stands before it.
      if line.reduction > for_state + 0.01 then
        raise exception 'Produto %: desconto de % %% acima do limite de % %% para o estado e o valor do pedido.',
          line.code, round(line.reduction, 2), round(for_state, 2) using errcode = '23514';
      elsif line.reduction > for_seller + 0.01 then
        raise exception 'Produto %: desconto de % %% acima do máximo do vendedor, que é de % %%.',
          line.code, round(line.reduction, 2), round(for_seller, 2) using errcode = '23514';
      elsif line.reduction > without_approval + 0.01 and not company.permitir_envio_aprovacao then
        raise exception 'O envio para aprovação está desabilitado. Ajuste os itens para salvar o pedido.'
          using errcode = '23514';
      end if;
    end loop;
  end if;
  if needs_approval then
    update pedidos set status = 'pending_approval', requer_aprovacao_preco = true
    where id = p_order.id and status not in ('draft', 'rascunho', 'cancelled', 'pending_approval');
  end if;
end $$;

/*
 * Refuses an order that the rules forbid, whoever sends it; called after its lines are written. Further rules
 * stand here. The message reaches the salesperson, and its words choose the title of the notice.
 */
create function private.check_order(p_pedido_id uuid, p_was_offline boolean default false) returns void
language plpgsql security definer set search_path = public as $$
declare
  saved pedidos;
begin
  select * into saved from pedidos where id = p_pedido_id;
  if saved.cliente_id is null
    or not exists (select from clientes where id = saved.cliente_id and tenant_id = saved.tenant_id)
  then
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
  perform private.check_amounts(saved);
  if saved.status not in ('draft', 'rascunho', 'cancelled') then
    perform private.check_discounts(saved, p_was_offline);
  end if;
end $$;

/* A draft was never judged, and a cancelled order may not have been: both are when they are sent, by whatever way. */
create function private.check_sent_draft() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_discounts(new);
  return null;
end $$;
create trigger check_sent_draft after update of status on pedidos for each row
  when (old.status in ('draft', 'rascunho', 'cancelled') and new.status not in ('draft', 'rascunho', 'cancelled'))
  execute function private.check_sent_draft();

/* Prices and discounts were judged for this customer, table and condition: with others they are judged again. */
create function private.check_changed_terms() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.is_system() and not is_admin() then
    perform private.check_discounts(new);
  end if;
  return null;
end $$;
create trigger check_changed_terms after update of cliente_id, tabela_preco_id, condicao_pagamento_id on pedidos
  for each row when (
    old.status not in ('draft', 'rascunho', 'cancelled') and new.status not in ('draft', 'rascunho', 'cancelled')
    and (old.cliente_id, old.tabela_preco_id, old.condicao_pagamento_id)
      is distinct from (new.cliente_id, new.tabela_preco_id, new.condicao_pagamento_id))
  execute function private.check_changed_terms();

/* Texts left empty by a form mean "none". */
create function private.without_blanks(fields jsonb) returns jsonb language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value) filter (where value <> '""'), '{}') from jsonb_each(fields)
$$;

/* With rights of its own: nobody writes lines past the checks. The caller has found the order with his. */
create function private.write_order_lines(p_pedido_id uuid, p_itens jsonb) returns void
language plpgsql security definer set search_path = public as $$
begin
  delete from itens_pedido where pedido_id = p_pedido_id;
  insert into itens_pedido (
    tenant_id, pedido_id, produto_id, produto_codigo, quantidade, preco_unitario, percentual_desconto, valor_total,
    unidade_id, fator_conversao, preco_referencia, percentual_flexibilidade, combo_id, combo_codigo, combo_nome,
    combo_quantidade, combo_grupo_id, combo_grupo_aplicado, is_bonificado, quantidade_sugerida, suggestion_run_id,
    aceitou_sugestao, campanha_id, campanha_operacao)
  select
    p.tenant_id, p.id, i.produto_id, i.produto_codigo, i.quantidade, coalesce(i.preco_unitario, 0),
    coalesce(i.percentual_desconto, 0), i.valor_total, i.unidade_id, coalesce(nullif(i.fator_conversao, 0), 1),
    i.preco_referencia, coalesce(i.percentual_flexibilidade, 0), i.combo_id, i.combo_codigo, i.combo_nome,
    i.combo_quantidade, i.combo_grupo_id, coalesce(i.combo_grupo_aplicado, false), coalesce(i.is_bonificado, false),
    i.quantidade_sugerida, i.suggestion_run_id, i.aceitou_sugestao, i.campanha_id, i.campanha_operacao
  from pedidos p
  cross join jsonb_array_elements(p_itens) with ordinality as given (fields, position)
  cross join jsonb_populate_record(null::itens_pedido, private.without_blanks(given.fields)) i
  where p.id = p_pedido_id
  order by given.position;
  update itens_pedido i set produto_id = p.id
  from produtos p
  where i.pedido_id = p_pedido_id and i.produto_id is null and p.tenant_id = i.tenant_id
    and p.codigo = trim(i.produto_codigo);
  -- What a product is called, what its unit holds and what it costs is not for the sender to say.
  update itens_pedido i set
    produto_codigo = p.codigo,
    fator_conversao = case
      -- Combos, campaigns and gifts are priced by the base unit.
      when i.combo_id is not null or i.unidade_id is null
        and (i.combo_grupo_id is not null or i.campanha_id is not null or i.is_bonificado) then 1
      else coalesce((
      select nullif(fator_conversao, 0) from produtos_unidades
      where produto_id = p.id and unidade_id = i.unidade_id order by ativo desc limit 1),
      greatest(i.fator_conversao, 1)) end,
    -- Goods that came with a combo have none.
    preco_referencia = case when i.preco_referencia is not null and i.combo_id is null
      then coalesce(round(private.table_price(o, i), 2), i.preco_referencia) else i.preco_referencia end
  from produtos p, pedidos o
  where i.pedido_id = p_pedido_id and o.id = i.pedido_id and p.id = i.produto_id and p.tenant_id = i.tenant_id;
end $$;

/* Cents as devices round them, in double precision: the order shows the same taxes in the form and ever after. */
create function private.device_cents(p_value double precision) returns numeric language sql immutable as $$
  select round(floor(p_value * 100 + 0.5)::numeric / 100, 2)
$$;

/*
 * What an order is worth: the total as the device worked it out, which `check_order` then holds against the lines,
 * the value given away, and the taxes on the rest in the customer's state.
 */
create function private.sum_order(p_pedido_id uuid, p_valor_total numeric) returns void
language plpgsql security definer set search_path = public as $$
begin
  update pedidos p set (valor_total, valor_bonificacao, valor_st, valor_ipi) = (
    select
      coalesce(p_valor_total, 0),
      coalesce(sum(i.valor_total) filter (where i.is_bonificado), 0),
      coalesce(sum(private.device_cents(greatest(0,
        i.valor_total::float8 * (1 + coalesce(t.pc_margem_va, 0)::float8 / 100) * (t.pc_aliq_icms_st::float8 / 100)
        - i.valor_total::float8 * (coalesce(t.pc_icms_int, 0)::float8 / 100))))
        filter (where not i.is_bonificado and t.pc_aliq_icms_st <> 0 and c.calcula_st is distinct from 'N'), 0),
      coalesce(sum(private.device_cents(i.valor_total::float8 * t.pc_ipi::float8 / 100))
        filter (where not i.is_bonificado), 0)
    from itens_pedido i
    left join clientes c on c.id = p.cliente_id
    left join produtos on produtos.id = i.produto_id
    left join impostos_produto t on t.tenant_id = p.tenant_id and t.uf = upper(trim(c.uf))
      and t.produto_codigo = case when produtos.codigo ~ '^[1-9][0-9]{0,17}$' then produtos.codigo::bigint end
    where i.pedido_id = p.id)
  where p.id = p_pedido_id;
end $$;

/*
 * Both procedures run with rights of their own, since nobody may call the steps they are made of. So they ask
 * themselves what row security asks of everybody else.
 */
create function create_pedido_com_itens(p_pedido jsonb, p_itens jsonb) returns pedidos
language plpgsql security definer set search_path = public as $$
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
    insert into pedidos (
      tenant_id, idempotency_key, cliente_id, cliente_codigo, vendedor_id, condicao_pagamento_id, forma_pagamento_id,
      tabela_preco_id, filial_id, operacao_id, recommend_action_id, ordem_compra, observacoes, data_entrega,
      data_pedido, valor_total, status, requer_aprovacao_preco, latitude, longitude, origem, campos_custom)
    values (
      coalesce(given.tenant_id, current_tenant_id()), given.idempotency_key, given.cliente_id, given.cliente_codigo,
      given.vendedor_id, given.condicao_pagamento_id, given.forma_pagamento_id, given.tabela_preco_id,
      given.filial_id, given.operacao_id, given.recommend_action_id, given.ordem_compra, given.observacoes,
      given.data_entrega, coalesce(given.data_pedido, now()), coalesce(given.valor_total, 0),
      coalesce(given.status, 'pending'),
      coalesce(given.requer_aprovacao_preco, false), given.latitude, given.longitude, given.origem,
      coalesce(given.campos_custom, '{}'))
    returning * into saved;
  exception when unique_violation then
    get stacked diagnostics broken_rule = constraint_name;
    -- Devices take 23505 as "this order has arrived already", so no other clash may carry that code.
    if broken_rule <> 'pedidos_idempotency_key_key' then
      raise exception 'Não foi possível numerar o pedido. Tente novamente.' using errcode = '40001';
    end if;
    raise exception 'duplicate idempotency_key: este pedido já foi enviado' using errcode = '23505';
  end;

  perform private.write_order_lines(saved.id, p_itens);
  perform private.sum_order(saved.id, given.valor_total);
  -- Only orders that had to wait on the device name their moment.
  perform private.check_order(saved.id, given.data_pedido is not null);
  if saved.status not in ('draft', 'rascunho', 'cancelled') then
    perform private.reserve_order_stock(saved.id);
    perform private.settle_order_flex(saved.id);
    perform private.hold_beyond_flex(saved.id);
  end if;
  select * into saved from pedidos where id = saved.id;
  return saved;
end $$;

create function update_pedido_com_itens(p_pedido_id uuid, p_pedido jsonb, p_itens jsonb) returns void
language plpgsql security definer set search_path = public as $$
declare
  given pedidos := jsonb_populate_record(null::pedidos, private.without_blanks(p_pedido));
  stored pedidos;
begin
  if jsonb_typeof(p_itens) is distinct from 'array' or jsonb_array_length(p_itens) = 0 then
    raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
  end if;
  select * into stored from pedidos
  where id = p_pedido_id and (private.is_system() or tenant_id = current_tenant_id() and (
    is_admin() or vendedor_id in (select private.my_team())
    or digitado_por_user_id in (select private.my_team_logins())))
  for update;
  if not found then
    raise exception 'Pedido não encontrado.' using errcode = 'P0002';
  elsif stored.status not in ('draft', 'rascunho', 'pending', 'pending_approval') then
    raise exception 'Este pedido já está em andamento e não pode mais ser alterado.' using errcode = '23514';
  end if;

  -- As a draft it gives its goods back; the status at the end reserves those of the new lines.
  update pedidos set status = 'draft' where id = p_pedido_id and status <> 'draft';
  perform private.write_order_lines(p_pedido_id, p_itens);
  update pedidos set
    cliente_id = given.cliente_id, cliente_codigo = given.cliente_codigo, vendedor_id = coalesce(given.vendedor_id, vendedor_id),
    condicao_pagamento_id = given.condicao_pagamento_id, forma_pagamento_id = given.forma_pagamento_id,
    tabela_preco_id = given.tabela_preco_id, filial_id = given.filial_id, operacao_id = given.operacao_id,
    ordem_compra = given.ordem_compra, observacoes = given.observacoes, data_entrega = given.data_entrega,
    requer_aprovacao_preco = coalesce(given.requer_aprovacao_preco, false),
    latitude = given.latitude, longitude = given.longitude
  where id = p_pedido_id;
  perform private.sum_order(p_pedido_id, given.valor_total);
  if given.status not in ('draft', 'rascunho') or given.status is null then
    update pedidos set status = case given.status when 'pending_approval' then given.status else 'pending' end
    where id = p_pedido_id;
  end if;
  perform private.check_order(p_pedido_id);
end $$;

/*
 * The salesperson an order counts for: the one chosen in the form, else the customer's, else the caller. Customers
 * ask it, too, who see no salespeople.
 */
create function get_vendedor_responsavel(
  p_cliente_id uuid, p_user_id uuid, p_vendedor_override uuid default null
) returns uuid language sql stable security definer set search_path = public as $$
  select seller.id
  from coalesce(
    (select id from vendedores where id = p_vendedor_override and is_staff()),
    (select vendedor_id from clientes_vendedores where cliente_id = p_cliente_id and ativo
     order by (vendedor_id = (select id from vendedores where user_id = p_user_id)) desc nulls last, data_vinculo, id
     limit 1),
    (select vendedor_id from clientes where id = p_cliente_id),
    (select id from vendedores where user_id = p_user_id)) chosen
  join vendedores seller on seller.id = chosen
  where (private.is_system() or seller.tenant_id = (select current_tenant_id()))
    and (is_staff() or p_cliente_id = any (my_customer_ids()))
$$;
