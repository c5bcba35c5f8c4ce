import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { startCampaign } from './shared/deliverCampaign';

/** Begins to deliver a campaign; called again, it leaves one that has begun alone. */
const sendCampaign: EdgeFunction = async (request, context) => {
  const { campaign_send_id } = await bodyOf(request);
  const [seen] = await context.asCaller<{ id: string; company_id: string }>(
    'select id, company_id from crm_campaign_sends where id::text = $1',
    [campaign_send_id],
  );
  if (!seen) return Response.json({ error: 'Campanha não encontrada' }, { status: 404 });
  const [gateway] = await context.asService('select id from crm_evolution_instances where company_id = $1', [
    seen.company_id,
  ]);
  // The talks would keep the messages, but nobody would get them.
  if (!gateway) {
    return Response.json({ error: 'O WhatsApp da empresa ainda não está configurado.' }, { status: 409 });
  }
  await startCampaign(context, seen.id);
  return Response.json({ success: true });
};
export default sendCampaign;
