import { readAsDataUrl } from '@/shared/saveFile';
import type { Logo } from './drawPdf';

const LARGEST_LOGO_PX = 1_000;

/** Documents take PNG and JPEG; other kinds, and pictures made for posters, are drawn anew. */
function redraw(image: HTMLImageElement): Logo {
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
    const dataUrl = await readAsDataUrl(blob, 'Falha ao ler o logo');
    const image = new Image();
    image.src = dataUrl;
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    if (!width || !height) return null;
    const isReady = /^image\/(png|jpeg)$/.test(blob.type) && Math.max(width, height) <= LARGEST_LOGO_PX;
    return isReady ? { dataUrl, width, height } : redraw(image);
  } catch {
    return null;
  }
}
