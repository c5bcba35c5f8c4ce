/*
 * Lets a company's admin tell a user by e-mail that the sign-up was approved; a login without an
 * address is refused with 400 before anything is sent.
 */
import { companyLogin, forCompanyAdmins, Refusal } from './shared/companyAdmins';
import { sendEmail } from './shared/sendEmail';

export default forCompanyAdmins(async (call) => {
  const { nome, email } = await companyLogin(call);
  if (!email) throw new Refusal(400, 'Este usuário não tem email');
  await sendEmail(call, {
    to: email,
    subject: 'Seu acesso foi aprovado',
    text: `Olá${nome ? `, ${nome}` : ''}!\n\nSeu cadastro foi aprovado. Entre com o email e a senha que você escolheu.`,
  });
  return { success: true };
});
