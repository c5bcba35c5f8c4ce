-- The leaders' own work in the field: appointments with their questionnaires, and what they spend on the way.

create table questionarios (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  nome text not null,
  descricao text,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

create table grupos_perguntas (
  id uuid primary key default gen_random_uuid(),
  questionario_id uuid not null references questionarios on delete cascade,
  codigo text not null,
  nome text not null,
  ordem integer not null default 1,
  ativo boolean not null default true
);

create table perguntas (
  id uuid primary key default gen_random_uuid(),
  grupo_id uuid not null references grupos_perguntas on delete cascade,
  texto text not null,
  tipo_resposta text not null,
  obrigatoria boolean not null default false,
  opcoes jsonb,
  configuracao jsonb,
  ordem integer not null default 1,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

/* Bands of the percentage reached; where they overlap, the first counts. */
create table questionario_faixas_score (
  id uuid primary key default gen_random_uuid(),
  questionario_id uuid not null references questionarios on delete cascade,
  nome text not null,
  cor text not null,
  score_minimo numeric not null,
  score_maximo numeric not null,
  ordem integer not null default 1
);

create table tipos_compromisso (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  descricao text not null,
  cor text,
  requer_vendedor boolean not null default false,
  requer_cliente boolean not null default false,
  questionario_id uuid references questionarios on delete set null,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

create table agenda_supervisor (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  supervisor_id uuid not null references vendedores,
  tipo_compromisso_id uuid not null references tipos_compromisso,
  vendedor_id uuid references vendedores,
  cliente_id uuid references clientes,
  data_programada date not null,
  hora_inicio time,
  hora_fim time,
  status text not null default 'programada',
  observacoes text,
  observacoes_conclusao text,
  assinatura_url text,
  latitude numeric,
  longitude numeric,
  iniciado_em timestamptz,
  concluido_em timestamptz,
  created_at timestamptz not null default now()
);
create index on agenda_supervisor (supervisor_id, data_programada);

create table respostas_questionario (
  id uuid primary key default gen_random_uuid(),
  agenda_id uuid not null references agenda_supervisor on delete cascade,
  -- A question that was answered can be switched off, not deleted.
  pergunta_id uuid not null references perguntas,
  valor_texto text,
  valor_numero numeric,
  valor_data date,
  valor_hora time,
  valor_boolean boolean,
  valor_json jsonb,
  valor_arquivo_url text,
  unique (agenda_id, pergunta_id)
);

call private.allow('questionarios', reads => 'staff', writes => 'leaders');
call private.allow(
  'grupos_perguntas, perguntas, questionario_faixas_score', reads => 'parent', writes => 'parent');
call private.allow('tipos_compromisso', reads => 'staff', writes => 'admins');
call private.allow('agenda_supervisor', reads => 'team:supervisor_id', writes => 'team:supervisor_id');
call private.allow('respostas_questionario', reads => 'parent', writes => 'parent', parent => 'agenda_id');

/* A concluded appointment is evidence: it never starts again, and its answers stay. */
create function private.keep_concluded() returns trigger language plpgsql as $$
begin
  raise exception 'Este compromisso já mudou de situação.' using errcode = '42501';
end $$;
create trigger keep_concluded before update on agenda_supervisor for each row
  when (current_user = 'authenticated' and old.status not in ('programada', 'em_andamento'))
  execute function private.keep_concluded();
create trigger keep_attended before delete on agenda_supervisor for each row
  when (current_user = 'authenticated' and old.status <> 'programada') execute function private.keep_concluded();

create function private.guard_answer() returns trigger language plpgsql as $$
begin
  if exists (
    select from agenda_supervisor
    where id in (case when tg_op <> 'INSERT' then old.agenda_id end, case when tg_op <> 'DELETE' then new.agenda_id end)
      and status <> 'em_andamento')
  then
    raise exception 'Este compromisso não está em andamento.' using errcode = '42501';
  end if;
  return case when tg_op = 'DELETE' then old else new end;
end $$;
create trigger guard_answer before insert or update or delete on respostas_questionario for each row
  when (current_user = 'authenticated') execute function private.guard_answer();

/* All that were changed at once: a failure leaves those that were there. */
create function salvar_respostas_questionario(p_agenda_id uuid, p_respostas jsonb) returns void
language plpgsql as $$
begin
  perform from agenda_supervisor where id = p_agenda_id and status = 'em_andamento' for update;
  if not found then
    raise exception 'Este compromisso não está em andamento.';
  end if;
  -- What was answered on another device meanwhile stays.
  delete from respostas_questionario where agenda_id = p_agenda_id and pergunta_id in (
    select pergunta_id from jsonb_populate_recordset(null::respostas_questionario, p_respostas));
  insert into respostas_questionario (
    agenda_id, pergunta_id, valor_texto, valor_numero, valor_data, valor_hora, valor_boolean, valor_json,
    valor_arquivo_url)
  select p_agenda_id, pergunta_id, valor_texto, valor_numero, valor_data, valor_hora, valor_boolean,
    nullif(valor_json, 'null'), valor_arquivo_url
  from jsonb_populate_recordset(null::respostas_questionario, p_respostas);
end $$;

/* Without a company it is everybody's: the usual kinds, which nobody can change for the others. */
create table expense_categories (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid references tenants on delete cascade,
  codigo text not null,
  nome text not null,
  icone text,
  requires_receipt boolean not null default false,
  max_amount numeric,
  daily_limit numeric,
  reimbursable boolean not null default true,
  ordem integer not null default 99,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);
insert into expense_categories (codigo, nome, icone, requires_receipt, ordem) values
  ('COMB', 'Combustível', 'Fuel', true, 1),
  ('PED', 'Pedágio', 'CircleDollarSign', false, 2),
  ('EST', 'Estacionamento', 'ParkingCircle', false, 3),
  ('ALIM', 'Alimentação', 'Utensils', true, 4),
  ('HOSP', 'Hospedagem', 'Bed', true, 5),
  ('MAT', 'Material', 'Package', true, 6),
  ('OUT', 'Outros', 'MoreHorizontal', false, 7);
call private.allow('expense_categories', reads => 'staff', writes => 'admins');
create policy shared_categories on expense_categories for select to authenticated
  using (tenant_id is null and (select is_staff()));

/* How the receipt check judges. No row: everything on, no terms. */
create table expense_validation_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null unique references tenants on delete cascade,
  validation_enabled boolean not null default true,
  require_valid_document boolean not null default true,
  auto_flag_on_violation boolean not null default true,
  prohibited_terms text[] not null default '{}'
);
call private.allow('expense_validation_config', reads => 'leaders', writes => 'admins');

create table expense_reports (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  generated_by uuid,
  period_start date not null,
  period_end date not null,
  supervisor_filter uuid references vendedores on delete set null,
  total_amount numeric not null,
  expense_count integer not null,
  created_at timestamptz not null default now()
);
-- What another leader was paid back is no business of his peers.
call private.allow(
  'expense_reports', reads => 'team:generated_by, team:supervisor_filter', writes => 'nobody');

create table supervisor_expenses (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  supervisor_id uuid not null references vendedores,
  category_id uuid references expense_categories,
  amount numeric not null,
  payment_method text not null,
  expense_date date not null,
  expense_time time,
  supplier text,
  city text,
  state text,
  latitude numeric,
  longitude numeric,
  notes text,
  agenda_id uuid references agenda_supervisor on delete set null,
  vendedor_id uuid references vendedores,
  cliente_id uuid references clientes,
  status text not null default 'draft',
  report_id uuid references expense_reports on delete set null,
  included_in_report_at timestamptz,
  policy_flag text,
  created_at timestamptz not null default now()
);
create index on supervisor_expenses (tenant_id, expense_date);
call private.allow('supervisor_expenses', reads => 'team:supervisor_id', writes => 'team:supervisor_id');
-- Who leads nobody would otherwise approve the own expenses.
create policy leaders_only on supervisor_expenses as restrictive for all to authenticated
  using ((select is_admin_or_leader())) with check ((select is_admin_or_leader()));

/*
 * What was sent for approval stays as it was sent, and each decision stands. Whatever a rule of the database itself
 * clears, what the receipt check marks and what a reimbursement includes does not come by here.
 */
create function private.guard_expense() returns trigger language plpgsql as $$
begin
  if tg_op = 'DELETE' then
    if old.status <> 'draft' then
      raise exception 'Só rascunhos podem ser excluídos.' using errcode = '42501';
    end if;
    return old;
  elsif tg_op = 'INSERT' then
    if new.status <> 'draft' or new.report_id is not null or new.policy_flag is not null then
      raise exception 'Uma despesa começa como rascunho.' using errcode = '42501';
    end if;
  elsif new.status <> old.status and (old.status, new.status) not in (
      ('draft', 'submitted'), ('submitted', 'approved'), ('submitted', 'rejected'))
    or new.policy_flag is distinct from old.policy_flag
    or new.report_id is distinct from old.report_id
    or old.status <> 'draft' and to_jsonb(new) - 'status' <> to_jsonb(old) - 'status'
  then
    raise exception 'Esta despesa já mudou de situação ou você não pode alterá-la.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_expense before insert or update on supervisor_expenses for each row
  when (current_user = 'authenticated') execute function private.guard_expense();
create trigger guard_expense_delete before delete on supervisor_expenses for each row
  when (current_user = 'authenticated') execute function private.guard_expense();

create table expense_attachments (
  id uuid primary key default gen_random_uuid(),
  expense_id uuid not null references supervisor_expenses on delete cascade,
  file_url text not null,
  file_name text,
  mime_type text,
  size_bytes integer,
  upload_status text,
  ai_analysis jsonb,
  thumb_url text,
  created_at timestamptz not null default now()
);

create table expense_approvals (
  id uuid primary key default gen_random_uuid(),
  expense_id uuid not null references supervisor_expenses on delete cascade,
  action text not null,
  actor_user_id uuid,
  actor_name text,
  comment text,
  created_at timestamptz not null default now()
);
call private.allow('expense_attachments', reads => 'parent', writes => 'parent');
call private.allow('expense_approvals', reads => 'parent', writes => 'nobody', inserts => 'parent');
create policy sign_in_the_own_name on expense_approvals as restrictive for insert to authenticated
  with check (actor_user_id = (select auth.uid()));

/* Whoever spent the money learns why it is not paid back. */
create function private.tell_rejected_expense() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into notificacoes (tenant_id, usuario_id, titulo, mensagem, tipo)
  select e.tenant_id, v.user_id, 'Despesa reprovada', new.comment, 'error'
  from supervisor_expenses e join vendedores v on v.id = e.supervisor_id and v.user_id is not null
  where e.id = new.expense_id and e.status = 'rejected';
  return new;
end $$;
create trigger tell_rejected_expense after insert on expense_approvals for each row
  when (new.action = 'rejected') execute function private.tell_rejected_expense();

/* The receipts are what the decision rests on; what the check read on them is not for people to write. */
create function private.guard_receipt() returns trigger language plpgsql as $$
begin
  if tg_op <> 'DELETE' and new.ai_analysis is distinct from (case when tg_op = 'UPDATE' then old.ai_analysis end)
    or exists (
      select from supervisor_expenses
      where id in (case when tg_op <> 'INSERT' then old.expense_id end, case when tg_op <> 'DELETE' then new.expense_id end)
        and status <> 'draft')
  then
    raise exception 'Os comprovantes de uma despesa enviada não mudam mais.' using errcode = '42501';
  end if;
  return case when tg_op = 'DELETE' then old else new end;
end $$;
create trigger guard_receipt before insert or update or delete on expense_attachments for each row
  when (current_user = 'authenticated') execute function private.guard_receipt();

/* An expense is outside the policy for as long as one of its receipts is. */
create function private.judge_receipts() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update supervisor_expenses e set policy_flag = case when exists (
      select from expense_attachments where expense_id = e.id and ai_analysis ->> 'validation_passed' = 'false')
    then 'outside_policy' end
  where id = coalesce(new.expense_id, old.expense_id)
    and coalesce((select auto_flag_on_violation from expense_validation_config v where v.tenant_id = e.tenant_id), true);
  return null;
end $$;
create trigger judge_receipts after update of ai_analysis or delete on expense_attachments for each row
  execute function private.judge_receipts();

/*
 * Records a reimbursement and marks its expenses, all or none: each is paid back once. Sent again after a lost
 * answer it is the same report. The only way to a report: nobody writes its total by hand.
 */
create function gerar_relatorio_despesas(
  p_id uuid, p_inicio date, p_fim date, p_despesas uuid[], p_supervisor uuid default null
) returns expense_reports language plpgsql security definer set search_path = public as $$
declare
  report expense_reports;
  payable uuid[];
begin
  select * into report from expense_reports where id = p_id and generated_by = auth.uid();
  if found then
    return report;
  end if;
  payable := array(
    select id from supervisor_expenses
    where id = any (p_despesas) and status = 'approved' and report_id is null
      and tenant_id = current_tenant_id() and is_admin_or_leader()
      and (is_admin() or supervisor_id in (select private.my_team()))
    for update);
  if cardinality(payable) = 0 or cardinality(payable) <> cardinality(p_despesas) then
    raise exception 'Algumas despesas já estão em outro relatório. Confira a lista e gere de novo.';
  end if;
  insert into expense_reports (
    id, generated_by, period_start, period_end, supervisor_filter, total_amount, expense_count)
  select p_id, auth.uid(), p_inicio, p_fim, p_supervisor, sum(amount), count(*)
  from supervisor_expenses where id = any (payable)
  returning * into report;
  update supervisor_expenses set report_id = p_id, included_in_report_at = now() where id = any (payable);
  return report;
end $$;
