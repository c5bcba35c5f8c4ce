-- The company as the CRM knows it, and who works there in which role.

create table crm_companies (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  name text not null,
  slug text,
  created_at timestamptz not null default now(),
  unique (tenant_id, slug)
);

create table crm_company_members (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  user_id uuid not null references profiles on delete cascade,
  role text not null default 'attendant',
  created_at timestamptz not null default now(),
  unique (company_id, user_id)
);

call private.allow('crm_companies', reads => 'crm', writes => 'admins');
call private.allow('crm_company_members', reads => 'crm', writes => 'admins', parent => 'company_id');
