import { queryClient } from './queryClient';

/** Reads again what is on the screen under these head words, and the rest when it is next shown. */
export function refreshQueries(...heads: string[]) {
  for (const head of heads) void queryClient.invalidateQueries({ queryKey: [head] });
}
