/*
 * Plays a WhatsApp gateway in memory, so that messages can be sent and answered without a real
 * line. The company's requests carry an instance's key; send stores the message, replies at once
 * and then reports it to the webhook in the background. A question also gets a canned answer,
 * unless somebody has the customer's telephone page open. That page reads the same stored talk,
 * writes as the customer and switches the line's mode. All talks live in this process and are gone
 * when it ends.
 */
import { STATUS_CODES } from 'node:http';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { phonePage } from './shared/phonePage';

export const isStandIn = true;

/** Has keys of its own, as the outside service that it stands in for. */
export const isOpen = true;

/** The instances that exist at the gateway, with their keys. */
export const sampleInstances: { [name: string]: string } = {
  'serra-azul': 'chave-do-gateway-serra-azul',
  outra: 'chave-do-gateway-outra',
  nova: 'chave-do-gateway-nova',
};

type File = { base64: string; mimetype: string; fileName?: string };
/**
 * mine is seen from the customer's side: true for what he wrote, false for the company's. The
 * webhook's fromMe is therefore its opposite.
 */
type Message = { id: string; mine: boolean; text: string; at: number; file?: File };
/**
 * Set from the telephone page: 'desconectado' fails each sending with 500, 'recusa' with 400, and
 * 'lento' delays it by 8 seconds before it goes through.
 */
type Mode = 'conectado' | 'desconectado' | 'recusa' | 'lento';
type Instance = {
  name: string;
  key: string;
  mode: Mode;
  phones: Map<string, Message[]>;
  /** When somebody last looked at a customer's telephone: then he answers himself. */
  watched: Map<string, number>;
};

const SLOW_MS = 8_000;
const ANSWER_AFTER_MS = 1_200;
/**
 * The telephone page must ask for messages again within this time to go on counting as open.
 */
const PAGE_IS_OPEN_MS = 5_000;

const instances = new Map<string, Instance>();

function instanceNamed(name: string, { publicUrl }: FunctionContext): Instance | null {
  const key = sampleInstances[name];
  if (!key) return null;
  // The public address is part of the key, so backends at different addresses in one process keep
  // separate talks under the same instance name.
  const place = `${publicUrl} ${name}`;
  const found = instances.get(place) ?? {
    name,
    key,
    mode: 'conectado',
    phones: new Map(),
    watched: new Map(),
  };
  instances.set(place, found);
  return found;
}

/**
 * A UUID without dashes has 32 hex digits; the first 20 are kept, in capitals.
 */
const newId = () => crypto.randomUUID().replaceAll('-', '').slice(0, 20).toUpperCase();
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const refuse = (status: number, message: string) =>
  Response.json({ status, error: STATUS_CODES[status], response: { message: [message] } }, { status });

function keep(instance: Instance, number: string, message: Message) {
  instance.phones.set(number, [...(instance.phones.get(number) ?? []), message]);
}

function contentOf({ text, file }: Message) {
  if (!file) return { conversation: text };
  const { mimetype, fileName } = file;
  // 'image/png' gives imageMessage, and 'application/pdf' fits none of the three and gives
  // documentMessage.
  const kind = /^(image|audio|video)\//.exec(mimetype)?.[1] ?? 'document';
  return { [`${kind}Message`]: { mimetype, fileName, caption: text } };
}

/** As real gateways do it: of the company's own messages, too, and twice where the first answer was slow. */
async function report(
  instance: Instance,
  number: string,
  name: string | null,
  message: Message,
  call: FunctionContext,
) {
  // The instance's own key goes along as the signature, so the webhook can tell who reports. The
  // timestamp is in whole seconds: 1700000000123 becomes 1700000000.
  const post = () =>
    fetch(`${call.publicUrl}/functions/v1/evolution-webhook/messages-upsert`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'x-webhook-signature': instance.key },
      body: JSON.stringify({
        event: 'messages.upsert',
        instance: instance.name,
        data: {
          key: { remoteJid: `${jidNumber(number)}@s.whatsapp.net`, fromMe: !message.mine, id: message.id },
          pushName: name ?? undefined,
          message: contentOf(message),
          messageTimestamp: Math.floor(message.at / 1000),
        },
      }),
    });
  // Both posts carry the same message id and run at the same time, so the webhook has to recognise
  // a repeat even before the first is finished.
  await Promise.all([post(), post()]);
}

/** Outside the large cities WhatsApp knows mobiles by their old number, without the ninth digit. */
const jidNumber = (number: string) => number.replace(/^(55[3-9]\d)9(\d{8})$/, '$1$2');

/**
 * The first match wins, so 'Quando confirma o pedido?' gets the answer about the visit, not the
 * one about the order.
 */
const ANSWERS: [RegExp, string][] = [
  [/visita|passar|hor[aá]rio|quando/i, 'Pode ser amanhã às 10h.'],
  [/pre[cç]o|tabela|proposta/i, 'Recebi, vou olhar com o meu sócio e te falo.'],
  [/pedido|confirma/i, 'Confirmado, pode mandar!'],
];

/** A question gets an answer, unless somebody holds the telephone. */
async function answerAsCustomer(instance: Instance, number: string, text: string, call: FunctionContext) {
  if (!text.includes('?')) return;
  await wait(ANSWER_AFTER_MS);
  // Looked at after the wait, so a page opened in the meantime also silences the automatic answer.
  // A number never watched counts as 0, long past.
  if (Date.now() - (instance.watched.get(number) ?? 0) < PAGE_IS_OPEN_MS) return;
  const answer = ANSWERS.find(([words]) => words.test(text))?.[1] ?? 'Sim!';
  const message = { id: newId(), mine: true, text: answer, at: Date.now() };
  // Stored before it is reported, so the message can already be found by its id when the webhook
  // asks for its file.
  keep(instance, number, message);
  await report(instance, number, null, message, call);
}

type Body = { [field: string]: unknown };

async function send(instance: Instance, body: Body, call: FunctionContext): Promise<Response> {
  // The slow line only waits and then goes on as a connected one, so a caller with a shorter
  // timeout gives up on a message that is still sent.
  if (instance.mode === 'lento') await wait(SLOW_MS);
  if (instance.mode === 'desconectado') return refuse(500, 'Connection Closed');
  // Only digits count, so '+55 (19) 99811-2040' becomes 5519998112040. Fewer than 10 are refused
  // like a number without WhatsApp.
  const number = String(body.number ?? '').replace(/\D/g, '');
  if (instance.mode === 'recusa' || number.length < 10)
    return refuse(400, 'Este número não está no WhatsApp');
  const address = body.media ?? body.audio;
  let file: File | undefined;
  if (typeof address === 'string') {
    // The file is fetched now and kept as base64, so it can still be handed out after its address
    // has expired.
    const found = await fetch(address);
    if (!found.ok) return refuse(400, 'O arquivo não pôde ser baixado');
    file = {
      base64: Buffer.from(await found.arrayBuffer()).toString('base64'),
      mimetype: found.headers.get('content-type') ?? 'application/octet-stream',
      fileName: typeof body.fileName === 'string' ? body.fileName : undefined,
    };
  }
  const text = String(body.text ?? body.caption ?? '');
  const message = { id: newId(), mine: false, text, at: Date.now(), file };
  keep(instance, number, message);
  // Neither the webhook nor the canned answer holds up the reply to the sender; the webhook may
  // even arrive before that reply.
  call.inBackground(report(instance, number, null, message, call));
  call.inBackground(answerAsCustomer(instance, number, text, call));
  return Response.json(
    { key: { remoteJid: `${number}@s.whatsapp.net`, fromMe: true, id: message.id }, status: 'PENDING' },
    { status: 201 },
  );
}

/** What a customer has in his hand: his talk with the company, and a switch for the line. */
async function phone(instance: Instance, request: Request, call: FunctionContext): Promise<Response> {
  const { searchParams } = new URL(request.url);
  const number = (searchParams.get('numero') ?? '').replace(/\D/g, '');
  if (request.method === 'GET') {
    // Without 'mensagens' in the query the page itself is served; with it, the page's data.
    if (!searchParams.has('mensagens')) return phonePage();
    // Each request for messages renews the mark that keeps answerAsCustomer quiet for this number.
    instance.watched.set(number, Date.now());
    return Response.json({ modo: instance.mode, mensagens: instance.phones.get(number) ?? [] });
  }
  const body: Body = await bodyOf(request);
  // A body with modo only switches the line and sends no message. The mode holds for the whole
  // instance, not just this number.
  if (body.modo) {
    instance.mode = body.modo as Mode;
    return Response.json({ modo: instance.mode });
  }
  const message: Message = {
    id: newId(),
    mine: true,
    text: String(body.texto ?? ''),
    at: Date.now(),
    file: body.arquivo as File | undefined,
  };
  keep(instance, number, message);
  // Awaited, unlike in send: the page gets its answer once both posts to the webhook are done. An
  // empty name becomes null and is left out of the report.
  await report(instance, number, String(body.nome || '') || null, message, call);
  return Response.json(message);
}

/** Stands in for the WhatsApp gateway: takes the real requests, and its customers write back. */
const gateway: EdgeFunction = async (request, call) => {
  // For '/functions/v1/whatsapp-gateway/telefone/outra', group is 'telefone' and deed is 'outra'.
  // The company's requests have three parts, with the instance's name last.
  const path = new URL(request.url).pathname.split('/whatsapp-gateway/')[1] ?? '';
  const [group, deed, name] = path.split('/').map(decodeURIComponent);
  if (group === 'telefone') {
    const instance = instanceNamed(deed ?? '', call);
    return instance ? phone(instance, request, call) : refuse(404, `A instância "${deed}" não existe`);
  }
  const instance = instanceNamed(name ?? '', call);
  if (!instance) return refuse(404, `The "${name}" instance does not exist`);
  if (request.headers.get('apikey') !== instance.key) return refuse(401, 'Unauthorized');
  if (deed === 'connectionState') {
    // Only the disconnected mode shows as closed; a slow or refusing line still says 'open', so
    // its trouble appears on sending.
    const state = instance.mode === 'desconectado' ? 'close' : 'open';
    return Response.json({ instance: { instanceName: name, state } });
  }
  const body: Body = await bodyOf(request);
  if (deed === 'getBase64FromMediaMessage') {
    const id = (body.message as { key?: { id?: string } })?.key?.id;
    // Searches the talks of all numbers in this instance. A message without a file is answered
    // like one that doesn't exist.
    const file = [...instance.phones.values()].flat().find((message) => message.id === id)?.file;
    return file ? Response.json(file, { status: 201 }) : refuse(404, 'Message not found');
  }
  // Within 'message' the deed no longer matters: text, media and audio all go to send, which tells
  // them apart by the body's fields.
  return group === 'message' ? send(instance, body, call) : refuse(404, 'Not found');
};
export default gateway;
