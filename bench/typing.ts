import type { Locator } from '@playwright/test';

const SETTLE_MS = 500;

/** The time from each key to the last frame that it changed, measured on the page itself. */
export async function timeTypingInto(field: Locator, paintedTools: string, words: readonly string[]) {
  await field.page().waitForTimeout(SETTLE_MS);
  return field.evaluate(
    async (input, { url, words }) => {
      const { timeTyping } = (await import(url)) as typeof import('./pages/painted.ts');
      return timeTyping(input as HTMLInputElement, words);
    },
    { url: paintedTools, words },
  );
}
