import type { ErpExportOrder } from '../../../src/orders/backoffice/erp/rules/erpOrder';
import { surchargeKey } from '../../../src/orders/backoffice/erp/rules/erpOrder';
import { buildMobiletecPayload } from '../../../src/orders/backoffice/erp/rules/mobiletec';
import type { FunctionContext } from '../../server/functionRoutes';
import { askOutside, OutsideFailure } from './askOutside';

export const AUTOMATIC = 'automatico';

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
        'unidade_codigo', coalesce(u.codigo, 'UN'), 'preco_unitario', i.preco_unitario,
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

type Stored = { pedido: ErpExportOrder; acrescimo: number | null };
type Payload = ReturnType<typeof buildMobiletecPayload>;
type Answer = { status: number; body: string };
type Context = Pick<FunctionContext, 'asService' | 'hasStandIns' | 'publicUrl'>;
type Erp = { url: string; token: string | null; statusAfter: string };

/** Stands in for the ERP, which knows its customers by their code. */
function answerForErp({ pedido }: Payload): Answer {
  if (!pedido.cliente)
    return {
      status: 422,
      body: JSON.stringify({ status: 'recusado', mensagem: 'Cliente sem código no ERP' }),
    };
  return {
    status: 200,
    body: JSON.stringify({ status: 'ok', protocolo: `MT${pedido.pedidoandroid}` }),
  };
}

/** The header first, then each line. They carry ids, by which the ERP knows what comes a second time. */
async function askErp({ publicUrl }: Context, { url, token }: Erp, { pedido, itens }: Payload) {
  const post = async (endpoint: string, body: object): Promise<Answer> => {
    const answer = await askOutside(
      {
        url: `${url.replace(/\/+$/, '')}/${endpoint}`,
        method: 'POST',
        headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
        body: JSON.stringify(body),
      },
      publicUrl,
    );
    return { status: answer.status, body: answer.text };
  };
  const first = await post('pedido', pedido);
  for (const item of itens) {
    if (!isAccepted(first)) break;
    const next = await post('pedido_item', item);
    if (!isAccepted(next)) return next;
  }
  return first;
}

const isAccepted = ({ status }: Answer) => status >= 200 && status < 300;

async function readErp({ asService, hasStandIns }: Context, tenantId: string): Promise<Erp> {
  const [erp] = await asService<Erp>(
    `select coalesce(trim(c.erp_api_url), '') as url, k.erp_api_token as token,
       coalesce(nullif(c.erp_status_pos_envio, ''), 'sent_to_erp') as "statusAfter"
     from empresa_configuracoes c left join get_empresa_credenciais($1) k on true where c.tenant_id = $1`,
    [tenantId],
  );
  if (!erp?.url && !hasStandIns) throw new OutsideFailure('Informe a URL da API do ERP em Agendamento');
  return erp ?? { url: '', token: null, statusAfter: 'sent_to_erp' };
}

function prepare({ pedido, acrescimo }: Stored) {
  const pair = surchargeKey(pedido.condicao_pagamento_codigo, pedido.tabela_preco_codigo);
  const options = { prAcrescimoByPair: new Map([[pair, acrescimo ?? 0]]) };
  return buildMobiletecPayload(pedido, options, { timeZone: TIME_ZONE });
}

/** Builds, sends and logs each order by itself: one that the ERP refuses holds no other back. */
export async function sendToErp(context: Context, tenantId: string, ids: readonly string[], mode: string) {
  const { asService } = context;
  const erp = await readErp(context, tenantId);
  const results = [];
  for (const stored of await asService<Stored>(ORDERS, [tenantId, ids])) {
    const { id, pedido_numero: numero, itens } = stored.pedido;
    let payload: Payload | null = null;
    let answer: Answer | null = null;
    let error: string | null = null;
    let isTaken = false;
    try {
      if (itens.length === 0) throw new Error('Pedido sem itens');
      payload = prepare(stored);
      // Taken before it is sent: a second sender finds nothing left to send.
      const taken = await asService(
        `update pedidos o set enviado_erp_em = now()
         where id = $1 and private.can_go_to_erp(o) returning id`,
        [id],
      );
      isTaken = taken.length > 0;
      // Nobody asked for this one: another process was quicker.
      if (!isTaken && mode === AUTOMATIC) continue;
      if (!isTaken) throw new Error('O pedido já foi enviado ou não pode ser exportado');
      // Nobody edits it from here on; while others were sent somebody may have.
      const [latest] = await asService<Stored>(ORDERS, [tenantId, [id]]);
      payload = prepare(latest!);
      answer = erp.url ? await askErp(context, erp, payload) : answerForErp(payload);
      if (!isAccepted(answer)) throw new Error('O ERP recusou o pedido');
      await asService('update pedidos set status = $3 where id = $1 and tenant_id = $2', [
        id,
        tenantId,
        erp.statusAfter,
      ]);
    } catch (failure) {
      error = failure instanceof Error ? failure.message : String(failure);
      if (isTaken && !(answer && isAccepted(answer)))
        await asService('update pedidos set enviado_erp_em = null where id = $1 and tenant_id = $2', [
          id,
          tenantId,
        ]);
    }
    await asService(
      `insert into erp_export_log (tenant_id, success, pedido_numero, executed_mode, http_status, error, response_body,
         payload_pedido, payload_itens)
       values ($1, $2, $3, $4, $5, $6, $7, $8, $9)`,
      [
        tenantId,
        error === null,
        numero,
        mode,
        answer?.status ?? null,
        error,
        answer?.body ?? null,
        payload?.pedido ?? null,
        payload && JSON.stringify(payload.itens),
      ],
    );
    results.push({ pedido_id: id, success: error === null, error });
  }
  return results;
}
