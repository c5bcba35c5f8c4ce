import { isNativeApp, shareFile } from './device';

export function readAsDataUrl(blob: Blob, failure: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new Error(failure));
    reader.readAsDataURL(blob);
  });
}

async function blobToBase64(blob: Blob): Promise<string> {
  const dataUrl = await readAsDataUrl(blob, 'Falha ao ler o arquivo gerado');
  return dataUrl.slice(dataUrl.indexOf(',') + 1);
}

const sanitizeFileName = (name: string) => name.replace(/[^A-Za-z0-9._-]/g, '-');

function download(blob: Blob, name: string) {
  const address = URL.createObjectURL(blob);
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
  // Some browsers begin to read only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 10_000);
}

export type Handover = 'compartilhado' | 'download';

/** Hands a file made by the app to the user: by the phone's share sheet in the native shell, else as a download. */
export async function saveFile(blob: Blob, name: string, title = name): Promise<Handover> {
  if (!isNativeApp()) {
    download(blob, name);
    return 'download';
  }
  await shareFile({ name: sanitizeFileName(name), base64: await blobToBase64(blob), title });
  return 'compartilhado';
}
