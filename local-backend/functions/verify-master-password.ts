/*
 * Checks the typed password against the platform's master password and, when they match, returns
 * valid: true with what openConsole yields. Every request is entered in private.console_tentativas
 * under the caller's address before the password is compared, so a flood of parallel guesses is
 * counted too. Two limits apply to that table: one for each address and one for all addresses that
 * have not opened the console.
 */
import { bodyOf } from './shared/bodyOf';
import { answerRefusals, Refusal } from './shared/companyAdmins';
import { countTry } from './shared/countTry';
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
  // Clears other addresses' rows once their window is over; rows that opened the console stay for
  // 90 days, because they mark an address as known.
  await context.asService(
    `delete from private.console_tentativas
     where endereco <> $1 and desde < now() - interval '15 minutes'
       and (aberto_em is null or aberto_em < now() - interval '90 days')`,
    [address],
  );
  const own = await countTry(context.asService, 'console_tentativas', address);
  // Each address adds at most 6 to the strangers' sum, so one busy address cannot use up all 24
  // alone.
  const [all] = await context.asService<{ of_strangers: number; is_known: boolean }>(
    `select coalesce(sum(least(tentativas, $1)) filter (
         where aberto_em is null and desde >= now() - interval '15 minutes'), 0)::int as of_strangers,
       coalesce(bool_or(endereco = $2 and aberto_em is not null), false) as is_known
     from private.console_tentativas`,
    [TRIES_OF_ONE, address],
  );
  // The sixth try of an address still passes and the seventh is refused. A known address skips
  // only the strangers' limit.
  if (!all || own > TRIES_OF_ONE || (!all.is_known && all.of_strangers > TRIES_OF_STRANGERS)) {
    throw new Refusal(429, 'Muitas tentativas. Aguarde 15 minutos e tente novamente.');
  }
  if (typeof password !== 'string' || !areEqual(password, right)) return { valid: false };
  await context.asService(
    'update private.console_tentativas set tentativas = 0, aberto_em = now() where endereco = $1',
    [address],
  );
  return { valid: true, ...openConsole(context) };
});
