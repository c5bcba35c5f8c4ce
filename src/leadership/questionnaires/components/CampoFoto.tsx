/*
 * Takes or picks a photo, uploads it at once and reports the stored reference as the answer. With
 * a value it shows the picture and, unless disabled, a button to remove it; without one, a button
 * that opens the file input. The upload state locks that button until the attempt is over.
 */
import { Button } from '@mantine/core';
import { IconCamera, IconX } from '@tabler/icons-react';
import { useRef, useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { useUnderWay } from '@/kit/fields/filesUnderWay';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { storeAnswerPhoto } from '../data/answerFiles';
import type { StoredFieldProps } from './answerFieldProps';

export function CampoFoto({ label, agendaId, value, onChange, disabled }: StoredFieldProps) {
  const { user } = useAuth();
  const input = useRef<HTMLInputElement>(null);
  const [isSending, setIsSending] = useState(false);
  useUnderWay(isSending);

  // Leaves quietly when no file was chosen. Failures are caught and shown here, so the caller
  // needn't wait for the promise.
  async function send(file: File | undefined) {
    if (!file || !user) return;
    setIsSending(true);
    try {
      onChange(await storeAnswerPhoto(user.id, agendaId, file));
      notice.success('Foto enviada!');
    } catch (error) {
      console.error('Error uploading photo:', error);
      notice.error(explainFailure(error) || 'Erro ao enviar foto');
    }
    // Reached after success and failure alike. This component stays mounted when the photo
    // appears, so without it the button would still be locked once the photo is removed.
    setIsSending(false);
  }

  if (value) {
    return (
      <div>
        <EvidencePicture kept={value} alt="Foto capturada" width="100%" height={220} fit="contain" />
        {!disabled && (
          <Button
            variant="subtle"
            color="red"
            mt="xs"
            leftSection={<IconX size={18} aria-hidden />}
            onClick={() => onChange(null)}
          >
            Remover foto
          </Button>
        )}
      </div>
    );
  }
  // The visible button forwards its click to the hidden input; capture asks mobile browsers for
  // the rear camera.
  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        accept="image/*"
        capture="environment"
        aria-label={label}
        onChange={(event) => {
          // Taken out before the input is emptied, as emptying it also clears its file list.
          const [file] = event.currentTarget.files ?? [];
          // The same file can then be chosen again.
          event.currentTarget.value = '';
          void send(file);
        }}
      />
      <Button
        variant="default"
        leftSection={<IconCamera size={20} aria-hidden />}
        disabled={disabled || isSending}
        onClick={() => input.current?.click()}
      >
        {isSending ? 'Enviando...' : 'Tirar Foto'}
      </Button>
    </>
  );
}
