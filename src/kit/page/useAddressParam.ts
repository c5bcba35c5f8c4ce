import { useCallback } from 'react';
import { useSearchParams } from 'react-router';
import { currentParams } from './typedAddress';

/** A filter or tab kept in the address, so that going back, reloading and sharing find it again. */
export function useAddressParam<Value extends string>(name: string, fallback: Value) {
  const [params, setParams] = useSearchParams();
  const value = (params.get(name) ?? fallback) as Value;
  const setValue = useCallback(
    (next: Value) => {
      const changed = currentParams();
      if (next === fallback) changed.delete(name);
      else changed.set(name, next);
      // One step back leaves the page, not the last tab.
      setParams(changed, { replace: true, preventScrollReset: true });
    },
    [setParams, name, fallback],
  );
  return [value, setValue] as const;
}
