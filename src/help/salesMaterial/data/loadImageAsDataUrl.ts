/*
 * Turns an image address into a data URL together with its size in pixels. An image element loads
 * it first to give the natural width and height, then a fetch reads the bytes; a failure in either
 * step rejects the promise.
 */
import { readAsDataUrl } from '@/shared/saveFile';

export type LoadedPicture = { data: string; width: number; height: number };

export async function loadImageAsDataUrl(address: string): Promise<LoadedPicture> {
  const { naturalWidth: width, naturalHeight: height } = await new Promise<HTMLImageElement>(
    (resolve, reject) => {
      const image = new Image();
      // Has to be set before src, because setting src starts the request.
      image.crossOrigin = 'anonymous';
      image.onload = () => resolve(image);
      image.onerror = () => reject(new Error(`Failed to load image: ${address}`));
      image.src = address;
    },
  );
  // The page has shown most of them already.
  const answer = await fetch(address, { cache: 'force-cache' });
  if (!answer.ok) throw new Error(`Failed to fetch image: ${address} (${answer.status})`);
  const failure = `Failed to read image blob: ${address}`;
  const blob = await answer.blob().catch((cause) => {
    throw new Error(failure, { cause });
  });
  return { data: await readAsDataUrl(blob, failure), width, height };
}
