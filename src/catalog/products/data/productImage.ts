import { supabase } from '@/backend/client';
import { newId } from '@/shared/ids';

const BUCKET = 'produtos-imagens';

/** Stores the picture under a name of its own and answers its public address. */
export async function uploadProductImage(file: File): Promise<string> {
  const name = `${newId()}.${file.name.split('.').pop()}`;
  const { error } = await supabase.storage.from(BUCKET).upload(name, file, { contentType: file.type });
  if (error) throw error;
  return supabase.storage.from(BUCKET).getPublicUrl(name).data.publicUrl;
}
