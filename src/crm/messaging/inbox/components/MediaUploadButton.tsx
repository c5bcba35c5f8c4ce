/*
 * Lets the user pick a kind of attachment from a menu and sends the chosen file to the talk. One
 * hidden file input serves all kinds: choose prepares it and opens the browser's file picker, and
 * take receives the result, checks the size and starts the upload. The kind travels between these
 * two steps in a ref. While a file is being sent, the button shows a loader.
 */
import { ActionIcon, Menu } from '@mantine/core';
import { IconFile, IconMicrophone, IconPaperclip, IconPhoto, IconVideo } from '@tabler/icons-react';
import { useRef } from 'react';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { notice } from '@/shared/notices';
import { type MediaKind, useSendFile } from '../data/messages';
import { MOST_FILE_BYTES } from '../rules/messages';

/**
 * The literal types kept by as const let kind be assigned to a MediaKind without a cast.
 */
const kinds = [
  { kind: 'image', label: 'Imagem', accept: 'image/*', icon: IconPhoto },
  { kind: 'document', label: 'Documento', accept: '.pdf,.doc,.docx,.xls,.xlsx,.txt', icon: IconFile },
  { kind: 'audio', label: 'Áudio', accept: 'audio/*', icon: IconMicrophone },
  { kind: 'video', label: 'Vídeo', accept: 'video/*', icon: IconVideo },
] as const;

type Props = { conversationId: string; disabled: boolean };

export function MediaUploadButton({ conversationId, disabled }: Props) {
  const input = useRef<HTMLInputElement>(null);
  // A ref and not state, since nothing drawn depends on it and take must read the value set by the
  // latest choice, without waiting for a render.
  const kind = useRef<MediaKind>('image');
  const send = useSendFile();

  function choose(chosen: (typeof kinds)[number]) {
    kind.current = chosen.kind;
    // Must be set before click, because the picker opens with the filter the input has at that
    // moment. Going through state would change the input after the picker had opened.
    input.current!.accept = chosen.accept;
    input.current!.click();
  }

  function take(file: File | undefined) {
    // Without a chosen file there is nothing to send.
    if (!file) return;
    // Checked before the upload starts, so a file that is too large costs no traffic. One of
    // exactly MOST_FILE_BYTES still passes.
    if (file.size > MOST_FILE_BYTES) notice.error('Arquivo muito grande. Máximo 10MB.');
    else send.mutate({ conversationId, kind: kind.current, file });
  }

  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        aria-label="Arquivo para enviar"
        onChange={({ currentTarget }) => {
          // The file is taken out before the input is emptied, as emptying it clears the file list
          // too.
          take(currentTarget.files?.[0]);
          // The same file may be chosen again.
          currentTarget.value = '';
        }}
      />
      <PageMenu position="top-start">
        <Menu.Target>
          <ActionIcon
            aria-label="Anexar"
            title="Anexar"
            size={40}
            disabled={disabled}
            loading={send.isPending}
          >
            <IconPaperclip size={22} aria-hidden />
          </ActionIcon>
        </Menu.Target>
        <Menu.Dropdown>
          {kinds.map((one) => (
            <Menu.Item
              key={one.kind}
              leftSection={<one.icon size={18} aria-hidden />}
              onClick={() => choose(one)}
            >
              {one.label}
            </Menu.Item>
          ))}
        </Menu.Dropdown>
      </PageMenu>
    </>
  );
}
