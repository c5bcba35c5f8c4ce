import { useCallback, useState } from 'react';
import { useLocation } from 'react-router';
import { currentParams } from './useAddressParam';

/**
 * The text of a search, kept in the address like a filter. The router would draw the whole page anew with every
 * letter, so the address changes behind its back; it reads it again with the next step through the history.
 */
export function useAddressSearch(name = 'busca') {
  const { key, search } = useLocation();
  const [typed, setTyped] = useState({ key, text: '', isSet: false });
  const text = typed.isSet && typed.key === key ? typed.text : (new URLSearchParams(search).get(name) ?? '');
  const setText = useCallback(
    (next: string) => {
      setTyped({ key, text: next, isSet: true });
      const changed = currentParams();
      if (next) changed.set(name, next);
      else changed.delete(name);
      const query = changed.toString();
      try {
        window.history.replaceState(
          window.history.state,
          '',
          `${window.location.pathname}${query && `?${query}`}`,
        );
      } catch {
        // Some browsers refuse after a hundred changes within seconds; the next letter brings the address up to date.
      }
    },
    [key, name],
  );
  return [text, setText] as const;
}
