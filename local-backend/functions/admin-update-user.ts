import { companyLogin, forCompanyAdmins, requiredText } from './shared/companyAdmins';

/** Of name and address the one that is missing stays: a colleague may just have changed it. */
export default forCompanyAdmins(async (call) => {
  const email = 'email' in call.body ? requiredText(call.body, 'email', 'Email é obrigatório') : undefined;
  const isNamed = 'nome' in call.body || email === undefined;
  const nome = isNamed ? requiredText(call.body, 'nome', 'Nome é obrigatório').trim() : undefined;
  const { id } = await companyLogin(call);
  await call.logins.change(id, { email, ...(isNamed && { metadata: { nome } }) });
  if (isNamed) await call.asService('update profiles set nome = $2 where id = $1', [id, nome]);
  return { success: true };
});
