import { expect, type Page } from '@playwright/test';
import { samplePassword } from '../local-backend/sample/people';

/** Every sample login has the same password. */
export const PASSWORD = samplePassword;

export async function fillSignIn(page: Page, email: string, password = PASSWORD) {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Senha', { exact: true }).fill(password);
  await page.keyboard.press('Enter');
}

export async function signIn(page: Page, email: string) {
  await page.goto('/auth');
  await fillSignIn(page, email);
  await expect(page).toHaveURL('/');
}
