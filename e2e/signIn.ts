import { expect, type Page } from '@playwright/test';
import { samplePassword } from '../local-backend/sample/people';

/** Every sample login has the same password. */
export const PASSWORD = samplePassword;

/** With a worker's new backend, the first login and the five answers after it take ten seconds on a busy machine. */
export const ENTRY = { timeout: 30_000 };

export async function fillSignIn(page: Page, email: string, password = PASSWORD) {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Senha', { exact: true }).fill(password);
  await page.keyboard.press('Enter');
}

/** One a person and worker; whoever comes later is signed in on a device that holds nothing else yet. */
const sessions = new Map<string, [key: string, session: string]>();

export async function signIn(page: Page, email: string) {
  const session = sessions.get(email);
  if (session) {
    // Of the same site, without starting the app.
    await page.goto('/version.json');
    await page.evaluate(([key, value]) => localStorage.setItem(key, value), session);
    await page.goto('/');
    return;
  }
  await page.goto('/auth');
  await fillSignIn(page, email);
  // Customers have a home of their own.
  await expect(page).toHaveURL(/:\d+\/(b2b)?$/, ENTRY);
  const stored = await page.evaluate(() =>
    Object.entries(localStorage).find(([key]) => key.endsWith('-auth-token')),
  );
  sessions.set(email, stored!);
}
