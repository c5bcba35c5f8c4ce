import type { FunctionContext } from '../../server/functionRoutes';
import { askOutside, isDelivery, LineFailure, OutsideFailure } from './askOutside';
import { bodyOf } from './bodyOf';

/** Told to the caller as it stands. */
export class SendRefused extends Error {}

type Service = Pick<FunctionContext, 'asService' | 'publicUrl'>;
type Gateway = { id: string; api_url: string; api_key: string; instance_name: string; is_connected: boolean };
type Media = {
  type: 'image' | 'document' | 'audio' | 'video';
  url: string;
  fileName?: string;
  caption?: string;
};
export type Outgoing = {
  conversationId: string;
  /** The same for each try of one message: it is sent once. */
  id: string;
  text?: string;
  media?: Media;
};

const ANSWER_LIMIT_MS = 20_000;
const LONGEST_REPEAT_WAIT_MS = 25_000;

/** What a talk shows where a file has no words of its own. */
export const mediaNames = {
  image: '[Imagem]',
  document: '[Documento]',
  audio: '[Áudio]',
  video: '[Vídeo]',
  sticker: '[Sticker]',
};

/** The gateway may have taken a message although it never said so. */
class NoAnswer extends SendRefused {}

/** The operator names the gateways of his own network with their ports: nothing else on those machines is opened. */
const isOperatorsGateway = ({ origin }: URL) =>
  (process.env.INTERNAL_GATEWAYS ?? '').split(/[,\s]+/).some((named) => URL.parse(named)?.origin === origin);

async function ask({ publicUrl }: Service, gateway: Gateway, path: string, body?: object) {
  const { api_url, api_key, instance_name } = gateway;
  const request = {
    url: `${api_url.replace(/\/+$/, '')}/${path}/${encodeURIComponent(instance_name)}`,
    method: body ? 'POST' : 'GET',
    headers: { apikey: api_key, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
  };
  const limits = { isOpened: isOperatorsGateway, signal: AbortSignal.timeout(ANSWER_LIMIT_MS) };
  const answer = await askOutside(request, publicUrl, limits).catch((error) => {
    if (error instanceof OutsideFailure && !(error instanceof LineFailure))
      throw new SendRefused(`Confira o endereço do WhatsApp nas configurações. ${error.message}`);
    throw new NoAnswer(
      'O WhatsApp não respondeu. Veja na conversa se a mensagem chegou antes de enviar de novo.',
    );
  });
  const found = await new Response(answer.text).json().catch(() => null);
  if (isDelivery(answer) && !found?.error) return found;
  if (answer.status < 300 && !found)
    throw new SendRefused('Confira o endereço do WhatsApp nas configurações. Ele leva a uma página da web.');
  const unexplained = answer.status < 300 ? 'motivo não informado' : `HTTP ${answer.status}`;
  const reason = found?.response?.message ?? found?.message ?? found?.error ?? unexplained;
  throw new SendRefused(`O WhatsApp recusou a mensagem: ${[reason].flat().join(', ')}`);
}

/** Content of a file that somebody sent to the company. */
export const fetchReceivedFile = (
  context: Service,
  gateway: Gateway,
  messageId: string,
): Promise<{ base64: string }> =>
  ask(context, gateway, 'chat/getBase64FromMediaMessage', { message: { key: { id: messageId } } });

async function deliver(
  context: Service,
  gateway: Gateway,
  number: string,
  { text, media }: Outgoing,
): Promise<string | null> {
  const sent = !media
    ? await ask(context, gateway, 'message/sendText', { number, text })
    : media.type === 'audio'
      ? await ask(context, gateway, 'message/sendWhatsAppAudio', { number, audio: media.url })
      : await ask(context, gateway, 'message/sendMedia', {
          number,
          mediatype: media.type,
          media: media.url,
          caption: media.caption || undefined,
          fileName: media.fileName,
        });
  return sent?.key?.id ?? null;
}

/** Refusals say little; the state tells whether the telephone has left. */
async function explainRefusal(
  context: Service,
  gateway: Gateway,
  refusal: SendRefused,
): Promise<SendRefused> {
  if (refusal instanceof NoAnswer) return refusal;
  const found = await ask(context, gateway, 'instance/connectionState').catch(() => null);
  const state = found?.instance?.state ?? found?.state;
  return ['close', 'disconnected'].includes(state)
    ? new SendRefused('WhatsApp desconectado: conecte o telefone de novo nas configurações.')
    : refusal;
}

type Attempt = { status: string; content: string | null; started_at: Date };

export const NO_GATEWAY = 'O WhatsApp da empresa ainda não está configurado.';

/** Without one the talks would keep the messages, but nobody would get them. */
export const hasGateway = async ({ asService }: Service, companyId: string) =>
  (await asService('select id from crm_evolution_instances where company_id = $1', [companyId])).length > 0;

/** True when this message was sent before: nobody gets it twice. */
async function wasSentBefore({ asService }: Service, { id, conversationId, text, media }: Outgoing) {
  // A file is signed anew for each try.
  const content = text ?? media?.url.split('?')[0] ?? null;
  const [begun] = await asService(
    `insert into private.whatsapp_envios (id, conversation_id, content) values ($1, $2, $3)
     on conflict (id) do nothing returning id`,
    [id, conversationId, content],
  );
  if (begun) return false;
  const waitsUntil = Date.now() + LONGEST_REPEAT_WAIT_MS;
  for (;;) {
    // No try takes that long: a stop of the server has broken it off.
    await asService(
      `update private.whatsapp_envios set status = 'unclear'
       where id = $1 and status = 'sending' and started_at < now() - make_interval(secs => $2)`,
      [id, (2 * ANSWER_LIMIT_MS) / 1000],
    );
    const [earlier] = await asService<Attempt>(
      'select status, content, started_at from private.whatsapp_envios where id = $1 and conversation_id = $2',
      [id, conversationId],
    );
    if (!earlier || earlier.content !== content) throw new SendRefused('Esta mensagem não pode ser enviada.');
    if (earlier.status === 'sent') return true;
    if (earlier.status === 'unclear' && text) {
      // The gateway reports all that the company's number has sent, also what it never confirmed.
      const [arrived] = await asService(
        `select id from crm_messages
         where conversation_id = $1 and not is_from_contact and content = $2 and stored_at >= $3`,
        [conversationId, text, earlier.started_at],
      );
      if (arrived) return true;
    }
    if (earlier.status !== 'sending') {
      const [retaken] = await asService(
        `update private.whatsapp_envios set status = 'sending', started_at = now()
         where id = $1 and status in ('unclear', 'refused') returning id`,
        [id],
      );
      if (retaken) return false;
    }
    if (Date.now() > waitsUntil) throw new SendRefused('Esta mensagem ainda está sendo enviada.');
    await new Promise((resolve) => setTimeout(resolve, 300));
  }
}

/**
 * Sends one message in a talk of the company and keeps it there. The caller's right to the talk is checked before.
 * Without a gateway it is only kept.
 */
export async function sendWhatsApp(
  context: Service,
  outgoing: Outgoing,
): Promise<{ via_evolution: boolean }> {
  const { asService } = context;
  const { conversationId, id, text, media } = outgoing;
  const [talk] = await asService<{ company_id: string; number: string }>(
    `select t.company_id, c.phone_normalized as number
     from crm_conversations t join crm_contacts c on c.id = t.contact_id where t.id = $1`,
    [conversationId],
  );
  if (!talk) throw new SendRefused('Esta conversa não existe mais.');
  const [gateway] = await asService<Gateway>('select * from crm_evolution_instances where company_id = $1', [
    talk.company_id,
  ]);
  if (gateway && !talk.number) throw new SendRefused('Este contato não tem telefone.');
  if (await wasSentBefore(context, outgoing)) return { via_evolution: Boolean(gateway) };

  const mark = (status: string) =>
    asService('update private.whatsapp_envios set status = $2 where id = $1', [id, status]);
  const markConnected = async (is_connected: boolean) =>
    gateway &&
    gateway.is_connected !== is_connected &&
    asService('update crm_evolution_instances set is_connected = $2 where id = $1', [
      gateway.id,
      is_connected,
    ]);
  let externalId: string | null = null;
  if (gateway) {
    try {
      externalId = await deliver(context, gateway, talk.number, outgoing);
      await markConnected(true);
    } catch (error) {
      await mark(error instanceof NoAnswer ? 'unclear' : 'refused');
      if (!(error instanceof SendRefused)) throw error;
      const explained = await explainRefusal(context, gateway, error);
      if (explained !== error) await markConnected(false);
      throw explained;
    }
  }
  const content = text ?? (media!.caption || media!.fileName || mediaNames[media!.type]);
  await asService('select private.keep_message($1, $2, false, $3, $4, $5)', [
    conversationId,
    content,
    media?.type ?? 'text',
    media?.url ?? null,
    externalId ?? id,
  ]);
  await mark('sent');
  return { via_evolution: Boolean(gateway) };
}

/** The talk with a telephone's owner, for whoever writes first. */
export async function talkWith(
  { asService }: Service,
  companyId: string,
  phone: string,
  name: string | null,
) {
  const [found] = await asService<{ id: string }>('select private.talk_with($1, $2, $3) as id', [
    companyId,
    phone,
    name,
  ]);
  return found!.id;
}

type Call = { conversation_id?: unknown; message_id?: unknown; [field: string]: unknown };

/** For the functions that members call: only in a talk that they see, and refusals answered in words. */
export async function sendForMember(
  request: Request,
  context: FunctionContext,
  read: (body: Call) => Pick<Outgoing, 'text' | 'media'>,
): Promise<Response> {
  const body: Call = await bodyOf(request);
  const [talk] = await context.asCaller<{ id: string }>(
    'select id from crm_conversations where id::text = $1',
    [body.conversation_id],
  );
  if (!talk) return Response.json({ error: 'Conversa não encontrada' }, { status: 404 });
  const isId = typeof body.message_id === 'string' && /^[0-9a-f-]{36}$/i.test(body.message_id);
  try {
    return Response.json(
      await sendWhatsApp(context, {
        conversationId: talk.id,
        id: isId ? (body.message_id as string) : crypto.randomUUID(),
        ...read(body),
      }),
    );
  } catch (error) {
    if (error instanceof SendRefused) return Response.json({ error: error.message });
    throw error;
  }
}
