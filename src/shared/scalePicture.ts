/**
 * Re-encodes a picture by decoding it in an image element, drawing it on a canvas and reading that
 * back as a JPEG. The size may be read only after decoding, as it is zero until then. Whichever
 * step fails, the promise rejects and the object URL is released.
 */
const LONGEST_SIDE = 1024;
const QUALITY = 0.85;

/** A photo as it is sent and kept: a JPEG of at most 1024 pixels. Smaller ones are not enlarged. */
export async function scalePicture(
  picture: Blob,
  longestSide = LONGEST_SIDE,
  quality = QUALITY,
): Promise<Blob> {
  const address = URL.createObjectURL(picture);
  try {
    const image = new Image();
    image.src = address;
    await image.decode().catch((cause) => {
      throw new Error('Falha ao carregar imagem', { cause });
    });
    // With the default limit a 4000 by 3000 photo gives 0.256 and becomes 1024 by 768; 800 by 600
    // gives 1.28, which is held at 1.
    const scale = Math.min(1, longestSide / Math.max(image.naturalWidth, image.naturalHeight));
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(image.naturalWidth * scale);
    canvas.height = Math.round(image.naturalHeight * scale);
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Canvas indisponível');
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    const scaled = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality));
    if (!scaled) throw new Error('Falha ao comprimir');
    return scaled;
  } finally {
    URL.revokeObjectURL(address);
  }
}
