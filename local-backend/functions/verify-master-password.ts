import { bodyOf } from './shared/bodyOf';
import { answerRefusals, Refusal } from './shared/companyAdmins';
import { areEqual, masterPassword, openConsole } from './shared/platformConsole';

/** Within a quarter of an hour. */
const TRIES_OF_ONE = 6;
/** Who guesses may change his address. */
const TRIES_OF_STRANGERS = 24;

/** Opens the platform's console for a working day. */
export default answerRefusals(async (request, context) => {
  const { password } = await bodyOf(request);
  const right = masterPassword();
  const address = context.callerAddress ?? '';
  // The try counts before the password is looked at: many at once are no way around the limit.
  const [made] = await context.asService<{ own: number; is_known: boolean }>(
    `with over as (
       delete from private.console_tentativas
       where endereco <> $1 and desde < now() - interval '15 minutes'
         and (aberto_em is null or aberto_em < now() - interval '90 days'))
     insert into private.console_tentativas as t (endereco, tentativas) values ($1, 1)
     on conflict (endereco) do update set
       tentativas = case when t.desde < now() - interval '15 minutes' then 1 else t.tentativas + 1 end,
       desde = case when t.desde < now() - interval '15 minutes' then now() else t.desde end
     returning tentativas as own, aberto_em is not null as is_known`,
    [address],
  );
  const [all] = await context.asService<{ of_strangers: number }>(
    `select coalesce(sum(least(tentativas, $1)), 0)::int as of_strangers from private.console_tentativas
     where aberto_em is null and desde >= now() - interval '15 minutes'`,
    [TRIES_OF_ONE],
  );
  if (!made || !all || made.own > TRIES_OF_ONE || (!made.is_known && all.of_strangers > TRIES_OF_STRANGERS)) {
    throw new Refusal(429, 'Muitas tentativas. Aguarde 15 minutos e tente novamente.');
  }
  if (typeof password !== 'string' || !areEqual(password, right)) return { valid: false };
  await context.asService(
    'update private.console_tentativas set tentativas = 0, aberto_em = now() where endereco = $1',
    [address],
  );
  return { valid: true, ...openConsole(context) };
});
