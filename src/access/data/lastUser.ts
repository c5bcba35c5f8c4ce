import { deviceText } from '@/shared/textStorage';

const LAST_USER_KEY = 'app:lastUserId';

/** The last person with a session on this device: whoever the app may greet without a network. */
export const readLastUserId = () => deviceText.read(LAST_USER_KEY);

/** Another tab has signed the person out. */
export function onSignedOutElsewhere(listener: () => void) {
  const listen = ({ key, newValue }: StorageEvent) => {
    if (key === LAST_USER_KEY && newValue === null) listener();
  };
  window.addEventListener('storage', listen);
  return () => window.removeEventListener('storage', listen);
}

export function writeLastUserId(userId: string | null) {
  if (userId) deviceText.write(LAST_USER_KEY, userId);
  else deviceText.remove(LAST_USER_KEY);
}
