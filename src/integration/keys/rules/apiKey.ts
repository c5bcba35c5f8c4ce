/*
 * Makes new API keys and holds the rules for their expiry and request limit. Nothing here stores
 * anything: callers get plain values to save or compare.
 */
import { toHex } from '@/shared/toHex';

export const keyExpiries = [
  { value: 'never', label: 'Nunca', days: null },
  { value: '30', label: '30 dias', days: 30 },
  { value: '90', label: '90 dias', days: 90 },
  { value: '180', label: '6 meses', days: 180 },
  { value: '365', label: '1 ano', days: 365 },
] as const;

/** Tells a leaked key at once from any other text. */
export const KEY_START = 'korvalo_';
const RANDOM_BYTES = 36;
const RANDOM_CHARACTERS = 48;
const SHOWN_CHARACTERS = 12;

/** Only `hash` and `prefix` are stored: the whole key exists where it is used, and nowhere else. */
export async function generateApiKey() {
  // At two hex digits a byte, 36 bytes give 72 digits, of which the first 48 stay.
  const random = toHex(crypto.getRandomValues(new Uint8Array(RANDOM_BYTES))).slice(0, RANDOM_CHARACTERS);
  const fullKey = KEY_START + random;
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(fullKey));
  // The hash covers the whole key, `KEY_START` included. The prefix is the eight characters of
  // `KEY_START` and four random ones.
  return { fullKey, hash: toHex(new Uint8Array(digest)), prefix: fullKey.slice(0, SHOWN_CHARACTERS) };
}

/**
 * Null stands for no expiry. `setDate` carries over the month's end: 20 January plus 30 days is
 * day 50, so 19 February. `now` itself stays unchanged, as a copy is moved.
 */
export function expiryOf(days: number | null, now = new Date()): string | null {
  if (days === null) return null;
  const end = new Date(now);
  end.setDate(end.getDate() + days);
  return end.toISOString();
}

const USUAL_LIMIT = 60;
/**
 * "120" gives 120 and "12.9" gives 12. An empty text gives NaN, which isn't above 0, so it falls
 * to 60 just as "0" and "-5" do.
 */
export function requestLimitOf(text: string): number {
  const typed = Number.parseInt(text, 10);
  return typed > 0 ? typed : USUAL_LIMIT;
}

/**
 * A key whose end is exactly `now` hasn't expired yet.
 */
export const isExpired = ({ expires_at }: { expires_at: string | null }, now = new Date()) =>
  expires_at !== null && new Date(expires_at) < now;
