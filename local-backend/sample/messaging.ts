import { sampleInstances } from '../functions/whatsapp-gateway';
import type { Database } from '../server/database';
import { insertRows, type Writer } from './insertRows';

const TEMPLATES = [
  [
    'Apresentação',
    'boas_vindas',
    'Olá, {{contato.nome}}! Aqui é da {{empresa.nome}}. Posso apresentar as novidades do mês?',
  ],
  [
    'Sentimos sua falta',
    'recuperacao',
    'Olá, {{contato.nome}}! Faz um tempo que a {{contato.empresa}} não compra com a gente. Preparei uma condição especial.',
  ],
  [
    'Promoção da semana',
    'promocao',
    'Bom dia, {{contato.nome}}! Nesta semana a linha de bebidas está com 8% de desconto.',
  ],
] as const;

const REASONS = [
  [84, 'Sem compra há 45 dias, antes comprava toda semana'],
  [61, 'Queda de 30% no faturamento do trimestre'],
  [47, 'Mix reduzido: só compra mercearia'],
] as const;

/** Each company's line to WhatsApp, its message templates, and customers worth a call. */
export async function addMessaging(db: Writer) {
  const { rows: companies } = await db.query<{ id: string; slug: string }>(
    'select id, slug from crm_companies order by name',
  );
  for (const { id: company_id, slug } of companies) {
    await insertRows(db, 'crm_evolution_instances', [
      {
        company_id,
        instance_name: slug,
        api_url: 'http://127.0.0.1/functions/v1/whatsapp-gateway',
        api_key: sampleInstances[slug]!,
        is_connected: true,
      },
    ]);
    await insertRows(
      db,
      'crm_campaign_templates',
      TEMPLATES.map(([name, category, content]) => ({ company_id, name, category, content })),
    );
    const { rows: accounts } = await db.query<{ cliente_id: string }>(
      `select a.cliente_id from crm_conversations t join crm_contacts c on c.id = t.contact_id
         join crm_accounts a on a.id = c.account_id
       where t.company_id = $1 and a.cliente_id is not null order by t.last_message_at desc limit 3`,
      [company_id],
    );
    await insertRows(
      db,
      'crm_leads',
      accounts.flatMap(({ cliente_id }, index) =>
        REASONS.slice(index).map(([score, motivo]) => ({ company_id, cliente_id, score, motivo })),
      ),
    );
  }
}

/** The local gateway answers where the backend does, which may be another port at each start. */
export const moveGateway = (db: Database, url: string) =>
  db.query(
    `update crm_evolution_instances
     set api_url = regexp_replace(api_url, '^http://127\\.0\\.0\\.1(:\\d+)?(?=/functions/v1/whatsapp-gateway$)', $1)`,
    [url],
  );
