const VERSIONED_FILE = /\.(js|css|woff|woff2|png|jpg|svg|webp)$/;
const OWN_CACHE = /^(app-shell-|app-assets-|workbox-|assets-cache|runtime-)/;

/** Caches of this app, of any generation. Others on the same site are not ours to delete. */
export const isCacheDesteApp = (name: string) => OWN_CACHE.test(name) || name === 'html-pages';

export const cachesToDelete = (names: readonly string[], current: readonly string[]) =>
  names.filter((name) => isCacheDesteApp(name) && !current.includes(name));

type RequestFacts = { method: string; url: URL; isNavigation: boolean; origin: string };

/** `network`: the worker keeps out, so backend traffic and the version check always see the real answer. */
export function requestKind({ method, url, isNavigation, origin }: RequestFacts) {
  const { pathname } = url;
  if (method !== 'GET' || url.origin !== origin) return 'network';
  if (pathname.startsWith('/~oauth') || pathname.startsWith('/downloads/') || pathname === '/version.json') {
    return 'network';
  }
  if (isNavigation) return 'navigation';
  return pathname.startsWith('/assets/') || VERSIONED_FILE.test(pathname) ? 'versionedFile' : 'network';
}

const isHtml = (answer: Response) => (answer.headers.get('content-type') ?? '').includes('text/html');

/** An image opened in a tab is a navigation, too, and must not take the place of the app's page. */
export const isShellAnswer = (answer: Response) => answer.ok && isHtml(answer);

/** Hosts that answer a missing file with the app's page would leave a page stored as a script. */
export const isVersionedFileAnswer = (answer: Response) => answer.ok && !isHtml(answer);
