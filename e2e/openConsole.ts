import { expect, type Page } from '@playwright/test';
import { PASSWORD } from './signIn';

/** The platform's, with the master password of the sample. */
export async function openConsole(page: Page) {
  await page.goto('/super-admin');
  await page.getByLabel('Senha Master').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Tenants (Multi-Empresa)' })).toBeVisible();
}
