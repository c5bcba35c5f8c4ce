import { type MutateOptions, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { explainFailure } from '@/shared/errors';
import { joinRepeats } from '@/shared/joinRepeats';
import { notice, showTitledNotice, type TitledNotice } from '@/shared/notices';
import { type RepeatableIds, repeatableIds } from '@/shared/repeatableIds';
import { refreshTables } from './queries';
import type { Change } from './tableEffects';

type Write<Input, Result> = {
  /**
   * The ids of new rows come from `ids`, `ids()` for the only one and `ids('…')` for each further. They stay the
   * same until the write has succeeded: sent again after a lost answer, it is still one record. A form whose
   * fields may change between two tries passes an id of its own, made when it opens.
   */
  write: (input: Input, ids: RepeatableIds) => Promise<Result>;
  /** Shown when the write is done; leave out where the screen tells it in its own way. */
  success?: string | TitledNotice | ((result: Result, input: Input) => string | TitledNotice | null);
  /** Put before the backend's own text, as in "Erro ao salvar: …". `null` leaves the telling to the screen. */
  failure?: string | null;
  /** For screens that speak in titled notices: the title, with the backend's text under it. */
  failureTitle?: string;
  /** The tables and procedures that it writes: every query resting on them is read again. */
  changes: readonly Change[];
};

type Run<Input, Result> = (input: Input, options?: MutateOptions<Result, Error, Input>) => Promise<Result>;

/** On a weak connection the rows may take minutes to come; the write is done, and its dialog may close. */
const LONGEST_REFRESH_WAIT_MS = 1_500;

/** One write to the backend, with its notices and the queries it makes stale. */
export function useWrite<Input = void, Result = unknown>({
  write,
  success,
  failure,
  failureTitle,
  changes,
}: Write<Input, Result>) {
  const queryClient = useQueryClient();
  const refresh = () => refreshTables(queryClient, ...changes);
  const [idsFor] = useState(repeatableIds);
  const mutation = useMutation<Result, Error, Input>({
    mutationFn: async (input) => {
      const ids = idsFor(input);
      const result = await write(input, ids);
      ids.settle();
      return result;
    },
    onSuccess: (result, input) => {
      const told = typeof success === 'function' ? success(result, input) : success;
      if (typeof told === 'string') notice.success(told);
      else if (told) showTitledNotice(told);
      // Returned, so that a dialog which closes on success opens onto fresh rows.
      return Promise.race([refresh(), new Promise((giveUp) => setTimeout(giveUp, LONGEST_REFRESH_WAIT_MS))]);
    },
    onError: (error) => {
      // It may have arrived although its answer did not, and what was refused has mostly changed meanwhile.
      void refresh();
      if (failure === null) return;
      if (failureTitle) {
        showTitledNotice({ title: failureTitle, description: explainFailure(error), variant: 'destructive' });
        return;
      }
      notice.error(failure ? `${failure}: ${explainFailure(error)}` : explainFailure(error));
    },
  });
  const [mutateAsync] = useState(() => joinRepeats(mutation.mutateAsync as Run<Input, Result>));
  const [mutate] = useState(() => (...call: Parameters<typeof mutateAsync>) => {
    // `onError` has told it.
    mutateAsync(...call).catch(() => {});
  });
  return { ...mutation, mutate, mutateAsync } as typeof mutation;
}
