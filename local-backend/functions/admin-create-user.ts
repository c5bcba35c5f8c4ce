import { forCompanyAdmins, requiredText } from './shared/companyAdmins';

/** Whom an administrator registers needs nobody's approval. */
export default forCompanyAdmins(async ({ logins, asService, tenantId, body }) => {
  const nome = requiredText(body, 'nome', 'Informe o nome').trim();
  const email = requiredText(body, 'email', 'Informe o email');
  const password = requiredText(body, 'password', 'Informe a senha');
  const login = await logins.create({ email, password, metadata: { nome } });
  try {
    await asService(
      `with approved as (update profiles set aprovado = true where id = $2)
       insert into tenant_members (tenant_id, user_id) values ($1, $2)`,
      [tenantId, login.id],
    );
  } catch (error) {
    // A login of no company would keep the address from being registered again.
    await logins.remove(login.id);
    throw error;
  }
  return { user: { id: login.id, email: login.email } };
});
