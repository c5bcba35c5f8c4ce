-- Weekly visiting plans: saved whole or not at all, and counted without reading every stop.

/*
 * Puts a plan in the place of what it was: its own data, its stops in their order, and the service days of the
 * customers whom it changes. Sent again after a lost answer it is the same plan. Distance and time are kept where
 * none are given and the stops are the same.
 */
create function salvar_roteiro(p_roteiro jsonb, p_itens jsonb, p_dias jsonb default '[]', p_versao text default null)
returns void language plpgsql as $$
declare
  plan_id uuid := p_roteiro ->> 'id';
  written integer;
  has_same_stops boolean;
begin
  if jsonb_array_length(p_itens) = 0 then
    raise exception 'Selecione pelo menos um cliente com dia de atendimento';
  end if;
  -- Every save gives the plan new stops, so they tell also whether its own data has changed.
  perform private.expect_version('roteiro_itens', 'roteiro_id', plan_id, p_versao);
  select coalesce((
    select jsonb_agg(jsonb_build_array(cliente_id, dia_semana) order by cliente_id, dia_semana)
    from roteiro_itens where roteiro_id = plan_id
  ) = (
    select jsonb_agg(jsonb_build_array(cliente_id, dia_semana) order by cliente_id, dia_semana)
    from jsonb_to_recordset(p_itens) as given (cliente_id uuid, dia_semana text)
  ), false) into has_same_stops;
  insert into roteiros as r (id, nome, vendedor_id, data_inicio, criado_por, distancia_total_km, tempo_estimado_minutos)
  values (
    plan_id, p_roteiro ->> 'nome', (p_roteiro ->> 'vendedor_id')::uuid, (p_roteiro ->> 'data_inicio')::date,
    auth.uid(), (p_roteiro ->> 'distancia_total_km')::numeric, (p_roteiro ->> 'tempo_estimado_minutos')::numeric)
  on conflict (id) do update set
    nome = excluded.nome, vendedor_id = excluded.vendedor_id, data_inicio = excluded.data_inicio,
    distancia_total_km = coalesce(
      excluded.distancia_total_km, case when has_same_stops then r.distancia_total_km end),
    tempo_estimado_minutos = coalesce(
      excluded.tempo_estimado_minutos, case when has_same_stops then r.tempo_estimado_minutos end);

  delete from roteiro_itens where roteiro_id = plan_id;
  insert into roteiro_itens (roteiro_id, cliente_id, dia_semana, ordem_sequencia)
  select plan_id, (item ->> 'cliente_id')::uuid, item ->> 'dia_semana', place
  from jsonb_array_elements(p_itens) with ordinality as given (item, place);

  update clientes c set dias_atendimento = d.dias_atendimento
  from jsonb_to_recordset(p_dias) as d (cliente_id uuid, dias_atendimento text[])
  where c.id = d.cliente_id;
  get diagnostics written = row_count;
  if written < jsonb_array_length(p_dias) then
    raise exception 'Você não tem permissão para alterar os dias de atendimento destes clientes.'
      using errcode = '42501';
  end if;
end $$;

/* Plan → number of its customers. One value, so that no limit of rows cuts it short. */
create function contar_clientes_por_roteiro() returns jsonb language sql stable as $$
  select coalesce(jsonb_object_agg(roteiro_id, clientes), '{}')
  from (select roteiro_id, count(distinct cliente_id) as clientes from roteiro_itens group by roteiro_id) plans
$$;

/* Salesperson → number of the customers in the portfolio; who has none is missing. */
create function contar_clientes_por_vendedor() returns jsonb language sql stable as $$
  select coalesce(jsonb_object_agg(vendedor_id, clientes), '{}')
  from (
    select vendedor_id, count(*) as clientes from clientes_vendedores where ativo group by vendedor_id) portfolios
$$;
