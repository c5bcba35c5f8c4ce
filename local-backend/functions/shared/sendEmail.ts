import type { FunctionContext } from '../../server/functionRoutes';

type Email = { to: string; subject: string; text: string };

/** Stands in for the mail service: keeps the message and shows it in the terminal. */
export async function sendEmail({ asService }: FunctionContext, { to, subject, text }: Email): Promise<void> {
  await asService('insert into private.emails_enviados (para, assunto, texto) values ($1, $2, $3)', [
    to,
    subject,
    text,
  ]);
  console.info(`[e-mail] ${to} | ${subject}\n${text}`);
}
