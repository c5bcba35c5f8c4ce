import { answerRefusals, bodyOf, Refusal } from './shared/companyAdmins';
import { areEqual, masterPassword, openConsole } from './shared/platformConsole';

const TRIES = 20;

/** Opens the platform's console for a working day. */
export default answerRefusals(async (request, context) => {
  const { password } = await bodyOf(request);
  const right = masterPassword();
  // The try counts before the password is looked at: many at once are no way around the limit.
  const [made] = await context.asService<{ tentativas: number }>(
    `insert into private.console_tentativas as t (tentativas) values (1)
     on conflict (id) do update set
       tentativas = case when t.desde < now() - interval '15 minutes' then 1 else t.tentativas + 1 end,
       desde = case when t.desde < now() - interval '15 minutes' then now() else t.desde end
     returning tentativas`,
  );
  if (made!.tentativas > TRIES) {
    throw new Refusal(429, 'Muitas tentativas. Aguarde 15 minutos e tente novamente.');
  }
  if (typeof password !== 'string' || !areEqual(password, right)) return { valid: false };
  await context.asService('delete from private.console_tentativas');
  return { valid: true, ...openConsole(context) };
});
