/*
 * Checks `uploadPicture` end to end on a test backend, by reading the stored object back.
 */
import { expect, test } from 'vitest';
import { supabase } from './client';
import { openTestBackend } from './testBackend';
import { uploadPicture } from './uploads';

test('a picture goes out under a clean name and as what it is; anything else stays', async () => {
  const company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
  const upload = (content: BlobPart, type: string) =>
    uploadPicture('empresa-logo', [company.tenantId, '../Açaí|foto 1?.jpg'], new Blob([content], { type }));

  // FF D8 FF is how a JPEG begins, so the declared text/html must give way to image/jpeg.
  const path = await upload(new Uint8Array([0xff, 0xd8, 0xff, 0xe0]), 'text/html');
  expect(path).toBe(`${company.tenantId}/..-Acai-foto-1-.jpg`);
  const { data } = await supabase.storage.from('empresa-logo').download(path);
  expect(data?.type).toBe('image/jpeg');
  // The declared image/png does not help: the bytes decide, and it is refused before any upload.
  await expect(upload('<script>', 'image/png')).rejects.toThrow('não é uma imagem');
  await company.close();
});
