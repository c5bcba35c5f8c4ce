-- Leads that an outside marketing service posts, and what became of each.

create table crm_rdstation_webhooks (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  pipeline_stage_id uuid references crm_pipeline_stages on delete set null,
  assigned_to_user_id uuid,
  default_tags text[] not null default '{}',
  ativo boolean not null default true,
  secret_token text not null default replace(gen_random_uuid()::text || gen_random_uuid()::text, '-', ''),
  total_recebidos integer not null default 0,
  total_criados integer not null default 0,
  total_duplicados integer not null default 0,
  last_received_at timestamptz,
  created_at timestamptz not null default now()
);

create table crm_rdstation_webhook_logs (
  id uuid primary key default gen_random_uuid(),
  webhook_id uuid not null references crm_rdstation_webhooks on delete cascade,
  company_id uuid not null references crm_companies on delete cascade,
  status text not null,
  dedup boolean not null default false,
  rd_lead_name text,
  rd_lead_email text,
  rd_lead_id text,
  error text,
  opportunity_id uuid references crm_opportunities on delete set null,
  created_at timestamptz not null default now()
);
create index on crm_rdstation_webhook_logs (webhook_id, created_at desc);

/* Whoever has the token posts leads: the other members see all but that. */
call private.allow('crm_rdstation_webhooks', reads => 'crm_admins', writes => 'crm_admins', parent => 'company_id');
call private.allow('crm_rdstation_webhook_logs', reads => 'crm', writes => 'nobody', parent => 'company_id');
create view crm_rdstation_resumo with (security_barrier) as
  select id, company_id, nome, ativo, total_recebidos, total_criados, total_duplicados, last_received_at, created_at
  from crm_rdstation_webhooks
  where company_id in (select private.my_crm_companies('owner', 'admin', 'supervisor', 'attendant'));

/* A person known by telephone or e-mail stays one, and so does his open deal. Answers whether all was there before. */
create function private.take_posted_lead(
  p_webhook uuid, p_name text, p_email text, p_phone text, p_company text, out deal uuid, out dedup boolean
) language plpgsql set search_path = public as $$
declare
  hook crm_rdstation_webhooks;
  person uuid;
begin
  select * into hook from crm_rdstation_webhooks where id = p_webhook;
  perform pg_advisory_xact_lock(hashtextextended(hook.company_id::text, 7));
  select id into person from crm_contacts
  where company_id = hook.company_id
    and (lower(email) = lower(p_email) or phone_normalized = nullif(private.normal_phone(p_phone), ''))
  order by created_at, id limit 1;
  if person is null then
    insert into crm_contacts (company_id, name, email, phone, company_name)
    values (hook.company_id, p_name, p_email, coalesce(p_phone, 'sem-telefone'), p_company) returning id into person;
  else
    update crm_contacts set name = coalesce(name, p_name), email = coalesce(email, p_email),
      phone = case when phone = 'sem-telefone' then coalesce(p_phone, phone) else phone end
    where id = person;
  end if;
  select id into deal from crm_opportunities
  where company_id = hook.company_id and contact_id = person and status = 'open' order by created_at desc, id limit 1;
  dedup := deal is not null;
  if not dedup then
    insert into crm_opportunities (company_id, title, contact_id, stage_id, assigned_to, notes)
    values (hook.company_id, coalesce(p_company, p_name, p_email, 'Lead'), person,
      coalesce(hook.pipeline_stage_id, (
        select id from crm_pipeline_stages where company_id = hook.company_id order by position, id limit 1)),
      hook.assigned_to_user_id, 'Recebido por ' || hook.nome)
    returning id into deal;
  end if;
  insert into crm_tags (company_id, name)
  select hook.company_id, word from unnest(hook.default_tags) word
  where not exists (select from crm_tags where company_id = hook.company_id and lower(name) = lower(word));
  insert into crm_opportunity_tags (opportunity_id, tag_id)
  select deal, id from crm_tags
  where company_id = hook.company_id and lower(name) in (select lower(word) from unnest(hook.default_tags) word)
  on conflict do nothing;
end $$;
