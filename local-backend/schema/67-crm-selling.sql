-- Proposals, sales targets, and what the CRM's reports count.

create table crm_proposals (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  created_by uuid default auth.uid(),
  title text not null,
  contact_id uuid references crm_contacts on delete set null,
  account_id uuid references crm_accounts on delete set null,
  opportunity_id uuid references crm_opportunities on delete set null,
  template_id uuid,
  valid_until date,
  total_value numeric not null default 0,
  status text not null default 'draft',
  /* `notes`, and `items` in their order. */
  content jsonb not null default '{}',
  view_count integer not null default 0,
  last_viewed_at timestamptz,
  accepted_at timestamptz,
  pdf_url text,
  created_at timestamptz not null default now()
);
create index on crm_proposals (company_id, created_at desc);

/* Lines of proposals that came from elsewhere; those written here stand in `content`. */
create table crm_proposal_items (
  id uuid primary key default gen_random_uuid(),
  proposal_id uuid not null references crm_proposals on delete cascade,
  produto_id uuid references produtos on delete set null,
  description text not null default '',
  quantity numeric not null default 1,
  unit_price numeric not null default 0,
  discount_percent numeric not null default 0,
  total_price numeric not null default 0
);

create table crm_sales_targets (
  id uuid primary key default gen_random_uuid(),
  company_id uuid not null references crm_companies on delete cascade,
  user_id uuid,
  period_type text not null default 'monthly',
  period_start date not null,
  target_value numeric not null,
  target_deals integer,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now()
);

call private.allow('crm_proposals', reads => 'crm', writes => 'crm', parent => 'company_id');
call private.allow('crm_proposal_items', reads => 'parent', writes => 'parent', parent => 'proposal_id');
/* Nobody moves the targets that a colleague is held to. */
call private.allow('crm_sales_targets', reads => 'crm', writes => 'crm',
  updates => 'crm_supervisors, own:created_by', deletes => 'crm_supervisors', parent => 'company_id');

/* What a proposal offers at which prices: the lines in its content, also when there are none, else its rows. */
create function private.offer_of(p_proposal crm_proposals) returns jsonb language sql stable as $$
  select coalesce(jsonb_agg(jsonb_build_array(description, quantity, unit_price, discount_percent, total_price)
    order by description, quantity, unit_price, discount_percent, total_price), '[]')
  from (
    select * from jsonb_to_recordset(p_proposal.content -> 'items') i (
      description text, quantity numeric, unit_price numeric, discount_percent numeric, total_price numeric)
    union all
    select description, quantity, unit_price, discount_percent, total_price from crm_proposal_items
    where proposal_id = p_proposal.id and p_proposal.content -> 'items' is null) lines
$$;

/* What the contact never got, nobody marks as sent or accepted; and what he got keeps its prices. */
create function private.guard_proposal() returns trigger language plpgsql as $$
begin
  if tg_op = 'INSERT' or new.status is distinct from old.status then
    raise exception 'Só fica como enviada a proposta que saiu para o contato.' using errcode = '42501';
  elsif abs(new.total_value - old.total_value) >= 0.005 or private.offer_of(new) <> private.offer_of(old) then
    raise exception 'Com outros preços a proposta volta a ser um rascunho.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_status before insert or update on crm_proposals for each row
  when (current_user = 'authenticated' and new.status <> 'draft') execute function private.guard_proposal();

create function private.guard_proposal_line() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if exists (
    select from crm_proposals where status <> 'draft' and id in (
      case when tg_op <> 'INSERT' then old.proposal_id end, case when tg_op <> 'DELETE' then new.proposal_id end)
  ) then
    raise exception 'Uma proposta que saiu para o contato mantém os seus itens.' using errcode = '42501';
  end if;
  return case when tg_op = 'DELETE' then old else new end;
end $$;
create trigger guard_line before insert or update or delete on crm_proposal_items for each row
  when (current_user = 'authenticated') execute function private.guard_proposal_line();

/* `p_message_id` is the e-mail or the WhatsApp message that took a proposal to its contact. */
create function mark_crm_proposal_sent(p_proposal_id uuid, p_message_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  proposal crm_proposals;
begin
  select * into proposal from crm_proposals where id = p_proposal_id
    and company_id in (select private.my_crm_companies('owner', 'admin', 'supervisor', 'attendant'));
  if not exists (
    select from crm_emails where id = p_message_id and company_id = proposal.company_id
      and contact_id = proposal.contact_id and status not in ('pending', 'failed')
  ) and not exists (
    select from private.whatsapp_envios w join crm_conversations t on t.id = w.conversation_id
    where w.id = p_message_id and w.status = 'sent' and t.company_id = proposal.company_id
      and t.contact_id = proposal.contact_id
  ) then
    raise exception 'Esta proposta não saiu para o contato.' using errcode = '42501';
  end if;
  -- Accepted meanwhile, it keeps that state.
  update crm_proposals set status = 'sent' where id = proposal.id and status = 'draft';
end $$;

/* A lead vanishes when it becomes a deal; its talk and its e-mails stay. */
alter table lead_execucoes add foreign key (lead_id) references crm_leads on delete set null;

/* Who writes a deal down has it until somebody else is named: reports count by person. */
alter table crm_opportunities alter assigned_to set default auth.uid();

/*
 * The day of the last change dates a won deal. What vanishes around it, such as a stage, a status or a contact that is
 * deleted, is no change of the deal.
 */
drop trigger touch on crm_opportunities;
create trigger touch before update on crm_opportunities for each row
  when ((new.title, new.value, new.probability, new.expected_close_date, new.notes, new.status, new.lost_reason,
      new.assigned_to, coalesce(new.stage_id, old.stage_id), coalesce(new.contact_id, old.contact_id),
      coalesce(new.account_id, old.account_id), coalesce(new.lead_status_id, old.lead_status_id))
    is distinct from (old.title, old.value, old.probability, old.expected_close_date, old.notes, old.status,
      old.lost_reason, old.assigned_to, old.stage_id, old.contact_id, old.account_id, old.lead_status_id))
  execute function private.touch_updated_at();

/* All deals as they stand now, by the stage they are in. */
create function get_crm_pipeline_metrics(p_company_id uuid)
returns table (
  stage_id uuid, stage_name text, stage_color text, count bigint, total_value numeric, avg_days_in_stage integer)
language sql stable as $$
  select s.id, s.name, s.color, coalesce(d.deals, 0), coalesce(d.total, 0), coalesce(round(d.days), 0)::integer
  from crm_pipeline_stages s left join (
    select o.stage_id, count(*) as deals, sum(o.value) as total,
      avg(floor(extract(epoch from o.updated_at - o.created_at) / 86400)) as days
    from crm_opportunities o where o.company_id = p_company_id group by 1
  ) d on d.stage_id = s.id
  where s.company_id = p_company_id
  order by s.position, s.id
$$;

/*
 * What became of the deals that were created in a period. `previousWon` is the won value of the time it is compared
 * with.
 */
create function get_crm_report(
  p_company_id uuid, p_start timestamptz, p_end timestamptz, p_previous_start timestamptz, p_previous_end timestamptz
) returns jsonb language sql stable as $$
  with deals as materialized (
    select o.value, o.status, o.lost_reason, o.assigned_to from crm_opportunities o
    where o.company_id = p_company_id and o.created_at between p_start and p_end
  ), sellers as (
    select assigned_to as user_id, count(*) filter (where status = 'won') as won,
      count(*) filter (where status = 'lost') as lost,
      coalesce(sum(value) filter (where status = 'won'), 0) as total
    from deals where status in ('won', 'lost') and assigned_to is not null group by 1
  ), reasons as (
    select coalesce(nullif(trim(lost_reason), ''), 'Não especificado') as reason, count(*) as count,
      sum(value) as total_value
    from deals where status = 'lost' and lost_reason is not null group by 1
  )
  select jsonb_build_object(
    'total', (select count(*) from deals),
    'won', (select count(*) from deals where status = 'won'),
    'lost', (select count(*) from deals where status = 'lost'),
    'wonValue', (select coalesce(sum(value), 0) from deals where status = 'won'),
    'previousWonValue', (select coalesce(sum(value), 0) from crm_opportunities
      where company_id = p_company_id and status = 'won' and created_at between p_previous_start and p_previous_end),
    'leadsCount', (select count(*) from crm_leads
      where company_id = p_company_id and created_at between p_start and p_end),
    'activitiesCount', (select count(*) from crm_activities
      where company_id = p_company_id and created_at between p_start and p_end),
    'sellers', (select coalesce(jsonb_agg(jsonb_build_object(
        'user_id', s.user_id, 'user_name', coalesce(nullif(trim(p.nome), ''), left(s.user_id::text, 8)),
        'deals_won', s.won, 'deals_lost', s.lost, 'total_value', s.total)
        order by s.total desc, s.won desc, s.user_id), '[]')
      from sellers s left join profiles p on p.id = s.user_id),
    'lossReasons', (select coalesce(jsonb_agg(to_jsonb(r) order by r.count desc, r.total_value desc, r.reason), '[]')
      from reasons r))
$$;

/* Each target with what was won in its own time: the day of a won deal is that of its last change. */
create function get_crm_target_progress(p_company_id uuid)
returns table (
  id uuid, period_type text, period_start date, target_value numeric, target_deals integer, achieved_value numeric,
  achieved_deals bigint)
language sql stable as $$
  with won as materialized (
    select value, coalesce(updated_at, created_at) as at from crm_opportunities
    where company_id = p_company_id and status = 'won'
  )
  select t.id, t.period_type, t.period_start, t.target_value, t.target_deals,
    coalesce(sum(w.value), 0), count(w.at)
  from crm_sales_targets t left join won w on w.at >= t.period_start and w.at < date_trunc('month', t.period_start)
    + make_interval(months => case t.period_type when 'monthly' then 1 when 'quarterly' then 3 else 12 end)
  where t.company_id = p_company_id
  group by t.id
  order by t.period_start desc, t.created_at desc, t.id
$$;

/* What customers objected to in guided talks. */
create function get_objecoes_analytics(p_start timestamptz, p_end timestamptz) returns jsonb
language sql stable as $$
  with ticks as materialized (
    select execucao_id, objecao_id from lead_execucao_objecoes
    where tenant_id = (select current_tenant_id()) and created_at between p_start and p_end
  )
  select jsonb_build_object(
    'total', (select count(*) from ticks),
    'execucoesComObjecao', (select count(distinct execucao_id) from ticks),
    'totalExecucoes', (select count(*) from lead_execucoes
      where tenant_id = (select current_tenant_id()) and created_at between p_start and p_end),
    'ranking', (select coalesce(jsonb_agg(jsonb_build_object(
        'objecao_id', o.id, 'objecao', o.objecao, 'resposta_sugerida', o.resposta_sugerida,
        'playbook_id', o.playbook_id, 'playbook_nome', coalesce(p.nome, '—'), 'count', t.count)
        order by t.count desc, o.objecao, o.id), '[]')
      from (select objecao_id, count(*) as count from ticks group by 1) t
      join playbook_objecoes o on o.id = t.objecao_id left join playbooks p on p.id = o.playbook_id))
$$;
