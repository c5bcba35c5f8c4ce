-- The CRM's companies and people, the deals with them, and what is done about each.

create table crm_accounts (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  cliente_id uuid references clientes on delete set null,
  razao_social text not null,
  nome_fantasia text,
  cnpj text,
  inscricao_estadual text,
  setor text,
  porte text,
  telefone text,
  email text,
  status text not null default 'prospecto',
  cep text,
  endereco text,
  numero text,
  complemento text,
  bairro text,
  cidade text,
  uf text,
  website text,
  linkedin text,
  instagram text,
  origem text,
  data_primeiro_contato date,
  observacoes text,
  valor_total_negocios numeric not null default 0,
  created_at timestamptz not null default now()
);

/*
 * One way to write a number, however it was typed: digits with the country's code, and the ninth digit of mobiles,
 * which WhatsApp leaves out of many. 55 is also an area code, so up to eleven digits have no country's code yet.
 * `normalizeCrmPhone` in the app says the same.
 */
create function private.normal_phone(typed text) returns text language sql immutable as $$
  select case
    when national ~ '^[1-9]\d[6-9]\d{7}$' then '55' || left(national, 2) || '9' || substr(national, 3)
    when national <> '' then '55' || national
    else digits end
  from (select regexp_replace(typed, '\D', '', 'g') as digits, typed ~ '^\s*\+(?!55)' as is_foreign) given,
    lateral (select case
      when is_foreign then ''
      when length(ltrim(digits, '0')) <= 11 then ltrim(digits, '0')
      when digits ~ '^55' then substr(digits, 3)
      else '' end as national) own
$$;

create table crm_contacts (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  account_id uuid references crm_accounts on delete set null,
  name text,
  phone text not null,
  phone_normalized text generated always as (private.normal_phone(phone)) stored,
  email text,
  classification text not null default 'lead',
  is_principal boolean not null default false,
  company_name text,
  cargo text,
  departamento text,
  tipo_influencia text,
  linkedin text,
  telefone_secundario text,
  email_secundario text,
  data_aniversario date,
  notes text,
  created_at timestamptz not null default now()
);
create index on crm_contacts (company_id, phone_normalized);

create table crm_pipeline_stages (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  name text not null,
  color text not null default '#6366f1',
  position integer not null default 0,
  created_at timestamptz not null default now()
);

create table crm_lead_statuses (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  nome text not null,
  cor text not null default '#6366f1',
  ordem integer not null default 0,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

create table crm_tags (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  name text not null,
  color text not null default '#6366f1',
  category text,
  created_at timestamptz not null default now()
);

create table crm_quick_replies (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  title text not null,
  content text not null,
  category text,
  shortcut text,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);

create table crm_opportunities (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  title text not null,
  value numeric not null default 0,
  probability integer not null default 50 check (probability between 0 and 100),
  expected_close_date date,
  notes text,
  stage_id uuid references crm_pipeline_stages on delete set null,
  contact_id uuid references crm_contacts on delete set null,
  account_id uuid references crm_accounts on delete set null,
  lead_status_id uuid references crm_lead_statuses on delete set null,
  status text not null default 'open',
  lost_reason text,
  assigned_to uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on crm_opportunities (company_id, status, created_at desc);
create trigger touch before update on crm_opportunities for each row execute function private.touch_updated_at();

create table crm_opportunity_tags (
  id uuid primary key default gen_random_uuid(),
  opportunity_id uuid not null references crm_opportunities on delete cascade,
  tag_id uuid not null references crm_tags on delete cascade,
  unique (opportunity_id, tag_id)
);

create table crm_opportunity_comments (
  id uuid primary key default gen_random_uuid(),
  opportunity_id uuid not null references crm_opportunities on delete cascade,
  user_id uuid not null default auth.uid(),
  content text not null,
  created_at timestamptz not null default now()
);

create table crm_activities (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  title text not null,
  type text not null default 'task',
  description text,
  due_date timestamptz,
  completed_at timestamptz,
  contact_id uuid references crm_contacts on delete set null,
  opportunity_id uuid references crm_opportunities on delete cascade,
  assigned_to uuid,
  created_at timestamptz not null default now()
);

create table crm_tickets (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  account_id uuid references crm_accounts on delete set null,
  contact_id uuid references crm_contacts on delete set null,
  titulo text not null,
  descricao text,
  tipo text not null default 'suporte',
  prioridade text not null default 'media',
  status text not null default 'aberto',
  assigned_to uuid,
  created_by uuid default auth.uid(),
  first_response_at timestamptz,
  resolved_at timestamptz,
  closed_at timestamptz,
  created_at timestamptz not null default now()
);

create table crm_conversations (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  contact_id uuid not null references crm_contacts on delete cascade,
  status text not null default 'open',
  last_message_at timestamptz,
  last_message_content text,
  unread_count integer not null default 0,
  tags text[],
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (company_id, contact_id)
);
create index on crm_conversations (company_id, updated_at desc);
create trigger touch before update on crm_conversations for each row execute function private.touch_updated_at();

create table crm_messages (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references crm_conversations on delete cascade,
  content text,
  is_from_contact boolean not null default false,
  message_type text not null default 'text',
  media_url text,
  /* What WhatsApp calls it: deliveries are repeated. */
  external_id text,
  created_at timestamptz not null default now(),
  /* An old message may arrive late: whoever has the others asks for what was stored since. */
  stored_at timestamptz not null default now(),
  unique (conversation_id, external_id)
);
create index on crm_messages (conversation_id, created_at desc, id desc);
create index on crm_messages (conversation_id, stored_at);
alter publication supabase_realtime add table crm_messages;

create table crm_documents (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  opportunity_id uuid references crm_opportunities on delete set null,
  account_id uuid references crm_accounts on delete set null,
  contact_id uuid references crm_contacts on delete set null,
  nome text not null,
  tipo text,
  status text,
  arquivo_url text,
  created_at timestamptz not null default now()
);

create table crm_sales_goals (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  /* Its first day. */
  month date not null,
  goal_value numeric not null,
  unique (company_id, month)
);

create table crm_timeline (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  account_id uuid references crm_accounts on delete set null,
  contact_id uuid references crm_contacts on delete cascade,
  tipo text not null,
  titulo text not null,
  descricao text,
  metadata jsonb,
  created_at timestamptz not null default now()
);

call private.allow(
  'crm_accounts, crm_contacts, crm_opportunities, crm_activities, crm_tickets, crm_conversations, crm_documents',
  reads => 'crm', writes => 'crm', parent => 'company_id');
call private.allow('crm_pipeline_stages, crm_lead_statuses, crm_sales_goals',
  reads => 'crm', writes => 'crm_admins', parent => 'company_id');
call private.allow('crm_tags, crm_quick_replies', reads => 'crm', writes => 'crm_supervisors', parent => 'company_id');
call private.allow('crm_opportunity_tags', reads => 'parent', writes => 'parent', parent => 'opportunity_id');
call private.allow('crm_opportunity_comments', reads => 'parent', writes => 'own', parent => 'opportunity_id');
call private.allow('crm_messages', reads => 'parent', writes => 'nobody', parent => 'conversation_id');
call private.allow('crm_timeline', reads => 'crm', writes => 'nobody', parent => 'company_id');

/*
 * The line of time holds what the other tables no longer tell. A contact's activities and an account's deals are
 * read beside it; so each goes on the line only of the other one.
 */
create function private.note_deal() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  is_new boolean := tg_op = 'INSERT';
  stage text;
begin
  if is_new and new.contact_id is not null then
    insert into crm_timeline (company_id, contact_id, tipo, titulo, created_at)
    values (new.company_id, new.contact_id, 'oportunidade_criada', new.title, new.created_at);
  end if;
  if new.status <> 'open' and (is_new or old.status <> new.status) then
    insert into crm_timeline (company_id, account_id, contact_id, tipo, titulo, descricao, created_at)
    values (new.company_id, new.account_id, new.contact_id, 'oportunidade',
      case new.status when 'won' then 'Negócio ganho: ' else 'Negócio perdido: ' end || new.title,
      case new.status when 'lost' then new.lost_reason end, new.updated_at);
  end if;
  if not is_new and new.stage_id is distinct from old.stage_id and new.stage_id is not null then
    select name into stage from crm_pipeline_stages where id = new.stage_id;
    insert into crm_timeline (company_id, account_id, contact_id, tipo, titulo, descricao)
    values (new.company_id, new.account_id, new.contact_id, 'oportunidade_mudou_estagio', new.title, 'Agora em ' || stage);
  end if;
  return null;
end $$;
create trigger note_deal after insert or update on crm_opportunities
  for each row execute function private.note_deal();

create function private.note_done_activity() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  account uuid := coalesce(
    (select account_id from crm_opportunities where id = new.opportunity_id),
    (select account_id from crm_contacts where id = new.contact_id));
begin
  if account is not null and new.completed_at is not null and (tg_op = 'INSERT' or old.completed_at is null) then
    insert into crm_timeline (company_id, account_id, tipo, titulo, descricao, metadata, created_at)
    values (new.company_id, account, 'atividade', new.title, new.description,
      jsonb_build_object('type', new.type, 'completed_at', new.completed_at), new.completed_at);
  end if;
  return null;
end $$;
create trigger note_done_activity after insert or update of completed_at on crm_activities
  for each row execute function private.note_done_activity();

create function private.note_ticket_or_document() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  about jsonb := to_jsonb(new);
begin
  if new.account_id is not null or new.contact_id is not null then
    insert into crm_timeline (company_id, account_id, contact_id, tipo, titulo, descricao, created_at)
    values (new.company_id, new.account_id, new.contact_id, tg_argv[0], about ->> tg_argv[1], about ->> 'descricao',
      new.created_at);
  end if;
  return null;
end $$;
create trigger note_ticket after insert on crm_tickets
  for each row execute function private.note_ticket_or_document('ticket', 'titulo');
create trigger note_document after insert on crm_documents
  for each row execute function private.note_ticket_or_document('documento', 'nome');

/* What was won with an account so far; a sum, whatever else a request wants to write there. */
create function private.sum_won_deals() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.valor_total_negocios := (
    select coalesce(sum(value), 0) from crm_opportunities where account_id = new.id and status = 'won');
  return new;
end $$;
create trigger sum_won_deals before insert or update on crm_accounts
  for each row execute function private.sum_won_deals();

create function private.add_up_account() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update crm_accounts set valor_total_negocios = default
  where id in (
    case when tg_op <> 'INSERT' then old.account_id end, case when tg_op <> 'DELETE' then new.account_id end);
  return null;
end $$;
create trigger add_up_account after insert or delete or update of account_id, value, status on crm_opportunities
  for each row execute function private.add_up_account();

/* Deals name their customers only by text until somebody links them. */
create function get_clientes_por_nome(p_nomes text[])
returns table (id uuid, razao_social text, nome_fantasia text) language sql stable as $$
  select c.id, c.razao_social, c.nome_fantasia from clientes c
  where c.razao_social = any (p_nomes) or c.nome_fantasia = any (p_nomes)
  order by c.id
$$;

create function get_pedidos_por_cliente(p_cliente_ids uuid[]) returns table (cliente_id uuid, pedidos bigint)
language sql stable as $$
  select o.cliente_id, count(*) from pedidos o where o.cliente_id = any (p_cliente_ids) group by 1 order by 1
$$;
