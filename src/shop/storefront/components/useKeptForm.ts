import { useState } from 'react';
import { parseJsonLeniently } from '@/shared/json';
import { tabText } from '@/shared/textStorage';

/**
 * What a shopper types survives a look back at the shop and a reload, as long as the tab is open. Secrets are named,
 * and only stay on the screen.
 */
export function useKeptForm<Form extends object>(
  key: string,
  blank: Form,
  secrets: readonly (keyof Form)[] = [],
) {
  const [form, setForm] = useState<Form>(() => ({
    ...blank,
    ...parseJsonLeniently<Partial<Form>>(tabText.read(key)),
  }));
  return {
    form,
    change: (changes: Partial<Form>) =>
      setForm((typed) => {
        const next = { ...typed, ...changes };
        const open = Object.entries(next).filter(([name]) => !secrets.includes(name as keyof Form));
        tabText.write(key, JSON.stringify(Object.fromEntries(open)));
        return next;
      }),
    forget: () => tabText.remove(key),
  };
}
