-- What outside systems read with a key of the company.

/* Who serves whom, with names and codes: the way most ERPs want it. */
create view vw_cliente_vendedor with (security_invoker) as
  select cv.id, cv.tenant_id, cv.cliente_id, c.codigo as cliente_codigo, c.razao_social, c.nome_fantasia,
    cv.vendedor_id, v.codigo as vendedor_codigo, v.nome as vendedor_nome, cv.ativo, cv.data_vinculo
  from clientes_vendedores cv
  join clientes c on c.id = cv.cliente_id
  join vendedores v on v.id = cv.vendedor_id;

/*
 * Counts a request against its key's limit and writes it into the log, before anything is read. Answers no key where
 * none fits; `refused` says why one that fits may not be used now. `request` is completed once the answer is known.
 */
create function private.begin_api_request(
  p_hash text, p_endpoint text, out tenant uuid, out tables text[], out refused text, out request uuid
) language plpgsql set search_path = public as $$
declare
  found_key api_keys;
  allowed integer;
  turned_away integer;
begin
  -- Requests of one key wait here for each other, or many at once would all be within the limit.
  select * into found_key from api_keys where key_hash = p_hash order by created_at, id limit 1 for update;
  if found_key.id is null then return; end if;
  tenant := found_key.tenant_id;
  select array_agg(split_part(permission, ':', 1)) into tables
  from unnest(found_key.permissions) permission where permission like '%:read';
  select count(*) filter (where status_code <> 429), count(*) filter (where status_code in (403, 429))
  into allowed, turned_away
  from api_access_logs where api_key_id = found_key.id and created_at > clock_timestamp() - interval '1 minute';
  refused := case
    when not found_key.is_active then 'inactive'
    when found_key.expires_at <= now() then 'expired'
    when allowed >= found_key.rate_limit then 'limit'
  end;
  -- Who goes on asking in vain shall not fill the log.
  if refused is not null and turned_away >= found_key.rate_limit then return; end if;
  insert into api_access_logs (tenant_id, api_key_id, endpoint, status_code, created_at)
  values (tenant, found_key.id, left(p_endpoint, 300),
    case when refused is null then 500 when refused = 'limit' then 429 else 403 end, clock_timestamp())
  returning id into request;
  if refused is null then
    update api_keys set last_used_at = now() where id = found_key.id;
  end if;
end $$;
