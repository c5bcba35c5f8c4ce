import { deviceText } from '@/shared/textStorage';

const LAST_USER_KEY = 'app:lastUserId';

/** The last person with a session on this device: whoever the app may greet without a network. */
export const readLastUserId = () => deviceText.read(LAST_USER_KEY);

export function writeLastUserId(userId: string | null) {
  if (userId) deviceText.write(LAST_USER_KEY, userId);
  else deviceText.remove(LAST_USER_KEY);
}
