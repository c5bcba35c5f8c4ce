import { companyLogin, forCompanyAdmins, Refusal, requiredText } from './shared/companyAdmins';

/** Of name and address the one that is missing stays: a colleague may just have changed it. */
export default forCompanyAdmins(async (call) => {
  const email = 'email' in call.body ? requiredText(call.body, 'email', 'Email é obrigatório') : undefined;
  const isNamed = 'nome' in call.body || email === undefined;
  const nome = isNamed ? requiredText(call.body, 'nome', 'Nome é obrigatório').trim() : undefined;
  const { id } = await companyLogin(call);
  // A hosted sign-in service fails on a taken address without saying why.
  const [taken] = await call.asService(
    'select id from profiles where lower(email) = lower(trim($1)) and id <> $2',
    [email, id],
  );
  if (taken) throw new Refusal(400, 'Já existe um usuário com este email');
  await call.logins.change(id, { email, ...(isNamed && { metadata: { nome } }) });
  if (isNamed) await call.asService('update profiles set nome = $2 where id = $1', [id, nome]);
  return { success: true };
});
