/*
 * Sends one e-mail for a CRM company and records it in crm_emails. The company and linked records
 * are looked up with the caller's rights, while settings and the e-mail's row are handled with the
 * service's. The row is claimed as pending before the mail goes out, kept fresh by a timer while
 * the mail server works, and closed as sent or failed. That claim is what keeps two tries with one
 * message_id from sending twice.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';

type Attachment = { filename: string; content: string };
type Body = {
  company_id?: string;
  to_email?: string;
  subject?: string;
  body_html?: string;
  contact_id?: string;
  account_id?: string;
  opportunity_id?: string;
  lead_id?: string;
  /** The same for each try of one e-mail: it is sent once. */
  message_id?: string;
  /** Files in base64. */
  attachments?: Attachment[];
};
type Sender = {
  from_email: string;
  from_name: string;
  reply_to: string | null;
  signature_html: string | null;
};

/** A mail server may take minutes; a try that has missed three of these is taken as broken off. */
const SIGN_OF_LIFE_S = 10;

/**
 * Refusals go out with HTTP status 200, so a caller must look at success and not at the status
 * code.
 */
const refuse = (error: string) => Response.json({ success: false, error });

/** For readers who see no HTML. */
const plainText = (html: string) =>
  html
    .replace(/<(br|\/p|\/div|\/li|\/h\d)\b[^>]*>/gi, '\n')
    .replace(/<[^>]+>/g, '')
    .replace(/&nbsp;/g, ' ')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&#0?39;/g, "'")
    .replace(/&amp;/g, '&')
    .trim();

/** Sends an e-mail in the name of a CRM company and keeps it there, whether it left or not. */
const sendCrmEmail: EdgeFunction = async (request, context) => {
  const body: Body = await bodyOf(request);
  const { to_email = '', subject = '', body_html = '', attachments = [] } = body;
  const [company] = await context.asCaller<{ id: string; name: string }>(
    'select id, name from crm_companies where id::text = $1',
    [body.company_id],
  );
  if (!company) return refuse('Empresa não encontrada');
  // Spaces, commas, semicolons and angle brackets are barred, so the field holds one bare address
  // and not a list or a name with an address.
  if (!/^[^\s@,;<>]+@[^\s@,;<>]+\.[^\s@,;<>]+$/.test(to_email)) return refuse('E-mail inválido');
  if (!subject.trim() || !body_html.trim()) return refuse('Preencha o assunto e a mensagem');

  const [sender] = await context.asService<Sender>('select * from crm_email_settings where company_id = $1', [
    company.id,
  ]);
  const html = [body_html, sender?.signature_html].filter(Boolean).join('<br><br>');
  // With the caller's rights: nothing of another company is named.
  const [row] = await context.asCaller<{
    contact: string | null;
    account: string | null;
    deal: string | null;
    lead: string | null;
  }>(
    `select (select id from crm_contacts where id::text = $2 and company_id::text = $1) as contact,
       (select id from crm_accounts where id::text = $3 and company_id::text = $1) as account,
       (select id from crm_opportunities where id::text = $4 and company_id::text = $1) as deal,
       (select id from crm_leads where id::text = $5 and company_id::text = $1) as lead`,
    [
      company.id,
      body.contact_id ?? null,
      body.account_id ?? null,
      body.opportunity_id ?? null,
      body.lead_id ?? null,
    ],
  );
  // Without a usable message_id each call gets a fresh id, so repeated calls are separate e-mails.
  const id = /^[0-9a-f-]{36}$/i.test(body.message_id ?? '') ? body.message_id! : crypto.randomUUID();
  // Claims the e-mail in one statement, so of two simultaneous tries only one gets a row back. An
  // existing row is taken over only within the same company, and only if it failed or is pending
  // without a sign of life for 40 seconds. A retry replaces address, subject and body but keeps
  // the first try's links and sender.
  const [begun] = await context.asService(
    `insert into crm_emails
       (id, company_id, to_email, subject, body_html, contact_id, account_id, opportunity_id, lead_id, sent_by)
     values ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10)
     on conflict (id) do update set status = 'pending', working_since = now(), to_email = $3, subject = $4, body_html = $5
       where crm_emails.company_id = $2 and (crm_emails.status = 'failed'
         or crm_emails.status = 'pending' and crm_emails.working_since < now() - interval '${4 * SIGN_OF_LIFE_S} seconds')
     returning id`,
    [
      id,
      company.id,
      to_email,
      subject,
      html,
      row?.contact,
      row?.account,
      row?.deal,
      row?.lead,
      context.claims.sub ?? null,
    ],
  );
  if (!begun) {
    const [earlier] = await context.asService<{ status: string }>(
      'select status from crm_emails where id = $1 and company_id = $2',
      [id, company.id],
    );
    // This id was already dealt with, so the repeat is told of success and nothing is sent again.
    if (earlier && earlier.status !== 'pending') return Response.json({ success: true });
    return refuse('Este e-mail ainda está sendo enviado.');
  }
  let failure: string | null = null;
  // Renews working_since every 10 seconds, or a slow but living try would look broken off after 40
  // and a second one could take the row over.
  const signsOfLife = setInterval(
    () =>
      context.inBackground(
        context.asService('update crm_emails set working_since = now() where id = $1', [id]),
      ),
    SIGN_OF_LIFE_S * 1000,
  );
  try {
    await context.sendEmail({
      to: to_email,
      subject,
      text: plainText(html),
      html,
      ...(sender && {
        from: { name: sender.from_name, address: sender.from_email },
        replyTo: sender.reply_to ?? undefined,
      }),
      attachments: attachments.map(({ filename, content }) => ({ filename, content, encoding: 'base64' })),
    });
  } catch (error) {
    // Kept instead of thrown, so that the timer is stopped and the row marked failed, which lets
    // the same message_id be tried again.
    failure = error instanceof Error ? error.message : String(error);
  }
  clearInterval(signsOfLife);
  await context.asService('update crm_emails set status = $2 where id = $1', [
    id,
    failure === null ? 'sent' : 'failed',
  ]);
  return failure === null ? Response.json({ success: true }) : refuse(failure);
};
export default sendCrmEmail;
