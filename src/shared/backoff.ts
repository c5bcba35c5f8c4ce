const FIRST_WAIT_MS = 5_000;
/** Salespeople lose signal for whole mornings; a longer wait would hold their work back after it returns. */
const LONGEST_WAIT_MS = 30 * 60_000;

/** With this many failures an entry is given up and waits for the user. */
export const FAILURES_UNTIL_DEAD = 10;
export const SEND_LIMIT_MS = 20_000;
/** A live send ends within its limit, so an entry "being sent" for this long was left behind by a closed app. */
export const STUCK_AFTER_MS = 2 * 60_000;

/** `failures` counts the one just made: 10 s after the first. */
export const waitAfterFailures = (failures: number) =>
  Math.min(LONGEST_WAIT_MS, FIRST_WAIT_MS * 2 ** failures);
