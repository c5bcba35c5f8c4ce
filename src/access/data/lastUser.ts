const LAST_USER_KEY = 'app:lastUserId';

/** The last person with a session on this device: whoever the app may greet without a network. */
export function readLastUserId(): string | null {
  try {
    return localStorage.getItem(LAST_USER_KEY);
  } catch {
    return null;
  }
}

export function writeLastUserId(userId: string | null) {
  try {
    if (userId) localStorage.setItem(LAST_USER_KEY, userId);
    else localStorage.removeItem(LAST_USER_KEY);
  } catch {
    // Without storage there is no offline start on this device anyway.
  }
}
