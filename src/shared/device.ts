import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import { Network } from '@capacitor/network';
import type { Position } from './geo';

/** The native shell's facilities; in a browser the web answers in their place. The only file that knows the shell. */

/** The shell adds this word to its user agent; the bridge itself may load later than the first question. */
const SHELL_NAME = /\bkorvalo\b/i;

export function isNativeApp(): boolean {
  try {
    return Capacitor.isNativePlatform() || SHELL_NAME.test(navigator.userAgent);
  } catch {
    return false;
  }
}

/** Calls back when the app returns to the foreground of the phone. Never fires in a browser. */
export function onNativeResume(listener: () => void): () => void {
  if (!isNativeApp()) return () => {};
  return removerOf(App.addListener('resume', listener));
}

/** Tells each change of the phone's network. Never fires in a browser, which has its own events. */
export function onNativeNetworkChange(listener: (connected: boolean) => void): () => void {
  if (!isNativeApp()) return () => {};
  return removerOf(Network.addListener('networkStatusChange', ({ connected }) => listener(connected)));
}

/** Whether the phone has a network now; `null` in a browser and where the shell can't tell. */
export async function readNativeNetwork(): Promise<boolean | null> {
  if (!isNativeApp()) return null;
  try {
    return (await Network.getStatus()).connected;
  } catch {
    return null;
  }
}

/** `maximumAge`: a fix that the device took up to so many milliseconds ago will do. */
type PositionOptions = { enableHighAccuracy?: boolean; timeout?: number; maximumAge?: number };

const POSITION_WAIT: PositionOptions = { enableHighAccuracy: true, timeout: 15_000 };

export const hasPositionService = () => isNativeApp() || 'geolocation' in navigator;

/** Where the device is: told by the shell, else by the browser. Fails with the reason to show. */
export async function readPosition(options = POSITION_WAIT): Promise<Position> {
  if (isNativeApp()) {
    try {
      const { Geolocation } = await import('@capacitor/geolocation');
      return (await Geolocation.getCurrentPosition(options)).coords;
    } catch {
      // An older shell lacks the plugin; its browser may know.
    }
  }
  if (!navigator.geolocation) throw new Error('Geolocalização não disponível neste dispositivo');
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      ({ message }) => {
        const isRecent = lastMove !== null && Date.now() - lastMove.at < STILL_THERE_MS;
        if (isRecent) resolve(lastMove!.position);
        else reject(new Error(message || 'Falha ao obter localização'));
      },
      options,
    );
  });
}

/** While a browser watches the position, a single request may wait for the next move, and somebody stands still. */
let lastMove: { position: Position; at: number } | null = null;
const STILL_THERE_MS = 2 * 60_000;

const WATCH: PositionOptions = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 30_000 };

/** Tells where the device is at each move, until the returned function is called. Failures are only logged. */
export function watchPosition(onFix: (position: Position) => void): () => void {
  if (!navigator.geolocation) return () => {};
  const watch = navigator.geolocation.watchPosition(
    ({ coords: { latitude, longitude } }) => {
      lastMove = { position: { latitude, longitude }, at: Date.now() };
      onFix(lastMove.position);
    },
    ({ message }) => console.warn('Geolocation error:', message),
    WATCH,
  );
  return () => navigator.geolocation.clearWatch(watch);
}

/** Opens a page in the shell's own viewer, or in a new window where there is none. */
export async function openPage(url: string): Promise<void> {
  try {
    if (!isNativeApp()) throw new Error('no shell');
    await Browser.open({ url });
  } catch {
    window.open(url, '_blank', 'noopener,noreferrer');
  }
}

/** Writes a file made on the device into the shell's cache and opens the phone's share sheet with it. */
export async function shareFile(file: { name: string; base64: string; title: string }): Promise<void> {
  const [{ Directory, Filesystem }, { Share }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
  ]);
  const { uri } = await Filesystem.writeFile({
    path: file.name,
    data: file.base64,
    directory: Directory.Cache,
  });
  await Share.share({ title: file.title, files: [uri] });
}

/** A plugin that the installed shell lacks must not stop the app: its events simply never come. */
function removerOf(adding: Promise<{ remove: () => Promise<void> }>): () => void {
  let removed = false;
  const handle = adding.catch(() => null);
  return () => {
    if (removed) return;
    removed = true;
    void handle.then((found) => found?.remove());
  };
}
