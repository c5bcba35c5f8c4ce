/*
 * Captures a signature on a canvas, stores it as a PNG and reports the stored reference as the
 * answer. The presence of a value decides what is shown: the saved picture, or the drawing
 * surface. Saving moves from the second to the first and clearing moves back, both through the
 * parent's onChange.
 */
import { Button, Group, Text } from '@mantine/core';
import { useEffect, useRef, useState } from 'react';
import SignaturePad from 'signature_pad';
import { useAuth } from '@/access/data/AuthProvider';
import { useUnderWay } from '@/kit/fields/filesUnderWay';
import { REFUSED } from '@/kit/fields/refusedField';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { notice } from '@/shared/notices';
import { storeSignature } from '../data/answerFiles';
import type { StoredFieldProps } from './answerFieldProps';
import styles from './CampoAssinatura.module.css';

/** Drawn by finger or mouse; counts once it is saved with its own button. */
export const CampoAssinatura = (props: StoredFieldProps) =>
  props.value ? <StoredSignature {...props} /> : <Drawing {...props} />;

/**
 * Clearing reports null, which brings back an empty drawing surface; nothing here deletes the
 * stored file.
 */
const StoredSignature = ({ label, value, onChange, disabled }: StoredFieldProps) => (
  <div>
    <EvidencePicture kept={value} alt={label} width="100%" height={200} fit="contain" />
    <Group gap="xs" mt="xs">
      <Button variant="default" disabled={disabled} onClick={() => onChange(null)}>
        Limpar
      </Button>
      <Text c="green">✓ Assinatura registrada</Text>
    </Group>
  </div>
);

function Drawing({ label, agendaId, onChange, disabled }: StoredFieldProps) {
  const { user } = useAuth();
  const canvas = useRef<HTMLCanvasElement>(null);
  // Held in a ref because the pad is changed in place by its own methods and must survive renders.
  const pad = useRef<SignaturePad | null>(null);
  const [isDrawn, setIsDrawn] = useState(false);
  const [isSaving, setIsSaving] = useState(false);
  useUnderWay(isSaving);
  const isLocked = disabled || isSaving;

  // Runs once after mounting. The canvas size must be set before scaling, since setting it resets
  // the context: 300 pixels wide at a ratio of 2 become 600 points, and strokes still use the 300.
  useEffect(() => {
    const surface = canvas.current!;
    // As many points as the screen has, or the strokes would be blurred and beside the finger.
    const scale = Math.max(window.devicePixelRatio, 1);
    surface.width = surface.offsetWidth * scale;
    surface.height = surface.offsetHeight * scale;
    surface.getContext('2d')?.scale(scale, scale);
    const made = new SignaturePad(surface, { backgroundColor: '#fff', penColor: '#000' });
    made.addEventListener('beginStroke', () => setIsDrawn(true));
    pad.current = made;
    return () => made.off();
  }, []);

  // Must stay below the effect that makes the pad: effects run in order, and a new pad listens at
  // once, so a disabled field has to be switched off afterwards.
  useEffect(() => {
    if (isLocked) pad.current?.off();
    else pad.current?.on();
  }, [isLocked]);

  // Clearing the pad sends no event that resets isDrawn, so it is done by hand.
  function clear() {
    pad.current?.clear();
    setIsDrawn(false);
  }

  async function save() {
    if (!user || pad.current?.isEmpty()) return notice.error('Desenhe uma assinatura primeiro');
    setIsSaving(true);
    try {
      // toBlob works with a callback and yields null when it fails; the promise makes it
      // awaitable, and the null becomes an error for the catch below.
      const drawing = await new Promise<Blob | null>((done) => canvas.current!.toBlob(done, 'image/png'));
      if (!drawing) throw new Error('Falha ao ler a assinatura');
      onChange(await storeSignature(user.id, agendaId, drawing));
      notice.success('Assinatura salva!');
    } catch (error) {
      console.error('Error saving signature:', error);
      notice.error('Erro ao salvar assinatura');
      // Unlocked after a failure alone, so the drawing remains and can be saved again. After
      // success the new value replaces this component.
      setIsSaving(false);
    }
  }

  return (
    // Drawn and not saved, it would be lost with the page.
    <div tabIndex={-1} {...(isDrawn && REFUSED)}>
      <canvas ref={canvas} className={styles.pad} role="img" aria-label={`${label}: área para assinar`} />
      <Group gap="xs" mt="xs">
        <Button variant="default" disabled={isLocked || !isDrawn} onClick={clear}>
          Limpar
        </Button>
        <Button variant="light" disabled={isLocked || !isDrawn} onClick={save}>
          {isSaving ? 'Salvando...' : 'Salvar'}
        </Button>
      </Group>
      {isDrawn && !isSaving && (
        <Text size="sm" fw={600} mt="xs">
          Salve ou limpe a assinatura para continuar.
        </Text>
      )}
    </div>
  );
}
