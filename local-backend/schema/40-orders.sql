-- Orders with their lines, approvals, receivables and stock movements.

create table pedidos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  numero text not null default 'TEMP',
  idempotency_key text,
  digitado_por_user_id uuid default auth.uid(),
  cliente_id uuid references clientes,
  cliente_codigo text,
  vendedor_id uuid references vendedores,
  status text not null default 'pending',
  valor_total numeric not null default 0,
  valor_bonificacao numeric,
  data_pedido timestamptz not null default now(),
  requer_aprovacao_preco boolean not null default false,
  aprovado_por uuid,
  campos_custom jsonb default '{}',
  condicao_pagamento_id uuid references condicoes_pagamento,
  forma_pagamento_id uuid references formas_pagamento,
  tabela_preco_id uuid references tabelas_preco,
  filial_id uuid references filiais,
  operacao_id uuid references operacoes,
  recommend_action_id uuid references recommend_actions on delete set null,
  ordem_compra text,
  observacoes text,
  data_entrega date,
  valor_st numeric,
  valor_ipi numeric,
  latitude numeric,
  longitude numeric,
  origem text,
  situacao_codigo integer,
  numero_pedido_erp text,
  enviado_erp_em timestamptz,
  /* Set while it is being sent, and for as long as the ERP may hold only a part of it. */
  envio_erp_desde timestamptz,
  data_aprovacao timestamptz,
  motivo_aprovacao text,
  /* Why it waits, or was made a draft; only the judge of orders writes it. */
  motivos_espera text[],
  motivo_cancelamento text,
  data_cancelamento timestamptz,
  cancelado_por uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, numero),
  constraint pedidos_idempotency_key_key unique (tenant_id, idempotency_key)
);

create table itens_pedido (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_id uuid references produtos,
  produto_codigo text,
  quantidade numeric not null,
  preco_unitario numeric not null default 0,
  percentual_desconto numeric default 0,
  valor_total numeric,
  pedido_id uuid not null references pedidos on delete cascade,
  unidade_id uuid references unidades_medida,
  fator_conversao numeric not null default 1,
  preco_referencia numeric,
  percentual_flexibilidade numeric default 0,
  combo_id uuid,
  combo_codigo text,
  combo_nome text,
  combo_quantidade numeric,
  combo_grupo_id uuid references combos_grupo,
  combo_grupo_aplicado boolean not null default false,
  is_bonificado boolean not null default false,
  quantidade_sugerida numeric,
  suggestion_run_id uuid,
  aceitou_sugestao boolean,
  campanha_id integer,
  campanha_operacao text,
  /* Which mix combo gave the line. No key: it may be gone when an order comes in after days. */
  combo_mix_bonus_id uuid,
  /* Null where they were never worked out. */
  valor_st numeric,
  valor_ipi numeric,
  -- Not the transaction's moment: lines written together keep the order of the form.
  created_at timestamptz not null default clock_timestamp()
);

create table historico_aprovacoes (
  id uuid primary key default gen_random_uuid(),
  pedido_id uuid not null references pedidos on delete cascade,
  usuario_id uuid,
  usuario_nome text,
  acao text not null,
  motivo text,
  created_at timestamptz not null default now()
);

create table boletos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid not null references clientes,
  status text not null default 'aberto',
  cliente_codigo text,
  pedido_id uuid references pedidos on delete set null,
  numero_boleto text not null,
  parcela integer,
  total_parcelas integer,
  valor numeric not null,
  valor_saldo numeric,
  data_emissao date,
  data_vencimento date not null,
  data_pagamento date,
  observacoes text,
  created_at timestamptz not null default now(),
  unique (tenant_id, numero_boleto)
);

create table pedido_historico (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  /* The order that the night's run took it from; null for what was imported. */
  pedido_id uuid references pedidos on delete cascade,
  cliente text,
  produto text,
  quantidade numeric,
  valortotal numeric,
  data date,
  datapedido date,
  cliente_id uuid references clientes on delete set null,
  produto_id uuid references produtos on delete set null,
  produto_codigo text,
  produto_nome text,
  data_pedido date,
  pedido bigint,
  situacao text,
  created_at timestamptz not null default now()
);

create table movimentacoes_estoque (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_id uuid not null references produtos on delete cascade,
  produto_codigo text,
  pedido_id uuid references pedidos on delete cascade,
  tipo text not null,
  quantidade numeric not null,
  quantidade_anterior numeric,
  quantidade_posterior numeric,
  observacao text,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);

create table sugestoes_mix_log (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid references clientes on delete cascade,
  produto_id uuid references produtos on delete cascade,
  score numeric,
  motivo text,
  aceito boolean,
  created_at timestamptz not null default now()
);

create table erp_export_log (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  success boolean not null,
  pedido_numero text,
  executed_at timestamptz not null default now(),
  executed_mode text,
  http_status integer,
  error text,
  response_body text,
  payload_pedido jsonb,
  payload_itens jsonb
);

create index on pedidos (tenant_id, data_pedido desc, id);
create index on pedidos (cliente_id, data_pedido desc);
create index on pedidos (vendedor_id, data_pedido desc);
create index on itens_pedido (pedido_id);
create index on itens_pedido (produto_id);
create index on historico_aprovacoes (pedido_id);
create index on boletos (cliente_id, data_vencimento);
create index on boletos (tenant_id, status);
create index on movimentacoes_estoque (tenant_id, created_at desc);
create index on movimentacoes_estoque (pedido_id);
create index on movimentacoes_estoque (produto_id);
create index on pedido_historico (tenant_id, cliente);
create index on pedido_historico (cliente_id, data_pedido);
create index on pedido_historico (pedido_id);
create index on erp_export_log (tenant_id, executed_at desc);
-- What open orders are looked through for when tax rates change.
create index on pedidos (tenant_id) where enviado_erp_em is null
  and status in ('draft', 'rascunho', 'pending', 'pending_approval', 'approved');
-- New tax rates and a try at the ERP are nobody's change: whoever has the order open may save it.
create trigger touch before update on pedidos for each row
  when ((old.valor_st, old.valor_ipi, old.envio_erp_desde)
    is not distinct from (new.valor_st, new.valor_ipi, new.envio_erp_desde))
  execute function private.touch_updated_at();
alter publication supabase_realtime add table pedidos, notificacoes;

-- Whose order it is, and whoever typed it, may change it. Customers only send theirs.
call private.allow(
  'pedidos', reads => 'staff', writes => 'team:vendedor_id, team:digitado_por_user_id', inserts => 'staff, customer');
-- Lines arrive with their order, through its checks.
call private.allow('itens_pedido', reads => 'staff', writes => 'admins');

/*
 * Orders as their customers may know them: without what the company says about them in its own house, such as why one
 * waits for approval, or with what words it was given.
 */
create view portal_pedidos with (security_barrier) as
  select id, numero, cliente_id, data_pedido, data_entrega, valor_total, valor_bonificacao, status, observacoes
  from pedidos where cliente_id = any ((select my_customer_ids())::uuid[]);
create view portal_itens_pedido with (security_barrier) as
  select i.id, i.pedido_id, i.produto_id, i.produto_codigo, i.quantidade, i.fator_conversao, i.preco_unitario,
    i.valor_total, i.is_bonificado, i.campanha_id, i.created_at
  from itens_pedido i join pedidos o on o.id = i.pedido_id
  where o.cliente_id = any ((select my_customer_ids())::uuid[]);

/* An order that a customer has begun: its lines follow in a second request, for which he reads its id back. */
create policy customers_begin on pedidos for select to authenticated using (
  (select my_customer_ids()) is not null and digitado_por_user_id = (select auth.uid()) and status = 'draft'
  and tenant_id = (select current_tenant_id()) and motivos_espera is null and motivo_aprovacao is null);
create policy customers_insert on itens_pedido for insert to authenticated with check (
  (select my_customer_ids()) is not null and tenant_id = (select current_tenant_id())
  and pedido_id in (select id from portal_pedidos));

/* What procedures answer with: a customer learns no more by them than in his portal. */
create function private.shown_order(p_pedido_id uuid) returns pedidos
language sql stable security definer set search_path = public as $$
  select case when private.is_system() or my_customer_ids() is null then o
    else jsonb_populate_record(null::pedidos, (select to_jsonb(p) from portal_pedidos p where p.id = o.id)) end
  from pedidos o where o.id = p_pedido_id
$$;
-- Orders that somebody may be working on are cancelled, not deleted.
create policy only_drafts_and_cancelled on pedidos as restrictive for delete to authenticated
  using (status in ('draft', 'rascunho', 'cancelled'));
-- A decision that was made stays on record.
call private.allow('historico_aprovacoes', reads => 'staff', writes => 'nobody', inserts => 'leaders');
create policy own_decisions on historico_aprovacoes as restrictive for insert to authenticated
  with check (usuario_id = (select auth.uid()));

call private.allow('boletos', reads => 'staff, customer', writes => 'admins');
call private.allow('pedido_historico, movimentacoes_estoque', reads => 'staff', writes => 'admins');
call private.allow('sugestoes_mix_log', reads => 'staff', writes => 'nobody', inserts => 'staff');
-- It holds whole orders, whoever's they are.
call private.allow('erp_export_log', reads => 'admins', writes => 'admins');
