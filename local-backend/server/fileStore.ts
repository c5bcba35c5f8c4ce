import { randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** Contents by the id of their object. Names that people chose never become paths on the disk. */
export type FileStore = {
  write: (id: string, content: Uint8Array) => Promise<void>;
  read: (id: string) => Promise<Uint8Array | null>;
  remove: (id: string) => Promise<void>;
};

export function createMemoryStore(): FileStore {
  const contents = new Map<string, Uint8Array>();
  return {
    write: async (id, content) => void contents.set(id, content),
    read: async (id) => contents.get(id) ?? null,
    remove: async (id) => void contents.delete(id),
  };
}

export function createFolderStore(folder: string): FileStore {
  return {
    async write(id, content) {
      await mkdir(folder, { recursive: true });
      // A start that breaks off in the middle must not leave half a file in place of a whole one.
      const unfinished = join(folder, `${randomUUID()}.part`);
      await writeFile(unfinished, content);
      await rename(unfinished, join(folder, id));
    },
    async read(id) {
      try {
        return await readFile(join(folder, id));
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null;
        throw error;
      }
    },
    remove: (id) => rm(join(folder, id), { force: true }),
  };
}
