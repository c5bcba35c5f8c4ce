import { deviceText } from './textStorage';

const KEY = 'app:clockAhead';
/** Within a day people know their own hour best; a wrong day puts today's orders under yesterday. */
const WRONG_DAY_MS = 23 * 60 * 60_000;

let aheadMs = Number(deviceText.read(KEY)) || 0;

/** Told with each session that the server gives. */
export function learnServerTime(serverMs: number) {
  aheadMs = Date.now() - serverMs;
  deviceText.write(KEY, String(aheadMs));
}

/** By how much this device's clock runs ahead of the server's; negative when it is behind. */
export const clockAheadMs = () => aheadMs;

/** The moment by which days are told apart, also on a phone whose date is wrong. */
export const rightNow = () => new Date(Date.now() - (Math.abs(aheadMs) > WRONG_DAY_MS ? aheadMs : 0));
