-- The sample's first company grown to 20,000 customers and 100,000 orders, beside fifteen others that share the tables.

set session_replication_role = replica;
set synchronous_commit = off;

/* Another `copy` of a company's rows: ids, and all that refers to rows copied with them, change alike. */
create procedure pg_temp.copy_rows(source uuid, target uuid, copy integer, tables text[]) language plpgsql as $$
declare
  name text;
  columns text;
  fields text;
begin
  foreach name in array tables loop
    select string_agg(quote_ident(a.attname), ', '), string_agg(case
        when a.attname = 'tenant_id' then '$2'
        when a.attname = 'id' or exists (
          select from pg_constraint k where k.conrelid = a.attrelid and k.contype = 'f' and a.attnum = any (k.conkey)
            and k.confrelid = any (tables::regclass[])) then format('md5(%I::text || $2 || $3)::uuid', a.attname)
        when a.attname = 'idempotency_key' then 'null'
        when a.attname in ('codigo', 'numero') then format('%I || ''-'' || $3', a.attname)
        else quote_ident(a.attname) end, ', ')
    into columns, fields
    from pg_attribute a where a.attrelid = name::regclass and a.attnum > 0 and not a.attisdropped and a.attgenerated = '';
    execute format('insert into %s (%s) select %s from pg_temp.first_%1$s where tenant_id = $1 on conflict do nothing',
      name, columns, fields) using source, target, copy;
  end loop;
end $$;

do $$
declare
  own uuid := (select tenant_id from pedidos group by 1 order by count(*) desc limit 1);
  customers text[] := '{clientes, clientes_vendedores}';
  sales text[] := '{pedidos, itens_pedido, flex_transaction, pedido_mix_score}';
  name text;
begin
  foreach name in array customers || sales || '{vendedores, produtos}'::text[] loop
    execute format('create temporary table first_%s as select * from %1$s where tenant_id = %L', name, own);
  end loop;
  for copy in 1..70 loop
    call pg_temp.copy_rows(own, own, copy, customers || case when copy <= 46 then sales else '{}' end);
  end loop;
  for other in 1..15 loop
    insert into tenants (id, name, slug) values (md5('company' || other)::uuid, 'Empresa ' || other, 'empresa-' || other);
    for copy in 1..5 loop
      call pg_temp.copy_rows(
        own, md5('company' || other)::uuid, copy, customers || sales || '{vendedores, produtos}'::text[]);
    end loop;
  end loop;
end $$;
reset session_replication_role;
