-- Companies, logins, roles, salespeople and who leads whom.

create table tenants (
  id uuid primary key default gen_random_uuid(),
  name text not null,
  slug text unique,
  razao_social text,
  cnpj text,
  logo_url text,
  plano text default 'basic',
  ativo boolean not null default true,
  max_usuarios integer default 10,
  max_vendedores integer default 5,
  modulos_permitidos jsonb,
  flex_allow_credit_above_base boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table profiles (
  id uuid primary key references auth.users on delete cascade,
  nome text,
  email text unique,
  aprovado boolean not null default false,
  ativo boolean not null default true,
  created_at timestamptz not null default now()
);

create table tenant_members (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  role text not null default 'user',
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  unique (tenant_id, user_id)
);

create table user_roles (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  role text not null,
  created_at timestamptz not null default now(),
  unique (user_id, role)
);

create table vendedores (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  -- Null until a login is linked.
  user_id uuid unique references auth.users on delete set null,
  codigo text not null,
  nome text not null,
  telefone text,
  celular text,
  email text,
  cep text,
  endereco text,
  numero text,
  complemento text,
  bairro text,
  cidade text,
  uf text,
  regiao text,
  comissao_percentual numeric,
  ativo boolean not null default true,
  cargo text default 'vendedor',
  tipo text,
  campos_custom jsonb default '{}',
  base_latitude numeric,
  base_longitude numeric,
  base_endereco text,
  superior_imediato_id uuid references vendedores on delete set null,
  cpf text,
  rg text,
  data_nascimento date,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, codigo)
);

create table hierarquia_comercial (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  superior_id uuid not null references vendedores on delete cascade,
  tipo_vinculo text not null default 'direto',
  ativo boolean not null default true,
  data_inicio date not null default current_date,
  data_fim date,
  created_at timestamptz not null default now(),
  unique (vendedor_id, superior_id)
);

create table notificacoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  usuario_id uuid not null,
  titulo text not null,
  mensagem text,
  tipo text,
  lida boolean not null default false,
  created_at timestamptz not null default now()
);

create table user_activity_logs (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid references tenants on delete cascade,
  user_id uuid not null default auth.uid(),
  action text not null,
  entity_type text,
  entity_id text,
  entity_name text,
  details jsonb,
  created_at timestamptz not null default now()
);

create table offline_sync_reports (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  user_id uuid not null default auth.uid(),
  vendedor_id uuid references vendedores on delete set null,
  vendedor_codigo text,
  started_at timestamptz,
  finished_at timestamptz,
  total_ms integer,
  status text,
  steps jsonb,
  app_version text,
  user_agent text,
  created_at timestamptz not null default now()
);

create table tenant_invitations (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  token text not null unique default encode(sha256(convert_to(gen_random_uuid()::text || gen_random_uuid()::text, 'utf8')), 'hex'),
  email text,
  role text not null default 'user',
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  expires_at timestamptz not null default now() + interval '7 days',
  accepted_at timestamptz,
  accepted_by uuid
);

create index on tenant_members (user_id);
create index on notificacoes (usuario_id, created_at desc);
create index on user_activity_logs (user_id, created_at desc);
create index on hierarquia_comercial (superior_id) where ativo;
create trigger touch before update on tenants for each row execute function private.touch_updated_at();
create trigger touch before update on vendedores for each row execute function private.touch_updated_at();

-- Every login has a profile from its first moment; the company approves it later.
create function private.create_profile() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' then
    insert into profiles (id, nome, email)
    values (new.id, nullif(trim(new.raw_user_meta_data ->> 'nome'), ''), new.email)
    on conflict (id) do nothing;
  else
    update profiles set email = new.email where id = new.id;
  end if;
  return new;
end $$;
create trigger create_profile after insert or update of email on auth.users
  for each row execute function private.create_profile();

create procedure private.refuse_shared_login(p_user_id uuid) language plpgsql set search_path = public as $$
begin
  if private.belongs_elsewhere(p_user_id, current_tenant_id()) then
    raise exception 'Este usuário também pertence a outra empresa.' using errcode = '42501';
  end if;
end $$;

/* Nobody lets himself in or back in. */
create function private.guard_profile() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if (new.aprovado, new.ativo, new.email, new.id) is distinct from (old.aprovado, old.ativo, old.email, old.id) then
    if not is_admin() then
      raise exception 'Somente administradores podem alterar o acesso de um usuário.' using errcode = '42501';
    end if;
    -- One slip of the finger, and nobody could undo it.
    if new.id = auth.uid() and not (new.aprovado and new.ativo) then
      raise exception 'Você não pode desativar o seu próprio acesso.' using errcode = '42501';
    end if;
    call private.refuse_shared_login(new.id);
    -- The platform's operator switches off his membership, too.
    if new.ativo and not old.ativo then
      update tenant_members set ativo = true where user_id = new.id and tenant_id = current_tenant_id();
    end if;
  end if;
  return new;
end $$;
create trigger guard_profile before update on profiles for each row
  when (current_user = 'authenticated') execute function private.guard_profile();

create policy own_or_company on profiles to authenticated
  using (id = (select auth.uid()) or (select is_staff()) and id in (select private.tenant_user_ids()))
  with check (id = (select auth.uid()) or (select is_admin()));
create policy admins_update on profiles as restrictive for update to authenticated
  using (id = (select auth.uid()) or (select is_admin()));
create policy nobody_inserts on profiles as restrictive for insert to authenticated with check (false);
create policy nobody_deletes on profiles as restrictive for delete to authenticated using (false);

-- Read while the profile still waits for approval, so these two look at the membership itself.
create function private.member_tenant_ids() returns setof uuid
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select tenant_id from tenant_members where user_id = auth.uid() and ativo
    union select tenant_id from clientes_usuarios where user_id = auth.uid() and ativo
    union select private.entered_company();
end $$;
create policy members_read on tenants for select to authenticated using (id in (select private.member_tenant_ids()));
create policy admins_update on tenants for update to authenticated
  using ((select is_admin()) and id = (select current_tenant_id()));
create policy own_or_company on tenant_members for select to authenticated
  using (user_id = (select auth.uid()) or (select is_staff()) and tenant_id = (select current_tenant_id()));
create policy admins_write on tenant_members to authenticated
  using ((select is_admin()) and tenant_id = (select current_tenant_id()));
create policy own_or_company on user_roles for select to authenticated
  using (user_id = (select auth.uid()) or (select is_staff()) and user_id in (select private.tenant_user_ids()));
create policy admins_write on user_roles to authenticated
  using ((select is_admin()) and user_id in (select private.tenant_user_ids()));
/* Roles count in every company of their holder. That of a customer opens nothing by itself. */
create function private.guard_shared_login() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  login record;
begin
  if tg_op = 'DELETE' then login := old; else login := new; end if;
  if not (tg_op = 'INSERT' and to_jsonb(login) ->> 'role' = 'cliente') then
    call private.refuse_shared_login(login.user_id);
  end if;
  return login;
end $$;
create trigger guard_shared_login before insert or update or delete on user_roles
  for each row when (current_user = 'authenticated') execute function private.guard_shared_login();
create trigger guard_shared_login before insert or update on tenant_members
  for each row when (current_user = 'authenticated') execute function private.guard_shared_login();

/* The sign-in service deletes logins, and finds only its own tables by itself. */
create function private.keep_an_admin() returns trigger language plpgsql set search_path = public as $$
begin
  if old.role = 'admin' and current_user = 'authenticated' and not exists (
    select from user_roles r
    join tenant_members m on m.user_id = r.user_id and m.ativo and m.tenant_id = current_tenant_id()
    join profiles p on p.id = r.user_id and p.aprovado and p.ativo
    where r.role = 'admin' and r.user_id <> old.user_id)
  then
    raise exception 'A empresa precisa de pelo menos um administrador.' using errcode = '42501';
  end if;
  return old;
end $$;
create trigger keep_an_admin before delete on user_roles for each row execute function private.keep_an_admin();

/* A company switches its stock on and off; everything else it has is agreed with the platform. */
create function private.guard_plan() returns trigger language plpgsql as $$
begin
  if current_user = 'authenticated' and (
    coalesce(new.modulos_permitidos, '{}') - 'estoque' <> coalesce(old.modulos_permitidos, '{}') - 'estoque'
    or (new.plano, new.ativo, new.max_usuarios, new.max_vendedores)
      is distinct from (old.plano, old.ativo, old.max_usuarios, old.max_vendedores))
  then
    raise exception 'O plano e os módulos da empresa são definidos pela plataforma.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_plan before update on tenants for each row execute function private.guard_plan();
create policy admins_only on tenant_invitations to authenticated
  using ((select is_admin()) and tenant_id = (select current_tenant_id()));

-- Decisions are told to those they concern.
call private.allow('notificacoes', reads => 'own', writes => 'own', inserts => 'admins');
create policy colleagues_only on notificacoes as restrictive for insert to authenticated
  with check (usuario_id in (select private.tenant_user_ids()));
call private.allow('offline_sync_reports', reads => 'own:user_id, admins', writes => 'nobody', inserts => 'own:user_id');

call private.allow('vendedores', reads => 'staff, own', writes => 'admins', updates => 'own, admins');
call private.allow('hierarquia_comercial', reads => 'staff', writes => 'admins');
/*
 * The position decides who approves orders, the login whose position it is, and the commission what is paid. Campaigns
 * and the ERP go by the code.
 */
create function private.guard_position() returns trigger language plpgsql set search_path = public as $$
begin
  if (new.codigo, new.cargo, new.tipo, new.user_id, new.ativo, new.comissao_percentual, new.superior_imediato_id)
      is distinct from
       (old.codigo, old.cargo, old.tipo, old.user_id, old.ativo, old.comissao_percentual, old.superior_imediato_id)
    and current_user = 'authenticated' and not is_admin()
  then
    raise exception 'Somente administradores podem alterar o cargo, a comissão ou o acesso de um vendedor.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_position before update on vendedores for each row execute function private.guard_position();

/* A login works for one salesperson only: linked by a stranger, it would be lost to its own company. */
create function private.guard_linked_login() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if exists (select from profiles where id = new.user_id and id not in (select private.tenant_user_ids()))
    and (tg_op = 'INSERT' or new.user_id is distinct from old.user_id)
  then
    raise exception 'Este usuário não pertence à sua empresa.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_linked_login before insert or update of user_id on vendedores for each row
  when (current_user = 'authenticated') execute function private.guard_linked_login();

/* Personal papers and the commission are written with the salesperson and read back only through the procedure below. */
create table private.vendedor_documentos (
  vendedor_id uuid primary key references vendedores on delete cascade,
  cpf text,
  rg text,
  data_nascimento date,
  comissao_percentual numeric
);
create function private.keep_personal_data() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if num_nonnulls(new.cpf, new.rg, new.data_nascimento, new.comissao_percentual) = 0 then
    return new;
  end if;
  insert into private.vendedor_documentos as d values (new.id, new.cpf, new.rg, new.data_nascimento, new.comissao_percentual)
  on conflict (vendedor_id) do update set
    cpf = coalesce(excluded.cpf, d.cpf),
    rg = coalesce(excluded.rg, d.rg),
    data_nascimento = coalesce(excluded.data_nascimento, d.data_nascimento),
    comissao_percentual = coalesce(excluded.comissao_percentual, d.comissao_percentual);
  update vendedores set cpf = null, rg = null, data_nascimento = null, comissao_percentual = null
  where id = new.id;
  return new;
end $$;
create trigger keep_personal_data after insert or update of cpf, rg, data_nascimento, comissao_percentual on vendedores
  for each row execute function private.keep_personal_data();

create function get_vendedor_dados_sensiveis(p_vendedor_id uuid)
returns table (cpf text, rg text, data_nascimento date, comissao_percentual numeric)
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select d.cpf, d.rg, d.data_nascimento, d.comissao_percentual
    from vendedores v left join private.vendedor_documentos d on d.vendedor_id = v.id
    where v.id = p_vendedor_id and v.tenant_id = (select current_tenant_id())
      and (v.user_id = auth.uid() or is_admin());
end $$;

/* Everybody below a salesperson, whatever the level. `union` ends on circles. */
create function get_subordinados_todos(p_superior_id uuid) returns setof uuid
language sql stable as $$
  with recursive team as (
    select vendedor_id from hierarquia_comercial where superior_id = p_superior_id and ativo
    union
    select h.vendedor_id from hierarquia_comercial h join team t on h.superior_id = t.vendedor_id where h.ativo
  )
  select vendedor_id from team where vendedor_id <> p_superior_id
$$;

create function log_user_activity(
  p_action text, p_entity_type text default null, p_entity_id text default null,
  p_entity_name text default null, p_details jsonb default null
) returns void language sql as $$
  insert into user_activity_logs (action, entity_type, entity_id, entity_name, details)
  select p_action, p_entity_type, p_entity_id, p_entity_name, p_details where auth.uid() is not null
$$;
-- A sign-in is recorded also while the login has no company yet.
create policy own_entries on user_activity_logs for insert to authenticated with check (
  user_id = (select auth.uid()) and tenant_id is not distinct from (select current_tenant_id()));
create policy own_or_admin on user_activity_logs for select to authenticated
  using (user_id = (select auth.uid()) or (select is_admin()) and tenant_id = (select current_tenant_id()));

/* An administrator who changes company starts there like everybody else. */
create procedure private.forget_earlier_rights() language sql as $$
  delete from public.user_roles where user_id = auth.uid() and role = 'admin'
$$;

create function accept_tenant_invitation(invitation_token text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  invitation tenant_invitations;
begin
  if auth.uid() is null then
    return jsonb_build_object('error', 'Usuário não autenticado');
  end if;
  -- The lock makes a second use at the same moment wait, and then see that the link is spent.
  select * into invitation from tenant_invitations where token = invitation_token for update;
  if not found then
    return jsonb_build_object('error', 'Convite inválido');
  elsif invitation.accepted_at is not null then
    return jsonb_build_object('error', 'Este convite já foi utilizado');
  elsif invitation.expires_at < now() then
    return jsonb_build_object('error', 'Este convite expirou');
  elsif invitation.email is not null
    and lower(invitation.email) is distinct from (select lower(email) from auth.users where id = auth.uid())
  then
    return jsonb_build_object('error', 'Este convite foi enviado para outro e-mail');
  elsif exists (
    select from tenant_members where user_id = auth.uid() and ativo and tenant_id <> invitation.tenant_id)
  then
    return jsonb_build_object('error', 'Você já está vinculado a outra empresa');
  end if;

  if not exists (
    select from tenant_members m join profiles p on p.id = m.user_id
    where m.user_id = auth.uid() and m.ativo and p.ativo and m.tenant_id = invitation.tenant_id)
  then
    call private.forget_earlier_rights();
    -- Whom another company, or this one, has switched off begins anew.
    update profiles set ativo = true where id = auth.uid();
  end if;
  update tenant_invitations set accepted_at = now(), accepted_by = auth.uid() where id = invitation.id;
  insert into tenant_members (tenant_id, user_id, role)
  values (invitation.tenant_id, auth.uid(), invitation.role)
  on conflict (tenant_id, user_id) do update set ativo = true,
    role = case when tenant_members.ativo and tenant_members.role = 'owner' then 'owner' else excluded.role end;
  if invitation.role in ('owner', 'admin') then
    insert into user_roles (user_id, role) values (auth.uid(), 'admin') on conflict do nothing;
  end if;
  update profiles set aprovado = true where id = auth.uid();
  return jsonb_build_object('success', true);
end $$;

create function join_tenant_by_code(tenant_code text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  company tenants;
begin
  if auth.uid() is null then
    return jsonb_build_object('error', 'Usuário não autenticado');
  end if;
  select * into company from tenants where lower(slug) = lower(trim(tenant_code)) and ativo;
  if not found then
    return jsonb_build_object('error', 'Código da empresa não encontrado');
  elsif exists (select from tenant_members where user_id = auth.uid() and ativo)
    or exists (select from clientes_usuarios where user_id = auth.uid() and ativo)
  then
    return jsonb_build_object('error', 'Você já está vinculado a uma empresa');
  elsif exists (select from tenant_members where user_id = auth.uid() and tenant_id = company.id) then
    return jsonb_build_object('error', 'Seu acesso a esta empresa foi desativado');
  end if;
  call private.forget_earlier_rights();
  insert into tenant_members (tenant_id, user_id, role) values (company.id, auth.uid(), 'user');
  -- The company decides about this login anew, whoever approved it before.
  update profiles set aprovado = false, ativo = true where id = auth.uid();
  return jsonb_build_object('success', true, 'pending_approval', true, 'tenant_name', company.name);
end $$;
