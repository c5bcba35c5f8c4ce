-- Lists that several people edit at once: written over what their writer has read, or not at all.

/* Tells the state of an owner's rows from any other one. Whoever writes them hands in the one that he has read. */
create function versao_das_linhas(p_tabela text, p_coluna text, p_dono uuid) returns text language plpgsql as $$
declare
  versao text;
begin
  execute format(
    'select md5(coalesce(string_agg(t::text, '';'' order by id), '''')) from public.%I t where %I = $1',
    p_tabela, p_coluna)
  into versao using p_dono;
  return versao;
end $$;

/* Whoever writes the same rows waits here for his turn, also where he has read none. */
create function private.expect_version(p_tabela text, p_coluna text, p_dono uuid, p_versao text) returns void
language plpgsql as $$
begin
  perform pg_advisory_xact_lock(hashtextextended(p_tabela || p_dono, 0));
  if p_versao <> versao_das_linhas(p_tabela, p_coluna, p_dono) then
    raise exception 'Outra pessoa está salvando o mesmo registro. Salve de novo em alguns segundos.'
      using errcode = 'PT409';
  end if;
end $$;

/* New rows in the place of an owner's old ones, all or none; every row has the same columns. */
create function trocar_linhas(
  p_tabela text, p_coluna text, p_dono uuid, p_linhas jsonb, p_versao text default null
) returns void language plpgsql as $$
declare
  columns text := (select string_agg(quote_ident(name), ', ') from jsonb_object_keys(p_linhas -> 0) name);
  is_refused boolean;
begin
  perform private.expect_version(p_tabela, p_coluna, p_dono, p_versao);
  execute format('delete from public.%I where %I = $1', p_tabela, p_coluna) using p_dono;
  execute format('select exists (select from public.%I where %I = $1)', p_tabela, p_coluna) into is_refused using p_dono;
  if is_refused then
    raise exception 'Você não tem permissão para alterar este registro.' using errcode = '42501';
  end if;
  if columns is not null then
    execute format(
      'insert into public.%1$I (%2$I, %3$s) select $1, %3$s from jsonb_populate_recordset(null::public.%1$I, $2)',
      p_tabela, p_coluna, columns)
    using p_dono, p_linhas;
  end if;
end $$;

/*
 * Changes columns of a row while the ones that count still hold what was read: for values that fit into no address, such
 * as a list in a column, or must not stand in one, such as a key. Gives the changed rows.
 */
create function alterar_se_igual(p_tabela text, p_onde jsonb, p_colunas jsonb, p_lidas jsonb) returns jsonb
language plpgsql as $$
declare
  columns text := (select string_agg(quote_ident(name), ', ') from jsonb_object_keys(p_colunas) name);
  matches text := (
    select string_agg(format('t.%1$I = (jsonb_populate_record(null::public.%2$I, $2)).%1$I', name, p_tabela), ' and ')
    from jsonb_object_keys(p_onde) name);
  changed jsonb;
begin
  execute format(
    'with changed as (
       update public.%1$I t set (%2$s) = (select %2$s from jsonb_populate_record(null::public.%1$I, $1))
       where %3$s and not exists (
         select from jsonb_each($3) seen where to_jsonb(t) -> seen.key is distinct from seen.value)
       returning t.*)
     select coalesce(jsonb_agg(to_jsonb(changed)), ''[]'') from changed',
    p_tabela, columns, matches)
  into changed using p_colunas, p_onde, p_lidas;
  return changed;
end $$;
