-- Changes of the tables that somebody listens to; the channel server takes them out again.

create schema if not exists local_backend;
create table if not exists local_backend.changes (
  id bigint generated always as identity primary key,
  table_name text not null,
  type text not null,
  record jsonb,
  old_record jsonb,
  commit_timestamp timestamptz not null default now()
);
truncate local_backend.changes;

create or replace function local_backend.note_change() returns trigger
language plpgsql security definer set search_path = pg_catalog as $$
begin
  insert into local_backend.changes (table_name, type, record, old_record)
  values (
    tg_table_name,
    tg_op,
    case when tg_op <> 'DELETE' then to_jsonb(new) end,
    case when tg_op <> 'INSERT' then to_jsonb(old) end);
  notify local_backend_changes;
  return null;
end $$;
