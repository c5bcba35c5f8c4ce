import { companyLogin, forCompanyAdmins, requiredText } from './shared/companyAdmins';

export default forCompanyAdmins(async (call) => {
  const nome = requiredText(call.body, 'nome', 'Nome é obrigatório').trim();
  const email = requiredText(call.body, 'email', 'Email é obrigatório');
  const { id } = await companyLogin(call);
  await call.logins.change(id, { email, metadata: { nome } });
  await call.asService('update profiles set nome = $2 where id = $1', [id, nome]);
  return { success: true };
});
