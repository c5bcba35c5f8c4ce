import { withNetworkTimeout } from '@/backend/network';
import { SEND_LIMIT_MS } from '@/shared/backoff';
import type { Sender } from './sender';

type Request<Answer> = PromiseLike<Answer> & {
  setHeader(name: string, value: string): Request<Answer>;
  abortSignal(signal: AbortSignal): Request<Answer>;
};

/**
 * A request in the name of whoever made the entry. It ends with its time limit: a silent line must neither hold
 * back all that waits behind it, nor let an old write arrive after a newer one.
 */
export async function requestAs<Answer>(
  { authorization }: Pick<Sender, 'authorization'>,
  request: Request<Answer>,
): Promise<Awaited<Answer>> {
  const cancel = new AbortController();
  try {
    return await withNetworkTimeout(
      request.setHeader('Authorization', authorization).abortSignal(cancel.signal),
      SEND_LIMIT_MS,
    );
  } finally {
    cancel.abort();
  }
}
