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

export async function downloadApk(info: ApkInfo | null): Promise<void> {
  const address = info?.urlDownload || `${siteAddress()}/downloads/korvalo-latest.apk`;
  if (isNativeApp()) return openPage(address);
  const link = document.createElement('a');
  link.href = address;
  link.download = info?.arquivo || DEFAULT_FILE;
  document.body.append(link);
  link.click();
  link.remove();
}
