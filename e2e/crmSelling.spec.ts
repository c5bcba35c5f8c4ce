/*
 * Walks two selling paths of the CRM in the browser, both signed in as the administrator. One
 * writes a proposal, downloads its PDF and sends it; the other wins a deal and then looks for its
 * value in the reports. Both choose their contact through `pick`. Within a test the later steps
 * work on the record that the earlier ones made, so their order matters.
 */
import { readFile } from 'node:fs/promises';
import { expect, type Page } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

/**
 * The name is typed as key presses, which go to whatever has the focus, so the first option must
 * be there before typing starts. `field` is a pattern because a button's name may hold more than
 * its label.
 */
async function pick(page: Page, field: RegExp, name: string) {
  await page.getByRole('button', { name: field }).click();
  await page.getByRole('option').first().waitFor();
  await page.keyboard.type(name);
  await page.getByRole('option', { name }).first().click();
}

test('a proposal is written, printed to a PDF and sent to its contact', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/proposals');
  await page.getByRole('button', { name: 'Nova Proposta' }).click();
  await page.getByLabel('Título da Proposta').fill('Cardápio de inverno');
  await pick(page, /^Contato/, 'Beatriz Moura');
  await page.getByRole('button', { name: 'Adicionar Item' }).click();
  await page.getByLabel('Descrição').fill('Caldo pronto');
  await page.getByLabel('Qtd').fill('2');
  await page.getByLabel('Preço Unit.').fill('100');
  await page.getByLabel('Desc. %').fill('10');
  // 2 × 100 gives 200, and 10 % off leaves 180.
  await expect(page.getByText('Total: R$ 180,00')).toBeVisible();
  await page.getByRole('button', { name: 'Criar Proposta' }).click();
  await expect(page.getByText('Proposta criada com sucesso!')).toBeVisible();

  // A locator searches anew at each use: the same `row` opens the proposal here and shows its new
  // status at the end.
  const row = page.getByRole('row').filter({ hasText: 'Cardápio de inverno' }).first();
  await row.getByText('Cardápio de inverno').click();
  // The wait has to begin before the click, or a quick download could pass unnoticed.
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Baixar PDF' }).click(),
  ]);
  expect(file.suggestedFilename()).toMatch(/^proposta-[0-9a-f]{8}\.pdf$/);
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');

  await page.getByRole('button', { name: 'Enviar Proposta' }).click();
  await page.getByRole('dialog').getByText('E-mail', { exact: true }).click();
  await page.getByRole('button', { name: 'Enviar', exact: true }).click();
  await expect(page.getByText('Proposta enviada!')).toBeVisible();
  await expect(row.getByText('Enviada')).toBeVisible();
});

test('a deal won this month moves its target and its seller', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/pipeline');
  await page.getByRole('button', { name: 'Nova Oportunidade' }).click();
  await page.getByLabel('Título').fill('Contrato da rede');
  await page.getByLabel('Valor').fill('500000');
  await pick(page, /^Contato CRM /, 'Beatriz Moura');
  await page.getByRole('button', { name: 'Criar', exact: true }).click();
  await page.getByRole('button', { name: 'Contrato da rede', exact: true }).click();
  await page.getByRole('button', { name: 'Ganho' }).click();
  await expect(page.getByText('Status atualizado!')).toBeVisible();

  await page.goto('/crm/reports?aba=targets');
  // Fits R$ 500.000,00 to R$ 699.999,99: the new deal gives 500.000 and other won deals may add to
  // it.
  await expect(page.getByText(/^R\$\s[56]\d\d\.\d{3},\d\d$/).first()).toBeVisible();
  await page.getByRole('tab', { name: 'Performance' }).click();
  const first = page.getByRole('listitem').filter({ hasText: 'Top Valor' });
  await expect(first).toContainText('Marina Duarte');
  await expect(first).toContainText('R$ 500.000,00');
});
