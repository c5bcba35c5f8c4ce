import { useContext, useEffect, useEffectEvent } from 'react';
import { useLeavePage } from './backButton';
import { useLayer } from './layers';
import { mayLeave } from './mayLeave';
import { holdWork, type LeaveQuestion, PlaceParamsContext } from './typedWork';
import { useUnsavedWork } from './useUnsavedWork';

const usualQuestion: LeaveQuestion = {
  title: 'Descartar alterações?',
  message: 'O que você preencheu ainda não foi salvo.',
  confirmLabel: 'Descartar',
  cancelLabel: 'Continuar editando',
};

/**
 * For a form on the page itself: whatever leads away from it asks first while something is unsaved. The device's back
 * button then leads to `home`, or to where the user came from. Answers that way out.
 */
export function useAskBeforeLeaving(isChanged: boolean, home?: string, question = usualQuestion) {
  const params = useContext(PlaceParamsContext);
  const leavePage = useLeavePage(params);
  const isTop = useLayer(isChanged);
  useUnsavedWork(isChanged);

  async function leave(to = home) {
    if (await mayLeave()) await leavePage(to);
  }

  const hold = useEffectEvent(() => holdWork(params, question));
  const handleKey = useEffectEvent(({ key, isTrusted }: KeyboardEvent) => {
    // The back button arrives as an Escape that no key has sent; the key itself leaves no page.
    if (key === 'Escape' && !isTrusted && isTop()) void leave();
  });
  useEffect(() => {
    if (!isChanged) return;
    const release = hold();
    const listen = (event: KeyboardEvent) => handleKey(event);
    // The browser asks in words of its own before it closes or reloads the page.
    const stay = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('keydown', listen);
    window.addEventListener('beforeunload', stay);
    return () => {
      release();
      window.removeEventListener('keydown', listen);
      window.removeEventListener('beforeunload', stay);
    };
  }, [isChanged]);
  return leave;
}
