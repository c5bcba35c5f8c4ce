import { createLogin } from '../server/logins';
import { forCompanyAdmins, requiredText } from './shared/companyAdmins';

/** Whom an administrator registers needs nobody's approval. */
export default forCompanyAdmins(async ({ db, tenantId, body }) => {
  const nome = requiredText(body, 'nome', 'Informe o nome').trim();
  const email = requiredText(body, 'email', 'Informe o email');
  const password = requiredText(body, 'password', 'Informe a senha');
  return db.transaction(async (tx) => {
    const login = await createLogin(tx, { email, password, metadata: { nome } });
    await tx.query('update profiles set aprovado = true where id = $1', [login.id]);
    await tx.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [tenantId, login.id]);
    return { user: { id: login.id, email: login.email } };
  });
});
