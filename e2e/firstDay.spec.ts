import { expect } from '@playwright/test';
import { addProduct, choose, showTab } from './orderForm';
import { PASSWORD, signIn } from './signIn';
import { test } from './test';

const idOf = (place: number) => `b0000000-0000-4000-8000-${String(place).padStart(12, '0')}`;

const backup = {
  vendedores: [{ id: idOf(1), codigo: '1', nome: 'Vera Vendas' }],
  tabelas_preco: {
    tabelas: [{ id: idOf(1), codigo: '1', nome: 'Varejo' }],
    precos: [{ id: idOf(1), produto_id: idOf(1), tabela_preco_id: idOf(1), preco: 8.5 }],
  },
  formas_pagamento: [{ id: idOf(1), codigo: '1', descricao: 'Boleto' }],
  condicoes_pagamento: [{ id: idOf(1), codigo: '1', descricao: '28 dias', parcelas: 1 }],
  produtos: [{ id: idOf(1), codigo: '5001', nome: 'Café Torrado 500g', preco_base: 8.5 }],
  clientes: [{ id: idOf(1), codigo: '7001', razao_social: 'Mercado Primeiro', uf: 'SP' }],
  clientes_vendedores: [{ id: idOf(1), cliente_id: idOf(1), vendedor_id: idOf(1) }],
};

test('an empty company takes its first order on the day on which it is set up', async ({ page, browser }) => {
  test.setTimeout(120_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@nova.com.br');
  await page.goto('/admin');
  await page.getByLabel('Razão Social').fill('Nova Distribuidora Ltda');
  await page.getByRole('button', { name: 'Salvar Configurações' }).click();
  await expect(page.getByText('Dados salvos')).toBeVisible();

  await page.getByRole('button', { name: 'Importar JSON (Dump)' }).click();
  await page.locator('input[accept=".json"]').setInputFiles({
    name: 'dados.json',
    mimeType: 'application/json',
    buffer: Buffer.from(JSON.stringify(backup)),
  });
  await page.getByRole('button', { name: 'Iniciar Importação' }).click();
  await expect(page.getByText('Importação concluída! 8 registros importados.')).toBeVisible();
  await page.getByRole('dialog').getByText('Fechar', { exact: true }).click();

  const seller = await (await browser.newContext()).newPage();
  const email = `vera-${Date.now()}@nova.com.br`;
  await seller.goto('/auth');
  await seller.getByRole('button', { name: 'Vendedor' }).click();
  await seller.getByLabel('Nome Completo').fill('Vera Vendas');
  await seller.getByLabel('Código da Empresa').fill(await page.locator('code').innerText());
  await seller.getByLabel('Email').fill(email);
  await seller.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await seller.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await seller.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  await expect(seller.getByRole('heading', { name: 'Aguardando Aprovação' })).toBeVisible();

  await page.getByRole('button', { name: 'Equipe de Vendas' }).click();
  await page.getByRole('link', { name: 'Vendedores' }).click();
  await page.getByRole('button', { name: /Vera Vendas/ }).click();
  await page.getByRole('button', { name: /^(Vincular|Gerenciar)/ }).click();
  await page.getByLabel(/email/i).last().fill(email);
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Vincular|Alterar Vínculo)$/ })
    .click();
  await expect(page.getByText('Vendedor vinculado', { exact: true })).toBeVisible();
  await page.goto('/admin?section=usuarios');
  await page
    .getByRole('row', { name: email })
    .getByRole('button', { name: /^Aprovar/ })
    .click();

  await expect(seller).toHaveURL('/', { timeout: 15_000 });
  await seller.getByRole('link', { name: 'Pedidos', exact: true }).click();
  await seller.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await choose(seller, 'Cliente', '7001');
  await showTab(seller, 'Itens');
  await addProduct(seller, '5001', '12');
  await seller.getByRole('button', { name: 'Salvar', exact: true }).click();
  await seller.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(seller.getByText('Pedido criado com sucesso!')).toBeVisible();
});

test('a rule is saved while it is typed, and its field keeps the focus', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=regras-venda');
  const visit = page.getByLabel('Tempo médio de visita por cliente (minutos)');
  await visit.fill('');
  await visit.pressSequentially('45', { delay: 300 });
  await expect(page.getByText('Salvo', { exact: true })).toBeVisible();
  await expect(visit).toBeFocused();
  await page.getByLabel('Exigir geolocalização no pedido').click({ force: true });
  await expect(page.getByText('Salvo', { exact: true })).toHaveCount(2);
  await page.reload();
  await expect(visit).toHaveValue('45');

  await page.getByLabel('Exigir geolocalização no pedido').click({ force: true });
  await expect(page.getByText('Salvo', { exact: true })).toBeVisible();
});
