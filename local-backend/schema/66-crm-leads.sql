-- Customers worth a call, with the reason why.

create table crm_leads (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  cliente_id uuid not null references clientes on delete cascade,
  vendedor_id uuid references vendedores on delete set null,
  modo text not null default 'automatico',
  score numeric not null default 0,
  score_explicacao jsonb,
  motivo text,
  tipo text,
  sugestoes_produtos jsonb,
  valor_sugerido numeric,
  status text not null default 'NOVO',
  motivo_perda text,
  observacoes text,
  parametros_geracao jsonb,
  created_at timestamptz not null default now()
);
create index on crm_leads (company_id, cliente_id);

call private.allow('crm_leads', reads => 'crm', writes => 'crm', parent => 'company_id');
