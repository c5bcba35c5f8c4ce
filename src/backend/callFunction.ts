import { FunctionsHttpError } from '@supabase/supabase-js';
import { supabase } from './client';

/** The client's own message says only that the call failed; the reason stands in the answer's `error`. */
async function reasonOf(error: Error): Promise<string> {
  if (!(error instanceof FunctionsHttpError)) return error.message;
  const body = await (error.context as Response).json().catch(() => null);
  return typeof body?.error === 'string' && body.error ? body.error : error.message;
}

/**
 * Calls an edge function; a refusal is thrown with the function's own words. Some work for minutes: give those that
 * don't a limit, or a silent line keeps people waiting for good.
 */
export async function callFunction<Answer = unknown>(
  name: string,
  body?: object,
  limitMs?: number,
): Promise<Answer> {
  const { data, error } = await supabase.functions.invoke(name, {
    body: body as Record<string, unknown> | undefined,
    signal: limitMs === undefined ? undefined : AbortSignal.timeout(limitMs),
  });
  if (error) throw new Error(await reasonOf(error), { cause: error });
  if (data?.error) throw new Error(String(data.error));
  return data as Answer;
}
