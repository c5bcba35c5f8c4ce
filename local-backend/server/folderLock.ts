import { mkdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

const HEARTBEAT_MS = 5_000;
const STALE_AFTER_MS = 60_000;

const heldHere = new Set<string>();

/** A folder that cannot be used; the message is for the person at the terminal. */
export class DataFolderError extends Error {}

/**
 * Keeps a folder for this process alone, because two that write to the same files would ruin them. A mark
 * left behind by a killed process does not count: its process is gone, or its heartbeat is (after a restart
 * of the machine another program may carry the same number).
 */
export function lockFolder(path: string): () => void {
  const mark = `${path}.pid`;
  mkdirSync(dirname(path), { recursive: true });
  for (let attempt = 1; ; attempt += 1) {
    try {
      writeFileSync(mark, String(process.pid), { flag: 'wx' });
      break;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
      if (attempt === 3 || isHeld(mark)) {
        throw new DataFolderError(
          `Os dados em ${dirname(path)} já estão em uso por outro início deste aplicativo. Encerre-o com Ctrl+C, ou use outra pasta e outras portas:\n` +
            '  DATA_DIR=.data/2 PORT=5174 BACKEND_PORT=54322 npm start',
        );
      }
      rmSync(mark, { force: true });
    }
  }
  heldHere.add(mark);
  const heartbeat = setInterval(() => {
    const now = new Date();
    try {
      utimesSync(mark, now, now);
    } catch {
      // Removed by hand together with the data: nothing is left to guard.
    }
  }, HEARTBEAT_MS);
  heartbeat.unref();
  return () => {
    clearInterval(heartbeat);
    heldHere.delete(mark);
    rmSync(mark, { force: true });
  };
}

function isHeld(mark: string): boolean {
  try {
    const pid = Number(readFileSync(mark, 'utf8'));
    if (Date.now() - statSync(mark).mtimeMs > STALE_AFTER_MS) return false;
    // An empty mark is being written in this moment.
    return (
      pid === 0 || (heldHere.has(mark) && pid === process.pid) || (pid !== process.pid && isRunning(pid))
    );
  } catch {
    return false;
  }
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}
