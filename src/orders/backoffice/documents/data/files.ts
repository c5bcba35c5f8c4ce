/*
 * Moves finished files out of the app and brings logos in. A PDF goes either as base64 to the
 * native share sheet or through a temporary link to the browser's downloads, and the answer tells
 * which way was taken. A logo is fetched, read as a data URL, decoded for its size and redrawn if
 * its kind or size does not suit.
 */
import { isNativeApp, shareFile } from '@/shared/device';
import type { Logo } from './drawPdf';

function readAsDataUrl(blob: Blob, failure: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new Error(failure));
    reader.readAsDataURL(blob);
  });
}

export async function blobToBase64(blob: Blob): Promise<string> {
  const dataUrl = await readAsDataUrl(blob, 'Falha ao ler o PDF gerado');
  // Keeps what follows the comma: "data:application/pdf;base64,AAAA" gives "AAAA".
  return dataUrl.slice(dataUrl.indexOf(',') + 1);
}

/**
 * Accents and spaces become dashes too: "Nota 1ª.pdf" turns into "Nota-1-.pdf".
 */
export const sanitizeFileName = (name: string) => name.replace(/[^A-Za-z0-9._-]/g, '-');

export const sharePdfNative = async (blob: Blob, fileName: string, title: string) =>
  shareFile({ name: sanitizeFileName(fileName), base64: await blobToBase64(blob), title });

export function downloadFile(blob: Blob, fileName: string) {
  const address = URL.createObjectURL(blob);
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
  // Some browsers begin to read only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 10_000);
}

export type Handover = 'compartilhado' | 'download';

/** The phone's share sheet inside the native shell, a download in a browser. */
export async function saveOrSharePdf(blob: Blob, fileName: string, title = fileName): Promise<Handover> {
  if (isNativeApp()) {
    await sharePdfNative(blob, fileName, title);
    return 'compartilhado';
  }
  downloadFile(blob, fileName);
  return 'download';
}

const LARGEST_LOGO_PX = 1_000;

/** Documents take PNG and JPEG; other kinds, and pictures made for posters, are drawn anew. */
function redraw(image: HTMLImageElement): Logo {
  // The cap of 1 prevents enlarging: 4000 × 2000 gets 0.25 and ends as 1000 × 500, while 300 × 200
  // keeps its size.
  const scale = Math.min(1, LARGEST_LOGO_PX / Math.max(image.naturalWidth, image.naturalHeight));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(image.naturalWidth * scale);
  canvas.height = Math.round(image.naturalHeight * scale);
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { dataUrl: canvas.toDataURL('image/png'), width: canvas.width, height: canvas.height };
}

/** Null on any failure: a document without its logo is better than none. */
export async function loadImageAsDataUrl(address: string): Promise<Logo | null> {
  try {
    const answer = await fetch(address);
    if (!answer.ok) return null;
    const blob = await answer.blob();
    // The picture is loaded from its data URL, not its address, so a foreign origin cannot bar the
    // canvas in redraw from being read back.
    const dataUrl = await readAsDataUrl(blob, 'Falha ao ler o logo');
    const image = new Image();
    image.src = dataUrl;
    // The natural sizes are reliable only after decoding; a broken picture rejects here and ends
    // as null.
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    if (!width || !height) return null;
    const isReady = /^image\/(png|jpeg)$/.test(blob.type) && Math.max(width, height) <= LARGEST_LOGO_PX;
    return isReady ? { dataUrl, width, height } : redraw(image);
  } catch {
    return null;
  }
}
