-- Shops of their own, which the company's customers run on the web: goods, prices, promotions and orders.

create table vitrines (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid not null unique references clientes,
  -- Part of a public address, and so one for all companies. The default is for a shop that nobody has named yet.
  slug text not null default gen_random_uuid()::text unique,
  nome_loja text not null,
  ativo boolean not null default true,
  cor_primaria text,
  cor_secundaria text,
  cor_fonte text,
  logo_url text,
  banner_url text,
  tema text not null default 'claro',
  margem_padrao_pct numeric default 30 check (margem_padrao_pct >= 0),
  aceita_pix boolean not null default true,
  aceita_cartao boolean not null default false,
  aceita_retirada boolean not null default true,
  taxa_entrega numeric not null default 0 check (taxa_entrega >= 0),
  raio_entrega_km numeric not null default 5 check (raio_entrega_km >= 0),
  created_at timestamptz not null default now()
);

create table vitrine_categorias (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  nome text not null,
  ativo boolean not null default true
);

/* What the shop sells of the company's goods. */
create table vitrine_produtos (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  produto_id uuid not null references produtos,
  preco_venda numeric check (preco_venda >= 0),
  preco_base_distribuidor numeric,
  estoque_vitrine numeric not null default 0,
  ativo boolean not null default true,
  destaque boolean not null default false,
  unique (vitrine_id, produto_id)
);

/* What it buys elsewhere. */
create table vitrine_produtos_externos (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  descricao text,
  codigo_barras text,
  preco_custo numeric check (preco_custo >= 0),
  preco_venda numeric not null check (preco_venda >= 0),
  estoque numeric not null default 0,
  unidade text not null default 'UN',
  fornecedor_nome text,
  categoria_id uuid references vitrine_categorias on delete set null,
  imagem_url text,
  ativo boolean not null default true
);

create table vitrine_regras_markup (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  tipo_filtro text not null,
  categoria_nome text,
  categoria_id uuid references vitrine_categorias on delete set null,
  grupo_id uuid references grupos_produtos,
  preco_min numeric,
  preco_max numeric,
  markup_percentual numeric not null check (markup_percentual >= 0),
  prioridade integer not null default 0,
  ativo boolean not null default true
);

create table vitrine_cupons (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  tipo_desconto text not null,
  valor_desconto numeric not null default 0 check (valor_desconto >= 0),
  valor_minimo_pedido numeric not null default 0,
  limite_uso integer,
  usos_realizados integer not null default 0,
  data_inicio timestamptz not null default now(),
  data_fim timestamptz,
  ativo boolean not null default true,
  created_at timestamptz not null default clock_timestamp(),
  check (tipo_desconto <> 'percentual' or valor_desconto <= 100)
);
/* Whoever types a code at the checkout must get one answer. */
create unique index vitrine_cupons_vitrine_id_codigo_key on vitrine_cupons (vitrine_id, codigo) where ativo;

create table vitrine_combos (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  descricao text,
  preco_combo numeric not null check (preco_combo >= 0),
  preco_original numeric not null default 0,
  imagem_url text,
  data_inicio timestamptz not null default now(),
  data_fim timestamptz,
  ativo boolean not null default true,
  created_at timestamptz not null default clock_timestamp()
);

/* A product that a kit holds stays: the kit would go on at its price with less in it. */
create table vitrine_combo_itens (
  id uuid primary key default gen_random_uuid(),
  combo_id uuid not null references vitrine_combos on delete cascade,
  ordem integer not null default 0,
  produto_tipo text not null,
  produto_interno_id uuid references vitrine_produtos,
  produto_externo_id uuid references vitrine_produtos_externos,
  quantidade integer not null default 1 check (quantidade >= 1),
  check (coalesce(produto_interno_id, produto_externo_id) is not null)
);

create table vitrine_campanhas (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  titulo text not null,
  descricao text,
  tipo text not null,
  desconto_percentual numeric not null default 0 check (desconto_percentual between 0 and 100),
  categoria_filtro text,
  -- Of both kinds of goods.
  produto_ids uuid[],
  banner_url text,
  altura_banner text not null default 'grande',
  cor_fundo text not null default '#FF4444',
  cor_texto text not null default '#FFFFFF',
  data_inicio timestamptz not null default now(),
  data_fim timestamptz,
  ordem integer not null default 0,
  ativo boolean not null default true
);

create table vitrine_pedidos (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  cliente_nome text not null,
  cliente_telefone text not null,
  cliente_endereco text,
  cliente_bairro text,
  observacoes text,
  subtotal numeric not null default 0,
  taxa_entrega numeric not null default 0,
  desconto_cupom numeric not null default 0,
  cupom_id uuid references vitrine_cupons on delete set null,
  forma_pagamento text not null,
  tem_split boolean not null default false,
  total numeric not null check (total >= 0),
  status text not null default 'pendente',
  created_at timestamptz not null default now()
);

/* The part of an order that one origin delivers. */
create table vitrine_subpedidos (
  id uuid primary key default gen_random_uuid(),
  pedido_id uuid not null references vitrine_pedidos on delete cascade,
  vitrine_id uuid not null references vitrines on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  origem text not null,
  subtotal numeric not null default 0,
  status text not null default 'pendente'
);

create table vitrine_itens_pedido (
  id uuid primary key default gen_random_uuid(),
  pedido_id uuid not null references vitrine_pedidos on delete cascade,
  subpedido_id uuid references vitrine_subpedidos on delete cascade,
  produto_tipo text not null,
  produto_interno_id uuid references vitrine_produtos on delete set null,
  produto_id uuid references produtos on delete set null,
  produto_externo_id uuid references vitrine_produtos_externos on delete set null,
  nome_produto text not null,
  quantidade numeric not null check (quantidade > 0),
  preco_unitario numeric not null,
  subtotal numeric not null
);

create index on vitrines (tenant_id, created_at desc);
create index on vitrine_produtos_externos (vitrine_id, nome, id);
create index on vitrine_regras_markup (vitrine_id, prioridade desc);
create index on vitrine_combos (vitrine_id);
create index on vitrine_combo_itens (combo_id);
create index on vitrine_campanhas (vitrine_id, ordem);
create index on vitrine_pedidos (vitrine_id, created_at desc);
create index on vitrine_pedidos (tenant_id);
create index on vitrine_subpedidos (pedido_id);
create index on vitrine_itens_pedido (pedido_id);
alter publication supabase_realtime add table vitrine_pedidos;

call private.allow('vitrines', reads => 'admins, customer', writes => 'customer', updates => 'admins, customer', deletes => 'nobody');
call private.allow(
  'vitrine_categorias, vitrine_produtos, vitrine_produtos_externos, vitrine_regras_markup, vitrine_cupons, vitrine_combos, vitrine_campanhas',
  reads => 'parent', writes => 'parent', parent => 'vitrine_id');
call private.allow(
  'vitrine_combo_itens', reads => 'parent', writes => 'parent', updates => 'nobody', parent => 'combo_id');
/* Everybody can read the ids of a shop's goods, and what a kit holds cannot be removed: not by another shop's kit. */
create policy goods_of_its_shop on vitrine_combo_itens as restrictive for insert to authenticated with check (
  exists (select from vitrine_combos c where c.id = combo_id
    and (produto_interno_id is null
      or exists (select from vitrine_produtos g where g.id = produto_interno_id and g.vitrine_id = c.vitrine_id))
    and (produto_externo_id is null
      or exists (select from vitrine_produtos_externos g where g.id = produto_externo_id and g.vitrine_id = c.vitrine_id))));
/* Shoppers order through the storefront alone; the shop moves its orders on. */
call private.allow(
  'vitrine_pedidos', reads => 'parent', writes => 'nobody', updates => 'parent', parent => 'vitrine_id');
call private.allow(
  'vitrine_subpedidos', reads => 'parent', writes => 'nobody', updates => 'parent', parent => 'pedido_id');
call private.allow('vitrine_itens_pedido', reads => 'parent', writes => 'nobody', parent => 'pedido_id');
/* What the shopper agreed to stands. */
create function private.guard_shop_order() returns trigger language plpgsql as $$
begin
  if to_jsonb(new) - 'status' <> to_jsonb(old) - 'status' then
    raise exception 'Só a situação de um pedido da loja pode mudar.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_shop_order before update on vitrine_pedidos for each row
  when (current_user = 'authenticated') execute function private.guard_shop_order();
create trigger guard_shop_order before update on vitrine_subpedidos for each row
  when (current_user = 'authenticated') execute function private.guard_shop_order();

/* A shop may sell all that its supplier has, also what the ordering portal does not show; never costs and ceilings. */
create view vitrine_catalogo with (security_barrier) as
  select id, codigo, nome, descricao, unidade, categoria, grupo_id, preco_base, estoque_disponivel, imagem_url, ativo
  from produtos
  where tenant_id = (select current_tenant_id())
    and exists (select from vitrines where cliente_id = any ((select my_customer_ids())::uuid[]));

/* A kit and all its lines at once; of a stored kit only what was changed comes in `p_combo`. */
create function salvar_combo_vitrine(p_id uuid, p_combo jsonb, p_itens jsonb, p_versao text default null) returns void
language plpgsql as $$
declare
  combo vitrine_combos;
begin
  -- Every save gives the kit new lines, so they tell also whether its own data has changed.
  perform private.expect_version('vitrine_combo_itens', 'combo_id', p_id, p_versao);
  select * into combo from vitrine_combos where id = p_id for update;
  if found then
    combo := jsonb_populate_record(combo, p_combo);
    update vitrine_combos set
      (nome, descricao, preco_combo, preco_original, imagem_url, data_inicio, data_fim)
        = (combo.nome, combo.descricao, combo.preco_combo, combo.preco_original, combo.imagem_url, combo.data_inicio,
          combo.data_fim)
    where id = p_id;
    delete from vitrine_combo_itens where combo_id = p_id;
  elsif p_combo ? 'vitrine_id' then
    combo := jsonb_populate_record(null::vitrine_combos, p_combo);
    insert into vitrine_combos
      (id, vitrine_id, nome, descricao, preco_combo, preco_original, imagem_url, data_inicio, data_fim)
    values (p_id, combo.vitrine_id, combo.nome, combo.descricao, combo.preco_combo, combo.preco_original,
      combo.imagem_url, combo.data_inicio, combo.data_fim);
  else
    raise exception 'Este combo não existe mais.' using errcode = 'P0002';
  end if;
  insert into vitrine_combo_itens (combo_id, ordem, produto_tipo, produto_interno_id, produto_externo_id, quantidade)
  select p_id, place, line ->> 'produto_tipo', (line ->> 'produto_interno_id')::uuid,
    (line ->> 'produto_externo_id')::uuid, (line ->> 'quantidade')::integer
  from jsonb_array_elements(p_itens) with ordinality given (line, place);
end $$;

/*
 * What visitors read: finished prices, without costs, margins and the rules behind them. The price is the one of
 * `markupPrice` in the app, to the cent: reckoned in machine numbers, whose exact value is then rounded.
 */
create function preco_com_markup(p_base numeric, p_percentual numeric) returns numeric
language sql immutable strict parallel safe as $$
  select case when price <= 0 then 0
    -- All digits of the number as a whole one, a power of two larger.
    else div((price * 2::float8 ^ places)::bigint * 200::numeric + round(2::numeric ^ places), round(2::numeric ^ (places + 1))) / 100
    end
  from (
    select price, case when price > 0 then 52 - floor(ln(price) / ln(2::float8))::integer end as places
    from (select p_base::float8 * (1 + p_percentual::float8 / 100) as price) reckoned) scaled
$$;

create view loja_vitrines with (security_barrier) as
  select id, slug, nome_loja, cor_primaria, cor_secundaria, cor_fonte, logo_url, banner_url, tema, aceita_pix,
    aceita_cartao, aceita_retirada, taxa_entrega
  from vitrines where ativo;

create view loja_produtos with (security_barrier) as
  with goods as (
    select o.id, o.vitrine_id, 'interno' as tipo, p.nome, p.descricao, o.preco_venda, o.estoque_vitrine as estoque,
      p.imagem_url, p.categoria, o.destaque, o.produto_id, null::text as fornecedor, p.grupo_id, null::uuid as categoria_id,
      coalesce(nullif(o.preco_base_distribuidor, 0), nullif(p.preco_base, 0), nullif(o.preco_venda, 0)) as base
    from vitrine_produtos o join produtos p on p.id = o.produto_id
    where o.ativo and o.estoque_vitrine > 0
    union all
    select e.id, e.vitrine_id, 'externo', e.nome, e.descricao, e.preco_venda, e.estoque, e.imagem_url, c.nome, false,
      null, e.fornecedor_nome, null, e.categoria_id, coalesce(nullif(e.preco_custo, 0), nullif(e.preco_venda, 0))
    from vitrine_produtos_externos e left join vitrine_categorias c on c.id = e.categoria_id
    where e.ativo and e.estoque > 0
  )
  select g.id, g.vitrine_id, g.tipo, g.nome, coalesce(g.descricao, '') as descricao,
    coalesce(preco_com_markup(g.base, r.markup_percentual), g.preco_venda) as preco, g.estoque, g.imagem_url,
    g.categoria, g.destaque, g.produto_id, g.fornecedor
  from goods g join vitrines v on v.id = g.vitrine_id and v.ativo
  left join lateral (
    select markup_percentual from vitrine_regras_markup r
    where r.vitrine_id = g.vitrine_id and r.ativo and g.base is not null and case r.tipo_filtro
      when 'geral' then true
      when 'categoria' then case g.tipo when 'interno' then r.categoria_nome = g.categoria else r.categoria_id = g.categoria_id end
      when 'grupo' then r.grupo_id = g.grupo_id
      when 'faixa_preco' then g.base >= coalesce(r.preco_min, 0) and (r.preco_max is null or g.base <= r.preco_max)
      else false end
    order by r.prioridade desc, r.id limit 1) r on true
  where coalesce(r.markup_percentual, g.preco_venda) is not null;
