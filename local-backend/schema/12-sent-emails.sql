/* No e-mail leaves this machine: what the functions send can be read here, and in the backend's terminal. */
create table private.emails_enviados (
  id uuid primary key default gen_random_uuid(),
  para text not null,
  assunto text not null,
  texto text not null,
  enviado_em timestamptz not null default now()
);
grant select, insert on private.emails_enviados to service_role;
