import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('customers who stopped buying become leads, and the leads deals', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/leads');
  await page.getByRole('button', { name: 'Gerar Leads' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Gerar Leads' }).click();
  const proposed = page.getByRole('dialog', { name: 'Leads Gerados' });
  await proposed.getByLabel('Selecionar todos').uncheck();
  for (const row of [1, 2]) await proposed.getByRole('row').nth(row).getByRole('checkbox').check();
  await proposed.getByRole('button', { name: 'Salvar 2 Leads' }).click();
  await expect(page.getByText('2 leads salvos com sucesso!')).toBeVisible();
  // All new ones are chosen then; two are enough here.
  await page.getByRole('button', { name: 'Limpar Seleção' }).click();
  for (const row of [1, 2]) await page.getByRole('row').nth(row).getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Criar 2 Oportunidades' }).click();
  await expect(page.getByText('2 oportunidades criadas com sucesso!')).toBeVisible();
  await page.goto('/crm/pipeline');
  await expect(page.getByText(/Lead Automático/).first()).toBeVisible();
});
