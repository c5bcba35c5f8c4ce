const running = new Set<string>();

const windowLocks = () => (typeof navigator === 'undefined' ? undefined : navigator.locks);

/** Whether this browser can keep two windows of the app apart for as long as one is at work. */
export const canKeepWindowsApart = () => windowLocks() !== undefined;

/** `work` learns whether the lock is its own. Where the browser has no locks between windows, it always is. */
async function withLock<T>(name: string, options: LockOptions, work: (isOwn: boolean) => Promise<T>) {
  let begun = false;
  const begin = (isOwn: boolean) => {
    begun = true;
    return work(isOwn);
  };
  try {
    const locks = windowLocks();
    if (!locks) return await begin(true);
    return await locks.request(`offline:${name}`, options, (lock) => begin(lock !== null));
  } catch (error) {
    // Some embedded browsers have locks and refuse to give any.
    if (begun) throw error;
    return begin(true);
  }
}

/**
 * Runs the work unless it is under way already, here or in another window of the app; `busy` is the answer
 * then. Without locks, the claims in the local database keep the windows apart.
 */
export async function whileAlone<T>(name: string, busy: T, work: () => Promise<T>): Promise<T> {
  if (running.has(name)) return busy;
  running.add(name);
  try {
    return await withLock(name, { ifAvailable: true }, async (isOwn) => (isOwn ? work() : busy));
  } finally {
    running.delete(name);
  }
}

/** Waits until no other window is at the same work. */
export const oneWindowAtATime = <T>(name: string, work: () => Promise<T>): Promise<T> =>
  withLock(name, {}, work);
