const running = new Set<string>();

const windowLocks = () => (typeof navigator === 'undefined' ? undefined : navigator.locks);

/** Whether this browser can keep two windows of the app apart for as long as one is at work. */
export const canKeepWindowsApart = () => windowLocks() !== undefined;

/**
 * Runs the work unless it is under way already, here or in another window of the app; `busy` is the answer
 * then. Where the browser has no locks between windows, the claims in the local database keep them apart.
 */
export async function whileAlone<T>(name: string, busy: T, work: () => Promise<T>): Promise<T> {
  if (running.has(name)) return busy;
  running.add(name);
  let begun = false;
  const begin = () => {
    begun = true;
    return work();
  };
  try {
    const locks = windowLocks();
    if (!locks) return await begin();
    return await locks.request(`offline:${name}`, { ifAvailable: true }, (lock) => (lock ? begin() : busy));
  } catch (error) {
    // Some embedded browsers have locks and refuse to give any.
    if (begun) throw error;
    return await begin();
  } finally {
    running.delete(name);
  }
}

/** Waits until no other window is at the same work. */
export async function oneWindowAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  let begun = false;
  const begin = () => {
    begun = true;
    return work();
  };
  try {
    const locks = windowLocks();
    return locks ? await locks.request(`offline:${name}`, begin) : await begin();
  } catch (error) {
    if (begun) throw error;
    return begin();
  }
}
