import type { EdgeFunction } from '../server/functionRoutes';
import { accountOfProof, isUuid, textOf } from './shared/shopAccounts';

const refuse = (erro: string) => Response.json({ erro });

/** Sends an order of a shop's customer, and lists what the account has ordered. */
const answerShopOrders: EdgeFunction = async (request, { asService }) => {
  const body = ((await request.json().catch(() => null)) ?? {}) as Record<string, unknown>;
  const account = await accountOfProof(asService, body.sessao);
  if (!account) return Response.json({ erro: 'Entre novamente para continuar.', sem_sessao: true });
  if (body.action === 'list') {
    const pedidos = await asService(
      `select id, status, total::float8, cliente_nome, created_at, forma_pagamento from vitrine_pedidos
       where conta_id = $1 order by created_at desc, id limit 50`,
      [account],
    );
    return Response.json({ pedidos });
  }
  const order = body.pedido as Record<string, unknown> | undefined;
  const lines = order?.itens;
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
  const sent = {
    ...order,
    endereco: textOf(order?.endereco, 500),
    observacoes: textOf(order?.observacoes, 1000),
  };
  const [row] = await asService<{ answer: object }>(
    'select private.enviar_pedido_loja($1, $2, $3) as answer',
    [body.id, account, sent],
  );
  return Response.json(row!.answer);
};

export default answerShopOrders;
