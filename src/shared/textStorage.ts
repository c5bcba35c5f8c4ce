/** The browser's small text storages, which may be missing, full or forbidden: none of these operations throws. */
export type TextStorage = {
  read: (key: string) => string | null;
  /** False when the storage refused the value. */
  write: (key: string, value: string) => boolean;
  remove: (key: string) => void;
};

function textStorage(name: 'localStorage' | 'sessionStorage'): TextStorage {
  // Looked up at each use: where storage is forbidden, naming it is already an error.
  const storage = () => globalThis[name] as Storage | undefined;
  return {
    read(key) {
      try {
        return storage()?.getItem(key) ?? null;
      } catch {
        return null;
      }
    },
    write(key, value) {
      try {
        const target = storage();
        target?.setItem(key, value);
        return target !== undefined;
      } catch {
        return false;
      }
    },
    remove(key) {
      try {
        storage()?.removeItem(key);
      } catch {
        // A storage that refuses this holds nothing that could be read back.
      }
    },
  };
}

/** Survives a restart of the app. */
export const deviceText = textStorage('localStorage');
/** Belongs to one tab and ends with it. */
export const tabText = textStorage('sessionStorage');
