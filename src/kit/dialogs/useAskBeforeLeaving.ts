import { useEffect, useEffectEvent } from 'react';
import { useLeavePage } from './backButton';
import { confirmAction } from './confirmAction';
import { useLayer } from './layers';
import { useUnsavedWork } from './useUnsavedWork';

type Question = Omit<Parameters<typeof confirmAction>[0], 'danger' | 'signal'>;

/**
 * For a form that is a page itself: answers the way out of it, which asks first while something is unsaved. The
 * device's back button asks as well, and then leads to `home`.
 */
export function useAskBeforeLeaving(isChanged: boolean, home: string, question: Question) {
  const leavePage = useLeavePage();
  const isTop = useLayer(isChanged);
  useUnsavedWork(isChanged);

  async function leave(to = home) {
    if (isChanged && !(await confirmAction({ ...question, danger: true }))) return;
    await leavePage(to);
  }

  const handleKey = useEffectEvent(({ key, isTrusted }: KeyboardEvent) => {
    // The back button arrives as an Escape that no key has sent; the key itself leaves no page.
    if (key === 'Escape' && !isTrusted && isTop()) void leave();
  });
  useEffect(() => {
    if (!isChanged) return;
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [isChanged]);
  return leave;
}
