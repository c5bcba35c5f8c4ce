import { createClient } from '@supabase/supabase-js';
import { anonKey, backendUrl } from './env';
import type { Database } from './types';

export const supabase = createClient<Database>(backendUrl, anonKey);

/** Answers carry data and an error side by side; here the error becomes a thrown one with the backend's text. */
export function dataOrThrow<T>(answer: { data: T; error: { message: string } | null }): NonNullable<T> {
  if (answer.error) throw new Error(answer.error.message, { cause: answer.error });
  return answer.data as NonNullable<T>;
}
