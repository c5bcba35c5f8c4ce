import {
  contactRecipient,
  leadRecipient,
  type Recipient,
} from '../../../src/crm/leads/campaigns/rules/campaign';
import {
  fillTemplateVariables,
  unfilledPlaceholders,
} from '../../../src/crm/messaging/words/rules/templateVariables';
import type { FunctionContext } from '../../server/functionRoutes';
import { hasGateway, NO_GATEWAY, sendWhatsApp, talkWith } from './whatsApp';

type Service = Pick<FunctionContext, 'asService' | 'publicUrl'>;
type Background = Service & Pick<FunctionContext, 'inBackground'>;
type Send = {
  id: string;
  company_id: string;
  company: string;
  content: string;
  target_type: string;
  target_ids: string[];
};

/** Faster, and the telephone's owner takes the company for a machine. */
const PAUSE_MS = 300;

/** In the order in which they were chosen; leads that became deals since are still known. */
async function recipientsOf({ asService }: Service, send: Send): Promise<Recipient[]> {
  const { company_id, company, target_ids } = send;
  const rows =
    send.target_type === 'contacts'
      ? (
          await asService<Parameters<typeof contactRecipient>[0]>(
            'select * from crm_contacts where company_id = $1 and id = any ($2)',
            [company_id, target_ids],
          )
        ).map((contact) => contactRecipient(contact, company))
      : (
          await asService<Parameters<typeof leadRecipient>[0]>(
            `select l.id, l.motivo, l.valor_sugerido::float8 as valor_sugerido, to_jsonb(c) as cliente
             from (select id, company_id, cliente_id, motivo, valor_sugerido from crm_leads
               union all select id, company_id, cliente_id, motivo, valor_sugerido from private.leads_convertidos) l
             join clientes c on c.id = l.cliente_id
             where l.company_id = $1 and l.id = any ($2)`,
            [company_id, target_ids],
          )
        ).map((lead) => leadRecipient(lead, company));
  const found = new Map(rows.map((recipient) => [recipient.id, recipient]));
  return target_ids.flatMap((id) => found.get(id) ?? []);
}

/** Sends to one after the other, and keeps count where everybody sees it. */
async function deliverCampaign(context: Service, send: Send): Promise<void> {
  const { asService } = context;
  const recipients = await recipientsOf(context, send);
  const reached = new Set<string>();
  let sent = 0;
  let failed = send.target_ids.length - recipients.length;
  for (const { id, name, phone, values } of recipients) {
    try {
      const text = fillTemplateVariables(send.content, values);
      if (!phone) throw new Error('sem telefone');
      if (unfilledPlaceholders(text).length > 0) throw new Error('faltam dados para a mensagem');
      const talk = await talkWith(context, send.company_id, phone, name);
      // Two leads of one customer, or two people with one telephone: he reads it once.
      if (!reached.has(talk)) {
        const [message] = await asService<{ id: string }>('select md5($1 || $2)::uuid as id', [
          send.id,
          talk,
        ]);
        const [earlier] = await asService<{ status: string }>(
          'select status from private.whatsapp_envios where id = $1',
          [message!.id],
        );
        // Interrupted, it may have arrived: better left out than read twice.
        if (earlier && ['sending', 'unclear'].includes(earlier.status)) throw new Error('sem confirmação');
        if (earlier?.status !== 'sent') {
          if (!(await hasGateway(context, send.company_id))) throw new Error(NO_GATEWAY);
          await sendWhatsApp(context, { conversationId: talk, id: message!.id, text });
          await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
        }
        reached.add(talk);
      }
      sent += 1;
    } catch (error) {
      failed += 1;
      console.error(`[send-campaign] ${id}:`, error instanceof Error ? error.message : error);
    }
    await asService(
      'update crm_campaign_sends set sent_count = $2, error_count = $3, working_since = now() where id = $1',
      [send.id, sent, failed],
    );
  }
  await asService('update crm_campaign_sends set status = $2, error_count = $3 where id = $1', [
    send.id,
    sent > 0 ? 'completed' : 'failed',
    failed,
  ]);
}

const begin = (condition: string) => `
  update crm_campaign_sends s set status = 'sending', working_since = now()
  from crm_campaign_templates t, crm_companies c
  where ${condition} and t.id = s.template_id and t.company_id = s.company_id and c.id = s.company_id
  returning s.id, s.company_id, c.name as company, t.content, s.target_type, s.target_ids`;

/** Called again, it leaves a campaign that has begun alone. */
export async function startCampaign(context: Background, id: string): Promise<void> {
  const [send] = await context.asService<Send>(begin("s.id = $1 and s.status = 'pending'"), [id]);
  if (send) context.inBackground(deliverCampaign(context, send));
}

/** Goes on with what a stop of the server has interrupted; no single message takes as long as this waits. */
export async function resumeCampaigns(context: Background): Promise<void> {
  const isLeft = "s.status = 'sending' and s.working_since < now() - interval '2 minutes'";
  for (const send of await context.asService<Send>(begin(isLeft))) {
    context.inBackground(deliverCampaign(context, send));
  }
  // Without its template there is nothing left to send.
  await context.asService(
    `update crm_campaign_sends s set status = 'failed' where ${isLeft} and s.template_id is null`,
  );
}
