-- What the platform's operator needs beside the companies themselves.

/* Tries at the master password since `desde`, over all callers: whoever guesses can change his address. */
create table private.console_tentativas (
  id boolean primary key default true check (id),
  tentativas integer not null,
  desde timestamptz not null default now()
);

/* Opens one company to the operator who carries it, for as long as his console was open to him. */
create table private.passes_empresa (
  hash text primary key,
  tenant_id uuid not null references tenants on delete cascade,
  valido_ate timestamptz not null
);
grant select, insert, update, delete on private.console_tentativas, private.passes_empresa to service_role;
