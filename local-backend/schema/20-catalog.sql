-- Products with their units, groups and taxes; price tables; ways to pay.

create table unidades_medida (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  descricao text,
  ativo boolean not null default true,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table grupos_produtos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  nome text not null,
  descricao text,
  ativo boolean not null default true,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table linhas_produto (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  cor text,
  ativo boolean not null default true,
  ordem integer not null default 0,
  codigo text not null,
  icone text,
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table produtos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  nome text not null check (length(nome) <= 500),
  ativo boolean not null default true,
  descricao text,
  unidade text default 'UN',
  categoria text,
  preco_base numeric check (preco_base >= 0),
  custo numeric default 0,
  margem numeric,
  tolerancia_abaixo numeric,
  tolerancia_acima numeric,
  estoque_disponivel numeric,
  estoque_minimo numeric,
  desconto_maximo numeric default 100,
  grupo_id uuid references grupos_produtos on delete set null,
  linha_produto_id uuid references linhas_produto,
  imagem_url text,
  peso_liquido numeric,
  peso_bruto numeric,
  em_promocao boolean default false,
  descricao_promocao text,
  data_inicio_promocao date,
  data_fim_promocao date,
  visivel_b2b boolean not null default true,
  curva_abc text,
  papel_estrategico text,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

call private.make_searchable('produtos', 'codigo', 'nome', 'categoria');

create table produtos_unidades (
  id uuid primary key default gen_random_uuid(),
  produto_id uuid not null references produtos on delete cascade,
  unidade_id uuid not null references unidades_medida,
  fator_conversao numeric default 1 check (fator_conversao >= 0),
  preco numeric check (preco >= 0),
  unidade_padrao boolean not null default false,
  ativo boolean not null default true
);

create table tabelas_preco (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  nome text not null,
  percentual_ajuste numeric default 0,
  ativo boolean not null default true,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table precos_produto (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_id uuid not null references produtos on delete cascade,
  tabela_preco_id uuid not null references tabelas_preco on delete cascade,
  preco numeric check (preco >= 0),
  margem numeric,
  tolerancia_abaixo numeric,
  tolerancia_acima numeric,
  produto_codigo text,
  tabela_preco_codigo text,
  unique (tabela_preco_id, produto_id)
);

create table condicoes_pagamento (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  ativo boolean not null default true,
  codigo text not null,
  descricao text not null,
  parcelas integer default 1,
  dias_primeira_parcela integer default 0,
  intervalo_parcelas integer default 30,
  valor_minimo_parcela numeric default 0,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table formas_pagamento (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  ativo boolean not null default true,
  codigo text not null,
  descricao text not null,
  campos_custom jsonb default '{}',
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table condicao_forma (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  condicao_pagamento_id uuid not null references condicoes_pagamento on delete cascade,
  forma_pagamento_id uuid not null references formas_pagamento on delete cascade,
  ordem integer,
  unique (condicao_pagamento_id, forma_pagamento_id)
);

create table condicao_pag_tabela (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tabela_preco_codigo text not null,
  condicao_pagamento_codigo text not null,
  pr_acrescimo numeric,
  vl_faixa_min numeric,
  situacao text default '1',
  unique (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo)
);

create table filiais (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  ativo boolean not null default true,
  codigo text not null,
  nome text not null,
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table operacoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  ativo boolean not null default true,
  codigo text not null,
  descricao text not null,
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table impostos_produto (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_codigo bigint not null,
  uf text not null,
  pc_margem_va numeric,
  pc_aliq_icms_st numeric,
  pc_ipi numeric,
  pc_icms_int numeric,
  cst_icms text,
  dt_atualizacao timestamptz,
  unique (tenant_id, uf, produto_codigo)
);

create index on produtos_unidades (produto_id);
create index on produtos (tenant_id, nome, id);
create index on produtos (grupo_id);
create index on precos_produto (tenant_id, tabela_preco_id, produto_id);
create index on precos_produto (produto_id);
create trigger touch before update on produtos for each row execute function private.touch_updated_at();

call private.allow('grupos_produtos', reads => 'staff, customers', writes => 'admins');
call private.allow(
  'unidades_medida, linhas_produto, produtos, tabelas_preco, precos_produto, condicoes_pagamento, formas_pagamento,
   condicao_forma, condicao_pag_tabela, filiais, operacoes, impostos_produto',
  reads => 'staff', writes => 'admins');
call private.allow(
  'produtos_unidades', reads => 'staff', writes => 'admins', updates => 'staff', parent => 'produto_id');
/* Everybody chooses the unit that is offered first. What a unit costs, by its price or by what it holds, is no such choice. */
create function private.guard_unit_price() returns trigger language plpgsql as $$
begin
  if current_user = 'authenticated' and not is_admin()
    and (new.preco, new.fator_conversao, new.unidade_id, new.produto_id)
      is distinct from (old.preco, old.fator_conversao, old.unidade_id, old.produto_id)
  then
    raise exception 'Somente administradores podem alterar o preço e o fator de uma unidade.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_unit_price before update on produtos_unidades for each row
  execute function private.guard_unit_price();
