import type { ErpExportLine, ErpExportOrder } from '../../../src/orders/backoffice/erp/rules/erpOrder';
import { productUnitCode, surchargeKey } from '../../../src/orders/backoffice/erp/rules/erpOrder';
import { buildMobiletecPayload } from '../../../src/orders/backoffice/erp/rules/mobiletec';
import { errorMessageOf } from '../../../src/shared/errors';
import { countOf } from '../../../src/shared/text';
import type { FunctionContext } from '../../server/functionRoutes';
import { askOutside, isDelivery, LineFailure, type OutsideAnswer, OutsideFailure } from './askOutside';

export const AUTOMATIC = 'automatico';

/** Stands in the history from the start, and stays there if the server stops. */
const UNFINISHED = 'O envio não terminou: está em andamento ou foi interrompido';

const NO_ADDRESS = 'Informe a URL da API do ERP em Agendamento';

const TIME_ZONE = 'America/Sao_Paulo';

/** Numbers of the database come as text where they are exact; JSON made inside it keeps them numbers. */
const ORDERS = `
  select jsonb_build_object(
    'id', o.id, 'pedido_numero', o.numero,
    'data_pedido', to_char(o.data_pedido at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS"Z"'),
    'cliente_codigo', coalesce(c.codigo, ''), 'cliente_uf', c.uf, 'vendedor_codigo', coalesce(v.codigo, ''),
    'condicao_pagamento_codigo', coalesce(t.codigo, ''), 'forma_pagamento_codigo', coalesce(f.codigo, ''),
    'tabela_preco_codigo', coalesce(l.codigo, ''), 'operacao_codigo', coalesce(op.codigo, ''),
    'observacoes', o.observacoes, 'data_entrega', o.data_entrega, 'ordem_compra', o.ordem_compra,
    'origem', o.origem, 'valor_total', o.valor_total,
    'itens', coalesce((
      select jsonb_agg(jsonb_build_object(
        'id', i.id, 'pedido_id', o.id, 'produto_codigo', coalesce(p.codigo, ''), 'quantidade', i.quantidade,
        'unidade_codigo', coalesce(u.codigo, ''), 'unidade_produto', case when not exists (
          select from produtos_unidades where produto_id = p.id) then p.unidade end,
        'preco_unitario', i.preco_unitario,
        'fator_conversao', i.fator_conversao, 'campanha_operacao', i.campanha_operacao,
        'percentual_desconto', coalesce(i.percentual_desconto, 0),
        'valor_total', coalesce(i.valor_total, 0), 'preco_tabela', case when pp.id is not null then coalesce(pp.preco, 0) end,
        'margem_percent', pp.margem, 'combo_codigo', i.combo_codigo, 'is_combo', i.combo_id is not null,
        'is_bonificado', i.is_bonificado)
        order by i.created_at, i.id)
      from itens_pedido i
      left join produtos p on p.id = i.produto_id
      left join unidades_medida u on u.id = i.unidade_id
      left join precos_produto pp on pp.tabela_preco_id = o.tabela_preco_id and pp.produto_id = i.produto_id
      where i.pedido_id = o.id and i.quantidade > 0), '[]')) as pedido,
    (select pr_acrescimo from condicao_pag_tabela s
     where s.tenant_id = o.tenant_id and s.condicao_pagamento_codigo::text = t.codigo
       and s.tabela_preco_codigo::text = l.codigo limit 1)::float as acrescimo
  from pedidos o
  left join clientes c on c.id = o.cliente_id
  left join vendedores v on v.id = o.vendedor_id
  left join condicoes_pagamento t on t.id = o.condicao_pagamento_id
  left join formas_pagamento f on f.id = o.forma_pagamento_id
  left join tabelas_preco l on l.id = o.tabela_preco_id
  left join operacoes op on op.id = o.operacao_id
  where o.tenant_id = $1 and o.id::text = any ($2)
  order by o.data_pedido, o.id`;

type StoredLine = ErpExportLine & { unidade_produto: string | null };
type StoredOrder = Omit<ErpExportOrder, 'itens'> & { itens: readonly StoredLine[] };
type Stored = { pedido: StoredOrder; acrescimo: number | null };
type Payload = ReturnType<typeof buildMobiletecPayload>;
type Context = Pick<FunctionContext, 'asService' | 'hasStandIns' | 'publicUrl'>;
type Erp = { url: string; token: string | null; statusAfter: string };

/** What `private.begin_erp_try` tells of the tries before. */
type Taken = {
  tentativa: string | null;
  payload: Payload | null;
  aceitas: number;
  em_duvida: boolean;
  comecado: boolean;
};
type Progress = {
  /** The header counts as the first piece. */
  accepted: number;
  /** Whether the ERP may have the next piece: then its "I know this one" is no refusal. */
  isInDoubt: boolean;
  /** A post went out, and no word of the ERP came back. */
  isUnanswered: boolean;
  answer?: OutsideAnswer;
};

const KNOWN_ALREADY = 409;
/** Said by a server in front of the ERP, which knows as little as we do. */
const NO_WORD_OF_THE_ERP = [502, 504];
/** Refusals that are about who asks, where, or how often, and not about the order: an ERP that starts says 404. */
const NO_WORD_OF_THE_ORDER = [401, 403, 404, 408, KNOWN_ALREADY, 429];

/** Stands in for the ERP, which knows its customers by their code. */
function answerForErp({ pedido }: Payload): OutsideAnswer {
  const [status, body] = pedido.cliente
    ? [200, { status: 'ok', protocolo: `MT${pedido.pedidoandroid}` }]
    : [422, { status: 'recusado', mensagem: 'Cliente sem código no ERP' }];
  return { status, headers: new Headers(), text: JSON.stringify(body) };
}

/** The header first, then each line. They carry ids, by which the ERP knows what comes a second time. */
async function postPiece({ publicUrl }: Context, { url, token }: Erp, payload: Payload, place: number) {
  return askOutside(
    {
      url: `${url.replace(/\/+$/, '')}/${place === 0 ? 'pedido' : 'pedido_item'}`,
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
      body: JSON.stringify(place === 0 ? payload.pedido : payload.itens[place - 1]),
    },
    publicUrl,
  );
}

async function readErp({ asService, hasStandIns }: Context, tenantId: string): Promise<Erp> {
  const [erp] = await asService<Erp>(
    `select coalesce(trim(c.erp_api_url), '') as url, k.erp_api_token as token,
       coalesce(nullif(c.erp_status_pos_envio, ''), 'sent_to_erp') as "statusAfter"
     from empresa_configuracoes c left join get_empresa_credenciais($1) k on true where c.tenant_id = $1`,
    [tenantId],
  );
  if (!erp?.url && !hasStandIns) throw new OutsideFailure(NO_ADDRESS);
  return erp ?? { url: '', token: null, statusAfter: 'sent_to_erp' };
}

function prepare({ pedido, acrescimo }: Stored) {
  if (pedido.itens.length === 0) throw new Error('Pedido sem itens');
  const pair = surchargeKey(pedido.condicao_pagamento_codigo, pedido.tabela_preco_codigo);
  const options = { prAcrescimoByPair: new Map([[pair, acrescimo ?? 0]]) };
  const itens = pedido.itens.map((line) => ({
    ...line,
    unidade_codigo: line.unidade_codigo || productUnitCode(line.unidade_produto),
  }));
  return buildMobiletecPayload({ ...pedido, itens }, options, { timeZone: TIME_ZONE });
}

/**
 * Lines and amounts stay as they were begun, or they would not add up to the header after a change of the price table.
 * Codes are today's: a wrong one may be why the ERP refused.
 */
function goOnWith(begun: Payload, today: Payload, accepted: number): Payload {
  const pick = (body: Payload['pedido'], ...keys: string[]) =>
    Object.fromEntries(Object.entries(body).filter(([key]) => keys.includes(key)));
  const totals = pick(begun.pedido, 'totalpedido', 'totalbase', 'totalbonificacaopedido');
  return {
    pedido: accepted > 0 ? begun.pedido : { ...today.pedido, ...totals },
    itens: begun.itens.map((item, index) => {
      const now = index + 1 >= accepted && today.itens.find(({ id }) => id === item.id);
      return now ? { ...item, ...pick(now, 'produto', 'embalagem') } : item;
    }),
  };
}

const contentOf = ({ pedido, itens }: Payload) => JSON.stringify([{ ...pedido, dataaprovacao: null }, itens]);

/** For the history, which has room for the first words only. */
function withProgress(reason: string, { accepted, isUnanswered }: Progress, payload: Payload | null) {
  if (accepted > 0 && payload)
    return `Enviado em parte (cabeçalho e ${accepted - 1} de ${countOf(payload.itens.length, 'item', 'itens')}). ${reason}`;
  return isUnanswered ? `O cabeçalho pode ter chegado. ${reason}` : reason;
}

const reasonOf = ({ status, text }: OutsideAnswer) =>
  status < 300 && text.trimStart().startsWith('<')
    ? 'O endereço do ERP respondeu com uma página da web'
    : 'O ERP recusou o pedido';

/** Posts what the ERP lacks. Each piece is noted before it leaves, since the server may stop before it is answered. */
async function postRest(context: Context, erp: Erp, tryId: string, payload: Payload, progress: Progress) {
  for (;;) {
    const [order] = await context.asService<{ status: string }>(
      `with noted as (
         update private.remessas_erp set aceitas = $2, em_duvida = true, viva_ate = private.erp_try_lives_until()
         where tentativa = $1 returning pedido_id
       ), told as (update erp_export_log set error = $3 where id = $1)
       select o.status from noted join pedidos o on o.id = noted.pedido_id`,
      [tryId, progress.accepted, withProgress(UNFINISHED, progress, payload)],
    );
    if (!order) throw new Error('O envio foi interrompido');
    if (order.status === 'cancelled')
      throw new Error('O pedido foi cancelado durante o envio: cancele-o também no ERP');
    if (progress.accepted > payload.itens.length) return;

    const answer = await postPiece(context, erp, payload, progress.accepted).catch((failure) => {
      progress.answer = undefined;
      if (failure instanceof LineFailure) progress.isInDoubt = progress.isUnanswered = true;
      throw failure;
    });
    if (!isDelivery(answer) && !(progress.isInDoubt && answer.status === KNOWN_ALREADY)) {
      progress.answer = answer;
      // A server may fail after it has stored.
      progress.isInDoubt ||= answer.status >= 500;
      progress.isUnanswered ||= NO_WORD_OF_THE_ERP.includes(answer.status);
      // What the ERP doesn't want has to be corrected here, though an earlier answer was lost.
      if (answer.status >= 400 && answer.status < 500 && !NO_WORD_OF_THE_ORDER.includes(answer.status))
        progress.isUnanswered = false;
      throw new Error(reasonOf(answer));
    }
    // The first answer of the try is kept: the header's names the order in the ERP.
    if (isDelivery(answer)) progress.answer ??= answer;
    progress.accepted += 1;
    progress.isInDoubt = progress.isUnanswered = false;
  }
}

type Sending = { tenantId: string; erp: Erp; mode: string };

/** Gives why the order is not whole in the ERP; null where it is, and nothing where nobody asked and another was quicker. */
async function sendOrder(
  context: Context,
  { tenantId, erp, mode }: Sending,
  { id, pedido_numero }: ErpExportOrder,
) {
  const { asService } = context;
  const log = (logId: string, error: string) =>
    asService(
      `insert into erp_export_log (id, tenant_id, success, pedido_numero, executed_mode, error)
       values ($1, $2, false, $3, $4, $5)`,
      [logId, tenantId, pedido_numero, mode, error],
    );
  const [taken] = await asService<Taken>('select * from private.begin_erp_try($1)', [id]);
  if (!taken?.tentativa) {
    if (mode === AUTOMATIC) return undefined;
    const error = taken
      ? 'O pedido já está sendo enviado. Um envio interrompido continua sozinho em poucos minutos'
      : 'O pedido já foi enviado ou não pode ser exportado';
    await log(crypto.randomUUID(), error);
    return error;
  }

  const { tentativa, aceitas, em_duvida, comecado } = taken;
  const progress: Progress = { accepted: aceitas, isInDoubt: em_duvida, isUnanswered: comecado && em_duvida };
  const hasPart = () => progress.accepted > 0 || progress.isUnanswered;
  const end = (error: string | null) =>
    asService('select private.end_erp_try($1, $2, $3, $4, $5, $6, $7, $8)', [
      id,
      tentativa,
      error,
      progress.answer?.status ?? null,
      // No text of the database holds this sign.
      progress.answer?.text.replaceAll('\0', '') ?? null,
      erp.statusAfter,
      progress.isInDoubt,
      hasPart(),
    ]);
  let { payload } = taken;
  await log(tentativa, withProgress(UNFINISHED, progress, payload));
  try {
    // Nobody edits it from here on; while others were sent somebody may have.
    const [latest] = await asService<Stored>(ORDERS, [tenantId, [id]]);
    const today = prepare(latest!);
    // What the ERP knows by this id may be the order as it was before an edit.
    if (payload && !hasPart() && contentOf(payload) !== contentOf(today)) progress.isInDoubt = false;
    payload = payload && hasPart() ? goOnWith(payload, today, aceitas) : today;
    await asService(
      `with kept as (update private.remessas_erp set payload = $2::text::json where tentativa = $1)
       update erp_export_log set payload_pedido = $2::text::jsonb -> 'pedido', payload_itens = $2::text::jsonb -> 'itens'
       where id = $1`,
      [tentativa, JSON.stringify(payload)],
    );
    if (erp.url) await postRest(context, erp, tentativa, payload, progress);
    // The stand-in takes whole orders only: a part lies in a real ERP, which waits for the rest.
    else if (hasPart()) throw new Error(NO_ADDRESS);
    else {
      progress.answer = answerForErp(payload);
      if (!isDelivery(progress.answer)) throw new Error(reasonOf(progress.answer));
    }
    await end(null);
    return null;
  } catch (failure) {
    const error = withProgress(errorMessageOf(failure), progress, payload);
    await end(error);
    return error;
  }
}

/** Builds, sends and logs each order by itself: one that the ERP refuses holds no other back. */
export async function sendToErp(context: Context, tenantId: string, ids: readonly string[], mode: string) {
  const erp = await readErp(context, tenantId);
  const results = [];
  for (const { pedido } of await context.asService<Stored>(ORDERS, [tenantId, ids])) {
    const error = await sendOrder(context, { tenantId, erp, mode }, pedido);
    if (error !== undefined) results.push({ pedido_id: pedido.id, success: error === null, error });
  }
  return results;
}
