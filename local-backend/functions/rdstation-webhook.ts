/*
 * Takes leads that a marketing service posts to a company's webhook. The handler finds the active
 * webhook by the id in the address, compares the token, and brings the body into one list of
 * leads. These go one after the other to a database procedure that reports the deal and whether
 * the lead was a duplicate. Each lead leaves a log row, and its failure doesn't stop the next
 * ones.
 */
import { createHash, timingSafeEqual } from 'node:crypto';
import type { EdgeFunction } from '../server/functionRoutes';

/** The marketing service has no key of the project; its address carries the integration's token. */
export const isOpen = true;

type Posted = { [field: string]: unknown };

/**
 * timingSafeEqual throws when the lengths differ; digests have 32 bytes each, whatever the length
 * of the token.
 */
const digest = (text: string) => createHash('sha256').update(text).digest();
/**
 * Takes the first value that is a number or a text with more than blanks, so an empty mobile_phone
 * gives way to personal_phone. The result has at most 500 characters, or is null.
 */
const textOf = (...values: unknown[]) => {
  const found = values.find(
    (value) => (typeof value === 'string' && value.trim()) || typeof value === 'number',
  );
  // The database keeps no zero signs: one would cost the leads after it as well.
  return found === undefined ? null : String(found).replaceAll('\0', '').trim().slice(0, 500) || null;
};

/** Takes leads as they are posted, in a list or one by one. */
const receiveLeads: EdgeFunction = async (request, { asService }) => {
  const { searchParams } = new URL(request.url);
  const [hook] = await asService<{ id: string; company_id: string; secret_token: string }>(
    'select id, company_id, secret_token from crm_rdstation_webhooks where id::text = $1 and ativo',
    [searchParams.get('id')],
  );
  if (!hook || !timingSafeEqual(digest(searchParams.get('token') ?? ''), digest(hook.secret_token)))
    return Response.json({ error: 'Endereço inválido' }, { status: 401 });
  // A body that isn't JSON becomes null, is filtered out of the list below and ends in the 400
  // reply.
  const body = await request.json().catch(() => null);
  const leads: Posted[] = (Array.isArray(body?.leads) ? body.leads : [body?.contact ?? body]).filter(
    (lead: unknown) => typeof lead === 'object' && lead !== null,
  );
  if (leads.length === 0) return Response.json({ error: 'Nenhum lead recebido' }, { status: 400 });

  for (const lead of leads) {
    const name = textOf(lead.name);
    const email = textOf(lead.email);
    const phone = textOf(lead.mobile_phone, lead.personal_phone);
    let taken: { deal: string; dedup: boolean } | undefined;
    let error: string | null = null;
    try {
      if (!email && !phone) throw new Error('O lead não tem e-mail nem telefone');
      [taken] = await asService<{ deal: string; dedup: boolean }>(
        'select * from private.take_posted_lead($1, $2, $3, $4, $5)',
        [hook.id, name, email, phone, textOf(lead.company, lead.company_name)],
      );
    } catch (failure) {
      error = failure instanceof Error ? failure.message : String(failure);
    }
    // Counters and log row are written in one statement, so neither is kept without the other. A
    // new lead adds 1 to received and created, a duplicate 1 to received and duplicates, a failed
    // one 1 to received alone.
    await asService(
      `with counted as (
         update crm_rdstation_webhooks set total_recebidos = total_recebidos + 1, last_received_at = now(),
           total_criados = total_criados + ($3 = 'success' and not $4)::integer,
           total_duplicados = total_duplicados + $4::integer
         where id = $1)
       insert into crm_rdstation_webhook_logs
         (webhook_id, company_id, status, dedup, rd_lead_name, rd_lead_email, rd_lead_id, error, opportunity_id)
       values ($1, $2, $3::text, $4::boolean, $5, $6, $7, $8, $9)`,
      [
        hook.id,
        hook.company_id,
        error ? 'error' : 'success',
        taken?.dedup ?? false,
        name,
        email,
        textOf(lead.id, lead.uuid),
        error,
        taken?.deal ?? null,
      ],
    );
  }
  // Failed leads are counted here too; their errors are found in the log rows.
  return Response.json({ received: leads.length });
};
export default receiveLeads;
