import type { ErpExportOrder } from '../../src/orders/backoffice/erp/rules/erpOrder';
import { surchargeKey } from '../../src/orders/backoffice/erp/rules/erpOrder';
import { buildMobiletecPayload } from '../../src/orders/backoffice/erp/rules/mobiletec';
import { forCompanyAdmins, Refusal } from './shared/companyAdmins';

export const isStandIn = true;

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
    'itens', coalesce((
      select jsonb_agg(jsonb_build_object(
        'id', i.id, 'pedido_id', o.id, 'produto_codigo', coalesce(p.codigo, ''), 'quantidade', i.quantidade,
        'unidade_codigo', coalesce(u.codigo, 'UN'), 'preco_unitario', i.preco_unitario,
        'fator_conversao', i.fator_conversao, 'campanha_operacao', i.campanha_operacao,
        'percentual_desconto', coalesce(i.percentual_desconto, 0),
        'valor_total', coalesce(i.valor_total, 0), 'preco_tabela', case when pp.id is not null then coalesce(pp.preco, 0) end,
        'margem_percent', pp.margem, 'combo_codigo', i.combo_codigo, 'is_combo', i.combo_id is not null)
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
type Answer = { status: number; body: object };

/** Stands in for the ERP, which knows its customers by their code. */
function askErp({ pedido }: ReturnType<typeof buildMobiletecPayload>): Answer {
  if (!pedido.cliente)
    return { status: 422, body: { status: 'recusado', mensagem: 'Cliente sem código no ERP' } };
  return { status: 200, body: { status: 'ok', protocolo: `MT${pedido.pedidoandroid}` } };
}

function prepare({ pedido, acrescimo }: Stored) {
  const pair = surchargeKey(pedido.condicao_pagamento_codigo, pedido.tabela_preco_codigo);
  const options = { prAcrescimoByPair: new Map([[pair, acrescimo ?? 0]]) };
  return buildMobiletecPayload(pedido, options, { timeZone: TIME_ZONE });
}

/** Builds, sends and logs each order by itself: one that the ERP refuses holds no other back. */
export default forCompanyAdmins(async ({ asService, tenantId, body }) => {
  const { mode = 'manual', pedido_ids: ids } = body;
  if (!Array.isArray(ids) || ids.length === 0) throw new Refusal(400, 'Informe os pedidos a enviar');
  const results = [];
  for (const stored of await asService<Stored>(ORDERS, [tenantId, ids.map(String)])) {
    const { id, pedido_numero: numero, itens } = stored.pedido;
    let payload: ReturnType<typeof buildMobiletecPayload> | null = null;
    let answer: Answer | null = null;
    let error: string | null = null;
    try {
      if (itens.length === 0) throw new Error('Pedido sem itens');
      payload = prepare(stored);
      // Taken before it is sent: a second sender finds nothing left to send.
      const [taken] = await asService<{ status: string }>(
        `update pedidos set enviado_erp_em = now()
         where id = $1 and enviado_erp_em is null and status in ('pending', 'approved')
           and (not requer_aprovacao_preco or aprovado_por is not null)
         returning status`,
        [id],
      );
      if (!taken) throw new Error('O pedido já foi enviado ou não pode ser exportado');
      answer = askErp(payload);
      const isAccepted = answer.status === 200;
      if (!isAccepted) error = 'O ERP recusou o pedido';
      await asService(
        isAccepted
          ? `update pedidos set status = coalesce(
               (select nullif(erp_status_pos_envio, '') from empresa_configuracoes where tenant_id = $2),
               'sent_to_erp')
             where id = $1 and tenant_id = $2`
          : 'update pedidos set enviado_erp_em = null where id = $1 and tenant_id = $2',
        [id, tenantId],
      );
    } catch (failure) {
      error = failure instanceof Error ? failure.message : String(failure);
    }
    await asService(
      `insert into erp_export_log (tenant_id, success, pedido_numero, executed_mode, http_status, error, response_body,
         payload_pedido, payload_itens)
       values ($1, $2, $3, $4, $5, $6, $7, $8, $9)`,
      [
        tenantId,
        error === null,
        numero,
        String(mode),
        answer?.status ?? null,
        error,
        answer && JSON.stringify(answer.body),
        payload?.pedido ?? null,
        payload && JSON.stringify(payload.itens),
      ],
    );
    results.push({ pedido_id: id, success: error === null, error });
  }
  return { ok: true, results };
});
