import type { FunctionContext } from '../../server/functionRoutes';

type Email = { to: string; subject: string; text: string };

/** Sends a message and keeps it, in this order: what could not be sent is not listed as sent. */
export async function sendEmail(context: FunctionContext, { to, subject, text }: Email): Promise<void> {
  await context.sendEmail({ to, subject, text });
  await context.asService('insert into private.emails_enviados (para, assunto, texto) values ($1, $2, $3)', [
    to,
    subject,
    text,
  ]);
}
