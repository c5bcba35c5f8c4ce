-- The rows return to the tables and columns of the same names. Whatever finds no place stays in "anterior".

do $$
declare
  kept record;
  link record;
  links text[] := '{}';
  source text;
  lost text[];
  impossible text[] := '{}';
begin
  -- Tables are filled in no special order; the keys between them come back at the end, and check every row.
  for link in
    select conrelid::regclass as name, conname, pg_get_constraintdef(oid) as rule from pg_constraint
    where (contype = 'f' or conname = 'finite_values') and connamespace in ('public'::regnamespace, 'private'::regnamespace) and conparentid = 0
  loop
    execute format('alter table %s drop constraint %I', link.name, link.conname);
    links := links || format('alter table %s add constraint %I %s', link.name, link.conname, link.rule);
  end loop;

  for kept in
    select c.oid::regclass as old, to_regclass(format('%I.%I', home, c.relname)) as new,
      replace(n.nspname, 'descarte', 'anterior') as rest,
      array(
        select quote_ident(a.attname) from pg_attribute a
        where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped and a.attgenerated = '') as columns
    from pg_class c join pg_namespace n on n.oid = c.relnamespace
    cross join lateral (select case n.nspname when 'descarte' then 'public' else 'private' end as home) target
    where n.nspname in ('descarte', 'descarte_private') and c.relkind in ('r', 'p') and not c.relispartition
  loop
    lost := kept.columns;
    if kept.new is not null then
      select string_agg(quote_ident(n.attname), ', '),
        -- By way of text, which every type can be read from.
        string_agg(
          case when n.atttypid = o.atttypid then quote_ident(n.attname)
            else format('%I::text::%s', n.attname, format_type(n.atttypid, n.atttypmod)) end, ', ') as values,
        array(select unnest(kept.columns) except select quote_ident(a.attname) from pg_attribute a
              where a.attrelid = kept.new and not a.attisdropped) as lost
      into link
      from pg_attribute n join pg_attribute o on o.attrelid = kept.old and o.attname = n.attname
      where n.attrelid = kept.new and n.attnum > 0 and not n.attisdropped and not o.attisdropped
        and n.attgenerated = '' and o.attgenerated = '';
      lost := link.lost;
      execute format('alter table %s disable trigger user', kept.new);
      execute format('delete from %s', kept.new);
      execute format('insert into %s (%s) overriding system value select %s from %s',
        kept.new, link.string_agg, link.values, kept.old);
      execute format('alter table %s enable trigger user', kept.new);
    end if;
    source := null;
    if lost <> '{}' then
      execute format('select ''x'' from %s limit 1', kept.old) into source;
    end if;
    if source is not null then
      execute format('create schema if not exists %I', kept.rest);
      execute format('alter table %s set schema %I', kept.old, kept.rest);
      raise warning '% keeps what has no place any more: %', kept.old, array_to_string(lost, ', ');
    end if;
  end loop;

  -- Salespeople without a login once had an invented one; their goals and visits go along.
  update public.vendedores set user_id = null
  where user_id is not null and not exists (select from auth.users where id = user_id);

  -- Files were once imported with the word as it was typed, and such a customer is shown nowhere.
  update public.clientes set status = lower(trim(status)) where status <> lower(trim(status));

  -- Customers once changed hands without their record, and the office's orders went on to the former salesperson.
  update public.clientes c set vendedor_id = l.vendedor_id
  from (
    select distinct on (cliente_id) cliente_id, vendedor_id from public.clientes_vendedores
    where ativo order by cliente_id, data_vinculo, id) l
  where l.cliente_id = c.id
    and exists (select from public.clientes_vendedores where cliente_id = c.id and vendedor_id = c.vendedor_id)
    and not exists (
      select from public.clientes_vendedores where cliente_id = c.id and vendedor_id = c.vendedor_id and ativo);

  -- Shoppers' telephones were once kept with the country's code, beside which the same number could have a second account.
  update private.loja_contas c set telefone = regexp_replace(telefone, '^\D*55\s*', '')
  where regexp_replace(telefone, '\D', '', 'g') ~ '^55\d{10}' and not exists (
    select from private.loja_contas
    where vitrine_id = c.vitrine_id
      and '55' || regexp_replace(telefone, '\D', '', 'g') = regexp_replace(c.telefone, '\D', '', 'g'));

  -- Running numbers go on where they stood.
  for kept in
    select c.oid::regclass as name, a.attname as column_name, pg_get_serial_sequence(c.oid::regclass::text, a.attname) as series
    from pg_class c join pg_attribute a on a.attrelid = c.oid
    where c.relnamespace in ('public'::regnamespace, 'private'::regnamespace) and c.relkind in ('r', 'p')
      and a.attnum > 0 and not a.attisdropped and pg_get_serial_sequence(c.oid::regclass::text, a.attname) is not null
  loop
    execute format('select setval(%L, max(%I)) from %s having max(%I) is not null',
      kept.series, kept.column_name, kept.name, kept.column_name);
  end loop;

  -- What the rules about numbers and dates refuse is named whole: the bare refusal tells one row, and not which column.
  for link in
    select statement, (regexp_match(statement, '^alter table (.*?) add constraint finite_values CHECK (.*)$')) as parts
    from unnest(links) as statement where statement like '%add constraint finite_values%'
  loop
    execute format(
      $find$select array(
        select format('%%s: %%s = %%s (id %%s)', %L, field.key, field.value #>> '{}', coalesce(to_jsonb(t) ->> 'id', '?'))
        from (select * from %s where not %s limit 20) t cross join lateral jsonb_each(to_jsonb(t)) field
        where case jsonb_typeof(field.value)
          when 'number' then abs((field.value #>> '{}')::numeric) >= 1e15
          when 'string' then lower(field.value #>> '{}') in ('nan', 'infinity', '-infinity')
          else false end)$find$,
      link.parts[1], link.parts[1], link.parts[2]) into lost;
    impossible := impossible || lost;
  end loop;
  if impossible <> '{}' then
    raise exception E'Nothing was changed. These rows hold what is no number or no date; correct them in the project, then run this again:\n%',
      array_to_string(impossible, E'\n');
  end if;

  foreach source in array links loop
    execute source;
  end loop;
end $$;

notify pgrst, 'reload schema';
