-- E-mails that the CRM sent, and in whose name.

create table crm_emails (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  to_email text not null,
  subject text not null,
  body_html text,
  status text not null default 'pending',
  contact_id uuid references crm_contacts on delete set null,
  account_id uuid references crm_accounts on delete set null,
  opportunity_id uuid references crm_opportunities on delete set null,
  lead_id uuid references crm_leads on delete set null,
  sent_by uuid,
  /* Renewed for as long as it is being sent: where that has ended and it is still pending, the server was stopped. */
  working_since timestamptz not null default now(),
  created_at timestamptz not null default now()
);
create index on crm_emails (company_id, created_at desc);

create table crm_email_settings (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null unique references crm_companies on delete cascade,
  from_email text not null,
  from_name text not null,
  reply_to text,
  signature_html text,
  updated_at timestamptz not null default now()
);

call private.allow('crm_emails', reads => 'crm', writes => 'nobody', parent => 'company_id');

create table crm_email_templates (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  name text not null,
  subject text not null,
  body_html text not null,
  category text default 'geral',
  available_variables text[],
  is_active boolean not null default true,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

call private.allow('crm_email_settings, crm_email_templates', reads => 'crm', writes => 'crm', parent => 'company_id');
