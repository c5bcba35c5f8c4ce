-- Where files lie, and whose folder is whose. Public means: whoever has the address can read.

insert into storage.buckets (id, name, public, file_size_limit) values
  ('crm-chat-attachments', 'crm-chat-attachments', false, 10485760),
  ('empresa-logo', 'empresa-logo', true, null),
  ('pedidos-pdf', 'pedidos-pdf', false, null),
  ('produtos-imagens', 'produtos-imagens', true, 5242880),
  -- Answers of questionnaires keep the public address of their photo.
  ('supervisor-files', 'supervisor-files', true, null),
  ('trade-fotos', 'trade-fotos', false, 10485760),
  ('vitrines', 'vitrines', true, null)
on conflict (id) do update set public = excluded.public, file_size_limit = excluded.file_size_limit;

-- Pictures only. Drawings in SVG can carry code, which would run on a public address.
update storage.buckets set allowed_mime_types = '{image/png,image/jpeg,image/gif,image/webp,image/avif}'
where id in ('empresa-logo', 'produtos-imagens', 'supervisor-files', 'trade-fotos', 'vitrines');

/* Reads the tables of other subjects with the caller's own rights: a row he cannot see opens no folder. */
create function private.owns_file_path(bucket text, path text) returns boolean
language plpgsql stable set search_path = public as $$
declare
  folder text := split_part(path, '/', 1);
  own_tenant uuid := current_tenant_id();
begin
  if own_tenant is null then
    return false;
  elsif bucket = 'vitrines' then
    return folder = 'vitrines' and exists (
      select from vitrines where id::text = split_part(path, '/', 2) and cliente_id = any (my_customer_ids()));
  elsif my_customer_ids() is not null then
    return false;
  end if;
  case bucket
    when 'empresa-logo' then
      return folder = own_tenant::text and is_admin();
    when 'pedidos-pdf', 'trade-fotos' then
      return folder = own_tenant::text;
    when 'crm-chat-attachments' then
      return exists (select from crm_conversations where id::text = folder);
    when 'supervisor-files' then
      if folder = auth.uid()::text then
        return true;
      end if;
      return exists (select from supervisor_expenses where id::text = folder);
    when 'produtos-imagens' then
      return path not like '%/%';
    else
      return false;
  end case;
end $$;

create policy own_folder_insert on storage.objects for insert to authenticated
  with check (private.owns_file_path(bucket_id, name));

/*
 * Logos are anybody's who has their folder. Product pictures of all companies lie side by side, and shelf photos are
 * evidence: only the uploader touches one again. What was shared, sent or handed in stays as it was; an upload may just be
 * repeated after a lost answer.
 */
create function private.may_touch_again(bucket text, path text, uploader uuid, stored_at timestamptz) returns boolean
language plpgsql stable set search_path = public as $$
begin
  return case
    when bucket in ('empresa-logo', 'vitrines') then true
    when uploader is distinct from auth.uid() then false
    when bucket in ('produtos-imagens', 'trade-fotos') then true
    else stored_at > now() - interval '1 hour' and not exists (
      select from supervisor_expenses where id::text = split_part(path, '/', 1) and status <> 'draft')
  end;
end $$;

create policy own_folder_change on storage.objects for update to authenticated
  using (private.owns_file_path(bucket_id, name) and private.may_touch_again(bucket_id, name, owner, created_at))
  with check (private.owns_file_path(bucket_id, name));
create policy own_folder_delete on storage.objects for delete to authenticated
  using (private.owns_file_path(bucket_id, name) and private.may_touch_again(bucket_id, name, owner, created_at));

/* An administrator may have filed a signature for a leader: whoever sees the appointment sees its evidence. */
create function private.sees_evidence(path text, uploader uuid) returns boolean
language plpgsql stable set search_path = public as $$
begin
  return my_customer_ids() is null and uploader in (select private.tenant_user_ids()) and (
    is_admin() or uploader in (select private.my_team_logins())
    or exists (select from agenda_supervisor where id::text = left(split_part(path, '/', 2), 36)));
end $$;
-- Leaders and administrators look at the evidence that their team sent in.
create policy own_folder_read on storage.objects for select to authenticated using (
  private.owns_file_path(bucket_id, name)
  or bucket_id = 'supervisor-files' and private.sees_evidence(name, owner));
