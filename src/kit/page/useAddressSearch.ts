import { useCallback, useEffect, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import { presentEntry, rememberTyped, unwrittenText, writeAfterDrawing } from './typedAddress';

/**
 * The text of a search, kept in the address like a filter. The router would draw the whole page anew with every
 * letter, so the address changes behind its back; it reads it again with the next step through the history.
 */
export function useAddressSearch(name = 'busca') {
  const { key, pathname, search } = useLocation();
  const [typed, setTyped] = useState({ keys: [] as string[], text: '' });
  const found = useMemo(
    () => unwrittenText(key, name) ?? new URLSearchParams(search).get(name) ?? '',
    [key, name, search],
  );
  const text = typed.keys.includes(key) ? typed.text : found;
  const setText = useCallback(
    (next: string) => {
      // A filter that was just chosen has made a new entry of the history, which the router may not have drawn yet.
      const entry = window.location.pathname === pathname ? presentEntry() : key;
      rememberTyped(entry, name, next);
      setTyped({ keys: [key, entry], text: next });
    },
    [key, pathname, name],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each text that was drawn.
  useEffect(writeAfterDrawing, [text]);
  return [text, setText] as const;
}
