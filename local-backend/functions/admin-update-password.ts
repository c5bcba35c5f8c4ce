import { changeLogin } from '../server/logins';
import { companyLogin, forCompanyAdmins, requiredText } from './shared/companyAdmins';

export default forCompanyAdmins(async (call) => {
  const password = requiredText(call.body, 'newPassword', 'Informe a nova senha');
  const { id } = await companyLogin(call);
  await changeLogin(call.db, id, { password });
  return { success: true };
});
