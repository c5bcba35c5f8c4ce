import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import { signToken } from '../local-backend/server/tokens';

/** Where the company under test keeps its key: a worker's own, or the app that is already served. */
const companyFolder = () =>
  process.env.PORT && !process.env.CI
    ? (process.env.DATA_DIR ?? '.data')
    : join(process.env.DATA_DIR ?? '.data/e2e', `empresa-${test.info().parallelIndex}`);

/** A shopper's order for one thing that the shop on the page has on sale, written as the backend itself would. */
export async function placeShopOrder(page: Page, shopper: string) {
  const read = page.waitForRequest(/\/rest\/v1\/vitrines\?/);
  await page.reload();
  const backend = new URL((await read).url()).origin;
  const secret = new TextEncoder().encode(await readFile(join(companyFolder(), 'secret.key'), 'utf8'));
  const token = await signToken(secret, { role: 'service_role' }, 600);
  const headers = { apikey: token, authorization: `Bearer ${token}`, prefer: 'return=representation' };
  const insert = async (table: string, data: object) => {
    const answer = await page.request.post(`${backend}/rest/v1/${table}`, { headers, data });
    expect(answer.status(), await answer.text()).toBe(201);
    return (await answer.json())[0];
  };
  const newest = await page.request.get(
    `${backend}/rest/v1/vitrines?select=id,tenant_id,vitrine_produtos(id,preco_venda)&order=created_at.desc&limit=1`,
    { headers },
  );
  const [{ id: vitrine_id, tenant_id, vitrine_produtos }] = await newest.json();
  const { id: produto_interno_id, preco_venda } = vitrine_produtos[0];
  const amounts = { subtotal: preco_venda };
  const order = await insert('vitrine_pedidos', {
    ...{ vitrine_id, tenant_id, ...amounts, total: preco_venda, forma_pagamento: 'pix' },
    ...{ cliente_nome: shopper, cliente_telefone: '(19) 99999-0000' },
  });
  const part = { pedido_id: order.id, vitrine_id, tenant_id, origem: 'distribuidor' };
  const { id: subpedido_id } = await insert('vitrine_subpedidos', { ...part, ...amounts });
  await insert('vitrine_itens_pedido', {
    ...{ pedido_id: order.id, subpedido_id, produto_tipo: 'interno', produto_interno_id, ...amounts },
    ...{ nome_produto: 'Primeira venda', quantidade: 1, preco_unitario: preco_venda },
  });
}
