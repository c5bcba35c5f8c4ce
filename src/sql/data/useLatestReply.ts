import { useState } from 'react';
import type { BiQueryReply } from '../rules/biReply';

type State = {
  isRunning: boolean;
  /** Of the last run that succeeded. */
  reply: BiQueryReply | null;
  error: string | null;
};

/** Keeps what the newest of several runs answered: a slow earlier one never takes its place. */
export function useLatestReply() {
  const [state, setState] = useState<State>({ isRunning: false, reply: null, error: null });
  const [controls] = useState(() => {
    let newest = 0;
    return {
      /** Null where a newer run has begun meanwhile. */
      async run(ask: () => Promise<BiQueryReply>): Promise<BiQueryReply | null> {
        newest += 1;
        const own = newest;
        setState((before) => ({ ...before, isRunning: true, error: null }));
        const reply = await ask();
        if (own !== newest) return null;
        setState((before) =>
          reply.success
            ? { isRunning: false, reply, error: null }
            : { ...before, isRunning: false, error: reply.error || 'Erro ao executar query' },
        );
        return reply;
      },
      /** Forgets the rows, and whatever is still on its way. */
      clear() {
        newest += 1;
        setState({ isRunning: false, reply: null, error: null });
      },
    };
  });
  return { ...state, ...controls };
}
