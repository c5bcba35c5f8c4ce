-- What a company decides for all its people, what one person decides for himself, and own fields.

create table empresa_configuracoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  razao_social text,
  nome_fantasia text,
  cnpj text,
  inscricao_estadual text,
  endereco text,
  numero text,
  complemento text,
  bairro text,
  cidade text,
  uf text,
  cep text,
  telefone text,
  celular text,
  email text,
  website text,
  logo_url text,
  tabela_preco_bonificacao_id uuid references tabelas_preco,
  modulo_mix_comercial_ativo boolean not null default false,
  permitir_cadastro_cliente boolean not null default true,
  geocoding_provider text default 'nominatim',
  geocoding_api_key text,
  restringir_tabela_preco_cliente boolean not null default false,
  prazo_minimo_entrega integer default 1,
  condicao_pag_vinculada_tabela boolean not null default false,
  operacao_bonificacao_codigo text,
  bloquear_digitacao_pedidos boolean not null default false,
  valor_minimo_pedido numeric default 0,
  validar_valor_minimo_parcela boolean not null default false,
  limite_flexibilidade_preco numeric default 10,
  permitir_envio_aprovacao boolean not null default true,
  controle_bonificacao_ativo boolean not null default false,
  valor_maximo_bonificacao_sem_aprovacao numeric default 0,
  aprovacao_pedido_com_observacao boolean not null default false,
  exibir_estoque_pesquisa boolean not null default false,
  erp_integration_type text default 'mobilitec',
  erp_config jsonb,
  erp_api_url text,
  erp_api_token text,
  erp_envio_automatico boolean not null default false,
  erp_envio_intervalo_min integer default 30,
  erp_envio_horarios jsonb default '[]',
  erp_status_pos_envio text default 'sent_to_erp',
  iqv_peso_mix numeric default 40,
  iqv_peso_ticket numeric default 30,
  iqv_peso_margem numeric default 30,
  tempo_medio_visita_minutos integer default 15,
  jornada_diaria_minutos integer default 540,
  velocidade_media_kmh numeric default 40,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id)
);

create table configuracoes (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null default auth.uid(),
  bloquear_cliente_inadimplente boolean not null default false,
  permitir_venda_sem_estoque boolean not null default true,
  exigir_geolocalizacao_pedido boolean not null default false,
  reservar_estoque_pedido boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  -- A platform operator has one in each company that he has entered.
  unique (tenant_id, vendedor_id)
);

create table custom_fields (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  entity_type text not null,
  key text not null,
  label text not null,
  data_type text not null,
  required boolean not null default false,
  help_text text,
  active boolean not null default true,
  order_index integer not null default 0,
  lookup_entity text,
  lookup_match_field text,
  lookup_label_field text,
  default_value jsonb,
  validation_json jsonb,
  visibility_json jsonb,
  created_at timestamptz not null default now(),
  unique (tenant_id, entity_type, key)
);

create table custom_field_options (
  id uuid primary key default gen_random_uuid(),
  field_id uuid not null references custom_fields on delete cascade,
  value text not null,
  label text not null,
  order_index integer not null default 0,
  active boolean not null default true
);

create trigger touch before update on empresa_configuracoes for each row execute function private.touch_updated_at();
create trigger touch before update on configuracoes for each row execute function private.touch_updated_at();
call private.allow('empresa_configuracoes', reads => 'staff', writes => 'admins');
-- The server holds orders to them, so nobody writes his own.
call private.allow('configuracoes', reads => 'own, admins', writes => 'admins');
call private.allow('custom_fields', reads => 'staff', writes => 'admins');
call private.allow('custom_field_options', reads => 'parent', writes => 'parent');

/* Whoever removes a field is told that its values go, too; a later field of the same key begins empty. */
create function private.drop_custom_values() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  records regclass;
begin
  -- A company that is deleted takes its records along.
  if exists (select from tenants where id = old.tenant_id) then
    select name into records from (values
      ('cliente', 'clientes'), ('produto', 'produtos'), ('pedido', 'pedidos'), ('vendedor', 'vendedores'),
      ('forma_pagamento', 'formas_pagamento'), ('condicao_pagamento', 'condicoes_pagamento'),
      ('tabela_preco', 'tabelas_preco'), ('tipo_cliente', 'tipos_cliente'),
      ('unidade_medida', 'unidades_medida'), ('grupo_produto', 'grupos_produtos')
    ) known (entity, name) where entity = old.entity_type;
    if records is not null then
      execute format(
        'update %s set campos_custom = campos_custom - $1 where tenant_id = $2 and campos_custom ? $1', records)
      using old.key, old.tenant_id;
    end if;
  end if;
  return null;
end $$;
create trigger drop_values after delete on custom_fields for each row execute function private.drop_custom_values();

/* The sign-in page shows the first company's name and logo; which others there are is nobody's business. */
create function private.first_company() returns uuid
language sql stable security definer set search_path = public as $$
  select id from tenants order by created_at, id limit 1
$$;
create policy branding on empresa_configuracoes for select to anon using (tenant_id = (select private.first_company()));

/*
 * Every device reads the settings whole, so keys of outside services must not stay in them: they are written
 * there and kept here, and so are the settings of the ERP, which may hold some. Null leaves what is stored alone, an
 * empty text removes it.
 */
create table private.empresa_credenciais (
  tenant_id uuid primary key references tenants on delete cascade,
  erp_api_token text,
  geocoding_api_key text,
  erp_config jsonb
);
create function private.keep_credentials() returns trigger
language plpgsql security definer set search_path = private as $$
begin
  if new.erp_api_token is null and new.geocoding_api_key is null and new.erp_config is null then
    return new;
  end if;
  insert into empresa_credenciais as c
  values (new.tenant_id, new.erp_api_token, new.geocoding_api_key, new.erp_config)
  on conflict (tenant_id) do update set
    erp_api_token = coalesce(excluded.erp_api_token, c.erp_api_token),
    geocoding_api_key = coalesce(excluded.geocoding_api_key, c.geocoding_api_key),
    erp_config = coalesce(excluded.erp_config, c.erp_config);
  update public.empresa_configuracoes set erp_api_token = null, geocoding_api_key = null, erp_config = null
  where id = new.id;
  return new;
end $$;
create trigger keep_credentials after insert or update of erp_api_token, geocoding_api_key, erp_config on empresa_configuracoes
  for each row execute function private.keep_credentials();

/* For the administrator's form, and with `p_tenant_id` for functions that call the outside services. */
create function get_empresa_credenciais(p_tenant_id uuid default null)
returns table (erp_api_token text, geocoding_api_key text, erp_config jsonb)
language plpgsql stable security definer set search_path = public as $$
begin
  if not private.is_system() and not is_admin() then
    raise exception 'Somente administradores podem ver as credenciais.' using errcode = '42501';
  end if;
  return query
    select nullif(c.erp_api_token, ''), nullif(c.geocoding_api_key, ''), c.erp_config
    from private.empresa_credenciais c
    where c.tenant_id = case when private.is_system() then p_tenant_id else (select current_tenant_id()) end;
end $$;

/* Customers learn who the company is and when it delivers; how it sells is for its own people. */
create function get_empresa_config_public() returns setof empresa_configuracoes
language sql stable security definer set search_path = public as $$
  select shown.*
  from empresa_configuracoes e
  cross join lateral jsonb_populate_record(null::empresa_configuracoes, case when is_staff() then to_jsonb(e)
    else jsonb_build_object(
      'id', e.id, 'tenant_id', e.tenant_id, 'razao_social', e.razao_social, 'nome_fantasia', e.nome_fantasia,
      'logo_url', e.logo_url, 'telefone', e.telefone, 'celular', e.celular, 'email', e.email, 'website', e.website,
      'prazo_minimo_entrega', e.prazo_minimo_entrega, 'valor_minimo_pedido', e.valor_minimo_pedido) end) shown
  where e.tenant_id = (select current_tenant_id())
$$;

/* Whom the holder of an invitation joins. */
create function get_empresa_do_convite(invitation_token text) returns table (nome text, logo_url text)
language sql stable security definer set search_path = public as $$
  select coalesce(nullif(trim(c.nome_fantasia), ''), t.name), c.logo_url
  from tenant_invitations i join tenants t on t.id = i.tenant_id left join empresa_configuracoes c on c.tenant_id = t.id
  where i.token = invitation_token and i.accepted_at is null and i.expires_at > now()
  limit 1
$$;
