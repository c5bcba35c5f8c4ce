import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { uploadPicture } from '@/backend/uploads';
import { openPage } from '@/shared/device';
import { EVIDENCE_BUCKET, isPictureAddress, storedPathOf } from '../rules/storedPath';

const KEPT_ADDRESS_S = 7 * 24 * 60 * 60;
const SHOWN_ADDRESS_S = 60 * 60;

const signed = async (path: string, seconds: number) =>
  (await supabase.storage.from(EVIDENCE_BUCKET).createSignedUrl(path, seconds)).data?.signedUrl;

/** Stores a picture and answers the address to keep. It ends one day: `freshAddress` gives the one to show. */
export async function storeEvidence(
  path: readonly string[],
  picture: Blob,
  options?: { upsert?: boolean; cacheControl?: string },
): Promise<string> {
  const stored = await uploadPicture(EVIDENCE_BUCKET, path, picture, options);
  return (await signed(stored, KEPT_ADDRESS_S)) ?? stored;
}

/** The kept address of a file opens it for a week only; this one is made anew whenever it is shown or printed. */
export async function freshAddress(kept: string): Promise<string | null> {
  const path = storedPathOf(kept);
  const fresh = path && (await signed(path, SHOWN_ADDRESS_S));
  return fresh || (isPictureAddress(kept) ? kept : null);
}

export const useEvidenceAddress = (kept: string | null | undefined) =>
  useQuery({
    queryKey: ['endereco-comprovante', kept],
    reads: [],
    meta: { keptOnDevice: false },
    queryFn: () => freshAddress(kept!),
    enabled: !!kept,
    staleTime: (SHOWN_ADDRESS_S / 2) * 1000,
    gcTime: (SHOWN_ADDRESS_S / 2) * 1000,
  });

export async function readEvidence(kept: string): Promise<Blob> {
  const address = await freshAddress(kept);
  if (!address) throw new Error('Imagem não encontrada');
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`Imagem não encontrada (${answer.status})`);
  return answer.blob();
}

/** Browsers open no page from an address that holds the picture itself. */
export async function openEvidence(kept: string): Promise<void> {
  const address = await freshAddress(kept);
  if (!address) return;
  await openPage(address.startsWith('data:') ? URL.createObjectURL(await readEvidence(kept)) : address);
}
