/*
 * Uploads the pictures that answer a question: photos are checked and scaled down before they go
 * to the evidence bucket, while signatures are stored as drawn. Both share one scheme for naming
 * files.
 */
import { publicAddress, uploadPicture } from '@/backend/uploads';
import { storeEvidence } from '@/leadership/evidence/data/evidence';
import { EVIDENCE_BUCKET } from '@/leadership/evidence/rules/storedPath';
import { scalePicture } from '@/shared/scalePicture';

const MOST_BYTES = 10 * 1024 * 1024;
const LONGEST_SIDE = 1600;
const QUALITY = 0.8;

/**
 * The time in milliseconds gives a retaken picture a new name: user "u1" and appointment "a1"
 * yield "u1" and "a1_foto_1700000000000.jpg".
 */
const pathOf = (userId: string, agendaId: string, kind: string) => [
  userId,
  `${agendaId}_${kind}_${Date.now()}.${kind === 'foto' ? 'jpg' : 'png'}`,
];

/** Answers the address to keep. */
export async function storeAnswerPhoto(userId: string, agendaId: string, picked: File): Promise<string> {
  // Type and size are checked before scaling, so an unsuitable file is never processed. Exactly
  // 10,485,760 bytes still passes.
  if (!picked.type.startsWith('image/')) throw new Error('Apenas imagens são permitidas');
  if (picked.size > MOST_BYTES) throw new Error('Arquivo muito grande (máx. 10MB)');
  const photo = await scalePicture(picked, LONGEST_SIDE, QUALITY);
  const path = await uploadPicture(EVIDENCE_BUCKET, pathOf(userId, agendaId, 'foto'), photo, {
    upsert: true,
  });
  return publicAddress(EVIDENCE_BUCKET, path);
}

export const storeSignature = (userId: string, agendaId: string, drawing: Blob) =>
  storeEvidence(pathOf(userId, agendaId, 'assinatura'), drawing, { upsert: true });
