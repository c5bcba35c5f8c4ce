-- Rules that do the CRM's repeating work: when something happens to a deal or a lead, they act.

create table crm_automations (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  created_by uuid default auth.uid(),
  name text not null,
  description text,
  trigger_type text not null,
  trigger_config jsonb not null default '{}',
  is_active boolean not null default false,
  /* What happened before is nothing that the rule knows of. */
  active_since timestamptz,
  created_at timestamptz not null default now()
);

create table crm_automation_actions (
  id uuid primary key default gen_random_uuid(),
  automation_id uuid not null references crm_automations on delete cascade,
  action_type text not null,
  action_config jsonb not null default '{}',
  delay_minutes integer not null default 0,
  position integer not null default 0
);
create index on crm_automation_actions (automation_id, position);

create table crm_automation_logs (
  id uuid primary key default gen_random_uuid(),
  automation_id uuid not null references crm_automations on delete cascade,
  executed_at timestamptz not null default now(),
  status text not null,
  entity_type text not null,
  entity_id text not null,
  actions_executed jsonb,
  error_message text
);
create index on crm_automation_logs (automation_id, executed_at desc);

call private.allow('crm_automations', reads => 'crm', writes => 'crm_admins', parent => 'company_id');
call private.allow('crm_automation_actions', reads => 'parent', writes => 'parent', parent => 'automation_id');
call private.allow('crm_automation_logs', reads => 'parent', writes => 'nobody', parent => 'automation_id');

create function private.note_activation() returns trigger language plpgsql as $$
begin
  new.active_since := case
    when not new.is_active then null
    when tg_op = 'UPDATE' and old.is_active then old.active_since
    else clock_timestamp() end;
  return new;
end $$;
create trigger note_activation before insert or update on crm_automations
  for each row execute function private.note_activation();

/* One occasion of one rule, worked off by `run-automations`. */
create table private.automation_runs (
  id uuid primary key default gen_random_uuid(),
  automation_id uuid not null references crm_automations on delete cascade,
  entity_type text not null,
  entity_id uuid not null,
  occasion text not null default gen_random_uuid(),
  /* The rules that led here, this one included: none of them begins again by what it does. */
  chain uuid[] not null,
  started_at timestamptz not null default clock_timestamp(),
  due_at timestamptz not null default clock_timestamp(),
  working_since timestamptz,
  /* How many actions were begun, and those of them that came to their end, each with `id` and `action_type`. */
  done integer not null default 0,
  completed jsonb,
  finished_at timestamptz,
  unique (automation_id, entity_id, occasion)
);
create index on private.automation_runs (due_at) where finished_at is null;
grant select, update on private.automation_runs to service_role;

create function private.begin_automations(p_company uuid, p_trigger text, p_type text, p_id uuid, p_from uuid, p_to uuid)
returns void language plpgsql security definer set search_path = public as $$
declare
  chain uuid[] := coalesce(nullif(current_setting('app.automation_chain', true), ''), '{}');
begin
  insert into private.automation_runs (automation_id, entity_type, entity_id, chain)
  select a.id, p_type, p_id, chain || a.id from crm_automations a
  where a.company_id = p_company and a.is_active and a.trigger_type = p_trigger and a.id <> all (chain)
    -- Stages chosen before the rule got another trigger stay in its settings.
    and (p_trigger <> 'stage_change'
      or coalesce(a.trigger_config ->> 'from_stage_id', p_from::text, '') = coalesce(p_from::text, '')
      and coalesce(a.trigger_config ->> 'to_stage_id', p_to::text, '') = coalesce(p_to::text, ''));
end $$;

create function private.watch_deal() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' then
    perform private.begin_automations(new.company_id, 'new_opportunity', 'opportunity', new.id, null, null);
    return null;
  end if;
  if new.stage_id is distinct from old.stage_id then
    perform private.begin_automations(new.company_id, 'stage_change', 'opportunity', new.id, old.stage_id, new.stage_id);
  end if;
  if to_jsonb(new) - '{stage_id,updated_at}'::text[] <> to_jsonb(old) - '{stage_id,updated_at}'::text[] then
    perform private.begin_automations(new.company_id, 'field_update', 'opportunity', new.id, null, null);
  end if;
  return null;
end $$;
create trigger watch_deal after insert or update on crm_opportunities
  for each row execute function private.watch_deal();

create function private.watch_lead() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform private.begin_automations(new.company_id, 'new_lead', 'lead', new.id, null, null);
  return null;
end $$;
create trigger watch_lead after insert on crm_leads for each row execute function private.watch_lead();

/*
 * What no change begins: deals that have rested for so many days, once for each rest, and at eight in the morning
 * those that should close today. What a rule itself did to a deal does not end its rest. Deals that rested already when
 * the rule was switched on count from then, and come twenty a day: nobody writes to hundreds of customers at once.
 */
create function private.begin_timed_automations() returns void language sql set search_path = public as $$
  insert into private.automation_runs (automation_id, entity_type, entity_id, occasion, chain)
  select rested.id, 'opportunity', deal, case when rested_before then 'old rest ' else 'quiet ' end || updated_at, array[rested.id]
  from (
    select a.id, o.id as deal, o.updated_at, o.updated_at < a.active_since as rested_before,
      row_number() over (partition by a.id, o.updated_at < a.active_since order by o.updated_at desc, o.id) as place
    from crm_automations a
    join crm_opportunities o on o.company_id = a.company_id and o.status = 'open'
      and greatest(o.updated_at, a.active_since) + make_interval(days =>
        /* One company's odd number must not keep the rules of all from running. */
        case when a.trigger_config ->> 'days' ~ '^[0-9]{1,5}$' then (a.trigger_config ->> 'days')::integer else 7 end
      ) <= now()
    where a.is_active and a.trigger_type = 'inactivity' and not exists (
      select from private.automation_runs x
      where x.automation_id = a.id and x.entity_id = o.id and coalesce(x.finished_at, now()) >= o.updated_at)) rested
  where not rested_before or place <= 20 - (
    select count(*) from private.automation_runs today
    where today.automation_id = rested.id and today.occasion like 'old rest %' and today.started_at > now() - interval '1 day')
  on conflict do nothing;

  insert into private.automation_runs (automation_id, entity_type, entity_id, occasion, chain)
  select a.id, 'opportunity', o.id, 'day ' || current_date, array[a.id]
  from crm_automations a
  join crm_opportunities o on o.company_id = a.company_id and o.status = 'open' and o.expected_close_date = current_date
  where a.is_active and a.trigger_type = 'schedule' and current_date + time '08:00' between a.active_since and now()
  on conflict do nothing;
$$;
grant insert on private.automation_runs to service_role;

/* Changes a deal or lead in the name of a rule. False where there is nothing to change any more. */
create function private.change_for_automation(p_run uuid, p_columns jsonb) returns boolean
language plpgsql security definer set search_path = public as $$
declare
  run private.automation_runs;
begin
  select * into run from private.automation_runs where id = p_run;
  perform set_config('app.automation_chain', run.chain::text, true);
  if run.entity_type = 'opportunity' then
    update crm_opportunities o set status = n.status, probability = n.probability, assigned_to = n.assigned_to,
      lead_status_id = n.lead_status_id
    from jsonb_populate_record((select d from crm_opportunities d where id = run.entity_id), p_columns) n
    where o.id = run.entity_id;
  else
    update crm_leads l set status = n.status, vendedor_id = n.vendedor_id
    from jsonb_populate_record((select d from crm_leads d where id = run.entity_id), p_columns) n
    where l.id = run.entity_id;
  end if;
  return found;
end $$;
