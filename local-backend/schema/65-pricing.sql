-- Prices formed from costs, their tables on the way to publication, and what the sales analyses found.

create table pricing_settings (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null unique references tenants on delete cascade,
  taxa_cobranca_pct numeric default 0,
  uf_origem_padrao text
);

create table pricing_politica_comercial (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  comissao_pct numeric not null default 0,
  rebate_pct numeric not null default 0,
  verba_pct numeric not null default 0,
  desconto_max_sem_aprovacao_pct numeric not null default 5,
  desconto_max_com_aprovacao_pct numeric not null default 15,
  mc_min_pct numeric not null default 5,
  mc_alvo_pct numeric not null default 15,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table pricing_regras_fiscais (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  uf_origem text not null,
  uf_destino text not null,
  cfop text,
  ncm_prefixo text,
  regime text not null,
  icms_pct numeric not null default 0,
  pis_pct numeric not null default 0,
  cofins_pct numeric not null default 0,
  ipi_pct numeric,
  st_bool boolean not null default false,
  mva_pct numeric,
  vigencia_inicio date not null,
  vigencia_fim date,
  observacoes text,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table pricing_ctu_snapshot (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  produto_id uuid not null references produtos on delete cascade,
  cmu numeric,
  clu numeric,
  csu numeric,
  custo_perda numeric,
  custo_estoque numeric,
  custo_prazo numeric,
  ctu numeric not null,
  ativo boolean not null default true,
  data_calculo timestamptz not null default now(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, produto_id, data_calculo)
);
create index on pricing_ctu_snapshot (tenant_id, produto_id) where ativo;

create table pricing_tabelas (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  escopo text not null default 'CANAL',
  canal text,
  vigencia_inicio date not null,
  vigencia_fim date,
  status text not null default 'RASCUNHO',
  versao integer not null default 1,
  log_auditoria jsonb,
  aprovado_em timestamptz,
  publicado_em timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table pricing_tabelas_itens (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tabela_id uuid not null references pricing_tabelas on delete cascade,
  produto_id uuid not null references produtos,
  preco_min numeric,
  preco_alvo numeric,
  mc_min_pct numeric,
  mc_alvo_pct numeric,
  ctu_snapshot numeric,
  componentes_json jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tabela_id, produto_id)
);

create table pricing_aprovacoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tipo text not null,
  referencia_id uuid not null,
  referencia_tipo text,
  status text not null default 'PENDENTE',
  dados_antes jsonb,
  dados_depois jsonb,
  justificativa text,
  solicitado_por uuid,
  solicitado_em timestamptz not null default now(),
  aprovado_por uuid,
  aprovado_em timestamptz,
  motivo_rejeicao text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

call private.allow(
  'pricing_settings, pricing_politica_comercial, pricing_regras_fiscais, pricing_ctu_snapshot, pricing_tabelas,'
  'pricing_tabelas_itens, pricing_aprovacoes', reads => 'admins', writes => 'admins');

do $$
declare
  changed text;
begin
  foreach changed in array '{pricing_politica_comercial,pricing_regras_fiscais,pricing_ctu_snapshot,pricing_tabelas,
    pricing_tabelas_itens,pricing_aprovacoes}'::text[] loop
    execute format('create trigger touch before update on %I for each row execute function private.touch_updated_at()',
      changed);
  end loop;
end $$;

/* Approved or published where the tables stand, nobody has to decide about it any more. */
create function private.close_price_approvals() returns trigger language plpgsql as $$
begin
  update pricing_aprovacoes set status = 'APROVADO', aprovado_por = auth.uid(), aprovado_em = now()
  where referencia_id = new.id and tipo = 'TABELA_PRECO' and status = 'PENDENTE';
  return null;
end $$;
create trigger close_price_approvals after update of status on pricing_tabelas for each row
  when (new.status in ('APROVADO', 'PUBLICADO')) execute function private.close_price_approvals();

/* Many items in one request; one that was removed meanwhile does not come back. Answers how many were written. */
create function reprecificar_itens(p_itens jsonb) returns integer language sql as $$
  with written as (
    update pricing_tabelas_itens i
    set preco_min = n.preco_min, preco_alvo = n.preco_alvo, mc_min_pct = n.mc_min_pct, mc_alvo_pct = n.mc_alvo_pct,
      ctu_snapshot = n.ctu_snapshot,
      componentes_json = n.componentes_json
    from jsonb_to_recordset(p_itens)
      as n (id uuid, preco_min numeric, preco_alvo numeric, mc_min_pct numeric, mc_alvo_pct numeric,
        ctu_snapshot numeric, componentes_json jsonb)
    where i.id = n.id
    returning i.id)
  select count(*)::integer from written
$$;

/* Added where it stands: of two people who note something at the same moment, neither is lost. */
create function registrar_auditoria_pricing(p_tabela_id uuid, p_registro jsonb) returns void language sql as $$
  update pricing_tabelas set log_auditoria = coalesce(nullif(log_auditoria, 'null'), '[]') || jsonb_build_array(p_registro)
  where id = p_tabela_id
$$;

create table intelligence_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null unique references tenants on delete cascade,
  modulo_ativo boolean not null default false,
  clusterizacao_ativa boolean not null default true,
  eventos_ativos boolean not null default true,
  forecast_ativo boolean not null default true,
  evento_queda_threshold numeric not null default 20,
  evento_churn_dias_inativo integer not null default 45,
  evento_crescimento_threshold numeric not null default 50,
  evento_desconto_threshold numeric not null default 15,
  forecast_horizonte_meses integer not null default 3,
  acoes_automaticas boolean not null default false,
  notificar_eventos_criticos boolean not null default true
);

create table customer_clusters (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  descricao text,
  cor text,
  total_clientes integer not null default 0,
  valor_total_periodo numeric not null default 0,
  risco_churn boolean not null default false,
  potencial_alto boolean not null default false,
  calculado_em timestamptz not null default now(),
  unique (tenant_id, nome)
);

create table cluster_membership (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cluster_id uuid not null references customer_clusters on delete cascade,
  cliente_id uuid not null references clientes on delete cascade,
  ativo boolean not null default true,
  rfm_score text,
  ticket_medio numeric,
  frequencia_compras integer,
  dias_desde_ultima_compra integer
);

create table forecast_results (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid references clientes on delete cascade,
  vendedor_id uuid references vendedores on delete cascade,
  periodo_referencia text not null,
  valor_previsto numeric not null,
  valor_min numeric,
  valor_max numeric,
  tendencia text,
  confianca text,
  calculado_em timestamptz not null default now()
);

create table executive_snapshots (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  periodo_referencia text not null,
  faturamento_realizado numeric,
  variacao_faturamento numeric,
  total_clientes_ativos integer,
  ticket_medio numeric,
  taxa_adocao_sugestoes numeric,
  calculado_em timestamptz not null default now(),
  unique (tenant_id, periodo_referencia)
);

create table ml_models (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tipo text not null,
  modo text not null default 'off',
  threshold numeric not null default 0.6,
  peso_ml numeric not null default 0.5,
  versao text,
  treinado_em timestamptz,
  unique (tenant_id, tipo)
);

create table ml_training_runs (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tipo text not null,
  iniciado_em timestamptz not null default now(),
  status text not null
);

create index on itens_pedido (tenant_id, created_at) include (aceitou_sugestao) where suggestion_run_id is not null;

/*
 * How suggestions and the churn rule do without any model. The rule warns of who has bought lately, but not for sixty
 * days; how often it is wrong shows in those of whom it would have warned a month ago, and who have bought again.
 */
create function get_ml_baseline() returns jsonb language sql stable as $$
  with lines as materialized (
    select created_at, aceitou_sugestao from itens_pedido
    where tenant_id = (select current_tenant_id()) and suggestion_run_id is not null
  ), windows as (
    select days, count(l.created_at) as total, count(*) filter (where aceitou_sugestao) as accepted
    from unnest(array[30, 60, 90]) days left join lines l on l.created_at >= now() - make_interval(days => days)
    group by days
  ), last_orders as (
    select cliente_id, max(data_pedido) filter (where data_pedido <= now()) as latest,
      max(data_pedido) filter (where data_pedido <= now() - interval '30 days') as month_ago,
      bool_or(data_pedido > now() - interval '30 days') as has_bought_since
    from pedidos
    where tenant_id = (select current_tenant_id()) and cliente_id is not null
      and data_pedido >= now() - interval '120 days'
    group by cliente_id
  ), churn as (
    select count(*) filter (where latest between now() - interval '90 days' and now() - interval '60 days') as flagged,
      count(*) filter (where month_ago < now() - interval '90 days') as warned,
      count(*) filter (where month_ago < now() - interval '90 days' and has_bought_since) as recovered
    from last_orders
  )
  select jsonb_build_object(
    'windows', (
      select jsonb_agg(jsonb_build_object(
        'days', days, 'total', total, 'rate', coalesce(accepted::float / nullif(total, 0), 0)) order by days)
      from windows),
    'rotulados_total', (select count(aceitou_sugestao) from lines),
    'clientes_ativos', (
      select count(*) from clientes where tenant_id = (select current_tenant_id()) and status = 'ativo'),
    'churn', jsonb_build_object(
      'flagged', flagged, 'recovered', recovered,
      'falsePositive', coalesce(recovered::float / nullif(warned, 0), 0)))
  from churn
$$;

call private.allow('intelligence_config, ml_models, ml_training_runs', reads => 'admins', writes => 'admins');
call private.allow(
  'customer_clusters, cluster_membership, forecast_results, executive_snapshots', reads => 'admins', writes => 'nobody');
