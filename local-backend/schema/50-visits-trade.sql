-- Planned visits, routes and the work of promoters in the shops.

create table roteiros_visita (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null default auth.uid(),
  cliente_id uuid not null references clientes,
  data_programada date not null,
  hora_programada time,
  ordem_sequencia integer,
  data_visita timestamptz,
  status text not null default 'programada',
  pedido_id uuid references pedidos on delete set null,
  motivo_nao_visita text,
  motivo_sem_venda text,
  observacoes text,
  latitude numeric,
  longitude numeric,
  cliente_codigo text,
  created_at timestamptz not null default now()
);

create table roteiros (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  nome text not null,
  vendedor_id uuid references vendedores,
  data_inicio date,
  status text not null default 'pendente',
  aprovado_por uuid,
  aprovado_em timestamptz,
  distancia_total_km numeric,
  tempo_estimado_minutos numeric,
  criado_por uuid,
  created_at timestamptz not null default now()
);

create table roteiro_itens (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  roteiro_id uuid not null references roteiros on delete cascade,
  cliente_id uuid not null references clientes,
  ordem_sequencia integer,
  dia_semana text,
  created_at timestamptz not null default now()
);

create table promotores (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid,
  codigo text not null,
  nome text not null,
  email text,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table operacoes_promotor (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  codigo text not null,
  descricao text not null,
  ordem integer not null default 0,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);
/* One that was deleted after visits had used it is out of sight, and its code free again. */
create unique index operacoes_promotor_tenant_id_codigo_key on operacoes_promotor (tenant_id, codigo) where ativo;

create table visitas (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  tipo text not null default 'trade',
  cliente_id uuid not null references clientes,
  promotor_id uuid references promotores,
  data_visita date not null default current_date,
  checkin_hora text,
  checkout_hora text,
  checkin_latitude numeric,
  checkin_longitude numeric,
  checkout_latitude numeric,
  checkout_longitude numeric,
  distancia_checkin_m numeric,
  observacoes text,
  enviado boolean not null default false,
  created_at timestamptz not null default now()
);

create table trade_config (
  tenant_id uuid primary key references tenants on delete cascade,
  valida_gps_checkin boolean default false,
  distancia_gps_max_m integer default 100,
  obriga_2_fotos boolean default true,
  obriga_atividade boolean default true,
  meses_historico_ruptura integer default 6
);

create table trade_visita_itens (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  visita_id uuid not null references visitas on delete cascade,
  sequencia integer not null default 1,
  grupo_id uuid references grupos_produtos,
  operacao_id uuid references operacoes_promotor,
  produto_devolucao_id uuid,
  qt_devolucao numeric,
  un_devolucao text,
  observacao text,
  foto1_url text,
  foto2_url text,
  created_at timestamptz not null default now()
);

create table trade_visita_rupturas (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  visita_id uuid not null references visitas on delete cascade,
  produto_id uuid not null references produtos,
  qt_estoque numeric,
  un_estoque text default 'UN',
  status_ruptura text,
  created_at timestamptz not null default now()
);

create table stock_checks (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cliente_id uuid not null references clientes,
  produto_id uuid not null references produtos,
  quantidade_estoque numeric not null,
  data_registro timestamptz not null default now()
);

create index on roteiros_visita (vendedor_id, data_programada);
create index on roteiros_visita (tenant_id, data_programada);
create index on roteiros_visita (cliente_id, data_programada);
create index on roteiro_itens (roteiro_id);
create index on visitas (cliente_id, data_visita desc);
create index on trade_visita_itens (visita_id);
create index on trade_visita_rupturas (visita_id);
create index on stock_checks (cliente_id, data_registro desc);

-- The CRM puts visits into the day of the customer's salesperson.
call private.allow('roteiros_visita', reads => 'staff', writes => 'team', inserts => 'staff');
call private.allow('stock_checks', reads => 'staff', writes => 'staff');
call private.allow('roteiros', reads => 'staff', writes => 'staff', deletes => 'team:vendedor_id, own:criado_por');
call private.allow('roteiro_itens', reads => 'parent', writes => 'parent', parent => 'roteiro_id');
-- Everybody sees what was found in a shop; only who was there changes it.
call private.allow('visitas', reads => 'staff', writes => 'team:promotor_id');
call private.allow(
  'trade_visita_itens, trade_visita_rupturas', reads => 'staff', writes => 'parent', parent => 'visita_id');
call private.allow('promotores, operacoes_promotor, trade_config', reads => 'staff', writes => 'admins');

/* Justified on a phone without a network, then made with another device: the older entry comes in last. */
create function private.keep_made_visit() returns trigger language plpgsql as $$
begin
  return old;
end $$;
create trigger keep_made_visit before update on roteiros_visita for each row
  when (old.status = 'realizada' and new.status <> old.status and new.data_visita < old.data_visita)
  execute function private.keep_made_visit();

/* Also those no longer active: their last visits may still be on the way. */
create function private.my_team_promoters() returns setof uuid
language sql stable security definer set search_path = public as $$
  select id from promotores where tenant_id = (select current_tenant_id()) and user_id in (select private.my_team_logins())
$$;

/* A promoter looks after the customers of the salesperson record with the same login, or else after all. */
create function get_clientes_carteira_promotor(_promotor_id uuid) returns setof clientes language sql stable as $$
  select c.* from clientes c
  where c.status = 'ativo' and exists (select from promotores where id = _promotor_id)
    and case when exists (
      select from promotores p join vendedores v on v.user_id = p.user_id where p.id = _promotor_id)
    then c.id in (
      select l.cliente_id from promotores p
      join vendedores v on v.user_id = p.user_id
      join clientes_vendedores l on l.vendedor_id = v.id and l.ativo
      where p.id = _promotor_id)
    else true end
  order by c.razao_social, c.id
$$;
