import { storedUserId } from '@/backend/client';

export const isStillSignedIn = (userId: string) => storedUserId() === userId;

export const sessionEnded = () =>
  new Error('Sua sessão terminou. Entre novamente para atualizar os dados offline.');

/**
 * Asked by nobody or by somebody else, the backend answers with no rows or with the wrong ones. On the device they would
 * take the place of good ones, and pass for complete.
 */
export async function readAs<T>(userId: string | null, read: () => PromiseLike<T>): Promise<T> {
  if (!userId || !isStillSignedIn(userId)) throw sessionEnded();
  const answer = await read();
  if (!isStillSignedIn(userId)) throw sessionEnded();
  return answer;
}
