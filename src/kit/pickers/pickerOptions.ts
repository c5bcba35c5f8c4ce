import { useEffect, useMemo, useState } from 'react';
import { explainFailure } from '@/shared/errors';
import { textFinder } from '@/shared/text';

export type PickerOption = {
  value: string;
  label: string;
  description?: string;
  /** Further words that find the option, such as a code or a document number. */
  keywords?: string;
  disabled?: boolean;
  /** Shown as a dot before the label. */
  color?: string;
};

export type OptionSearch = (text: string) => Promise<readonly PickerOption[]>;

type Found = { options: readonly PickerOption[]; isLoading: boolean; error: string | null };

/** Long enough to skip the letters of a word being typed. */
const SEARCH_PAUSE_MS = 250;

/** The options that fit the typed text, from the given list or from a search elsewhere. */
export function useFoundOptions(
  options: readonly PickerOption[],
  search: OptionSearch | undefined,
  text: string,
) {
  const remote = useRemoteOptions(search, text);
  const find = useMemo(
    () => textFinder(options, ({ label, description, keywords }) => [label, description, keywords]),
    [options],
  );
  const local = useMemo(() => find(text), [find, text]);
  return search ? remote : { options: local, isLoading: false, error: null };
}

function useRemoteOptions(search: OptionSearch | undefined, text: string): Found {
  const [found, setFound] = useState<Found & { of: string }>({
    options: [],
    isLoading: true,
    error: null,
    of: text,
  });
  useEffect(() => {
    if (!search) return;
    // An answer to an older text may come last; it is no longer wanted.
    let isWanted = true;
    setFound((before) => ({ ...before, isLoading: true, error: null, of: text }));
    const timer = setTimeout(
      () =>
        search(text).then(
          (options) => isWanted && setFound({ options, isLoading: false, error: null, of: text }),
          (error) =>
            isWanted && setFound({ options: [], isLoading: false, error: explainFailure(error), of: text }),
        ),
      text ? SEARCH_PAUSE_MS : 0,
    );
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [search, text]);
  // Until the effect has run, the answer is still that to the text before.
  return { ...found, isLoading: found.isLoading || found.of !== text };
}
