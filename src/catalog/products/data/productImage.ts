import { publicAddress, uploadPicture } from '@/backend/uploads';
import { newId } from '@/shared/ids';

const BUCKET = 'produtos-imagens';

/** Stores the picture under a name of its own and answers its public address. */
export async function uploadProductImage(file: File): Promise<string> {
  return publicAddress(
    BUCKET,
    await uploadPicture(BUCKET, [`${newId()}.${file.name.split('.').pop()}`], file),
  );
}
