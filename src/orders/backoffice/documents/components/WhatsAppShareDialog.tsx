import { Button, Group, Textarea, TextInput } from '@mantine/core';
import { IconBrandWhatsapp, IconCheck, IconCopy, IconRestore } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { ViewDialog } from '@/kit/ViewDialog';
import { notice } from '@/shared/notices';
import styles from './WhatsAppShareDialog.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  message: string;
  pdfUrl: string;
  telefone: string;
  onSend: (message: string, telefone: string) => void;
};

const COPIED_MS = 2_000;

async function copy(text: string, done: string, refused: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    notice.success(done);
    return true;
  } catch {
    notice.error(refused);
    return false;
  }
}

/** The message as the customer will get it, to look over before the chat app opens. */
export function WhatsAppShareDialog({ open, onOpenChange, message, pdfUrl, telefone, onSend }: Props) {
  const [phone, setPhone] = useState(telefone);
  const [text, setText] = useState(message);
  const [isCopied, setIsCopied] = useState(false);
  const given = `${open}|${telefone}|${message}`;
  const [taken, setTaken] = useState(given);
  if (given !== taken) {
    setTaken(given);
    setPhone(telefone);
    setText(message);
  }

  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);

  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Compartilhar via WhatsApp" size="md">
      <div className={styles.form}>
        <TextInput
          label="Telefone do destinatario"
          type="tel"
          placeholder="(00) 00000-0000"
          value={phone}
          onChange={(event) => setPhone(event.currentTarget.value)}
        />
        <div>
          <div className={styles.head}>
            <label htmlFor="whatsapp-message">Mensagem</label>
            <Group gap={4} wrap="nowrap">
              <Button
                variant="subtle"
                size="compact-sm"
                title="Restaurar mensagem original"
                leftSection={<IconRestore size={16} aria-hidden />}
                onClick={() => {
                  setText(message);
                  notice.success('Mensagem restaurada');
                }}
              >
                Restaurar
              </Button>
              <Button
                variant="subtle"
                size="compact-sm"
                leftSection={
                  isCopied ? <IconCheck size={16} aria-hidden /> : <IconCopy size={16} aria-hidden />
                }
                onClick={async () => setIsCopied(await copy(text, 'Mensagem copiada!', 'Erro ao copiar'))}
              >
                Copiar
              </Button>
            </Group>
          </div>
          <Textarea
            id="whatsapp-message"
            autosize
            minRows={8}
            maxRows={16}
            placeholder="Digite a mensagem..."
            value={text}
            onChange={(event) => setText(event.currentTarget.value)}
          />
        </div>
        <div>
          <div className={styles.head}>
            <span>Link do PDF</span>
            <Button
              variant="subtle"
              size="compact-sm"
              aria-label="Copiar link do PDF"
              leftSection={<IconCopy size={16} aria-hidden />}
              onClick={() => copy(pdfUrl, 'Link do PDF copiado!', 'Erro ao copiar link')}
            >
              Copiar
            </Button>
          </div>
          <p className={styles.link}>{pdfUrl}</p>
        </div>
        <div className={styles.actions}>
          <Button variant="default" onClick={() => onOpenChange(false)}>
            Cancelar
          </Button>
          <Button
            leftSection={<IconBrandWhatsapp size={20} aria-hidden />}
            onClick={() => onSend(text, phone)}
          >
            Enviar pelo WhatsApp
          </Button>
        </div>
      </div>
    </ViewDialog>
  );
}
