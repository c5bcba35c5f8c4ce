-- What a shop's visitors see of its promotions, and how they order.

/*
 * The shops' own customers. They sign in to one shop and not to this system, so nobody reads these rows but the server
 * on their behalf.
 */
create table private.loja_contas (
  id uuid primary key default gen_random_uuid(),
  vitrine_id uuid not null references vitrines on delete cascade,
  cpf text not null check (cpf ~ '^\d{11}$'),
  nome text not null check (nome <> ''),
  telefone text not null check (telefone <> ''),
  email text not null check (email <> ''),
  endereco text,
  senha_hash text not null,
  -- Wrong passwords since `tentativas_desde`.
  tentativas integer not null default 0,
  tentativas_desde timestamptz not null default now(),
  unique (vitrine_id, cpf)
);
create unique index on private.loja_contas (vitrine_id, lower(email));
create unique index on private.loja_contas (vitrine_id, regexp_replace(telefone, '\D', '', 'g'));

/* The proof of a sign-in lies on the customer's device; here only its hash. */
create table private.loja_sessoes (
  hash text primary key,
  conta_id uuid not null references private.loja_contas on delete cascade,
  valida_ate timestamptz not null default now() + interval '180 days'
);
create index on private.loja_sessoes (conta_id);
grant select, insert, update, delete on private.loja_contas, private.loja_sessoes to service_role;

alter table vitrine_pedidos add conta_id uuid references private.loja_contas on delete set null;
create index on vitrine_pedidos (conta_id, created_at desc);

create view loja_campanhas with (security_barrier) as
  select c.id, c.vitrine_id, c.tipo, c.titulo, c.descricao, c.desconto_percentual, c.categoria_filtro, c.produto_ids,
    c.banner_url, c.altura_banner, c.cor_fundo, c.cor_texto, c.ordem
  from vitrine_campanhas c join vitrines v on v.id = c.vitrine_id and v.ativo
  where c.ativo and c.data_inicio <= now() and (c.data_fim is null or c.data_fim >= now());

create view loja_cupons with (security_barrier) as
  select c.id, c.vitrine_id, c.codigo, c.tipo_desconto, c.valor_desconto, c.valor_minimo_pedido, c.created_at
  from vitrine_cupons c join vitrines v on v.id = c.vitrine_id and v.ativo
  where c.ativo and c.data_inicio <= now() and (c.data_fim is null or c.data_fim >= now())
    and (coalesce(c.limite_uso, 0) = 0 or c.usos_realizados < c.limite_uso);

/* Only kits of which the shop can deliver one. Each unit in a kit costs the same share of its price. */
create view loja_combos with (security_barrier) as
  with lines as (
    select combo_id, coalesce(produto_interno_id, produto_externo_id) as id, sum(quantidade) as quantidade,
      min(ordem) as ordem
    from vitrine_combo_itens group by 1, 2
  )
  select c.id, c.vitrine_id, c.nome, c.descricao, c.imagem_url, c.preco_combo, c.preco_original, c.created_at,
    k.itens
  from vitrine_combos c
  join lateral (
    select jsonb_agg(jsonb_build_object('id', l.id, 'tipo', p.tipo, 'nome', p.nome, 'imagem_url', p.imagem_url,
        'quantidade', l.quantidade, 'preco', c.preco_combo / l.unidades) order by l.ordem, l.id) as itens,
      bool_and(p.estoque >= l.quantidade) is true and count(p.id) = count(*) as completo
    from (select *, sum(quantidade) over () as unidades from lines where combo_id = c.id) l
    left join loja_produtos p on p.id = l.id and p.vitrine_id = c.vitrine_id) k on k.completo
  where c.ativo and c.data_inicio <= now() and (c.data_fim is null or c.data_fim >= now());

/*
 * The lines of a cart at today's prices; what the shop does not sell is missing. The units that complete a kit have its
 * price, those beyond it their own: they come as a line without a kit.
 */
create function private.precos_loja(p_vitrine_id uuid, p_itens jsonb)
returns table (
  id uuid, combo_id uuid, tipo text, produto_id uuid, nome text, quantidade integer, preco numeric, estoque numeric,
  disponivel boolean)
language sql stable security definer set search_path = public as $$
  with given as (
    select i.id, i.combo_id, sum(i.quantidade)::integer as quantidade
    from jsonb_to_recordset(p_itens) i (id uuid, combo_id uuid, quantidade integer) group by 1, 2
  ), shares as (
    select c.id as combo_id, i.id, i.preco,
      i.quantidade * min(coalesce(g.quantidade, 0) / i.quantidade) over (partition by c.id) as quantidade
    from loja_combos c cross join jsonb_to_recordset(c.itens) i (id uuid, quantidade integer, preco numeric)
    left join given g on g.combo_id = c.id and g.id = i.id
    where c.vitrine_id = p_vitrine_id
  ), lines as (
    select id, combo_id, quantidade from shares where quantidade > 0
    union all
    select g.id, null, sum(g.quantidade - coalesce(s.quantidade, 0))::integer
    from given g left join shares s on s.combo_id = g.combo_id and s.id = g.id
    group by g.id having sum(g.quantidade - coalesce(s.quantidade, 0)) > 0
  )
  select l.id, l.combo_id, p.tipo, p.produto_id, p.nome, l.quantidade,
    coalesce(preco_com_markup(coalesce(s.preco, p.preco), -d.desconto_percentual), s.preco, p.preco), p.estoque,
    sum(l.quantidade) over (partition by l.id) <= p.estoque
  from lines l
  join loja_produtos p on p.id = l.id and p.vitrine_id = p_vitrine_id
  left join shares s on s.combo_id = l.combo_id and s.id = l.id
  left join lateral (
    select desconto_percentual from loja_campanhas c
    where c.vitrine_id = p_vitrine_id and desconto_percentual > 0 and case c.tipo
      when 'desconto_categoria' then s.id is null and c.categoria_filtro <> '' and c.categoria_filtro = p.categoria
      when 'desconto_produto' then l.id = any (c.produto_ids)
      else false end
    order by c.ordem, c.id limit 1) d on true
$$;

/* How much of each product an order or a cart holds, in one shape for both. */
create function private.unidades_loja(p_itens jsonb) returns jsonb language sql immutable as $$
  select coalesce(jsonb_agg(jsonb_build_object('id', id, 'quantidade', quantidade) order by id), '[]')
  from (select id, sum(quantidade)::integer as quantidade
    from jsonb_to_recordset(p_itens) i (id uuid, quantidade numeric) where id is not null group by id) units
$$;

/* The answer to an order that is there: what it holds, and whether the customer has changed his mind since. */
create function private.pedido_loja_enviado(p_id uuid, p_pedido jsonb) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object('pedido_id', p.id, 'itens', i.itens, 'outro', (p.total, p.forma_pagamento, p.cliente_endereco,
    p.observacoes, i.itens) is distinct from ((p_pedido ->> 'total')::numeric, p_pedido ->> 'forma_pagamento',
    nullif(p_pedido ->> 'endereco', ''), nullif(p_pedido ->> 'observacoes', ''), private.unidades_loja(p_pedido -> 'itens')))
  from vitrine_pedidos p
  cross join lateral (
    select private.unidades_loja(coalesce(jsonb_agg(jsonb_build_object(
      'id', coalesce(l.produto_interno_id, l.produto_externo_id), 'quantidade', l.quantidade)), '[]')) as itens
    from vitrine_itens_pedido l where l.pedido_id = p.id) i
  where p.id = p_id
$$;

/*
 * Judges and writes a whole order, once for each id. `p_pedido` says what the customer saw and agreed to: where the
 * shop's amounts differ by now, nothing is written and the answer holds today's, to be agreed to anew.
 */
create function private.enviar_pedido_loja(p_id uuid, p_conta_id uuid, p_pedido jsonb) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  conta private.loja_contas;
  loja vitrines;
  cupom vitrine_cupons;
  digitado text := upper(trim(p_pedido ->> 'cupom'));
  pagamento text := p_pedido ->> 'forma_pagamento';
  linhas jsonb;
  completo boolean;
  soma numeric;
  desconto numeric := 0;
  taxa numeric;
  valor numeric;
  recusa text;
begin
  -- One order of an account at a time: the same one may come twice at once.
  select * into conta from private.loja_contas where id = p_conta_id for update;
  if exists (select from vitrine_pedidos where id = p_id and conta_id = p_conta_id) then
    return private.pedido_loja_enviado(p_id, p_pedido);
  elsif exists (select from vitrine_pedidos where id = p_id) then
    return jsonb_build_object('erro', 'Este pedido não pode ser enviado. Monte o carrinho novamente.');
  end if;
  select * into loja from vitrines where id = conta.vitrine_id and ativo;
  if loja.id is null then
    return jsonb_build_object('erro', 'Esta loja não está recebendo pedidos.');
  end if;
  if not coalesce(pagamento = 'dinheiro' or pagamento = 'pix' and loja.aceita_pix
      or pagamento in ('cartao_credito', 'cartao_debito') and loja.aceita_cartao, false) then
    return jsonb_build_object('erro', 'A loja não aceita esta forma de pagamento.');
  end if;
  if coalesce(jsonb_array_length(p_pedido -> 'itens'), 0) = 0 or exists (
      select from jsonb_to_recordset(p_pedido -> 'itens') i (quantidade integer) where coalesce(quantidade, 0) < 1) then
    return jsonb_build_object('erro', 'Confira as quantidades do pedido.');
  end if;

  select coalesce(jsonb_agg(to_jsonb(i)), '[]'), coalesce(bool_and(i.disponivel), false),
    round(round(coalesce(sum(i.preco * i.quantidade), 0), 8), 2)
  into linhas, completo, soma
  from private.precos_loja(loja.id, p_pedido -> 'itens') i;
  completo := completo and (select count(distinct l ->> 'id') from jsonb_array_elements(linhas) l) = (
    select count(distinct i ->> 'id') from jsonb_array_elements(p_pedido -> 'itens') i);

  taxa := loja.taxa_entrega;
  if digitado <> '' then
    -- Held until the order is written, so that the last use goes to one order.
    select * into cupom from vitrine_cupons where vitrine_id = loja.id and codigo = digitado and ativo for update;
    recusa := case
      when cupom.id is null then 'Cupom não encontrado'
      when cupom.data_fim < now() then 'Cupom expirado'
      when cupom.data_inicio > now() then 'Cupom ainda não está ativo'
      when cupom.limite_uso > 0 and cupom.usos_realizados >= cupom.limite_uso then 'Cupom esgotado'
      when soma < cupom.valor_minimo_pedido then 'Pedido mínimo: R$' || round(cupom.valor_minimo_pedido, 2)
    end;
    if recusa is null then
      desconto := case cupom.tipo_desconto
        when 'percentual' then round(soma * cupom.valor_desconto / 100, 2)
        when 'valor_fixo' then least(cupom.valor_desconto, soma)
        when 'frete_gratis' then taxa
        else 0 end;
    end if;
  end if;
  if recusa is null and cupom.tipo_desconto = 'frete_gratis' then
    taxa := 0;
    valor := soma;
  else
    valor := soma + taxa - desconto;
  end if;

  if recusa is not null or not completo or valor is distinct from (p_pedido ->> 'total')::numeric then
    return jsonb_build_object('mudou', jsonb_build_object('itens', linhas, 'cupom_recusado', recusa, 'cupom', case when recusa is null and cupom.id is not null then jsonb_build_object(
        'codigo', cupom.codigo, 'tipo_desconto', cupom.tipo_desconto, 'valor_desconto', cupom.valor_desconto) end,
      'subtotal', soma,
      'desconto_cupom', desconto, 'taxa_entrega', taxa, 'total', valor));
  end if;

  insert into vitrine_pedidos (id, vitrine_id, tenant_id, conta_id, cliente_nome, cliente_telefone, cliente_endereco,
    observacoes, subtotal, taxa_entrega, desconto_cupom, cupom_id, forma_pagamento, tem_split, total)
  values (p_id, loja.id, loja.tenant_id, conta.id, conta.nome, conta.telefone, nullif(p_pedido ->> 'endereco', ''),
    nullif(p_pedido ->> 'observacoes', ''), soma, taxa, desconto, cupom.id, pagamento,
    (select count(distinct l ->> 'tipo') > 1 from jsonb_array_elements(linhas) l), valor);
  with lines as (
    select * from jsonb_to_recordset(linhas) l (
      id uuid, tipo text, produto_id uuid, nome text, quantidade integer, preco numeric)
  ), parts as (
    insert into vitrine_subpedidos (pedido_id, vitrine_id, tenant_id, origem, subtotal)
    select p_id, loja.id, loja.tenant_id, case tipo when 'interno' then 'distribuidor' else 'varejista' end,
      round(round(sum(preco * quantidade), 8), 2)
    from lines group by tipo order by tipo desc
    returning id, origem
  )
  insert into vitrine_itens_pedido (pedido_id, subpedido_id, produto_tipo, produto_interno_id, produto_id,
    produto_externo_id, nome_produto, quantidade, preco_unitario, subtotal)
  select p_id, s.id, l.tipo, case l.tipo when 'interno' then l.id end, l.produto_id,
    case l.tipo when 'externo' then l.id end, l.nome, l.quantidade, l.preco, l.preco * l.quantidade
  from lines l join parts s on (s.origem = 'distribuidor') = (l.tipo = 'interno');
  update vitrine_cupons set usos_realizados = usos_realizados + 1 where id = cupom.id;
  return private.pedido_loja_enviado(p_id, p_pedido);
end $$;
