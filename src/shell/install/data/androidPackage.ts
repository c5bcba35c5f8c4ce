import { supabase } from '@/backend/client';
import { isNativeApp, openPage } from '@/shared/device';

export type ApkInfo = {
  arquivo?: string;
  versao?: string;
  versionName?: string;
  versionCode?: number;
  modo?: string;
  assinado?: boolean;
  /** The moment the package was built: what tells one package from another. */
  geradoEm?: string;
  urlDownload?: string;
};

const DEFAULT_FILE = 'korvalo.apk';
/** The site that offers the package; the native shell runs from another origin and needs it whole. */
const siteAddress = () => import.meta.env.VITE_SITE_URL || window.location.origin;

export async function fetchWebApkInfo(): Promise<ApkInfo | null> {
  try {
    const answer = await fetch('/downloads/apk-info.json', { cache: 'no-store' });
    return answer.ok ? ((await answer.json()) as ApkInfo) : null;
  } catch {
    return null;
  }
}

export async function fetchApkInfo(): Promise<ApkInfo | null> {
  if (!isNativeApp()) return fetchWebApkInfo();
  try {
    const { data, error } = await supabase.functions.invoke<{ info?: ApkInfo }>('apk-info', {
      method: 'GET',
    });
    return error ? null : (data?.info ?? null);
  } catch {
    return null;
  }
}

export const isApkDifferent = (a: ApkInfo | null, b: ApkInfo | null) =>
  Boolean(a?.geradoEm && b?.geradoEm && a.geradoEm !== b.geradoEm);

const addressOf = (info: ApkInfo | null) =>
  info?.urlDownload || `${siteAddress()}/downloads/korvalo-latest.apk`;

/** A site need not have a package, and many servers answer the app's own page for a file that is missing. */
export async function hasApk(info: ApkInfo | null): Promise<boolean> {
  try {
    const answer = await fetch(addressOf(info), { method: 'HEAD', cache: 'no-store' });
    return answer.ok && !answer.headers.get('content-type')?.includes('text/html');
  } catch {
    // No network, or a package on another host, which lets no page look: the description tells.
    return info !== null;
  }
}

export async function downloadApk(info: ApkInfo | null): Promise<void> {
  const address = addressOf(info);
  if (isNativeApp()) return openPage(address);
  const link = document.createElement('a');
  link.href = address;
  link.download = info?.arquivo || DEFAULT_FILE;
  document.body.append(link);
  link.click();
  link.remove();
}
