import { objectName } from '@/shared/objectName';
import { PICTURE_START_BYTES, pictureTypeOf } from '@/shared/pictures';
import { supabase } from './client';

type Options = {
  contentType?: string;
  upsert?: boolean;
  cacheControl?: string;
  headers?: Record<string, string>;
};

/** Stores a file under the folders and the name in `path`, and answers the path that it got. */
export async function uploadFile(
  bucket: string,
  path: readonly string[],
  content: Blob,
  options: Options = {},
): Promise<string> {
  const name = objectName(...path);
  const { error } = await supabase.storage
    .from(bucket)
    .upload(name, content, { contentType: content.type, ...options });
  if (error) throw error;
  return name;
}

/** As `uploadFile`, for what must be a picture, whatever its name says. */
export async function uploadPicture(
  bucket: string,
  path: readonly string[],
  picture: Blob,
  options: Omit<Options, 'contentType'> = {},
): Promise<string> {
  const start = new Uint8Array(await picture.slice(0, PICTURE_START_BYTES).arrayBuffer());
  const contentType = pictureTypeOf(start);
  if (!contentType) throw new Error('O arquivo não é uma imagem. Envie JPG, PNG ou WebP.');
  // The client library sends the type of a blob, not the one in its options.
  const typed = picture.type === contentType ? picture : picture.slice(0, picture.size, contentType);
  return uploadFile(bucket, path, typed, { ...options, contentType });
}

export const publicAddress = (bucket: string, path: string) =>
  supabase.storage.from(bucket).getPublicUrl(path).data.publicUrl;
