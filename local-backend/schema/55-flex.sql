-- FLEX: the budget that a salesperson earns above the reference price and spends below it.

create table flex_settings (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  flex_enabled boolean default false,
  flex_margin_percent numeric default 0,
  flex_allow_negative_balance boolean default false,
  flex_apply_scope text default 'ITEM',
  flex_exclude_items_with_commercial_policy boolean default true,
  flex_policy_types_excluded text[] default '{COMBO,MIX,ESCALONADO}',
  flex_distribution_mode text default 'VENDEDOR_100',
  flex_month_carryover boolean default true,
  flex_allow_transfers boolean default true,
  flex_only_managers_transfer boolean default true,
  flex_generate_credit_above_base boolean default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id)
);

create table flex_distribution_config (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  cargo text not null,
  percentual numeric not null default 0,
  ativo boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, cargo)
);

create table flex_account (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  /* The sum of this month's movements; the next month begins with what is carried over. */
  current_balance numeric not null default 0,
  reference_month text not null default to_char(now(), 'YYYY-MM'),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tenant_id, vendedor_id)
);

create table flex_transaction (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores,
  reference_month text not null,
  transaction_type text not null,
  amount numeric not null,
  balance_before numeric,
  balance_after numeric,
  cliente_id uuid references clientes on delete set null,
  pedido_id uuid references pedidos on delete set null,
  item_pedido_id uuid references itens_pedido on delete set null,
  effective_at timestamptz not null default now(),
  flex_account_id uuid references flex_account on delete cascade,
  /* The other side of a transfer. */
  contraparte_vendedor_id uuid references vendedores on delete set null,
  description text,
  base_price numeric,
  applied_price numeric,
  margin_percent numeric,
  quantity numeric,
  created_at timestamptz not null default now()
);

create table flex_user_account (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  current_balance numeric not null default 0,
  created_at timestamptz not null default now(),
  unique (tenant_id, vendedor_id)
);

create table flex_user_transaction (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  vendedor_id uuid not null references vendedores,
  reference_month text not null,
  transaction_type text not null,
  amount numeric not null,
  balance_before numeric,
  balance_after numeric,
  description text,
  created_at timestamptz not null default now()
);

create table flex_user_month_close (
  id uuid primary key default gen_random_uuid(),
  tenant_id uuid not null references tenants on delete cascade,
  flex_user_account_id uuid references flex_user_account on delete cascade,
  vendedor_id uuid not null references vendedores on delete cascade,
  reference_month text not null,
  opening_balance numeric not null default 0,
  total_credits numeric not null default 0,
  total_transfers_in numeric not null default 0,
  total_transfers_out numeric not null default 0,
  closing_balance numeric not null default 0,
  carried_over boolean,
  closed_at timestamptz,
  closed_by uuid,
  observacoes text,
  created_at timestamptz not null default now(),
  unique (tenant_id, vendedor_id, reference_month)
);

/*
 * What the lines of sent orders will earn once invoiced, worked out with the prices of the day they were sent. Booked
 * at once it could be spent, and the order cancelled afterwards.
 */
create table private.creditos_flex_pendentes (
  item_pedido_id uuid primary key references itens_pedido on delete cascade,
  pedido_id uuid not null references pedidos on delete cascade,
  movement flex_transaction not null
);
create index on private.creditos_flex_pendentes (pedido_id);

create index on flex_transaction (vendedor_id, reference_month);
create index on flex_transaction (pedido_id);
-- Lines go with each edit of their order.
create index on flex_transaction (item_pedido_id);
create index on flex_user_transaction (vendedor_id, reference_month);
call private.allow('flex_settings, flex_distribution_config', reads => 'staff', writes => 'admins');
-- Balances move only through procedures.
call private.allow(
  'flex_account, flex_transaction, flex_user_account, flex_user_transaction, flex_user_month_close',
  reads => 'staff', writes => 'nobody');

/* Debits are stored as positive amounts, all other movements with their sign. */
create function private.flex_effect(p_type text, p_amount numeric) returns numeric language sql immutable as $$
  select case when p_type = 'DEBIT' then -abs(p_amount) else p_amount end
$$;
create function private.flex_month_balance(p_vendedor_id uuid, p_month text) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(sum(private.flex_effect(transaction_type, amount)), 0)
  from flex_transaction where vendedor_id = p_vendedor_id and reference_month = p_month
$$;

/* The month itself or, where the office has closed it, the next one that is open: a closed month keeps its figures. */
create function private.open_flex_month(p_tenant_id uuid, p_month text) returns text
language plpgsql stable security definer set search_path = public as $$
begin
  while exists (select from flex_user_month_close where tenant_id = p_tenant_id and reference_month = p_month) loop
    p_month := to_char(to_date(p_month, 'YYYY-MM') + interval '1 month', 'YYYY-MM');
  end loop;
  return p_month;
end $$;

/* How a movement looks to the people who share the budget: a discount leaves the account as a transfer does. */
create function private.flex_user_type(p_type text, p_amount numeric) returns text language sql immutable as $$
  select case
    when p_type = 'CREDIT' then 'CREDIT_SHARE'
    when p_type = 'DEBIT' or p_amount < 0 then 'TRANSFER_OUT'
    when p_type = 'REVERSAL' and p_amount > 0 then 'TRANSFER_IN'
    when p_type = 'MONTH_CARRYOVER' then p_type
    else 'ADJUSTMENT'
  end
$$;

/* Writes one movement to both statements; the balances are those around it. */
create procedure private.write_flex(movement flex_transaction) language plpgsql as $$
begin
  insert into flex_transaction select movement.*;
  insert into flex_user_transaction (
    tenant_id, vendedor_id, reference_month, transaction_type, amount, balance_before, balance_after, description, created_at)
  values (
    movement.tenant_id, movement.vendedor_id, movement.reference_month,
    private.flex_user_type(movement.transaction_type, movement.amount), abs(movement.amount),
    movement.balance_before, movement.balance_after, movement.description, movement.created_at);
end $$;

/*
 * The salesperson's account, made on first use, locked until the transaction ends, and standing in the month asked
 * for. A month begins with what the one before left over, or with nothing, as the company has chosen.
 */
create function private.flex_account_in(p_tenant_id uuid, p_vendedor_id uuid, p_at timestamptz default now())
returns flex_account language plpgsql security definer set search_path = public as $$
declare
  month text := private.open_flex_month(p_tenant_id, to_char(p_at, 'YYYY-MM'));
  begins timestamptz := greatest(date_trunc('month', p_at), least(to_date(month, 'YYYY-MM'), p_at));
  account flex_account;
  carries boolean;
  kept numeric;
  carried flex_transaction;
begin
  insert into flex_account (tenant_id, vendedor_id, reference_month) values (p_tenant_id, p_vendedor_id, month)
  on conflict (tenant_id, vendedor_id) do nothing;
  insert into flex_user_account (tenant_id, vendedor_id) values (p_tenant_id, p_vendedor_id)
  on conflict (tenant_id, vendedor_id) do nothing;
  select * into account from flex_account
  where tenant_id = p_tenant_id and vendedor_id = p_vendedor_id for update;
  if account.reference_month >= month then
    return account;
  end if;

  carries := coalesce((select flex_month_carryover from flex_settings where tenant_id = p_tenant_id), true);
  kept := case when carries then greatest(account.current_balance, 0) else 0 end;
  if kept > 0 then
    carried.id := gen_random_uuid();
    carried.tenant_id := p_tenant_id;
    carried.vendedor_id := p_vendedor_id;
    carried.flex_account_id := account.id;
    carried.reference_month := month;
    carried.transaction_type := 'MONTH_CARRYOVER';
    carried.amount := kept;
    carried.balance_before := 0;
    carried.balance_after := kept;
    carried.description := 'Saldo transportado de ' || to_char(to_date(account.reference_month, 'YYYY-MM'), 'MM/YYYY');
    carried.effective_at := begins;
    carried.created_at := carried.effective_at;
    call private.write_flex(carried);
  else
    insert into flex_user_transaction (
      tenant_id, vendedor_id, reference_month, transaction_type, amount, balance_before, balance_after, created_at)
    values (
      p_tenant_id, p_vendedor_id, month, case when carries then 'MONTH_CARRYOVER' else 'MONTH_RESET' end,
      case when carries then 0 else account.current_balance end, account.current_balance, 0, begins);
  end if;
  update flex_user_account set current_balance = kept where tenant_id = p_tenant_id and vendedor_id = p_vendedor_id;
  update flex_account set current_balance = kept, reference_month = month, updated_at = now() where id = account.id
  returning * into account;
  return account;
end $$;

/*
 * What the salesperson may spend this month: the figure of every screen, and the one that orders and transfers are
 * judged by.
 */
create function flex_saldo_mes(p_vendedor_id uuid) returns numeric
language plpgsql security definer set search_path = public as $$
declare
  account flex_account;
begin
  select * into account from flex_account
  where vendedor_id = p_vendedor_id and (private.is_system() or is_staff() and tenant_id = current_tenant_id());
  if account.reference_month < private.open_flex_month(account.tenant_id, to_char(now(), 'YYYY-MM')) then
    account := private.flex_account_in(account.tenant_id, account.vendedor_id);
  end if;
  return coalesce(account.current_balance, 0);
end $$;

/* Books one movement, in cents, and moves the balance with it; the account is locked until both are written. */
create function private.book_flex(movement flex_transaction) returns void
language plpgsql security definer set search_path = public as $$
declare
  account flex_account;
  effect numeric;
  following record;
  correction flex_transaction;
begin
  movement.amount := round(movement.amount, 2);
  effect := private.flex_effect(movement.transaction_type, movement.amount);
  if effect = 0 then
    return;
  end if;
  -- What was taken back is told from what was booked after it, and a clock may count whole milliseconds.
  movement.created_at := coalesce(movement.created_at, greatest(clock_timestamp(), (
    select max(created_at) + interval '1 microsecond' from flex_transaction where pedido_id = movement.pedido_id)));
  movement.effective_at := coalesce(movement.effective_at, now());
  account := private.flex_account_in(movement.tenant_id, movement.vendedor_id, movement.effective_at);
  movement.id := coalesce(movement.id, gen_random_uuid());
  movement.flex_account_id := account.id;
  movement.reference_month := private.open_flex_month(
    movement.tenant_id, coalesce(movement.reference_month, account.reference_month));
  movement.balance_before := private.flex_month_balance(movement.vendedor_id, movement.reference_month);
  movement.balance_after := movement.balance_before + effect;
  call private.write_flex(movement);

  if movement.reference_month = account.reference_month then
    update flex_account set current_balance = movement.balance_after, updated_at = now() where id = account.id;
    update flex_user_account set current_balance = movement.balance_after
    where tenant_id = movement.tenant_id and vendedor_id = movement.vendedor_id;
    return;
  end if;
  -- A month that is over has passed its balance on: the following one gives back what it should not have had.
  select reference_month, transaction_type into following from flex_user_transaction
  where vendedor_id = movement.vendedor_id and reference_month > movement.reference_month
    and transaction_type in ('MONTH_CARRYOVER', 'MONTH_RESET')
  order by reference_month limit 1;
  if following.transaction_type = 'MONTH_CARRYOVER' then
    correction.tenant_id := movement.tenant_id;
    correction.vendedor_id := movement.vendedor_id;
    correction.reference_month := following.reference_month;
    correction.transaction_type := 'MONTH_CARRYOVER';
    correction.amount := greatest(movement.balance_after, 0) - greatest(movement.balance_before, 0);
    correction.description := 'Correção do saldo transportado: ' || movement.description;
    perform private.book_flex(correction);
  end if;
end $$;

/*
 * Who receives a credit. Shared up the hierarchy, the nearest superior of each position gets its part; what nobody
 * stands there for stays with whoever made the sale.
 */
create function private.flex_shares(p_tenant_id uuid, p_vendedor_id uuid, p_amount numeric)
returns table (vendedor_id uuid, amount numeric) language sql stable security definer set search_path = public as $$
  with recursive superiors as (
    select h.superior_id, 1 as distance from hierarquia_comercial h where h.vendedor_id = p_vendedor_id and h.ativo
    union
    select h.superior_id, s.distance + 1 from hierarquia_comercial h join superiors s on h.vendedor_id = s.superior_id
    where h.ativo and s.distance < 10
  ), parts as (
    select distinct on (c.cargo) v.id as vendedor_id, round(p_amount * c.percentual / 100, 2) as amount
    from flex_distribution_config c
    join vendedores v on v.tenant_id = c.tenant_id and lower(v.cargo) = c.cargo and v.ativo is not false
    join superiors s on s.superior_id = v.id
    where c.tenant_id = p_tenant_id and c.ativo and c.cargo <> 'vendedor' and c.percentual > 0
      and v.id <> p_vendedor_id
      and exists (select from flex_settings f where f.tenant_id = p_tenant_id and f.flex_distribution_mode = 'HIERARQUICA')
      -- While the percentages are being changed they may not add up.
      and (select sum(percentual) from flex_distribution_config where tenant_id = p_tenant_id and ativo) = 100
    order by c.cargo, s.distance, v.id
  )
  select p_vendedor_id, round(p_amount, 2) - coalesce((select sum(parts.amount) from parts), 0)
  union all
  select parts.vendedor_id, parts.amount from parts
$$;

create function private.customer_salesperson(p_cliente_id uuid) returns uuid
language sql stable security definer set search_path = public as $$
  select coalesce(
    (select vendedor_id from clientes_vendedores where cliente_id = p_cliente_id and ativo
     order by data_vinculo, id limit 1),
    (select vendedor_id from clientes where id = p_cliente_id))
$$;

/* The ERP's answers. Salespeople can call an order shipped or delivered themselves, so these prove no invoice. */
create function private.is_invoiced(p_status text) returns boolean language sql immutable as $$
  select p_status in ('confirmed', 'completed', 'sent', 'invoiced')
$$;

/*
 * Locks the accounts that an order moves, all before anything is booked and in one order always: two changes at the same
 * moment must not wait for one another.
 */
create function private.lock_order_flex(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform private.flex_account_in(tenant_id, seller)
  from (
    select o.tenant_id, o.vendedor_id as seller from pedidos o
    where o.id = p_pedido_id and o.vendedor_id is not null
      and exists (select from private.termos_itens where pedido_id = o.id and custo_flex <> 0)
    union select tenant_id, vendedor_id from flex_transaction where pedido_id = p_pedido_id
    union select (waiting.movement).tenant_id, share.vendedor_id
    from private.creditos_flex_pendentes waiting, private.flex_shares(
      (waiting.movement).tenant_id, (waiting.movement).vendedor_id, (waiting.movement).amount) share
    where waiting.pedido_id = p_pedido_id
    order by 2) concerned;
end $$;

/* Books the credits that waited for the order's invoice; a second call finds none. */
create function private.confirm_order_flex(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  movement flex_transaction;
  share record;
begin
  for movement in
    with due as (delete from private.creditos_flex_pendentes where pedido_id = p_pedido_id returning *)
    select (due.movement).* from due order by item_pedido_id
  loop
    for share in select * from private.flex_shares(movement.tenant_id, movement.vendedor_id, movement.amount) loop
      movement.vendedor_id := share.vendedor_id;
      movement.amount := share.amount;
      perform private.book_flex(movement);
    end loop;
  end loop;
end $$;

/* What a salesperson will have once the orders that he sold above their price are invoiced. */
create function flex_creditos_pendentes(p_vendedor_id uuid) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce(sum(share.amount), 0)
  from private.creditos_flex_pendentes waiting,
    private.flex_shares(
      (waiting.movement).tenant_id, (waiting.movement).vendedor_id, (waiting.movement).amount) share
  where share.vendedor_id = p_vendedor_id and is_staff() and (waiting.movement).tenant_id = (select current_tenant_id())
$$;

/* What the order's lines have taken from a budget and not been given back. */
create function private.booked_flex(p_pedido_id uuid)
returns table (item_pedido_id uuid, amount numeric)
language sql stable security definer set search_path = public as $$
  select t.item_pedido_id, sum(t.amount) from flex_transaction t
  where t.pedido_id = p_pedido_id and t.transaction_type = 'DEBIT'
    and t.created_at > coalesce((
      select max(created_at) from flex_transaction
      where pedido_id = p_pedido_id and transaction_type = 'REVERSAL'), '-infinity')
  group by t.item_pedido_id
$$;

/*
 * What the order still moves, by the month that would take it back: its own or, where that is closed, the next open one.
 * A month that has refunded for a closed one goes on standing in for it once that is opened again.
 */
create function private.standing_flex(p_pedido_id uuid)
returns table (tenant_id uuid, vendedor_id uuid, cliente_id uuid, month text, effect numeric)
language sql stable security definer set search_path = public as $$
  with months as (
    select tenant_id, vendedor_id, cliente_id, reference_month, sum(private.flex_effect(transaction_type, amount)) as effect,
      sum(private.flex_effect(transaction_type, amount)) filter (where transaction_type <> 'CREDIT') > 0 as stood_in
    from flex_transaction where pedido_id = p_pedido_id group by 1, 2, 3, 4
  ), placed as (
    select *, private.open_flex_month(tenant_id, greatest(reference_month,
      max(reference_month) filter (where stood_in) over (partition by vendedor_id, cliente_id))) as month
    from months)
  select tenant_id, vendedor_id, cliente_id, month, sum(effect) from placed group by 1, 2, 3, 4 having sum(effect) <> 0
$$;

/* What a salesperson has paid for the order, by the month that would get it back. */
create function private.paid_flex(p_pedido_id uuid, p_vendedor_id uuid) returns table (month text, amount numeric)
language sql stable security definer set search_path = public as $$
  select month, -sum(effect) from private.standing_flex(p_pedido_id) where vendedor_id = p_vendedor_id
  group by 1 having sum(effect) < 0
$$;

/*
 * Takes back what the order has moved, and books what its lines cost now. Months that are over pay again what they get
 * back, which may never reach this one: only what the order costs more comes out of today's budget.
 */
create function private.rebook_order_flex(p_order pedidos) returns void
language plpgsql security definer set search_path = public as $$
declare
  months text[];
  paid numeric[];
  place integer := 1;
  movement flex_transaction;
  unpaid numeric;
begin
  select array_agg(month order by month), array_agg(amount order by month) into months, paid
  from private.paid_flex(p_order.id, p_order.vendedor_id)
  where month < private.open_flex_month(p_order.tenant_id, to_char(now(), 'YYYY-MM'));
  perform private.undo_order_flex(p_order.id);
  for movement in
    select spent.* from private.termos_itens t
    join itens_pedido i on i.id = t.item_pedido_id
    cross join lateral private.line_movement(p_order, t) spent
    where t.pedido_id = p_order.id and t.custo_flex > 0
    order by i.created_at, i.id
  loop
    unpaid := movement.amount;
    while unpaid > 0 loop
      -- Past the last of them both are null: this month, and all the rest.
      movement.reference_month := months[place];
      movement.amount := least(unpaid, paid[place]);
      perform private.book_flex(movement);
      unpaid := unpaid - movement.amount;
      if paid[place] > movement.amount then
        paid[place] := paid[place] - movement.amount;
      else
        place := place + 1;
      end if;
    end loop;
  end loop;
end $$;

/*
 * Brings the budget to what was judged about the order's lines, however often it is called: where nothing has changed
 * nothing is booked. An order that waits because the budget doesn't bear it moves nothing before it is approved, and
 * what the lines earn waits for the invoice.
 */
create function private.settle_order_flex(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  placed pedidos;
  is_short boolean;
begin
  select * into placed from pedidos where id = p_pedido_id for no key update;
  if not private.is_placed(placed.status) then
    perform private.undo_order_flex(p_pedido_id);
    return;
  end if;
  -- Of an order that came in as a fact nothing was judged, and nothing is charged.
  if placed.vendedor_id is not null and not exists (
    select from itens_pedido i left join private.termos_itens t on t.item_pedido_id = i.id
    where i.pedido_id = p_pedido_id and t.origem is null)
  then
    perform private.lock_order_flex(p_pedido_id);
    is_short := placed.status = 'pending_approval' and private.missing_flex(p_pedido_id) > 0;
    if exists (
      select from (
        select item_pedido_id, custo_flex from private.termos_itens
        where pedido_id = p_pedido_id and custo_flex > 0 and not is_short) wanted
      full join private.booked_flex(p_pedido_id) booked
        on booked.item_pedido_id = wanted.item_pedido_id and booked.amount = wanted.custo_flex
      where wanted.item_pedido_id is null or booked.amount is null)
    then
      if is_short then
        perform private.undo_order_flex(p_pedido_id);
      else
        perform private.rebook_order_flex(placed);
      end if;
    end if;
    delete from private.creditos_flex_pendentes c using private.termos_itens t
    where c.pedido_id = p_pedido_id and t.item_pedido_id = c.item_pedido_id and t.custo_flex <> -(c.movement).amount;
    insert into private.creditos_flex_pendentes
    select t.item_pedido_id, p_pedido_id, private.line_movement(placed, t) from private.termos_itens t
    where t.pedido_id = p_pedido_id and t.custo_flex < 0
      and not exists (
        select from flex_transaction where item_pedido_id = t.item_pedido_id and transaction_type = 'CREDIT')
    on conflict do nothing;
  end if;
  if private.is_invoiced(placed.status) then
    perform private.lock_order_flex(p_pedido_id);
    perform private.confirm_order_flex(p_pedido_id);
  end if;
end $$;

/* One judged line as a movement of its salesperson's account. */
create function private.line_movement(p_order pedidos, p_terms private.termos_itens) returns flex_transaction
language plpgsql stable security definer set search_path = public as $$
declare
  movement flex_transaction;
begin
  select preco_unitario, quantidade, case
    when p_terms.custo_flex < 0 then 'Venda acima do preço de referência'
    when is_bonificado then 'Item bonificado: consumo total do FLEX'
    else 'Desconto concedido abaixo da margem' end || ' (Pedido ' || p_order.numero || ')'
  into movement.applied_price, movement.quantity, movement.description
  from itens_pedido where id = p_terms.item_pedido_id;
  movement.transaction_type := case when p_terms.custo_flex < 0 then 'CREDIT' else 'DEBIT' end;
  movement.amount := abs(p_terms.custo_flex);
  movement.tenant_id := p_order.tenant_id;
  movement.vendedor_id := p_order.vendedor_id;
  movement.cliente_id := p_order.cliente_id;
  movement.pedido_id := p_order.id;
  movement.item_pedido_id := p_terms.item_pedido_id;
  movement.base_price := coalesce(p_terms.referencia, movement.applied_price);
  movement.margin_percent := p_terms.margem;
  return movement;
end $$;

/*
 * An adjustment is booked as it is asked for. What an order moves follows from the order alone: the other arguments
 * are what devices worked out, and prove nothing.
 */
create function process_flex_transaction(
  p_tenant_id uuid, p_cliente_id uuid, p_pedido_id uuid, p_item_pedido_id uuid, p_transaction_type text,
  p_base_price numeric, p_applied_price numeric, p_margin_percent numeric, p_quantity numeric, p_amount numeric,
  p_description text default null, p_vendedor_id uuid default null, p_id uuid default null
) returns uuid language plpgsql security definer set search_path = public as $$
declare
  movement flex_transaction;
begin
  if not private.is_system() and p_tenant_id is distinct from current_tenant_id()
    or p_cliente_id is null and p_vendedor_id is null
    or p_cliente_id is not null and not exists (select from clientes where id = p_cliente_id and tenant_id = p_tenant_id)
    or p_vendedor_id is not null and not exists (select from vendedores where id = p_vendedor_id and tenant_id = p_tenant_id)
  then
    raise exception 'O lançamento não pertence à sua empresa.' using errcode = '42501';
  end if;
  movement.vendedor_id := coalesce(p_vendedor_id, private.customer_salesperson(p_cliente_id));
  if p_transaction_type in ('CREDIT', 'DEBIT') and p_pedido_id is not null then
    perform private.check_order_access(p_pedido_id);
    perform private.settle_order_flex(p_pedido_id);
    return movement.vendedor_id;
  elsif p_transaction_type is distinct from 'ADJUSTMENT' then
    raise exception 'Lançamento FLEX inválido.' using errcode = '23514';
  -- Leaders hold a budget themselves: they would fill their own.
  elsif not private.is_system() and not is_admin() then
    raise exception 'Somente administradores podem ajustar o saldo FLEX.' using errcode = '42501';
  elsif movement.vendedor_id is null then
    raise exception 'O cliente não tem vendedor para o lançamento FLEX.' using errcode = '23514';
  -- Asked for again after a lost answer.
  elsif exists (select from flex_transaction where id = p_id and tenant_id = p_tenant_id) then
    return movement.vendedor_id;
  end if;
  movement.id := p_id;
  movement.tenant_id := p_tenant_id;
  movement.cliente_id := p_cliente_id;
  movement.transaction_type := p_transaction_type;
  movement.amount := p_amount;
  movement.base_price := p_base_price;
  movement.applied_price := p_applied_price;
  movement.margin_percent := p_margin_percent;
  movement.quantity := p_quantity;
  movement.description := p_description;
  perform private.book_flex(movement);
  return movement.vendedor_id;
end $$;

/* Whatever the order still moves is taken back; a second call finds nothing. */
create function private.undo_order_flex(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  booked record;
  movement flex_transaction;
begin
  delete from private.creditos_flex_pendentes where pedido_id = p_pedido_id;
  perform private.lock_order_flex(p_pedido_id);
  for booked in select * from private.standing_flex(p_pedido_id) loop
    movement := null;
    movement.tenant_id := booked.tenant_id;
    movement.vendedor_id := booked.vendedor_id;
    movement.cliente_id := booked.cliente_id;
    movement.reference_month := booked.month;
    movement.pedido_id := p_pedido_id;
    movement.transaction_type := 'REVERSAL';
    movement.amount := -booked.effect;
    movement.description := 'Estorno do pedido ' || (select numero from pedidos where id = p_pedido_id);
    perform private.book_flex(movement);
  end loop;
end $$;

create function private.check_order_access(p_pedido_id uuid) returns void
language plpgsql stable security definer set search_path = public as $$
begin
  -- Customers have a company, too, and could take back what their salesperson's price cut has cost him.
  if not private.is_system()
    and not (is_staff() and exists (select from pedidos where id = p_pedido_id and tenant_id = current_tenant_id()))
  then
    raise exception 'O pedido não pertence à sua empresa.' using errcode = '42501';
  end if;
end $$;

/* Brings the movements to what the order costs. One that stands keeps moving the budget: its price cuts aren't free. */
create function reverse_pedido_flex(p_pedido_id uuid) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  perform private.settle_order_flex(p_pedido_id);
end $$;

/*
 * What the month lacks for the order's price cuts; 0 when it bears them. What the order has taken already is its own:
 * one that costs no more than before is never short.
 */
create function private.missing_flex(p_pedido_id uuid) returns numeric
language plpgsql security definer set search_path = public as $$
declare
  placed pedidos;
  cost numeric := (
    select sum(custo_flex) from private.termos_itens where pedido_id = p_pedido_id and custo_flex > 0);
  taken numeric;
begin
  select * into placed from pedidos where id = p_pedido_id;
  if cost is null or placed.vendedor_id is null
    -- What was approved or delivered stays so, however the balance moves afterwards.
    or placed.status not in ('draft', 'rascunho', 'pending', 'pending_approval')
    or exists (select from flex_settings where tenant_id = placed.tenant_id and flex_allow_negative_balance)
  then
    return 0;
  end if;
  select coalesce(sum(amount), 0) into taken from private.booked_flex(p_pedido_id);
  return case when cost > taken
    then greatest(0, round(cost - taken - flex_saldo_mes(placed.vendedor_id), 2)) else 0 end;
end $$;

/* For whoever decides about an order that waits. */
create function flex_faltante_pedido(p_pedido_id uuid) returns numeric
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  return private.missing_flex(p_pedido_id);
end $$;

/* What each line of a stored order spends; for the form, which announces what an edit will change. */
create function flex_custos_pedido(p_pedido_id uuid) returns table (item_pedido_id uuid, custo numeric)
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  return query
    select t.item_pedido_id, t.custo_flex from private.termos_itens t
    where t.pedido_id = p_pedido_id and t.origem is not null and t.custo_flex > 0
    union all
    select b.item_pedido_id, b.amount from private.booked_flex(p_pedido_id) b
    where not exists (select from private.termos_itens t where t.item_pedido_id = b.item_pedido_id);
end $$;

/*
 * What a salesperson has paid for a stored order, for the form that changes it: `devolvido` would come back to today's
 * budget, `retido` would not, since a month carried nothing over or ended in debt, and can pay only for this order.
 * A debt is the first to gain from a cut, so it pays only what the order costs beyond `retido_apos`.
 */
create function flex_pago_pedido(p_pedido_id uuid, p_vendedor_id uuid)
returns table (devolvido numeric, retido numeric, retido_apos numeric)
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  -- Brings the account into this month.
  perform flex_saldo_mes(p_vendedor_id);
  return query
    select coalesce(sum(amount - kept), 0), coalesce(sum(kept), 0), coalesce(sum(amount - kept) filter (where kept > 0), 0)
    from (
      select paid.amount, case when exists (
        select from flex_user_transaction
        where vendedor_id = p_vendedor_id and reference_month > paid.month and transaction_type = 'MONTH_RESET')
        then paid.amount
        when paid.month < (select reference_month from flex_account where vendedor_id = p_vendedor_id)
        then least(paid.amount, greatest(0, -private.flex_month_balance(p_vendedor_id, paid.month)))
        else 0 end as kept
      from private.paid_flex(p_pedido_id, p_vendedor_id) paid) months;
end $$;

/* Whether the budget bears the order, as it was judged when it was saved: one that it doesn't bear was made a draft. */
create function enforce_flex_saldo_pedido(p_pedido_id uuid) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  missing numeric;
begin
  perform private.check_order_access(p_pedido_id);
  missing := case when exists (select from pedidos where id = p_pedido_id and status in ('draft', 'rascunho'))
    then private.missing_flex(p_pedido_id) else 0 end;
  return jsonb_build_object('blocked', missing > 0, 'faltante', missing);
end $$;

/* The movements that the device worked out are not looked at: they follow from the stored order. */
create function process_order_flex_batch(p_pedido_id uuid, p_items jsonb) returns jsonb
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_order_access(p_pedido_id);
  perform private.settle_order_flex(p_pedido_id);
  return jsonb_build_object('flex_saldo', enforce_flex_saldo_pedido(p_pedido_id));
end $$;

/* Moves part of the caller's own balance to a colleague, or says why not. */
create function transfer_flex_user_balance(
  p_from_vendedor_id uuid, p_to_vendedor_id uuid, p_amount numeric, p_description text default null,
  p_id uuid default null
) returns jsonb language plpgsql security definer set search_path = public as $$
declare
  sender vendedores;
  recipient vendedores;
  rules flex_settings;
  refusal text;
  movement flex_transaction;
begin
  select * into sender from vendedores
  where id = p_from_vendedor_id and tenant_id = current_tenant_id() and user_id = auth.uid() and ativo is not false;
  select * into recipient from vendedores where id = p_to_vendedor_id and tenant_id = sender.tenant_id;
  select * into rules from flex_settings where tenant_id = sender.tenant_id;
  refusal := case
    when sender.id is null then 'Você só pode transferir do seu próprio saldo.'
    when rules.flex_allow_transfers is false then 'As transferências de saldo FLEX estão desativadas.'
    when rules.flex_only_managers_transfer is not false and not private.leads(sender.cargo)
      then 'Somente coordenadores, gerentes e diretores podem transferir.'
    when recipient.id is null then 'Destinatário não encontrado.'
    when recipient.id = sender.id then 'Escolha outro destinatário.'
    when p_amount is null or p_amount <= 0 or p_amount <> round(p_amount, 2) then 'O valor deve ser maior que zero, em centavos inteiros.'
  end;
  if refusal is null then
    -- In one order always: two people who send to each other at the same moment must not wait for one another.
    perform private.flex_account_in(sender.tenant_id, person)
    from unnest(array[least(sender.id, recipient.id), greatest(sender.id, recipient.id)]) with ordinality as both_sides (person, place);
    -- Asked for again after a lost answer.
    if exists (select from flex_transaction where id = p_id and vendedor_id = sender.id) then
      return jsonb_build_object('success', true, 'error', null);
    end if;
    if p_amount > flex_saldo_mes(sender.id) then
      refusal := 'Saldo insuficiente para a transferência.';
    end if;
  end if;
  if refusal is not null then
    return jsonb_build_object('success', false, 'error', refusal);
  end if;

  movement.tenant_id := sender.tenant_id;
  movement.transaction_type := 'REVERSAL';
  movement.description := nullif(trim(p_description), '');
  movement.id := p_id;
  movement.vendedor_id := sender.id;
  movement.contraparte_vendedor_id := recipient.id;
  movement.amount := -p_amount;
  perform private.book_flex(movement);
  movement.id := null;
  movement.vendedor_id := recipient.id;
  movement.contraparte_vendedor_id := sender.id;
  movement.amount := p_amount;
  perform private.book_flex(movement);
  return jsonb_build_object('success', true, 'error', null);
end $$;

/*
 * Where an account stood when the month ended: a month without movements has kept what the one before left over.
 * Beginnings count as movements.
 */
create function private.flex_balance_after(p_vendedor_id uuid, p_month text) returns numeric
language sql stable security definer set search_path = public as $$
  select coalesce((
    select case when last.reference_month = p_month then last.balance else greatest(last.balance, 0) end
    from (
      select reference_month, sum(private.flex_effect(transaction_type, amount)) as balance
      from flex_transaction where vendedor_id = p_vendedor_id and reference_month <= p_month
      group by reference_month order by reference_month desc limit 1) last), 0)
$$;

/* Records where every account stood, all in one; closed again, a month keeps its notes unless new ones are given. */
create function private.record_flex_close(p_tenant_id uuid, p_month text, p_user_id uuid, p_observacoes text)
returns integer language plpgsql security definer set search_path = public as $$
declare
  closed integer;
begin
  insert into flex_user_month_close as stored (
    tenant_id, flex_user_account_id, vendedor_id, reference_month, opening_balance, total_credits, total_transfers_in,
    total_transfers_out, closing_balance, carried_over, closed_at, closed_by, observacoes)
  select
    p_tenant_id, a.id, a.vendedor_id, p_month,
    coalesce((array_agg(case when t.transaction_type like 'MONTH%' then t.balance_after else t.balance_before end
      order by t.created_at, t.transaction_type like 'MONTH%' desc) filter (where t.id is not null))[1],
      private.flex_balance_after(a.vendedor_id, p_month)),
    coalesce(sum(t.amount) filter (where t.transaction_type = 'CREDIT_SHARE'), 0),
    coalesce(sum(t.amount) filter (where t.transaction_type = 'TRANSFER_IN'), 0),
    coalesce(sum(t.amount) filter (where t.transaction_type = 'TRANSFER_OUT'), 0),
    private.flex_balance_after(a.vendedor_id, p_month), true, now(), p_user_id, nullif(trim(p_observacoes), '')
  from flex_user_account a
  left join flex_user_transaction t on t.vendedor_id = a.vendedor_id and t.reference_month = p_month
  where a.tenant_id = p_tenant_id
  group by a.id
  on conflict (tenant_id, vendedor_id, reference_month) do update set
    flex_user_account_id = excluded.flex_user_account_id, opening_balance = excluded.opening_balance,
    total_credits = excluded.total_credits, total_transfers_in = excluded.total_transfers_in,
    total_transfers_out = excluded.total_transfers_out, closing_balance = excluded.closing_balance,
    carried_over = true, closed_at = excluded.closed_at, closed_by = excluded.closed_by,
    observacoes = coalesce(excluded.observacoes, stored.observacoes);
  get diagnostics closed = row_count;
  if closed = 0 then
    raise exception 'Dados não disponíveis' using errcode = 'P0002';
  end if;
  return closed;
end $$;

create function private.check_flex_office(p_month text) returns void language plpgsql stable as $$
begin
  if is_admin() is not true then
    raise exception 'Somente administradores podem fechar e reabrir o mês.' using errcode = '42501';
  elsif p_month !~ '^\d{4}-(0[1-9]|1[0-2])$' then
    raise exception 'Mês inválido.' using errcode = '23514';
  end if;
end $$;

create function close_flex_month(p_reference_month text, p_observacoes text default null) returns integer
language plpgsql security definer set search_path = public as $$
begin
  perform private.check_flex_office(p_reference_month);
  if p_reference_month > to_char(now(), 'YYYY-MM') then
    raise exception 'Este mês ainda não começou.' using errcode = '23514';
  end if;
  -- Nothing moves while the figures of all accounts are taken.
  perform private.flex_account_in(tenant_id, vendedor_id)
  from (select * from flex_account where tenant_id = current_tenant_id() order by vendedor_id) accounts;
  return private.record_flex_close(current_tenant_id(), p_reference_month, auth.uid(), p_observacoes);
end $$;

/* The running month was closed and is opened again: what the following one has begun with already belongs to it. */
create function private.take_back_early_month(p_tenant_id uuid, p_month text) returns void
language plpgsql security definer set search_path = public as $$
begin
  -- Corrections come from still earlier months, and were meant for this one.
  delete from flex_transaction
  where tenant_id = p_tenant_id and reference_month > p_month and transaction_type = 'MONTH_CARRYOVER'
    and coalesce(description, '') not like 'Correção%';
  delete from flex_user_transaction
  where tenant_id = p_tenant_id and reference_month > p_month and transaction_type like 'MONTH%'
    and coalesce(description, '') not like 'Correção%';
  update flex_transaction set reference_month = p_month where tenant_id = p_tenant_id and reference_month > p_month;
  update flex_user_transaction set reference_month = p_month
  where tenant_id = p_tenant_id and reference_month > p_month;
  update flex_account set
    reference_month = p_month, current_balance = private.flex_month_balance(vendedor_id, p_month), updated_at = now()
  where tenant_id = p_tenant_id and reference_month > p_month;
  update flex_user_account u set current_balance = a.current_balance from flex_account a
  where u.tenant_id = p_tenant_id and a.tenant_id = u.tenant_id and a.vendedor_id = u.vendedor_id
    and a.reference_month = p_month;
end $$;

create function reopen_flex_month(p_reference_month text) returns integer
language plpgsql security definer set search_path = public as $$
declare
  reopened integer;
begin
  perform private.check_flex_office(p_reference_month);
  delete from flex_user_month_close where tenant_id = current_tenant_id() and reference_month = p_reference_month;
  get diagnostics reopened = row_count;
  if reopened = 0 then
    raise exception 'Este mês não está fechado.' using errcode = 'P0002';
  elsif p_reference_month = to_char(now(), 'YYYY-MM') then
    perform private.take_back_early_month(current_tenant_id(), p_reference_month);
  end if;
  return reopened;
end $$;

/*
 * What the months' movements add up to, by kind: charts of half a year need no thousands of rows. `total` carries the
 * sign of what it does to the balance.
 */
create function flex_resumo_mensal(
  p_meses text[], p_vendedor_id uuid default null, p_produto_id uuid default null, p_linha_id uuid default null,
  p_grupo_id uuid default null
) returns table (mes text, tipo text, tipo_usuario text, de_pedido boolean, total numeric, movimentos integer) language sql stable as $$
  select t.reference_month, t.transaction_type, private.flex_user_type(t.transaction_type, t.amount), t.pedido_id is not null,
    sum(private.flex_effect(t.transaction_type, t.amount)), count(*)::integer
  from flex_transaction t
  left join itens_pedido i on i.id = t.item_pedido_id
  left join produtos p on p.id = i.produto_id
  where t.tenant_id = (select current_tenant_id()) and t.reference_month = any (p_meses)
    and (p_vendedor_id is null or t.vendedor_id = p_vendedor_id)
    and (p_produto_id is null or p.id = p_produto_id)
    and (p_linha_id is null or p.linha_produto_id = p_linha_id)
    and (p_grupo_id is null or p.grupo_id = p_grupo_id)
  group by 1, 2, 3, 4
$$;
