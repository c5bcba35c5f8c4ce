-- Talks by WhatsApp through an outside gateway, and the tickets' comments.

create table crm_evolution_instances (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null unique references crm_companies on delete cascade,
  instance_name text not null,
  api_url text not null,
  api_key text not null,
  is_connected boolean not null default false,
  qr_code text,
  /* Once the gateway has signed its posts, an unsigned one is somebody else's. */
  signs_posts boolean not null default false,
  created_at timestamptz not null default now()
);

/* The key speaks in the company's name: members only learn whether it is connected. */
call private.allow('crm_evolution_instances', reads => 'crm_admins', writes => 'crm_admins', parent => 'company_id');
create view crm_evolution_status with (security_barrier) as
  select id, company_id, instance_name, is_connected
  from crm_evolution_instances
  where company_id in (select private.my_crm_companies('owner', 'admin', 'supervisor', 'attendant'));

/* A newly saved gateway may sign in another way, or not at all. */
create function private.await_signature() returns trigger language plpgsql as $$
begin
  new.signs_posts := false;
  return new;
end $$;
create trigger await_signature before update of api_key on crm_evolution_instances
  for each row execute function private.await_signature();

create table crm_conversation_notes (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references crm_conversations on delete cascade,
  company_id uuid not null references crm_companies on delete cascade,
  content text not null,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);
create index on crm_conversation_notes (conversation_id, created_at desc);

create table crm_campaign_templates (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  name text not null,
  content text not null,
  category text default 'geral',
  available_variables text[],
  is_active boolean not null default true,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table crm_ticket_comments (
  id uuid primary key default gen_random_uuid(),
  ticket_id uuid not null references crm_tickets on delete cascade,
  user_id uuid not null default auth.uid(),
  content text not null,
  is_internal boolean not null default false,
  created_at timestamptz not null default now()
);
create index on crm_ticket_comments (ticket_id, created_at);

call private.allow('crm_conversation_notes, crm_campaign_templates',
  reads => 'crm', writes => 'crm', parent => 'company_id');
call private.allow('crm_ticket_comments', reads => 'parent', writes => 'own', parent => 'ticket_id');

/* One attempt for each message that somebody wrote: a double tap or a lost answer must not reach the customer twice. */
create table private.whatsapp_envios (
  id uuid primary key,
  conversation_id uuid not null references crm_conversations on delete cascade,
  content text,
  status text not null default 'sending' check (status in ('sending', 'sent', 'unclear', 'refused')),
  started_at timestamptz not null default now()
);
grant select, insert, update on private.whatsapp_envios to service_role;

/*
 * The company's talk with whoever has this number, made when there is none. Several people may share it: the one who
 * already talks goes first, then the principal and the oldest.
 */
create function private.talk_with(p_company uuid, p_phone text, p_name text) returns uuid
language plpgsql set search_path = public as $$
declare
  normal text := private.normal_phone(p_phone);
  person uuid;
  talk uuid;
begin
  -- Two first messages at the same moment would make two people.
  perform pg_advisory_xact_lock(hashtextextended(p_company::text || normal, 0));
  select c.id, t.id into person, talk
  from crm_contacts c left join crm_conversations t on t.contact_id = c.id
  where c.company_id = p_company and c.phone_normalized = normal
  order by t.created_at nulls last, c.is_principal desc, c.created_at, c.id
  limit 1;
  if person is null then
    insert into crm_contacts (company_id, name, phone)
    values (p_company, nullif(trim(p_name), ''), case when normal ~ '^55' then normal else '+' || normal end)
    returning id into person;
  end if;
  if talk is null then
    insert into crm_conversations (company_id, contact_id) values (p_company, person)
    on conflict (company_id, contact_id) do update set contact_id = excluded.contact_id
    returning id into talk;
  end if;
  return talk;
end $$;

/* Keeps a message once, however often it is delivered, and what the list of talks shows of it. */
create function private.keep_message(
  p_conversation uuid, p_content text, p_from_contact boolean, p_type text, p_media_url text, p_external_id text,
  p_sent_at timestamptz default now()
) returns boolean
language plpgsql set search_path = public as $$
declare
  is_new boolean;
begin
  insert into crm_messages (conversation_id, content, is_from_contact, message_type, media_url, external_id, created_at)
  values (p_conversation, p_content, p_from_contact, p_type, p_media_url, p_external_id, p_sent_at)
  on conflict (conversation_id, external_id) do update
    set media_url = excluded.media_url, content = excluded.content, stored_at = now()
    where crm_messages.media_url is null and excluded.media_url is not null
  returning xmax = 0 into is_new;
  if is_new then
    update crm_conversations set
      last_message_content = case
        when last_message_at is null or last_message_at <= p_sent_at then p_content else last_message_content end,
      last_message_at = greatest(last_message_at, p_sent_at),
      -- An answer, also one from the telephone itself, shows that it was read.
      unread_count = case when p_from_contact then unread_count + 1 else 0 end,
      -- Whoever writes again has not been helped yet.
      status = case when p_from_contact and status = 'resolved' then 'open' else status end
    where id = p_conversation;
  end if;
  return coalesce(is_new, false);
end $$;
