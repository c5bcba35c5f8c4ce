import { useCallback } from 'react';
import { useSearchParams } from 'react-router';

/** A filter or tab kept in the address, so that going back, reloading and sharing find it again. */
export function useAddressParam<Value extends string>(name: string, fallback: Value) {
  const [params, setParams] = useSearchParams();
  const value = (params.get(name) ?? fallback) as Value;
  const setValue = useCallback(
    (next: Value) =>
      setParams(
        (before) => {
          const changed = new URLSearchParams(before);
          if (next === fallback) changed.delete(name);
          else changed.set(name, next);
          return changed;
        },
        // One step back leaves the page, not the last tab.
        { replace: true, preventScrollReset: true },
      ),
    [setParams, name, fallback],
  );
  return [value, setValue] as const;
}
