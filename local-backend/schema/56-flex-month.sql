/*
 * A month reaches an account when somebody first asks for its balance. Whoever compares the company's people needs all
 * of them in it: else only those who have opened the app would count.
 */
create function flex_abre_mes() returns void language plpgsql security definer set search_path = public as $$
declare
  month text := private.open_flex_month(current_tenant_id(), to_char(now(), 'YYYY-MM'));
begin
  if is_staff() is not true then
    return;
  end if;
  perform private.flex_account_in(tenant_id, vendedor_id)
  from (select * from flex_account where tenant_id = current_tenant_id() and reference_month < month
    order by vendedor_id) behind;
end $$;
