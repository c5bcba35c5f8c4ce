/*
 * Serves a shop's orders: it takes them, lists them, shows a single one and checks coupons.
 * Showing and coupons come first and need no session; listing and sending need an account, which
 * is found from the proof and never taken from the body. A sent order is checked for shape here
 * and then handed to a database function, whose answer goes back unchanged. Refusals are ordinary
 * answers with the text in erro.
 */
import { couponRefusal } from '../../src/shop/rules/promotions';
import type { EdgeFunction, RowsOf } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { accountOfProof, isUuid, textOf } from './shared/shopAccounts';

const refuse = (erro: string) => Response.json({ erro });

type Coupon = NonNullable<Parameters<typeof couponRefusal>[0]> & {
  codigo: string;
  tipo_desconto: string;
  valor_desconto: number;
};

async function checkCoupon(asService: RowsOf, { vitrine_id, codigo, subtotal }: Record<string, unknown>) {
  if (!isUuid(vitrine_id)) return refuse('Cupom não encontrado');
  // The typed code is put in capitals, so 'bolo10' finds a coupon stored as 'BOLO10'. The float8
  // casts give numbers for the rule to compare, and to_json turns the dates into ISO text.
  const [coupon] = await asService<Coupon>(
    `select codigo, tipo_desconto, valor_desconto::float8, valor_minimo_pedido::float8, limite_uso, usos_realizados,
       ativo, to_json(data_inicio) #>> '{}' as data_inicio, to_json(data_fim) #>> '{}' as data_fim
     from vitrine_cupons where vitrine_id = $1 and codigo = upper($2) and ativo`,
    [vitrine_id, textOf(codigo)],
  );
  // The rule comes from the shop's shared code and also judges a missing coupon, as null. A
  // subtotal that is no number counts as 0.
  const refusal = couponRefusal(coupon ?? null, Number(subtotal) || 0);
  if (refusal || !coupon) return refuse(refusal ?? 'Cupom não encontrado');
  const { tipo_desconto, valor_desconto } = coupon;
  // Just what is needed to work out the discount; limits and use counts stay on the server.
  return Response.json({ cupom: { codigo: coupon.codigo, tipo_desconto, valor_desconto } });
}

/** Whoever knows an order's id may follow it; where it goes and the telephone are not told. */
async function showOrder(asService: RowsOf, id: unknown) {
  if (!isUuid(id)) return Response.json({ pedido: null });
  // Parts and lines are gathered as JSON inside the one query, and coalesce gives an empty list
  // where there are none, so the reader needs no check for null.
  const [pedido] = await asService(
    `select id, status, subtotal::float8, taxa_entrega::float8, total::float8, cliente_nome, tem_split,
       (select coalesce(jsonb_agg(jsonb_build_object('id', s.id, 'origem', s.origem, 'status', s.status,
          'subtotal', s.subtotal) order by s.origem), '[]') from vitrine_subpedidos s where s.pedido_id = p.id) as vitrine_subpedidos,
       (select coalesce(jsonb_agg(jsonb_build_object('id', i.id, 'subpedido_id', i.subpedido_id, 'nome_produto', i.nome_produto,
          'quantidade', i.quantidade, 'subtotal', i.subtotal,
          'produto', coalesce(i.produto_interno_id, i.produto_externo_id)) order by i.nome_produto, i.id), '[]')
        from vitrine_itens_pedido i where i.pedido_id = p.id) as vitrine_itens_pedido
     from vitrine_pedidos p where id = $1`,
    [id],
  );
  return Response.json({ pedido: pedido ?? null });
}

/** Sends an order of a shop's customer, and lists what the account has ordered. */
const answerShopOrders: EdgeFunction = async (request, { asService }) => {
  const body = await bodyOf(request);
  if (body.action === 'show') return showOrder(asService, body.id);
  if (body.action === 'coupon') return checkCoupon(asService, body);
  const account = await accountOfProof(asService, body.sessao);
  // sem_sessao tells a lost session apart from other refusals, without reading the text.
  if (!account) return Response.json({ erro: 'Entre novamente para continuar.', sem_sessao: true });
  if (body.action === 'list') {
    // The newest 50; the id settles the order of those created at the same moment.
    const pedidos = await asService(
      `select id, status, total::float8, cliente_nome, created_at, forma_pagamento from vitrine_pedidos
       where conta_id = $1 order by created_at desc, id limit 50`,
      [account],
    );
    return Response.json({ pedidos });
  }
  // The cast proves nothing about what was sent, which is why the fields are read with ?. and
  // checked below.
  const order = body.pedido as Record<string, unknown> | undefined;
  const lines = order?.itens;
  // Any action left other than 'send' fails here too. The total must be a real number, since
  // Number.isFinite refuses the text '40'. Each quantity is a whole number from 1 to 999,999, so
  // 0, 1.5 and 1,000,000 are refused; combo_id may be absent or null.
  const isWhole =
    body.action === 'send' &&
    isUuid(body.id) &&
    Number.isFinite(order?.total) &&
    Array.isArray(lines) &&
    lines.length <= 500 &&
    lines.every(
      (line) =>
        isUuid(line?.id) &&
        (line.combo_id == null || isUuid(line.combo_id)) &&
        Number.isInteger(line.quantidade) &&
        line.quantidade > 0 &&
        line.quantidade < 1_000_000,
    );
  if (!isWhole) return refuse('Confira as quantidades do pedido.');
  // Spread first, so the two cut texts replace what was sent under the same names.
  const sent = {
    ...order,
    endereco: textOf(order?.endereco, 500),
    observacoes: textOf(order?.observacoes, 1000),
  };
  // The order's id is chosen by the sender, so a repeat after a lost answer carries the same id
  // and can be recognised. The account comes from the session, beside the order and not inside it.
  const [row] = await asService<{ answer: object }>(
    'select private.enviar_pedido_loja($1, $2, $3) as answer',
    [body.id, account, sent],
  );
  // A select of one function call without a from gives its row, hence the assertion.
  return Response.json(row!.answer);
};

export default answerShopOrders;
