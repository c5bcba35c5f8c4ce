/*
 * Drives the platform's console through its own screens: it signs in, creates a company, switches
 * one more module on and reads the invitation link for the owner. The console must be open before
 * a company can be invited.
 */
import { expect, type Page } from '@playwright/test';
import { PASSWORD } from './signIn';

/** The platform's, with the master password of the sample. */
export async function openConsole(page: Page) {
  await page.goto('/super-admin');
  await page.getByLabel('Senha Master').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Tenants (Multi-Empresa)' })).toBeVisible();
}

/**
 * The label must match in full, since a part of it could also fit another field; the option may
 * match in part, and the first one is taken.
 */
export async function pick(page: Page, field: string, option: string) {
  await page.getByLabel(field, { exact: true }).click();
  await page.getByRole('option', { name: option }).first().click();
}

/** Makes a company that has one more module than a new one, and answers the link that invites its owner. */
export async function inviteCompany(page: Page, name: string, module: string): Promise<string> {
  await page.getByRole('button', { name: 'Novo Tenant' }).click();
  await page.getByLabel('Nome Fantasia').fill(name);
  await page.getByRole('button', { name: 'Criar', exact: true }).click();
  await expect(page.getByText('Tenant criado com sucesso')).toBeVisible();
  await page.getByRole('button', { name: `Gerenciar Módulos de ${name}` }).click();
  await page.getByLabel(module).click();
  await page.getByRole('button', { name: 'Salvar Módulos' }).click();
  // The saved count must be in the row before the invitation is made, or the link could come ahead
  // of the module.
  await expect(page.getByRole('row', { name }).getByText('3 módulos')).toBeVisible();
  await page.getByText(name).first().click();
  await page.getByRole('button', { name: 'Gerar Convite' }).click();
  await pick(page, 'Papel', 'Proprietário');
  await page.getByRole('button', { name: 'Gerar Link' }).click();
  return page.getByRole('textbox', { name: 'Link de Convite' }).inputValue();
}
