/*
 * Copies a text to the clipboard and shows for a moment that it worked. The done state swaps icon
 * and wording, and an effect takes it back after the delay.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconCheck, IconCopy } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { notice } from '@/shared/notices';

type Props = {
  text: string;
  /** What is copied, for the button's name: "Copiar código". */
  label?: string;
  /** A button with its words, instead of the icon alone. */
  withText?: boolean;
};

const SHOWN_DONE_MS = 1500;

export function CopyTextButton({ text, label = 'Copiar', withText }: Props) {
  const [isDone, setIsDone] = useState(false);

  useEffect(() => {
    // A second click while the sign is showing does not restart the timer, as the state does not
    // change. The cleanup stops it if the button disappears first.
    if (!isDone) return;
    const timer = setTimeout(() => setIsDone(false), SHOWN_DONE_MS);
    return () => clearTimeout(timer);
  }, [isDone]);

  async function copy() {
    // Also catches a browser that offers no clipboard here, not just a refusal.
    try {
      await navigator.clipboard.writeText(text);
      setIsDone(true);
    } catch {
      notice.error('Não foi possível copiar');
    }
  }

  const icon = isDone ? <IconCheck size={18} aria-hidden /> : <IconCopy size={18} aria-hidden />;
  return withText ? (
    <Button variant="default" leftSection={icon} onClick={copy}>
      {isDone ? 'Copiado' : label}
    </Button>
  ) : (
    <ActionIcon aria-label={isDone ? 'Copiado' : label} title={label} onClick={copy}>
      {icon}
    </ActionIcon>
  );
}
