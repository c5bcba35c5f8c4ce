/** A failed load is shown first; the next attempt is the user's. */
const RETRY_AFTER_MS = 500;

/** For a script that `use` reads: once it is there, React draws it at once, without a blank moment. */
export function loadOnce<Loaded>(load: () => Promise<Loaded>) {
  let loading: Promise<Loaded> | undefined;
  return () => {
    loading ??= load().then(
      (loaded) => {
        Object.assign(loading!, { status: 'fulfilled', value: loaded });
        return loaded;
      },
      (error) => {
        setTimeout(() => {
          loading = undefined;
        }, RETRY_AFTER_MS);
        throw error;
      },
    );
    return loading;
  };
}
