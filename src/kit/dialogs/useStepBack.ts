import { useEffect, useEffectEvent } from 'react';
import { useLayer } from './layers';

/** For a record that stands in the place of its list, on the same page: the device's back button leads to the list. */
export function useStepBack(onBack: () => void) {
  const isTop = useLayer(true);
  const handleKey = useEffectEvent(({ key, isTrusted }: KeyboardEvent) => {
    // The back button arrives as an Escape that no key has sent.
    if (key === 'Escape' && !isTrusted && isTop()) onBack();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
}
