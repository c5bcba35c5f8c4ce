/*
 * Embedded reads and cascading deletes look rows up by the key that points to their parent: without an index
 * each parent costs a walk through the whole table. Keys to the company are left out, they hardly narrow.
 */
do $$
declare
  key record;
begin
  for key in
    select k.conrelid::regclass as table_name, a.attname as column_name
    from pg_constraint k
    join pg_attribute a on a.attrelid = k.conrelid and a.attnum = k.conkey[1]
    where k.contype = 'f' and k.connamespace = 'public'::regnamespace and a.attname <> 'tenant_id'
      and not exists (
        select from pg_index i
        where i.indrelid = k.conrelid and i.indkey[0] = k.conkey[1] and i.indpred is null)
    group by 1, 2
    order by 1, 2
  loop
    execute format('create index on %s (%I)', key.table_name, key.column_name);
  end loop;
end $$;
