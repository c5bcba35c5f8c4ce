/*
 * Starts a campaign's delivery once two checks pass: the caller can see the campaign, and its
 * company has a gateway.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { startCampaign } from './shared/deliverCampaign';
import { hasGateway, NO_GATEWAY } from './shared/whatsApp';

/** Begins to deliver a campaign; called again, it leaves one that has begun alone. */
const sendCampaign: EdgeFunction = async (request, context) => {
  const { campaign_send_id } = await bodyOf(request);
  // Read with the caller's rights, so a campaign they may not see is answered like one that does
  // not exist. What follows uses the id and company of this row, not the request body.
  const [seen] = await context.asCaller<{ id: string; company_id: string }>(
    'select id, company_id from crm_campaign_sends where id::text = $1',
    [campaign_send_id],
  );
  if (!seen) return Response.json({ error: 'Campanha não encontrada' }, { status: 404 });
  if (!(await hasGateway(context, seen.company_id)))
    return Response.json({ error: NO_GATEWAY }, { status: 409 });
  await startCampaign(context, seen.id);
  return Response.json({ success: true });
};
export default sendCampaign;
