import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

const photo = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAIAAAACUFjqAAAAEklEQVR4nGNQmJCABzGMSmNDAEC2akF23fOaAAAAAElFTkSuQmCC',
  'base64',
);

test('an expense goes from the photographed receipt to the reimbursement, and a lost upload makes no second one', async ({
  page,
}) => {
  const supplier = `Posto ${Date.now()}`;
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/lideranca/despesas/nova');
  await page.getByRole('radio', { name: 'Combustível' }).click();
  await page.getByRole('button', { name: /Toque para editar/ }).click();
  for (const digit of '12345') await page.getByRole('button', { name: digit, exact: true }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await page.getByRole('radio', { name: 'PIX' }).click();
  await page.getByLabel('Fornecedor (opcional)').fill(supplier);
  const save = page.getByRole('button', { name: 'Criar Despesa' });
  await expect(save).toBeDisabled();
  await page
    .getByLabel('Fotografar comprovante')
    .setInputFiles({ name: 'nota fiscal.png', mimeType: 'image/png', buffer: photo });

  await page.route('**/storage/v1/object/supervisor-files/**', (route) => route.abort());
  await save.click();
  await expect(page.getByText(/^Erro ao anexar comprovante/)).toBeVisible();
  await page.unroute('**/storage/v1/object/supervisor-files/**');
  await save.click();

  const card = page.getByRole('link', { name: new RegExp(supplier) });
  await expect(card).toHaveCount(1);
  await card.click();
  await expect(page.getByText('R$ 123,45').first()).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Comprovantes (1)' })).toBeVisible();
  await expect(page.getByText('Documento fiscal válido, sem itens proibidos.')).toBeVisible();
  await page.getByRole('button', { name: 'Enviar para Aprovação' }).click();
  await page.getByRole('button', { name: 'Aprovar' }).click();
  await expect(page.getByText('Despesa aprovada')).toBeVisible();

  await page.goto('/lideranca/despesas');
  await page.getByRole('button', { name: 'Gerar Relatório' }).click();
  const today = new Date().toLocaleDateString('pt-BR');
  await page.getByLabel('Data Inicial').fill(today);
  await page.getByLabel('Data Final').fill(today);
  await page.getByLabel('Data Final').press('Tab');
  await expect(page.getByText('Despesas encontradas: 1')).toBeVisible();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Gerar PDF' }).click();
  expect((await download).suggestedFilename()).toMatch(/^relatorio_despesas_.*\.pdf$/);
  await page.getByRole('button', { name: 'Histórico de Relatórios' }).click();
  await expect(page.getByRole('dialog').getByText('1 despesa')).toBeVisible();
});
