const LONGEST_WAIT_MS = 2_000;

/** For work that may wait until the screen has been drawn. */
export function runWhenIdle(work: () => void) {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout: LONGEST_WAIT_MS });
  else setTimeout(work, 0);
}
