-- Tickets between the field and the back office.

create table chamados_tipos (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  descricao text,
  setor_padrao text,
  prioridade_padrao text default 'normal',
  sla_horas integer default 24,
  exige_aprovacao boolean not null default false,
  ativo boolean not null default true,
  ordem integer default 0,
  created_at timestamptz not null default now()
);

create table chamados_operacionais (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  numero_chamado integer not null default 0,
  titulo text not null,
  descricao text,
  tipo_id uuid references chamados_tipos on delete set null,
  setor_destino text not null,
  prioridade text not null default 'normal',
  status text not null default 'aberto',
  cliente_id uuid references clientes,
  pedido_id uuid references pedidos on delete set null,
  sla_horas integer,
  data_limite timestamptz,
  data_resolucao timestamptz,
  usuario_solicitante_id uuid not null default auth.uid(),
  responsavel_id uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, numero_chamado)
);

create table chamados_mensagens (
  id uuid primary key default gen_random_uuid(),
  chamado_id uuid not null references chamados_operacionais on delete cascade,
  usuario_id uuid not null default auth.uid(),
  mensagem text not null,
  visibilidade text not null default 'publica',
  created_at timestamptz not null default now()
);

create table chamados_movimentos (
  id uuid primary key default gen_random_uuid(),
  chamado_id uuid not null references chamados_operacionais on delete cascade,
  acao text not null,
  status_anterior text,
  status_novo text,
  setor_novo text,
  usuario_id uuid default auth.uid(),
  setor_anterior text,
  created_at timestamptz not null default now()
);

create table chamados_aprovacoes (
  id uuid primary key default gen_random_uuid(),
  chamado_id uuid not null references chamados_operacionais on delete cascade,
  tipo_aprovacao text not null,
  solicitante_id uuid not null default auth.uid(),
  aprovador_id uuid,
  valor_referencia numeric,
  observacao text,
  status text not null default 'pendente',
  resposta text,
  data_resposta timestamptz,
  created_at timestamptz not null default now()
);

create table chamados_anexos (
  id uuid primary key default gen_random_uuid(),
  chamado_id uuid not null references chamados_operacionais on delete cascade,
  usuario_id uuid default auth.uid(),
  nome text,
  url text,
  created_at timestamptz not null default now()
);

create table chamados_setor_membros (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  setor text not null,
  pode_aprovar boolean not null default false,
  created_at timestamptz not null default now(),
  unique (tenant_id, user_id, setor)
);

create index on chamados_mensagens (chamado_id, created_at);
create index on chamados_movimentos (chamado_id, created_at);
create index on chamados_aprovacoes (chamado_id);
create index on chamados_anexos (chamado_id);
create trigger touch before update on chamados_operacionais for each row execute function private.touch_updated_at();
alter publication supabase_realtime add table chamados_operacionais, chamados_mensagens, chamados_movimentos;

-- A ticket is closed, not deleted; what was said, shown and approved in it stays.
call private.allow('chamados_operacionais', reads => 'staff', writes => 'staff', deletes => 'nobody');
call private.allow('chamados_mensagens', reads => 'parent', writes => 'parent', deletes => 'nobody');
call private.allow('chamados_anexos', reads => 'parent', writes => 'nobody', inserts => 'parent');
call private.allow('chamados_aprovacoes', reads => 'parent', writes => 'parent', deletes => 'nobody');
call private.allow('chamados_tipos, chamados_setor_membros', reads => 'staff', writes => 'leaders');
-- The history is written by the triggers below.
call private.allow('chamados_movimentos', reads => 'parent', writes => 'nobody');

/* Internal notes are written about the requester, not to him. */
create policy internal_notes on chamados_mensagens as restrictive for select to authenticated using (
  visibilidade <> 'interna'
  or chamado_id not in (select id from chamados_operacionais where usuario_solicitante_id = (select auth.uid())));
create policy ask_in_the_own_name on chamados_operacionais as restrictive for insert to authenticated
  with check (usuario_solicitante_id = (select auth.uid()));
create policy own_messages on chamados_mensagens as restrictive for insert to authenticated
  with check (usuario_id = (select auth.uid()));
create policy own_changes on chamados_mensagens as restrictive for update to authenticated
  using (usuario_id = (select auth.uid()));
/* What was said stays said. Only a message that is sent again after a lost answer may still be another one. */
create function private.keep_message() returns trigger language plpgsql as $$
begin
  raise exception 'Uma mensagem enviada não muda mais.' using errcode = '42501';
end $$;
create trigger keep_message before update on chamados_mensagens for each row
  when (current_user = 'authenticated' and new is distinct from old and old.created_at < now() - interval '1 hour')
  execute function private.keep_message();
-- Whoever asks cannot name somebody who has no right to approve, nor answer himself.
create policy open_requests on chamados_aprovacoes as restrictive for insert to authenticated with check (
  solicitante_id = (select auth.uid()) and status = 'pendente'
  and aprovador_id is distinct from solicitante_id
  and (aprovador_id is null or aprovador_id in (select user_id from chamados_setor_membros where pode_aprovar)));
-- Answered once, it stays answered.
create policy approver_answers on chamados_aprovacoes as restrictive for update to authenticated
  using (status = 'pendente' and solicitante_id <> (select auth.uid())
    and (aprovador_id = (select auth.uid()) or aprovador_id is null and (select is_admin_or_leader())))
  with check (aprovador_id = (select auth.uid()) or aprovador_id is null and (select is_admin_or_leader()));

/* Who answers decides on what was asked, not on something else. */
create function private.keep_request() returns trigger language plpgsql as $$
begin
  raise exception 'O pedido de aprovação não muda mais; só a resposta.' using errcode = '42501';
end $$;
create trigger keep_request before update on chamados_aprovacoes for each row
  when (current_user = 'authenticated'
    and (new.chamado_id, new.tipo_aprovacao, new.solicitante_id, new.valor_referencia, new.observacao)
      is distinct from (old.chamado_id, old.tipo_aprovacao, old.solicitante_id, old.valor_referencia, old.observacao))
  execute function private.keep_request();

create function private.open_ticket() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.numero_chamado := private.next_number(new.tenant_id, 'chamado');
  new.data_limite := new.created_at + make_interval(hours => new.sla_horas);
  return new;
end $$;
create trigger open_ticket before insert on chamados_operacionais for each row execute function private.open_ticket();

create function private.settle_ticket() returns trigger language plpgsql as $$
begin
  -- Whoever handed his ticket to somebody else could read the notes about himself.
  new.usuario_solicitante_id := old.usuario_solicitante_id;
  if new.status is distinct from old.status then
    new.data_resolucao := case when new.status = 'resolvido' then now() end;
  end if;
  return new;
end $$;
create trigger settle_ticket before update on chamados_operacionais for each row execute function private.settle_ticket();

create function private.record_ticket() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' then
    insert into chamados_movimentos (chamado_id, acao, status_novo, setor_novo, created_at)
    values (new.id, 'abertura', new.status, new.setor_destino, new.created_at);
    return null;
  end if;
  if new.status <> old.status then
    insert into chamados_movimentos (chamado_id, acao, status_anterior, status_novo)
    values (new.id, 'mudanca_status', old.status, new.status);
  end if;
  if new.setor_destino <> old.setor_destino then
    insert into chamados_movimentos (chamado_id, acao, setor_anterior, setor_novo)
    values (new.id, 'encaminhamento', old.setor_destino, new.setor_destino);
  end if;
  if new.responsavel_id is distinct from old.responsavel_id then
    insert into chamados_movimentos (chamado_id, acao) values (new.id, 'atribuicao');
  end if;
  return null;
end $$;
create trigger record_ticket after insert or update on chamados_operacionais
  for each row execute function private.record_ticket();

create function get_chamados_kpis_setor() returns table (
  setor_destino text, abertos integer, atrasados integer, criticos integer,
  tempo_medio_horas numeric, sla_cumprimento_pct numeric
) language sql stable as $$
  select c.setor_destino,
    count(*) filter (where is_open)::integer,
    count(*) filter (where is_open and c.data_limite < now())::integer,
    count(*) filter (where is_open and c.prioridade = 'critica')::integer,
    round((avg(extract(epoch from c.data_resolucao - c.created_at)) / 3600)::numeric, 1),
    round(100.0 * count(*) filter (where c.data_resolucao <= c.data_limite)
      / nullif(count(*) filter (where c.data_resolucao is not null and c.data_limite is not null), 0), 1)
  from (select *, status not in ('resolvido', 'cancelado') as is_open from chamados_operacionais) c
  group by c.setor_destino
  order by 2 desc, 1
$$;

create function get_chamados_kpis_vendedor() returns table (user_id uuid, em_aberto integer, atrasados integer)
language sql stable as $$
  select usuario_solicitante_id, count(*)::integer, count(*) filter (where data_limite < now())::integer
  from chamados_operacionais
  where status not in ('resolvido', 'cancelado')
  group by usuario_solicitante_id
  order by 2 desc, 1
$$;

/* The figures above are counted when they are asked for, so there is nothing to bring up to date. */
create function refresh_chamados_kpis() returns void language sql as $$ select $$;
