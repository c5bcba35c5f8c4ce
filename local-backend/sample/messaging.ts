/*
 * Gives each CRM company a connected WhatsApp line and the same four templates. The companies are
 * read from the database, so they must be stored first. The line's address starts without a port;
 * moveGateway later swaps the host for the real one and keeps the path, touching only addresses
 * that end in the local gateway's path.
 */
import { sampleInstances } from '../functions/whatsapp-gateway';
import type { Database } from '../server/database';
import { insertRows, type Writer } from './insertRows';

/**
 * Name, category and text, in the order in which the loop below unpacks them.
 */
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
  [
    'Reposição de estoque',
    'followup',
    'Olá, {{lead.cliente_fantasia}}! Separei uma sugestão de pedido de {{lead.valor_sugerido}} para repor o seu estoque em {{lead.cliente_cidade}}. Posso enviar?',
  ],
] as const;

/** Each company's line to WhatsApp, and its message templates. */
export async function addMessaging(db: Writer) {
  const { rows: companies } = await db.query<{ id: string; slug: string }>(
    'select id, slug from crm_companies order by name',
  );
  // The slug names the line and picks its key, so each company's slug needs an entry in
  // sampleInstances.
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
    // The variables are read from the text itself, so the two can't drift apart: the first
    // template yields contato.nome and empresa.nome.
    await insertRows(
      db,
      'crm_campaign_templates',
      TEMPLATES.map(([name, category, content]) => ({
        company_id,
        name,
        category,
        content,
        available_variables: [...content.matchAll(/{{(.*?)}}/g)].map(([, key]) => key!),
      })),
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
