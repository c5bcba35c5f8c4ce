-- One judge for every order, whatever road it comes by. What the sender says is what he asks for; whether he gets it is
-- found out here. Its answer is stored: what each line costs the budget, and why the order waits.

-- 1. What goods cost, today and on the day when an order was taken.

/*
 * Prices that have changed or gone, with the moment until which they held: devices without a network know no later ones.
 * `registro` is the record's id or, where the office may delete it and write it anew, the key of what it gives a price to.
 */
create table private.precos_passados (
  id bigint generated always as identity primary key,
  registro uuid not null,
  valor numeric,
  ate timestamptz not null default now()
);
create index on private.precos_passados (registro, ate);
create index on private.precos_passados (ate);

create function private.price_key(p_where text, p_what text) returns uuid language sql immutable as $$
  select md5(p_where || ' ' || p_what)::uuid
$$;

/*
 * For seven days, which is as long as orders from such devices are judged by their own day. Whole price lists come in at
 * once, so it looks at a statement's rows together. Its arguments are what names the price, and the price.
 */
create function private.remember_prices() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  remembered integer;
begin
  execute format(
    'insert into private.precos_passados (registro, valor)
     select registro, valor from (select id, %s as registro, %s as valor from before) was', tg_argv[0], tg_argv[1])
    || case when tg_op = 'UPDATE' then format(
      ' join (select id, %s as now from after) is_now using (id) where valor is distinct from now', tg_argv[1]) else '' end;
  get diagnostics remembered = row_count;
  if remembered > 0 then
    delete from private.precos_passados where id in (
      select id from private.precos_passados where ate < now() - interval '7 days' for update skip locked);
  end if;
  return null;
end $$;
create trigger remember_prices after update on produtos referencing old table as before new table as after
  for each statement execute function private.remember_prices('id', 'preco_base');
create trigger remember_prices after update on tabelas_preco referencing old table as before new table as after
  for each statement execute function private.remember_prices('id', 'percentual_ajuste');
create trigger remember_prices after update on precos_produto referencing old table as before new table as after
  for each statement execute function private.remember_prices(
    'private.price_key(tabela_preco_id::text, produto_id::text)', 'preco');
create trigger remember_gone_prices after delete on precos_produto referencing old table as before
  for each statement execute function private.remember_prices(
    'private.price_key(tabela_preco_id::text, produto_id::text)', 'preco');
create trigger remember_prices after update on produtos_unidades referencing old table as before new table as after
  for each statement execute function private.remember_prices(
    'private.price_key(produto_id::text, unidade_id::text)', 'preco');
create trigger remember_gone_prices after delete on produtos_unidades referencing old table as before
  for each statement execute function private.remember_prices(
    'private.price_key(produto_id::text, unidade_id::text)', 'preco');
create trigger remember_prices after update on condicao_pag_tabela referencing old table as before new table as after
  for each statement execute function private.remember_prices(
    'private.price_key(tenant_id::text, tabela_preco_codigo || '' '' || condicao_pagamento_codigo)',
    'case when situacao = ''1'' then pr_acrescimo end');
create trigger remember_gone_prices after delete on condicao_pag_tabela referencing old table as before
  for each statement execute function private.remember_prices(
    'private.price_key(tenant_id::text, tabela_preco_codigo || '' '' || condicao_pagamento_codigo)',
    'case when situacao = ''1'' then pr_acrescimo end');

/* Before there was a price of its own the goods cost what the table makes of their base price, and a condition nothing. */
create function private.remember_first_prices() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_table_name = 'condicao_pag_tabela' then
    insert into private.precos_passados (registro)
    select private.price_key(tenant_id::text, tabela_preco_codigo || ' ' || condicao_pagamento_codigo) from after;
  else
    insert into private.precos_passados (registro, valor)
    select private.price_key(t.id::text, p.id::text), p.preco_base * (1 + coalesce(t.percentual_ajuste, 0) / 100)
    from after price join produtos p on p.id = price.produto_id join tabelas_preco t on t.id = price.tabela_preco_id;
  end if;
  return null;
end $$;
create trigger remember_first_prices after insert on precos_produto referencing new table as after
  for each statement execute function private.remember_first_prices();
create trigger remember_first_prices after insert on condicao_pag_tabela referencing new table as after
  for each statement execute function private.remember_first_prices();

/* What a record said at a moment; without one, what it says now. */
create function private.price_at(p_registro uuid, p_now double precision, p_at timestamptz) returns double precision
language plpgsql stable security definer set search_path = public as $$
declare
  before private.precos_passados;
begin
  if p_at is not null then
    select * into before from private.precos_passados where registro = p_registro and ate > p_at order by ate, id limit 1;
  end if;
  return case when before.id is null then p_now else before.valor end;
end $$;

/* The terms of the order's payment condition in its price table. */
create function private.order_terms(p_order pedidos) returns condicao_pag_tabela
language sql stable security definer set search_path = public as $$
  select term
  from tabelas_preco t
  join condicoes_pagamento c on c.id = p_order.condicao_pagamento_id
  join condicao_pag_tabela term on term.tenant_id = p_order.tenant_id and term.situacao = '1'
    and term.tabela_preco_codigo = t.codigo and term.condicao_pagamento_codigo = c.codigo
  where t.id = p_order.tabela_preco_id
  order by term.id limit 1
$$;

create function private.terms_key(p_order pedidos) returns uuid
language sql stable security definer set search_path = public as $$
  select private.price_key(p_order.tenant_id::text, t.codigo || ' ' || c.codigo)
  from tabelas_preco t, condicoes_pagamento c
  where t.id = p_order.tabela_preco_id and c.id = p_order.condicao_pagamento_id
$$;

/* What the payment condition makes of the table's prices. */
create function private.surcharge_factor(p_order pedidos, p_at timestamptz default null) returns double precision
language sql stable security definer set search_path = public as $$
  select 1 + coalesce(
    private.price_at(private.terms_key(p_order), (private.order_terms(p_order)).pr_acrescimo, p_at), 0) / 100
$$;

/* What one sale unit of each line's product costs in the order's table, to the cent that devices show. */
create function private.table_prices(p_order pedidos, p_at timestamptz default null)
returns table (item_pedido_id uuid, preco numeric) language plpgsql stable security definer set search_path = public as $$
#variable_conflict use_column
declare
  -- Not in the query, which would ask for it with each line.
  surcharge double precision := private.surcharge_factor(p_order, p_at);
begin
  return query
    select i.id, private.device_cents(coalesce(
      nullif(private.price_at(private.price_key(p.id::text, i.unidade_id::text), u.preco, p_at), 0),
      -- A row without a price is no price: such goods are not sold at the base price.
      coalesce(private.price_at(
        private.price_key(t.id::text, p.id::text),
        case when own.id is null
          then coalesce(private.price_at(p.id, p.preco_base, p_at), 0)
            * (1 + coalesce(private.price_at(t.id, t.percentual_ajuste, p_at), 0) / 100)
          else own.preco end, p_at), 0)
        * surcharge
        -- A box whose unit is gone still holds what it held; less than one base unit only a known unit holds.
        * coalesce(nullif(u.fator_conversao, 0), greatest(i.fator_conversao, 1))::float8))
    from itens_pedido i
    join produtos p on p.id = i.produto_id
    left join tabelas_preco t on t.id = p_order.tabela_preco_id
    left join precos_produto own on own.tabela_preco_id = t.id and own.produto_id = p.id
    left join lateral (
      select * from produtos_unidades where produto_id = p.id and unidade_id = i.unidade_id order by ativo desc limit 1
    ) u on true
    where i.pedido_id = p_order.id;
end $$;

/*
 * Finds the honest price of every line that is yet to be judged: today's, the one that was agreed before an edit or,
 * where a form that was open names it, one that still held this morning; without a network, in the last seven days.
 */
create function private.set_references(p_order pedidos, p_way text) returns void
language plpgsql security definer set search_path = public as $$
declare
  moment timestamptz;
begin
  insert into private.termos_itens as t (item_pedido_id, pedido_id, referencia)
  select i.id, i.pedido_id, price.preco
  from itens_pedido i left join private.table_prices(p_order) price on price.item_pedido_id = i.id
  where i.pedido_id = p_order.id
    and not exists (select from private.termos_itens where item_pedido_id = i.id and origem is not null)
  on conflict (item_pedido_id) do update set referencia = (
    select case
      -- What a group brings names no reference, but costs one.
      when coalesce(i.preco_referencia, i.preco_unitario) = excluded.referencia or t.referencia is null
        then excluded.referencia
      else t.referencia end
    from itens_pedido i where i.id = t.item_pedido_id);

  -- Before each change of what makes the unexplained prices, the last one first.
  for moment in
    with unexplained as (
      select i.* from private.termos_itens t join itens_pedido i on i.id = t.item_pedido_id
      where t.pedido_id = p_order.id and t.origem is null and i.preco_referencia <> t.referencia),
    concerned as (
      select produto_id as id from unexplained
      union select p_order.tabela_preco_id from unexplained
      union select private.terms_key(p_order) from unexplained
      union select private.price_key(p_order.tabela_preco_id::text, produto_id::text) from unexplained
      union select private.price_key(produto_id::text, unidade_id::text) from unexplained)
    select distinct ate - interval '1 microsecond' from private.precos_passados join concerned on registro = concerned.id
    where ate > case p_way
      when 'offline' then now() - interval '7 days' when 'online' then date_trunc('day', now()) else now() end
    order by 1 desc limit 20
  loop
    update private.termos_itens t set referencia = held.preco
    from itens_pedido i join private.table_prices(p_order, moment) held on held.item_pedido_id = i.id
    where t.item_pedido_id = i.id and t.pedido_id = p_order.id and t.origem is null
      and held.preco = i.preco_referencia and held.preco <> t.referencia;
  end loop;
end $$;

-- 2. What offers and quantities earn.

create function private.codes_in(p_list text) returns text[] language sql immutable as $$
  select array(select trim(code) from unnest(string_to_array(p_list, ',')) code)
$$;

/*
 * Whether an offer held on the order's day. Orders from a device without a network come in days later, but not weeks,
 * and none from tomorrow.
 */
create function private.held_for(p_order pedidos, p_first_day date, p_last_day date) returns boolean
language sql stable as $$
  select day between coalesce(p_first_day, day) and coalesce(p_last_day, day)
  from (select least(greatest(p_order.data_pedido, now() - interval '7 days'), now())::date as day) taken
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

/*
 * The offers that have given an order's goods to its customer. The office may give other goods by them since: what the
 * order holds was no invention.
 */
create table private.ofertas_pedido (
  pedido_id uuid not null references pedidos on delete cascade,
  cliente_id uuid not null,
  oferta text not null,
  produto_codigo text not null,
  origem text not null,
  nome text not null,
  /* Of one base unit. */
  preco numeric,
  percentual numeric not null,
  /* A draft has agreed nothing. */
  combinado boolean not null,
  primary key (pedido_id, cliente_id, oferta, produto_codigo)
);

create function private.offer_key(i itens_pedido) returns text language sql immutable as $$
  select case
    when i.combo_id is not null then 'combo ' || i.combo_codigo
    when i.is_bonificado then 'mix ' || i.combo_mix_bonus_id
    when i.campanha_id is not null then 'campanha ' || i.campanha_id
    else 'grupo ' || i.combo_grupo_id end
$$;

/*
 * The offers that lines name and that really give these goods, or gave them when the order was stored: at which price,
 * with which discount, and whether this customer's order earns them today. One that is not found here is invented, and so
 * is a gift that is not meant for him.
 */
create function private.named_offers(p_order pedidos)
returns table (item_pedido_id uuid, origem text, nome text, preco numeric, percentual numeric, merecido boolean)
language plpgsql stable security definer set search_path = public as $$
#variable_conflict use_column
begin
  return query
    with line as materialized (
      select * from itens_pedido where pedido_id = p_order.id),
    groups as materialized (
      select g.id, g.nome, coalesce(g.desconto_percentual, 0) as percent,
        g.ativo and private.held_for(p_order, g.data_inicio, g.data_fim)
          and private.gets_combo(p_order, g.id, 'combo_grupo')
          and coalesce((
            select sum(quantidade) from line where combo_grupo_id = g.id
              and produto_id in (select produto_id from combos_grupo_produtos where combo_grupo_id = g.id)), 0)
            >= coalesce(g.quantidade_minima, 0) as is_earned
      from combos_grupo g
      where g.id in (select combo_grupo_id from line) and g.tenant_id = p_order.tenant_id),
    -- A gift that was taken before more was bought keeps the price of its own tier.
    mixes as materialized (
      select m.id, m.nome, item.produto_id, coalesce(item.preco_unitario, 0) as price,
        m.ativo and private.held_for(p_order, m.data_inicio, m.data_fim) and tier.qtd_venda_minima <= sold.quantity
          and taken.quantity <= max(tier.qtd_bonus_maxima) filter (where tier.qtd_venda_minima <= sold.quantity)
            over (partition by m.id) as is_earned
      from combos_mix_bonus m
      join combos_mix_bonus_faixas tier on tier.combo_id = m.id
      join combos_mix_bonus_faixa_itens item on item.faixa_id = tier.id
      cross join lateral (
        select coalesce(sum(quantidade), 0) as quantity from line
        where not is_bonificado
          and produto_id in (select produto_id from combos_mix_bonus_elegiveis where combo_id = m.id)) sold
      cross join lateral (
        select sum(quantidade * fator_conversao) as quantity from line where combo_mix_bonus_id = m.id) taken
      where m.id in (select combo_mix_bonus_id from line) and m.tenant_id = p_order.tenant_id
        and private.gets_combo(p_order, m.id, 'combo_mix_bonus')),
    campaigns as materialized (
      select c.id, trim(c.cd_produto_ganha) as code, coalesce(c.vl_produto_ganha, 0) as price,
        private.campaign_gift(c, p_order) >= (
          select sum(quantidade * fator_conversao) from line where campanha_id = c.id) as is_earned
      from campanhas_comerciais c
      where c.id in (select campanha_id from line) and c.tenant_id = p_order.tenant_id),
    combos as materialized (
      select c.codigo, c.nome, coalesce(c.desconto_percentual, 0) as percent, item.produto_id, item.unidade_id,
        item.preco_unitario as price,
        c.ativo and private.held_for(p_order, c.data_inicio, c.data_fim) and private.gets_combo(p_order, c.id, 'combo')
          -- The price of a combo is that of the whole kit.
          and min(kit.share) over (partition by c.id) >= max(kit.share) over (partition by c.id) - 0.001 as is_earned
      from combos c join combos_itens item on item.combo_id = c.id
      cross join lateral (
        select coalesce(sum(quantidade), 0) / nullif(item.quantidade, 0) as share from line
        where combo_codigo = c.codigo and produto_id = item.produto_id
          and coalesce(unidade_id = item.unidade_id, unidade_id is null)) kit
      where c.codigo in (select combo_codigo from line where combo_id is not null) and c.tenant_id = p_order.tenant_id),
    held as materialized (
      select i.id as item_pedido_id, 'mix' as origem, mix.nome, mix.price * i.fator_conversao as preco,
        coalesce(g.percent, 0) as percentual, mix.is_earned as merecido
      from line i
      cross join lateral (
        select * from mixes where id = i.combo_mix_bonus_id and produto_id = i.produto_id
        order by abs(price * i.fator_conversao - i.preco_unitario), is_earned desc limit 1) mix
      left join groups g on g.id = i.combo_grupo_id and g.is_earned
      where i.is_bonificado
      union all
      select i.id, 'combo', c.nome, (
          select private.device_cents(nullif(c.price, 0)::float8 * private.surcharge_factor(p_order))), c.percent, c.is_earned
      from line i
      cross join lateral (
        select * from combos where codigo = i.combo_codigo and produto_id = i.produto_id
          and coalesce(i.unidade_id = unidade_id, i.unidade_id is null)
        order by nullif(price, 0) limit 1) c
      where i.combo_id is not null and not i.is_bonificado
      union all
      select i.id, 'campanha', 'A campanha ' || c.id, c.price * i.fator_conversao, coalesce(g.percent, 0), c.is_earned
      from line i
      join campaigns c on c.id = i.campanha_id and c.code = i.produto_codigo
      left join groups g on g.id = i.combo_grupo_id and g.is_earned
      where i.combo_id is null and not i.is_bonificado
      union all
      -- Goods that were on the order before the group have a reference, and keep the price of their table.
      select i.id, 'grupo', g.nome, case when i.preco_referencia is null then (
          select private.device_cents(
            min(nullif(own.preco_unitario, 0))::float8 * private.surcharge_factor(p_order) * i.fator_conversao::float8)
          from combos_grupo_produtos own where own.combo_grupo_id = g.id and own.produto_id = i.produto_id) end,
        g.percent, g.is_earned
      from line i
      join groups g on g.id = i.combo_grupo_id
      where i.combo_id is null and i.campanha_id is null and not i.is_bonificado
        and exists (select from combos_grupo_produtos where combo_grupo_id = g.id and produto_id = i.produto_id))
    -- A gift keeps the price at which it was given; that of a campaign in a draft, too.
    select item_pedido_id, coalesce(now.origem, given.origem), coalesce(now.nome, given.nome),
      case when now.origem is null then given.preco
        when now.origem = 'campanha' or now.origem = 'mix' and given.combinado then least(now.preco, given.preco)
        else now.preco end,
      coalesce(now.percentual, given.percentual), coalesce(now.merecido, false)
    from held now
    full join (
      select i.id as item_pedido_id, before.origem, before.nome, before.preco * i.fator_conversao as preco,
        greatest(before.percentual, g.percent) as percentual, before.combinado
      from line i join private.ofertas_pedido before on before.pedido_id = p_order.id
        and before.cliente_id = p_order.cliente_id and before.oferta = private.offer_key(i)
        and before.produto_codigo = i.produto_codigo
      left join groups g on g.id = i.combo_grupo_id and g.is_earned and before.origem in ('mix', 'campanha')) given using (item_pedido_id);
end $$;

create function private.remember_offers(p_pedido_id uuid, p_is_placed boolean) returns void
language sql security definer set search_path = public as $$
  insert into private.ofertas_pedido
  select distinct on (oferta, produto_codigo)
    o.id, o.cliente_id, private.offer_key(i) as oferta, i.produto_codigo, offer.origem, offer.nome,
    offer.preco / i.fator_conversao, offer.percentual, p_is_placed
  from pedidos o cross join lateral private.named_offers(o) offer join itens_pedido i on i.id = offer.item_pedido_id
  where o.id = p_pedido_id and i.produto_codigo is not null and exists (
    select from itens_pedido where pedido_id = o.id
      and num_nonnulls(combo_id, combo_grupo_id, campanha_id, combo_mix_bonus_id) > 0)
  order by oferta, produto_codigo, offer.preco
  on conflict (pedido_id, cliente_id, oferta, produto_codigo) do update set
    preco = case when ofertas_pedido.combinado then least(ofertas_pedido.preco, excluded.preco) else excluded.preco end,
    combinado = ofertas_pedido.combinado or excluded.combinado
$$;

/*
 * The discount that a quantity earns. The policy is chosen before any tier is looked at: one aimed at the customer goes
 * before one aimed at the product, that before one aimed at the group, and it hides the others.
 */
create function private.volume_discount(p_order pedidos, p_produto_id uuid, p_grupo_id uuid, p_quantidade numeric)
returns numeric language plpgsql stable security definer set search_path = public as $$
begin
  return coalesce((
      select coalesce((
        -- Above every bound the last tier goes on; between two there is none.
        select case when p_quantidade < reached.quantidade_minima then 0 else reached.percentual_desconto end
        from faixas_desconto reached where reached.politica_id = chosen.id
        order by not (p_quantidade < quantidade_minima or p_quantidade <= coalesce(nullif(quantidade_maxima, 0), p_quantidade)),
          case when p_quantidade < quantidade_minima or p_quantidade <= coalesce(nullif(quantidade_maxima, 0), p_quantidade)
            then quantidade_minima else -quantidade_minima end
        limit 1), 0)
      from politicas_desconto chosen
      where chosen.tenant_id = p_order.tenant_id and chosen.ativo
        and private.held_for(p_order, chosen.data_inicio, chosen.data_fim)
        and (chosen.cliente_id = p_order.cliente_id or chosen.produto_id = p_produto_id or chosen.grupo_id = p_grupo_id)
      order by case when chosen.cliente_id is not null then 0 when chosen.produto_id is not null then 1 else 2 end,
        coalesce(chosen.prioridade, 0) desc, chosen.id
      limit 1), 0);
end $$;

/* The highest discount for an order with these lines in the customer's state; 100, which is none, above the last band. */
create function private.state_ceiling(p_order pedidos, p_lines itens_pedido[]) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce((select band.vl_desconto
  from desconto_maximo_uf_valor band join clientes c on c.id = p_order.cliente_id
  where band.tenant_id = p_order.tenant_id and band.ativo and trim(c.uf) <> ''
    and upper(trim(band.sg_uf)) in ('', upper(trim(c.uf)))
    and band.vl_pedido >= (
      select coalesce(sum(preco_unitario * quantidade) filter (where not is_bonificado), 0) from unnest(p_lines))
  order by band.vl_pedido, band.vl_desconto desc
  limit 1), 100)
$$;

/*
 * The highest discount for a product: the narrowest rule counts, 100 is none. Of a customer's salespeople the first
 * counts, and the one who sells: without a network his device knows only his own ceilings.
 */
create function private.seller_ceiling(p_tenant_id uuid, p_sellers uuid[], p_produto_id uuid) returns numeric
language plpgsql stable security definer set search_path = public as $$
begin
  return coalesce((
    select max(coalesce(rule.percentual_desconto, 100))
    from unnest(p_sellers) seller
    left join lateral (
      select percentual_desconto from desconto_maximo_vendedor d
      where d.tenant_id = p_tenant_id and (d.vendedor_id is null or d.vendedor_id = seller)
        and (d.produto_id is null or d.produto_id = p_produto_id)
      order by d.vendedor_id is null, d.produto_id is null
      limit 1) rule on true), 100);
end $$;

-- 3. The verdict.

create function private.reais(p_value numeric) returns text language sql immutable as $$
  select 'R$ ' || translate(to_char(p_value, 'FM999,999,999,990.00'), ',.', '.,')
$$;
create function private.percent_text(p_value numeric) returns text language sql immutable as $$
  select replace(round(p_value, 2)::text, '.', ',') || ' %'
$$;

/* Under these operations the ERP bills nothing. It reads the number in front: "0002" is 2. */
create function private.gives_away(p_operation text) returns boolean language sql immutable as $$
  select coalesce(substring(p_operation from '^\s*\+?0*(\d+)') in ('2', '351', '359', '365', '376', '426', '428'), false)
$$;

/*
 * Judges every line that is new or has changed, and stores where its price comes from, what it costs the budget and why
 * it needs somebody's approval. Returns what the sender's own form knows to be forbidden, null when nothing is; where he
 * wrote the order without a network, an approver decides.
 */
create function private.judge_lines(p_order pedidos, p_way text) returns text
language plpgsql security definer set search_path = public as $$
declare
  company empresa_configuracoes;
  flex flex_settings;
  earns_credit boolean := (select flex_allow_credit_above_base from tenants where id = p_order.tenant_id);
  company_limit numeric;
  state_limit numeric := private.state_ceiling(
    p_order, array(select i from itens_pedido i where pedido_id = p_order.id));
  sellers uuid[] := array(
    select vendedor_id from (
      select vendedor_id, row_number() over (order by data_vinculo, id) = 1 as is_first
      from clientes_vendedores where cliente_id = p_order.cliente_id and ativo) link
    where is_first or vendedor_id = (
      select id from vendedores where user_id = p_order.digitado_por_user_id limit 1));
  has_ceilings boolean := exists (select from desconto_maximo_vendedor where tenant_id = p_order.tenant_id);
  has_policies boolean := exists (select from politicas_desconto where tenant_id = p_order.tenant_id and ativo);
  has_offers boolean := exists (
    select from itens_pedido where pedido_id = p_order.id
      and num_nonnulls(combo_id, combo_grupo_id, campanha_id, combo_mix_bonus_id) > 0);
  refusal text;
begin
  select * into company from empresa_configuracoes where tenant_id = p_order.tenant_id;
  select * into flex from flex_settings where tenant_id = p_order.tenant_id;
  company_limit := coalesce(company.limite_flexibilidade_preco, 10);
  perform private.set_references(p_order, p_way);

  with line as materialized (
    select i.*, t.referencia as table_price,
      coalesce(p.codigo, nullif(trim(i.produto_codigo), '')) as code,
      coalesce(p.codigo || ' - ' || p.nome, 'Produto ' || coalesce(nullif(trim(i.produto_codigo), ''), 'sem código')) as label,
      p.id is not null as is_known, p.ativo as is_sold, p.grupo_id,
      i.preco_unitario::float8 * (1 - coalesce(i.percentual_desconto, 0)::float8 / 100) as net,
      -- What the sender tells of, and what his price keeps silent about.
      greatest(i.percentual_flexibilidade, 0) + coalesce(i.percentual_desconto, 0) as told,
      -- A margin of 0 in a table is none.
      coalesce(case when own.margem > 0 then own.margem end, p.margem, flex.flex_margin_percent, 0) as margin,
      private.unit_rounding(i.preco_unitario, i.percentual_desconto) as rounding
    from private.termos_itens t
    join itens_pedido i on i.id = t.item_pedido_id
    left join produtos p on p.id = i.produto_id
    left join precos_produto own on own.tabela_preco_id = p_order.tabela_preco_id and own.produto_id = i.produto_id
    where t.pedido_id = p_order.id and t.origem is null
  ), offered as (
    -- An offer counts where it gives as much as the line takes. Otherwise the goods are judged like any others, at the
    -- price that their group has for them. An offer that is no longer earned is for the approver to look at.
    select line.*, offer.offer, offer.is_earned, offer.offer_price, price.reference,
      coalesce(offer.origin, case when line.is_bonificado then 'bonificacao' else 'tabela' end) as origin,
      greatest(line.percentual_flexibilidade, 0, 100 * (1 - line.preco_unitario / nullif(price.reference, 0)))
        + coalesce(line.percentual_desconto, 0) as reduction
    from line
    left join (select * from private.named_offers(p_order) where has_offers) named on named.item_pedido_id = line.id
    left join lateral (
      select named.origem as origin, named.nome as offer, named.merecido as is_earned,
        coalesce(named.preco, line.table_price) * (1 - named.percentual / 100) as offer_price
      where line.net >= coalesce(named.preco, line.table_price) * (1 - named.percentual / 100) - line.rounding
        or named.origem in ('combo', 'grupo') and not named.merecido
    ) offer on true
    cross join lateral (
      select case when named.origem = 'grupo' and offer.origin is null then coalesce(named.preco, line.table_price)
        else line.table_price end as reference) price
  ), limited as materialized (
    -- Its functions once a line, not with each mention.
    select offered.*,
      -- What the portal takes off the total for the quantity is not given again on the line.
      case when origin = 'tabela' and has_policies and reduction > 0 and not exists (
          select from private.descontos_portal d
          where d.pedido_id = p_order.id and d.cliente_id = p_order.cliente_id and d.tipo = 'volume'
            and d.produtos = array[offered.produto_id])
        then private.volume_discount(p_order, produto_id, grupo_id, quantidade) else 0 end as volume,
      case when p_order.origem = 'b2b' and origin = 'tabela' and round(reduction, 2) > 0
        and num_nonnulls(combo_id, combo_grupo_id, campanha_id) = 0
        then private.portal_percent(p_order.id, produto_id) else 0 end as portal_percent,
      case when origin = 'tabela' and has_ceilings and reduction > 0
        then private.seller_ceiling(p_order.tenant_id, sellers, produto_id) else 100 end as seller_limit,
      case when origin = 'bonificacao' then coalesce(
        (select gift.preco * offered.fator_conversao from precos_produto gift
         where gift.tabela_preco_id = company.tabela_preco_bonificacao_id and gift.produto_id = offered.produto_id),
        reference) end as gift_price,
      -- The group's own discount, and nothing typed on top of it, also where the group has ended.
      combo_grupo_id is not null and told <= 0.005 + grupo.percent as is_group_discount,
      case when origin = 'bonificacao' and exists (
        select from combos_grupo g join combos_grupo_produtos own on own.combo_grupo_id = g.id
        where g.id = offered.combo_grupo_id and own.produto_id = offered.produto_id
          and g.ativo and private.held_for(p_order, g.data_inicio, g.data_fim)
          and private.gets_combo(p_order, g.id, 'combo_grupo')) then grupo.percent else 0 end as group_percent
    from offered
    cross join lateral (select coalesce((
      select desconto_percentual from combos_grupo where id = offered.combo_grupo_id), 0) as percent) grupo
  ), judged as materialized (
    select limited.*,
      origin = 'tabela' and not has_volume
        and round(reduction, 2) > round(least(company_limit, state_limit, seller_limit), 2) as is_beyond,
      -- The portal's discount is free by itself. With more on top, both count, as a volume discount does.
      portal_percent > 0 and not has_volume
        and round(reduction + portal_percent, 2) > round(least(company_limit, state_limit, seller_limit), 2) as is_stacked,
      case
        when flex.flex_enabled is not true then 0
        when origin = 'bonificacao' then private.device_cents(greatest(preco_unitario, gift_price)::float8 * quantidade::float8)
        when origin <> 'tabela' or coalesce(reference, 0) = 0 or has_volume and percentual_desconto > 0
          and flex.flex_exclude_items_with_commercial_policy and 'ESCALONADO' = any (flex.flex_policy_types_excluded) then 0
        when net > reference then case when earns_credit and flex.flex_generate_credit_above_base is not false
          then -private.device_cents((net - reference::float8) * quantidade::float8) else 0 end
        else private.device_cents(
          greatest(0, reference::float8 * (1 - margin::float8 / 100) - net) * quantidade::float8)
      end as flex_cost
    from limited
    cross join lateral (select volume > 0 and round(reduction, 2) <= round(volume, 2) as has_volume) earned
  ), stored as (
    update private.termos_itens t set
      origem = j.origin, margem = j.margin, custo_flex = j.flex_cost,
      motivos = array_remove(array[
        case when j.is_sold is false then format('%s: está desativado.', j.label) end,
        case when not j.is_known and (j.code is not null or not j.is_bonificado) then
          format('%s: não está no catálogo.', j.label) end,
        case when not j.is_earned then
          format('%s: o pedido não atinge o que "%s" pede, ou a oferta não vale mais.', j.label, j.offer) end,
        case when j.origin in ('tabela', 'combo') and private.gives_away(j.campanha_operacao) then
          format('%s: vai ao ERP como bonificação, sem ser o que a oferta dá.', j.label) end,
        case when j.origin in ('tabela', 'bonificacao') and j.is_known
          and coalesce(greatest(j.reference, j.gift_price), 0) = 0 then
          format('%s: não tem preço na tabela do pedido.', j.label) end,
        -- A group's discount falls on every line of its products.
        case when j.gift_price * (1 - j.group_percent / 100) - j.rounding > j.net then
          format('%s: bonificado a %s, abaixo dos %s da bonificação.', j.label, private.reais(j.net::numeric),
            private.reais(j.gift_price)) end,
        case when j.is_beyond and j.preco_unitario < j.reference then
          format('%s: vendido a %s, abaixo do preço de %s.', j.label, private.reais(j.net::numeric),
            private.reais(j.reference))
        when j.origin in ('combo', 'grupo') and j.net < j.offer_price - j.rounding then
          format('%s: vendido a %s, abaixo dos %s do combo.', j.label, private.reais(j.net::numeric),
            private.reais(j.offer_price))
        when j.is_beyond then
          format('%s: desconto de %s, acima do que segue sem aprovação.', j.label, private.percent_text(j.reduction))
        when j.is_stacked then
          format('%s: desconto de %s além dos %s do portal, acima do que segue sem aprovação.', j.label,
            private.percent_text(j.reduction), private.percent_text(j.portal_percent))
        end], null)
    from judged j where j.id = t.item_pedido_id)
  -- The words after "desconto" choose the title that the salesperson reads, so the product stands before it.
  select case
      when preco_unitario <= 0 then
        format('Sem preço na tabela selecionada: %s. Remova o item ou escolha outra tabela de preço.', label)
      when round(told, 2) > round(state_limit, 2) then
        format('%s: desconto de %s %% acima do limite de %s %% para o estado e o valor do pedido.',
          label, round(told, 2), round(state_limit, 2))
      when round(told, 2) > round(seller_limit, 2) then
        format('%s: desconto de %s %% acima do máximo do vendedor, que é de %s %%.',
          label, round(told, 2), round(seller_limit, 2))
      else 'O envio para aprovação está desabilitado. Ajuste os itens para salvar o pedido.' end
  into refusal
  from judged
  where origin = 'tabela' and (
    preco_unitario <= 0 and campanha_id is null
    or combo_id is null and campanha_id is null and not is_group_discount
      and not (volume > 0 and round(told, 2) <= round(volume, 2)) and (
        round(told, 2) > round(least(state_limit, seller_limit), 2)
        or round(told, 2) > round(company_limit, 2) and company.permitir_envio_aprovacao is false))
  order by created_at limit 1;

  update itens_pedido i set preco_referencia = t.referencia
  from private.termos_itens t
  where t.item_pedido_id = i.id and i.pedido_id = p_order.id and t.origem in ('tabela', 'grupo')
    -- Left without one, a plain line would pass for one with a price of its own.
    and coalesce(i.preco_referencia, case when private.is_plain(i) then i.preco_unitario end) <> t.referencia;
  return case when p_way <> 'offline' then refusal end;
end $$;

/* The rules of the company that the order breaks, as its sender reads them. */
create function private.broken_rules(p_order pedidos) returns text[]
language plpgsql stable security definer set search_path = public as $$
declare
  company empresa_configuracoes;
  condition condicoes_pagamento;
  owes boolean := exists (
    select from boletos b
    where b.cliente_id = p_order.cliente_id and private.is_unpaid(b) and b.data_vencimento < current_date);
  least_value numeric;
begin
  select * into company from empresa_configuracoes where tenant_id = p_order.tenant_id;
  select * into condition from condicoes_pagamento where id = p_order.condicao_pagamento_id;
  least_value := greatest(company.valor_minimo_pedido, case when company.condicao_pag_vinculada_tabela
    then (private.order_terms(p_order)).vl_faixa_min end);
  return array_remove(array[
    case when company.bloquear_digitacao_pedidos then 'A digitação de pedidos está bloqueada pela empresa.' end,
    case when (select lower(status) from clientes where id = p_order.cliente_id) = 'bloqueado' then
      'Cliente bloqueado. Não é possível digitar pedidos para este cliente.' end,
    case when owes and exists (
      select from configuracoes
      where vendedor_id = auth.uid() and tenant_id = current_tenant_id() and bloquear_cliente_inadimplente)
    then 'Cliente com boletos vencidos: a empresa não permite novos pedidos.'
    when owes and coalesce(condition.descricao, '') !~* 'antecipad|[aàá]\s+vista' then
      'Cliente com títulos vencidos: escolha uma condição de pagamento antecipada.' end,
    case when p_order.valor_total < least_value then
      format('O pedido mínimo é de %s.', private.reais(least_value)) end,
    case when company.validar_valor_minimo_parcela
      and round(p_order.valor_total / greatest(condition.parcelas, 1), 2) < condition.valor_minimo_parcela
    then format('A parcela mínima desta condição é de %s.', private.reais(condition.valor_minimo_parcela)) end
  ], null);
end $$;

/* What counts towards the limit for gifts: those of mix combos don't. */
create function private.given_away(p_pedido_id uuid) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(sum(i.valor_total), 0)
  from itens_pedido i left join private.termos_itens t on t.item_pedido_id = i.id
  where i.pedido_id = p_pedido_id and i.is_bonificado and t.origem is distinct from 'mix'
$$;

/*
 * Why the order as a whole needs approval. Of one that went through before, `p_before`, only what has changed since is
 * looked at; `p_sells_anew` tells that a line which is no gift is among that.
 */
create function private.order_reasons(p_order pedidos, p_before pedidos, p_sells_anew boolean) returns text[]
language plpgsql stable security definer set search_path = public as $$
declare
  company empresa_configuracoes;
  price_table tabelas_preco;
  has_other_table boolean := (p_before.tabela_preco_id, p_before.cliente_id)
    is distinct from (p_order.tabela_preco_id, p_order.cliente_id);
  given_away numeric;
begin
  select * into company from empresa_configuracoes where tenant_id = p_order.tenant_id;
  if has_other_table then
    select * into price_table from tabelas_preco where id = p_order.tabela_preco_id;
  end if;
  if company.controle_bonificacao_ativo and company.valor_maximo_bonificacao_sem_aprovacao > 0 then
    given_away := private.given_away(p_order.id);
  end if;
  return array_remove(array[
    case when price_table.ativo is false then format('A tabela de preço "%s" está desativada.', price_table.nome) end,
    -- A copy may keep the table by which this customer has bought before.
    case when has_other_table and exists (
      select from clientes c
      where c.id = p_order.cliente_id and c.tabela_preco_id is not null
        and c.tabela_preco_id is distinct from p_order.tabela_preco_id
        and coalesce(c.restringir_tabela_preco, company.restringir_tabela_preco_cliente))
      and not exists (
        select from pedidos o
        where o.cliente_id = p_order.cliente_id and o.tabela_preco_id = p_order.tabela_preco_id and o.id <> p_order.id
          and private.is_placed(o.status) and not private.awaits_approval(o))
    then coalesce('O cliente compra por outra tabela de preço, não pela "' || price_table.nome || '".',
      'O cliente compra por uma tabela de preço, e o pedido não tem nenhuma.') end,
    case when given_away > company.valor_maximo_bonificacao_sem_aprovacao
      and (p_before.id is null or given_away > p_before.valor_bonificacao)
    then format('As bonificações somam %s e passam do limite sem aprovação.', private.reais(given_away)) end,
    case when company.controle_bonificacao_ativo
      and (p_sells_anew or p_before.operacao_id is distinct from p_order.operacao_id)
    then (
      select format('A operação "%s" não cobra os itens, e há itens que não estão marcados como bonificados.', descricao)
      from operacoes where id = p_order.operacao_id and private.gives_away(codigo)
        and exists (select from itens_pedido where pedido_id = p_order.id and not is_bonificado)) end,
    -- Only the portal takes discounts off the total: what it asked, or what its offers leave of that after a change.
    case when p_order.origem = 'b2b' and exists (
      select from itens_pedido i join private.termos_itens t on t.item_pedido_id = i.id where i.pedido_id = p_order.id
      having bool_or(t.origem <> 'portal')
        and sum(i.valor_total) - private.portal_discount(p_order.id) - p_order.valor_total > 0.01 + count(*) * 0.005)
    then 'O total do pedido não é a soma de seus itens.' end,
    -- Those of customers' own orders are always filled in; only a change of them is read.
    case when company.aprovacao_pedido_com_observacao and trim(coalesce(p_order.observacoes, '')) <> ''
      and (p_order.origem is distinct from 'b2b' or p_before.id is not null)
      and p_before.observacoes is distinct from p_order.observacoes
    then 'O pedido tem uma observação, que alguém deve ler antes.' end
  ], null);
end $$;

/*
 * Decides what becomes of an order that somebody sends: it goes on, waits for approval with all reasons, is refused or,
 * where he is there to mend it and the FLEX budget doesn't bear it, becomes a draft. `p_way` is "online", "offline"
 * (taken by a device without a network), "portal" (by the customer himself) or "sent" (a stored order by a button);
 * `p_before` is the order before an edit, with `given_away` as its `valor_bonificacao`.
 */
create function private.judge_order(
  p_pedido_id uuid, p_way text, p_asks_approval boolean default false, p_before pedidos default null
) returns void language plpgsql security definer set search_path = public as $$
declare
  placed pedidos;
  was_placed boolean := coalesce(private.is_placed(p_before.status), false);
  waited boolean := was_placed and private.awaits_approval(p_before);
  changed constant text := 'O pedido foi alterado enquanto aguardava aprovação.';
  reasons text[] := '{}';
  refusal text;
  missing numeric;
  sells_anew boolean;
  becomes_draft boolean;
begin
  select * into placed from pedidos where id = p_pedido_id;
  -- What is new in an order holds by the day on which it is added, however old the rest.
  if p_way <> 'offline' then
    placed.data_pedido := now();
  end if;
  if not private.brings_facts() then
    if not was_placed and not exists (select from itens_pedido where pedido_id = p_pedido_id) then
      raise exception 'Um pedido precisa de ao menos um item.' using errcode = '23514';
    end if;
    if p_before.id is not null then
      perform private.reopen_terms(p_before, placed);
    end if;
    -- Reasons on the lines of an order that no longer waits were approved.
    if was_placed and not waited then
      update private.termos_itens set motivos = '{}' where pedido_id = p_pedido_id and motivos <> '{}';
    end if;
    if my_customer_ids() is not null then
      -- Nobody bargains with a customer who orders for himself: his price is that of the portal.
      insert into private.termos_itens (item_pedido_id, pedido_id, origem)
      select id, p_pedido_id, 'portal' from itens_pedido where pedido_id = p_pedido_id on conflict do nothing;
      if not private.pays_portal_price(placed) then
        reasons := array['O total não é o que o portal pede por estes produtos.'];
        update private.termos_itens set origem = 'tabela' where pedido_id = p_pedido_id;
      end if;
    else
      sells_anew := exists (
        select from itens_pedido i left join private.termos_itens t on t.item_pedido_id = i.id
        where i.pedido_id = p_pedido_id and not i.is_bonificado and t.origem is null);
      reasons := private.broken_rules(placed);
      refusal := coalesce(
        case when p_way <> 'offline' then reasons[1] end, private.judge_lines(placed, p_way));
      if refusal is not null then
        raise exception '%', refusal using errcode = '23514';
      end if;
      reasons := reasons || array(
          -- Goods may stand on several lines.
          select reason from private.termos_itens t join itens_pedido i on i.id = t.item_pedido_id
          cross join unnest(t.motivos) with ordinality as reasons (reason, place)
          where t.pedido_id = p_pedido_id group by reason order by min(i.created_at), min(place))
        || private.order_reasons(placed, case when was_placed and not waited then p_before end, sells_anew);
    end if;
    if reasons = '{}' and p_asks_approval and not waited then
      reasons := array['Quem digitou o pedido pediu aprovação.'];
    end if;
    -- Of two orders at the same moment the second finds what the first has left.
    perform private.lock_order_flex(p_pedido_id);
    -- What another salesperson has paid, or this one was booked before the verdict, covers nothing.
    if was_placed and p_before.vendedor_id is distinct from placed.vendedor_id then
      perform private.undo_order_flex(p_pedido_id);
    end if;
    missing := private.missing_flex(p_pedido_id);
    if missing > 0 then
      -- First, since a notice has no room for all.
      reasons := format('A verba FLEX do vendedor não cobre o pedido: faltam %s.', private.reais(missing)) || reasons;
    end if;
    -- What it waited for may have been mended, which is for its approver to see.
    if reasons = '{}' and waited then
      reasons := changed || array(
        select 'Motivo anterior: ' || regexp_replace(reason, '^Motivo anterior: ', '')
        from unnest(p_before.motivos_espera) reason where reason <> changed);
    end if;
  end if;

  -- Whoever corrects an order that waits for this already must not take it away from its approver.
  becomes_draft := missing > 0 and p_way = 'online' and not waited;
  update pedidos set
    status = case when becomes_draft then 'draft' when reasons <> '{}' then 'pending_approval'
      when p_way = 'sent' then status else 'pending' end,
    requer_aprovacao_preco = reasons <> '{}' and becomes_draft is not true,
    motivos_espera = nullif(reasons, '{}'),
    -- A draft is sold on the day on which it is sent.
    data_pedido = case when p_before.status in ('draft', 'rascunho') and becomes_draft is not true
      then now() else data_pedido end,
    -- An approval was given for what the order was before.
    aprovado_por = case when reasons = '{}' then aprovado_por end,
    data_aprovacao = case when reasons = '{}' then data_aprovacao end
  where id = p_pedido_id;
  if was_placed then
    perform private.settle_order_flex(p_pedido_id);
    perform private.settle_order_stock(p_pedido_id);
  end if;
end $$;

-- 4. What stays agreed when an order is changed.

/*
 * Orders from before these terms were kept were agreed at their reference prices, and cost what was booked. Imported lines
 * and those of the portal have no reference but their own price; where a customer's own order waits, he may have made it up.
 */
create function private.recall_terms(p_order pedidos) returns void
language sql security definer set search_path = public as $$
  insert into private.descontos_portal select * from private.promised_offers(p_order) where p_order.origem = 'b2b'
  on conflict do nothing;
  insert into private.termos_itens as t (item_pedido_id, pedido_id, origem, referencia, custo_flex)
  select i.id, i.pedido_id, case when i.is_bonificado then 'bonificacao' else 'tabela' end,
    coalesce(i.preco_referencia, case
      when private.is_plain(i) and (p_order.origem is distinct from 'b2b' or not private.awaits_approval(p_order))
      then nullif(private.device_cents(i.preco_unitario), 0) end),
    coalesce((select sum(amount) from private.booked_flex(p_order.id) b where b.item_pedido_id = i.id), 0)
      - coalesce((select (movement).amount from private.creditos_flex_pendentes c where c.item_pedido_id = i.id), 0)
  from itens_pedido i where i.pedido_id = p_order.id
  on conflict (item_pedido_id) do update
    set referencia = (select private.device_cents(preco_unitario) from itens_pedido where id = t.item_pedido_id)
    where t.origem = 'portal' and t.referencia is null
$$;

/* The stored lines whose offer the order earns as it stands. */
create function private.earning_lines(p_order pedidos) returns uuid[]
language plpgsql stable security definer set search_path = public as $$
begin
  if not exists (
    select from private.termos_itens where pedido_id = p_order.id and origem in ('combo', 'grupo', 'campanha', 'mix'))
  then
    return '{}';
  end if;
  return array(select item_pedido_id from private.named_offers(p_order) where merecido);
end $$;

/*
 * Offers are judged with the goods that earn them: the lines of a combo or group together, gifts anew when less of
 * something is sold than before.
 */
create function private.reopen_offers(p_pedido_id uuid, p_before itens_pedido[], p_given itens_pedido[]) returns void
language sql security definer set search_path = public as $$
  update private.termos_itens t set origem = null
  from itens_pedido i
  where i.id = t.item_pedido_id and t.pedido_id = p_pedido_id and (
    exists (
      select from unnest(p_before) gone
      where not exists (select from itens_pedido where id = gone.id)
        and (gone.combo_codigo = i.combo_codigo or gone.combo_grupo_id = i.combo_grupo_id))
    or (select count(*) from unnest(p_given) where combo_codigo = i.combo_codigo)
      > (select count(*) from unnest(p_before) where combo_codigo = i.combo_codigo)
    or (i.campanha_id is not null or i.combo_mix_bonus_id is not null) and exists (
      select from unnest(p_before) sold
      where not sold.is_bonificado and (sold.campanha_id is null or i.is_bonificado)
      group by sold.produto_id, sold.unidade_id
      having sum(sold.quantidade) > (
        select coalesce(sum(quantidade), 0) from unnest(p_given) given
        where not given.is_bonificado and (given.campanha_id is null or i.is_bonificado)
          and given.produto_id = sold.produto_id and given.unidade_id is not distinct from sold.unidade_id)))
$$;

/*
 * What a big order has earned is not kept by what is left of it: discounts beyond the state's limit are judged anew when
 * the order's value has fallen into a stricter band.
 */
create function private.reopen_discounts(p_order pedidos, p_before itens_pedido[], p_given itens_pedido[]) returns void
language plpgsql security definer set search_path = public as $$
declare
  state_limit numeric := private.state_ceiling(p_order, p_given);
begin
  if state_limit >= private.state_ceiling(p_order, p_before) then
    return;
  end if;
  p_order.data_pedido := now();
  update private.termos_itens t set origem = null
  from (
    select i.*, round(coalesce(i.percentual_desconto, 0) + greatest(
      i.percentual_flexibilidade, 0, 100 * (1 - i.preco_unitario / nullif(terms.referencia, 0))), 2) as reduction
    from itens_pedido i join private.termos_itens terms on terms.item_pedido_id = i.id
    where i.pedido_id = p_order.id) i
  -- Only of recalled terms, which have no margin, it isn't known that the offer which the line names gave it nothing.
  where t.item_pedido_id = i.id and t.origem = 'tabela'
    and (t.margem is not null or i.combo_id is null and i.campanha_id is null)
    and i.reduction > greatest(
      round(state_limit, 2),
      round((select desconto_percentual from combos_grupo where id = i.combo_grupo_id and t.margem is null), 2),
      round(private.volume_discount(
        p_order, i.produto_id, (select grupo_id from produtos where id = i.produto_id), i.quantidade), 2));
end $$;

/* Prices and discounts were judged for this customer, table and condition: with others they are judged again. */
create function private.reopen_terms(p_before pedidos, p_after pedidos) returns void
language plpgsql security definer set search_path = public as $$
declare
  is_same_table boolean := private.is_placed(p_before.status)
    and p_before.tabela_preco_id is not distinct from p_after.tabela_preco_id;
begin
  -- A draft has agreed nothing. What a customer has ordered for himself is as the portal asked it of him.
  if not is_same_table then
    delete from private.termos_itens where pedido_id = p_after.id
      and (origem is distinct from 'portal' or p_before.cliente_id is distinct from p_after.cliente_id)
      -- Gifts have no table.
      and not (private.is_placed(p_before.status) and coalesce(origem, '') in ('mix', 'campanha'));
    update private.termos_itens set origem = null where pedido_id = p_after.id and origem in ('mix', 'campanha');
  elsif (p_before.cliente_id, p_before.condicao_pagamento_id)
    is distinct from (p_after.cliente_id, p_after.condicao_pagamento_id)
  then
    update private.termos_itens t set origem = null, referencia = case
      -- Nobody knows of a surcharge in it: it holds until the terms are dearer, and then the table does.
      when private.has_own_price(i, referencia) then case when p_before.cliente_id = p_after.cliente_id
        and private.surcharge_factor(p_after) <= private.surcharge_factor(p_before) then referencia end
      -- A unit with a price of its own costs the same under every condition.
      when exists (
        select from produtos_unidades u where u.produto_id = i.produto_id and u.unidade_id = i.unidade_id and u.preco > 0)
        then referencia
      -- Scaled from its own cents, a price would lose or gain one with a change and back.
      when referencia = held.preco then asked.preco
      else private.device_cents(
        referencia::float8 * (private.surcharge_factor(p_after) / private.surcharge_factor(p_before))) end
    from itens_pedido i
    left join private.table_prices(p_before) held on held.item_pedido_id = i.id
    left join private.table_prices(p_after) asked on asked.item_pedido_id = i.id
    where t.item_pedido_id = i.id and t.pedido_id = p_after.id;
  end if;
end $$;

/* The portal's price holds for its customer and his terms. Drafts, too, which get others without being judged. */
create function private.close_portal_terms() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if old.cliente_id is distinct from new.cliente_id or private.surcharge_factor(new) > private.surcharge_factor(old) then
    update private.termos_itens set origem = null where pedido_id = new.id and origem = 'portal';
  end if;
  return null;
end $$;
create trigger close_portal_terms after update on pedidos for each row
  when (new.origem = 'b2b' and (old.cliente_id, old.tabela_preco_id, old.condicao_pagamento_id)
    is distinct from (new.cliente_id, new.tabela_preco_id, new.condicao_pagamento_id))
  execute function private.close_portal_terms();

/* Drafts that are sent by their button, and stored orders that get another customer, table, condition or operation. */
create function private.decide_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not private.brings_facts() then
    if private.is_placed(old.status) then
      perform private.recall_terms(old);
      old.valor_bonificacao := private.given_away(old.id);
    end if;
    perform private.judge_order(new.id, 'sent', new.requer_aprovacao_preco, old);
  end if;
  return null;
end $$;
-- Before `follow_order_status`, which books what is decided here. The procedures that save orders ask for themselves.
create trigger decide_order after update on pedidos for each row
  when (current_user = 'authenticated' and private.is_placed(new.status) and (
    not private.is_placed(old.status) or (old.cliente_id, old.tabela_preco_id, old.condicao_pagamento_id, old.operacao_id)
      is distinct from (new.cliente_id, new.tabela_preco_id, new.condicao_pagamento_id, new.operacao_id)))
  execute function private.decide_order();
