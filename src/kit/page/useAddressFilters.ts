import { useMemo } from 'react';
import { parseJsonLeniently } from '@/shared/json';
import { useAddressParam } from './useAddressParam';

const isLike = (value: unknown, usual: unknown) =>
  usual === null
    ? value === null || ['string', 'number'].includes(typeof value)
    : typeof value === typeof usual && Array.isArray(value) === Array.isArray(usual);

/**
 * Several filters of one list, kept in the address together. Only what differs from `usual` is written there, and
 * what doesn't fit it is passed over: anybody may have changed the address.
 */
export function useAddressFilters<Filters extends object>(usual: Filters, name = 'filtros') {
  const [text, setText] = useAddressParam<string>(name, '');
  const filters = useMemo((): Filters => {
    const written = parseJsonLeniently<Record<string, unknown>>(text);
    const known = Object.entries(usual).map(([key, value]) =>
      written && Object.hasOwn(written, key) && isLike(written[key], value)
        ? [key, written[key]]
        : [key, value],
    );
    return Object.fromEntries(known) as Filters;
  }, [text, usual]);
  const setFilters = useMemo(
    () => (next: Filters) => {
      const changed = Object.entries(next).filter(
        ([key, value]) => JSON.stringify(value) !== JSON.stringify(usual[key as keyof Filters]),
      );
      setText(changed.length > 0 ? JSON.stringify(Object.fromEntries(changed)) : '');
    },
    [setText, usual],
  );
  return [filters, setFilters] as const;
}
