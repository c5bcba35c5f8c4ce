/*
 * Gives each CRM company the same two e-mail templates and up to four past e-mails to its
 * contacts. The placeholders of a template are read out of its subject and body by usedVariables,
 * so the stored list follows the text. The e-mails carry their own text and point at no template.
 */
import { usedVariables } from '../../src/crm/mail/rules/emailText';
import { insertRows, type Writer } from './insertRows';

const TEMPLATES = [
  [
    'Retomada de contato',
    'followup',
    '{{contato.nome}}, vamos repor o estoque?',
    '<p>Olá, {{contato.nome}}!</p><p>Notei que a <strong>{{empresa.nome}}</strong> não compra há algum tempo. Posso preparar uma sugestão de pedido?</p>',
  ],
  [
    'Boas-vindas',
    'boas_vindas',
    'Bem-vinda, {{empresa.nome}}',
    'Olá, {{contato.nome}}!\nObrigado por começar a comprar com a gente. Conte comigo para o que precisar.',
  ],
] as const;

/** Texts to write e-mails from, and the first ones that left. */
export async function addCrmEmails(db: Writer) {
  const { rows: companies } = await db.query<{ id: string }>('select id from crm_companies order by name');
  for (const { id: company_id } of companies) {
    await insertRows(
      db,
      'crm_email_templates',
      TEMPLATES.map(([name, category, subject, body_html]) => ({
        company_id,
        name,
        category,
        subject,
        body_html,
        available_variables: usedVariables(subject, body_html),
      })),
    );
    // Contacts with an address are numbered from 1 by name, id breaking ties, and n picks both
    // status and age: the second gets 'sent' and a date four days back. Fewer such contacts simply
    // give fewer rows.
    await db.query(
      `insert into crm_emails (company_id, to_email, subject, body_html, status, contact_id, account_id, created_at)
       select company_id, email, 'Tabela de preços do mês', '<p>Segue a tabela do mês.</p>',
         (array['opened', 'sent', 'clicked', 'failed'])[n], id, account_id, now() - make_interval(days => n::integer * 2)
       from (select *, row_number() over (order by name, id) as n from crm_contacts
         where company_id = $1 and email is not null) people
       where n <= 4`,
      [company_id],
    );
  }
}
