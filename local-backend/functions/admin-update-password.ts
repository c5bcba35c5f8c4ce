/*
 * Replaces the password of a login, once companyLogin has settled which login the call means.
 */
import { companyLogin, forCompanyAdmins, requiredText } from './shared/companyAdmins';

export default forCompanyAdmins(async (call) => {
  const password = requiredText(call.body, 'newPassword', 'Informe a nova senha');
  const { id } = await companyLogin(call);
  await call.logins.change(id, { password });
  return { success: true };
});
