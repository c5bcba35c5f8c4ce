/*
 * Shows an editable phone number and message beside a read-only PDF link, and hands the edited
 * pair to the caller. The props are starting values that are copied into local state; typing
 * changes the copies alone. When the dialog opens or closes, or other values arrive, the copies
 * are taken anew during rendering. Sending and closing are left to the callbacks.
 */
import { Button, Group, Textarea, TextInput } from '@mantine/core';
import { IconBrandWhatsapp, IconRestore } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { notice } from '@/shared/notices';
import styles from './WhatsAppShareDialog.module.css';

/**
 * The parent owns the open state: cancelling merely reports false through onOpenChange, and onSend
 * does not close the dialog by itself.
 */
type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  message: string;
  pdfUrl: string;
  telefone: string;
  /**
   * Receives the texts as they stand in the fields, which may differ from the message and telefone
   * props.
   */
  onSend: (message: string, telefone: string) => void;
};

/** The message as the customer will get it, to look over before the chat app opens. */
export function WhatsAppShareDialog({ open, onOpenChange, message, pdfUrl, telefone, onSend }: Props) {
  // useState reads its argument on the first render only, so later props need the comparison below
  // to reach the fields.
  const [phone, setPhone] = useState(telefone);
  const [text, setText] = useState(message);
  // With open in the key, closing and reopening drops unsent edits even if phone and message are
  // the same. A parent that renders again with equal values leaves the typing alone.
  const given = `${open}|${telefone}|${message}`;
  const [taken, setTaken] = useState(given);
  // Setting state while rendering makes React start over before it shows the old texts, which an
  // effect would let through for a moment. Recording the new key is what ends the repetition;
  // without it the condition would hold on each pass.
  if (given !== taken) {
    setTaken(given);
    setPhone(telefone);
    setText(message);
  }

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
                  // Goes back to the message prop; an edited phone number stays as typed.
                  setText(message);
                  notice.success('Mensagem restaurada');
                }}
              >
                Restaurar
              </Button>
              <CopyTextButton
                text={text}
                withText
                variant="subtle"
                size="compact-sm"
                success="Mensagem copiada!"
                failure="Erro ao copiar"
              />
            </Group>
          </div>
          <Textarea
            id="whatsapp-message"
            autosize
            minRows={6}
            // The button that sends stays in sight, also on a phone.
            maxRows={8}
            placeholder="Digite a mensagem..."
            value={text}
            onChange={(event) => setText(event.currentTarget.value)}
          />
        </div>
        <div>
          <div className={styles.head}>
            <span>Link do PDF</span>
            <CopyTextButton
              text={pdfUrl}
              label="Copiar link do PDF"
              withText="Copiar"
              variant="subtle"
              size="compact-sm"
              success="Link do PDF copiado!"
              failure="Erro ao copiar link"
            />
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
