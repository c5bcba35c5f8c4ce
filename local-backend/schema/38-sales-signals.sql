-- What the system noticed and proposes, and what is aimed at.

create table sales_events (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid references clientes on delete cascade,
  vendedor_id uuid references vendedores on delete set null,
  tipo_evento text not null,
  subtipo text,
  titulo text not null,
  descricao text,
  valor_referencia numeric,
  valor_detectado numeric,
  variacao_percentual numeric,
  prioridade text,
  status text not null default 'pendente',
  created_at timestamptz not null default now()
);

create table recommend_actions (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid references vendedores on delete set null,
  cliente_id uuid references clientes on delete cascade,
  titulo text not null,
  prioridade text not null default 'medio',
  status text not null default 'sugerida',
  prazo_execucao date,
  valor_potencial numeric,
  descricao text,
  aceita_em timestamptz,
  concluida_em timestamptz,
  resultado text,
  valor_realizado numeric,
  evento_id uuid references sales_events on delete set null,
  playbook_id uuid,
  created_at timestamptz not null default now()
);

create table rupture_alerts (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid references vendedores on delete set null,
  cliente_id uuid not null references clientes on delete cascade,
  produto_id uuid not null references produtos on delete cascade,
  nivel_risco text not null,
  dias_cobertura_atual numeric,
  data_estimada_ruptura date,
  resolvido_em timestamptz,
  estoque_pdv numeric,
  consumo_medio_diario numeric,
  created_at timestamptz not null default now()
);

create table metas_vendas (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null,
  mes integer not null,
  ano integer not null,
  valor_meta numeric not null default 0,
  created_at timestamptz not null default now(),
  -- A login may belong to several companies.
  unique (tenant_id, vendedor_id, ano, mes)
);

create table metas_produtos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null,
  produto_id uuid not null references produtos,
  mes integer not null,
  ano integer not null,
  quantidade_meta numeric not null default 0,
  created_at timestamptz not null default now(),
  unique (tenant_id, vendedor_id, produto_id, ano, mes)
);

create index on recommend_actions (tenant_id, status, created_at desc);
create index on rupture_alerts (tenant_id, vendedor_id) where resolvido_em is null;
create index on sales_events (tenant_id, created_at desc);

call private.allow('sales_events', reads => 'staff', writes => 'admins');
call private.allow('recommend_actions', reads => 'staff', writes => 'admins', updates => 'team, portfolio');
call private.allow('rupture_alerts', reads => 'staff', writes => 'admins');
call private.allow('metas_vendas, metas_produtos', reads => 'staff', writes => 'admins');
alter publication supabase_realtime add table metas_vendas, metas_produtos;
