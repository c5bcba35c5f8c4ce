import { useCallback, useEffect, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import { rememberTyped, unwrittenText, writeAfterDrawing } from './typedAddress';

/**
 * The text of a search, kept in the address like a filter. The router would draw the whole page anew with every
 * letter, so the address changes behind its back; it reads it again with the next step through the history.
 */
export function useAddressSearch(name = 'busca') {
  const { key, search } = useLocation();
  const [typed, setTyped] = useState({ key, text: '', isSet: false });
  const found = useMemo(
    () => unwrittenText(key, name) ?? new URLSearchParams(search).get(name) ?? '',
    [key, name, search],
  );
  const text = typed.isSet && typed.key === key ? typed.text : found;
  const setText = useCallback(
    (next: string) => {
      rememberTyped(key, name, next);
      setTyped({ key, text: next, isSet: true });
    },
    [key, name],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each text that was drawn.
  useEffect(writeAfterDrawing, [text]);
  return [text, setText] as const;
}
