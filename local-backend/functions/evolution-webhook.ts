/*
 * Takes in messages that a WhatsApp gateway posts and keeps them in the talks of the company that
 * owns the gateway. The sender is settled first, by instance name and signature, and everything
 * after that uses the company of the gateway found, not anything the body claims. Each message
 * then passes through keep, which finds the talk, stores a file if there is one and finally
 * records the message. The answer tells how many messages were new.
 */
import { timingSafeEqual } from 'node:crypto';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import { fetchReceivedFile, mediaNames, talkWith } from './shared/whatsApp';

/** Gateways post here without a key of the project; the signature tells who they are. */
export const isOpen = true;

type Key = { remoteJid?: string; remoteJidAlt?: string; senderPn?: string; fromMe?: boolean; id?: string };
type File = { caption?: string; fileName?: string; title?: string; mimetype?: string };
type Received = {
  key?: Key;
  pushName?: string;
  messageTimestamp?: number | string;
  message?: {
    conversation?: string;
    extendedTextMessage?: { text?: string };
    imageMessage?: File;
    documentMessage?: File;
    documentWithCaptionMessage?: { message?: { documentMessage?: File } };
    audioMessage?: File;
    videoMessage?: File;
    stickerMessage?: File;
  };
};
type Gateway = {
  id: string;
  company_id: string;
  api_url: string;
  api_key: string;
  instance_name: string;
  is_connected: boolean;
  signs_posts: boolean;
};

/**
 * timingSafeEqual throws on buffers of different length, so the bytes are compared first. Equal
 * string length is not enough: "é" and "e" are one character each but two bytes and one.
 */
const isSame = (given: string, key: string) =>
  given.length === key.length &&
  Buffer.byteLength(given) === Buffer.byteLength(key) &&
  timingSafeEqual(Buffer.from(given), Buffer.from(key));

/** Two companies may have called their instances alike: then only a signature tells them apart. */
async function senderOf(request: Request, instance: unknown, { asService }: FunctionContext) {
  const named = await asService<Gateway>('select * from crm_evolution_instances where instance_name = $1', [
    instance,
  ]);
  const signature = request.headers.get('x-webhook-signature');
  // A post without a signature counts only if a single instance has this name and has never signed
  // before.
  if (signature === null) return named.length === 1 && !named[0]!.signs_posts ? named[0] : undefined;
  const signer = named.find(({ api_key }) => isSame(signature, api_key));
  // From the first valid signature on, unsigned posts for this instance are refused.
  if (signer && !signer.signs_posts) {
    await asService('update crm_evolution_instances set signs_posts = true where id = $1', [signer.id]);
  }
  return signer;
}

function contentOf({ message = {} }: Received) {
  // An empty text falls through to the files, and a message with neither gives null.
  const text = message.conversation ?? message.extendedTextMessage?.text;
  if (text) return { type: 'text' as const, content: text };
  const files = {
    image: message.imageMessage,
    document: message.documentMessage ?? message.documentWithCaptionMessage?.message?.documentMessage,
    audio: message.audioMessage,
    video: message.videoMessage,
    sticker: message.stickerMessage,
  };
  // If several kinds are present, the order of the keys above decides.
  const type = (Object.keys(files) as (keyof typeof files)[]).find((kind) => files[kind]);
  if (!type) return null;
  const file = files[type]!;
  const words = type === 'document' ? (file.fileName ?? file.title) : file.caption;
  // An empty caption, like a missing one, is replaced by the general name of the kind.
  return { type, content: words || mediaNames[type], file };
}

/** WhatsApp forgets files after weeks: the company keeps its own. */
async function keepFile(
  context: FunctionContext,
  gateway: Gateway,
  talk: string,
  id: string,
  { mimetype = 'application/octet-stream', fileName }: File,
): Promise<string | null> {
  const { publicUrl, serviceRoleKey } = context;
  try {
    const { base64 } = await fetchReceivedFile(context, gateway, id);
    const kind = mimetype.split(';')[0]!;
    // The ending of the file name wins, then the type: "audio/ogg; codecs=opus" without a file
    // name gives ogg.
    const ending = /\.(\w{1,8})$/.exec(fileName ?? '')?.[1] ?? /\/(\w{1,8})/.exec(kind)?.[1] ?? 'bin';
    // Only word characters and hyphens of the id remain, so it cannot add folders to the path. The
    // same message always gets the same name, and x-upsert lets a repeated delivery overwrite the
    // file.
    const name = `crm-chat-attachments/${talk}/${id.replace(/[^\w-]/g, '')}.${ending}`;
    const stored = await fetch(`${publicUrl}/storage/v1/object/${name}`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${serviceRoleKey}`,
        apikey: serviceRoleKey,
        'Content-Type': kind,
        'x-upsert': 'true',
      },
      body: Buffer.from(base64, 'base64'),
    });
    return stored.ok ? `${publicUrl}/storage/v1/object/authenticated/${name}` : null;
  } catch (error) {
    // The talk still shows that something came.
    console.error('[evolution-webhook]', error);
    return null;
  }
}

async function keep(received: Received, gateway: Gateway, context: FunctionContext): Promise<boolean> {
  const { key = {}, pushName, messageTimestamp } = received;
  // The first of the three that is a phone number address wins; other kinds of address do not
  // identify the customer's number.
  const address = [key.remoteJidAlt, key.senderPn, key.remoteJid].find((jid) =>
    jid?.endsWith('@s.whatsapp.net'),
  );
  const what = contentOf(received);
  // Groups, status pictures and reactions are no talk with a customer.
  if (!address || !key.id || !what) return false;
  const number = address.split(/[@:]/)[0]!;
  const fromContact = !key.fromMe;
  // On the company's own messages pushName does not name the customer, so no name is passed on.
  // The talk has to exist before the file, whose folder bears its id.
  const talk = await talkWith(
    context,
    gateway.company_id,
    `+${number}`,
    fromContact ? (pushName ?? null) : null,
  );
  const media = what.file ? await keepFile(context, gateway, talk, key.id, what.file) : null;
  // A missing timestamp gives an invalid date. The comparison below is negated for that case: NaN
  // > 30_000 is false, so the message counts as fresh and gets the time of arrival. One that is 45
  // seconds old keeps its sentAt.
  const sentAt = new Date(Number(messageTimestamp) * 1000);
  const now = new Date();
  // WhatsApp tells whole seconds: what just came keeps its order by the time of its arrival.
  const isFresh = !(now.getTime() - sentAt.getTime() > 30_000);
  const [{ is_new } = { is_new: false }] = await context.asService<{ is_new: boolean }>(
    'select private.keep_message($1, $2, $3, $4, $5, $6, $7) as is_new',
    [talk, what.content, fromContact, what.type, media, key.id, isFresh ? now : sentAt],
  );
  return is_new;
}

const receive: EdgeFunction = async (request, context) => {
  // Unreadable JSON becomes null instead of throwing, and the optional access below passes it on
  // as a missing instance name.
  const body = await request.json().catch(() => null);
  const gateway = await senderOf(request, body?.instance, context);
  if (!gateway) return Response.json({ error: 'Assinatura ou instância inválida' }, { status: 401 });
  // Other events are answered as a success with nothing received, and they do not mark the gateway
  // as connected.
  if (body.event !== 'messages.upsert') return Response.json({ received: 0 });
  if (!gateway.is_connected) {
    await context.asService('update crm_evolution_instances set is_connected = true where id = $1', [
      gateway.id,
    ]);
  }
  let received = 0;
  // Takes a single message as well as a list, and skips missing entries. They are kept one after
  // another, so fresh messages get their arrival times in the order of the list.
  for (const message of [body.data].flat()) {
    if (message && (await keep(message, gateway, context))) received++;
  }
  return Response.json({ received });
};
export default receive;
