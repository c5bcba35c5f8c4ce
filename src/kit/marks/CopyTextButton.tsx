import { ActionIcon, Button, type ButtonProps } from '@mantine/core';
import { IconCheck, IconCopy } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { notice } from '@/shared/notices';

type Props = {
  text: string;
  /** What is copied, for the button's name: "Copiar código". */
  label?: string;
  /** A button with words, instead of the icon alone: its label, or shorter ones where the place tells the rest. */
  withText?: boolean | string;
  /** Told in a notice as well. */
  success?: string;
  failure?: string;
} & Pick<ButtonProps, 'variant' | 'size'>;

const SHOWN_DONE_MS = 2_000;

export function CopyTextButton({
  text,
  label = 'Copiar',
  withText,
  success,
  failure = 'Não foi possível copiar',
  variant = 'default',
  size,
}: Props) {
  const [isDone, setIsDone] = useState(false);

  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => setIsDone(false), SHOWN_DONE_MS);
    return () => clearTimeout(timer);
  }, [isDone]);

  async function copy() {
    try {
      await navigator.clipboard.writeText(text);
      setIsDone(true);
      if (success) notice.success(success);
    } catch {
      notice.error(failure);
    }
  }

  const icon = isDone ? <IconCheck size={18} aria-hidden /> : <IconCopy size={18} aria-hidden />;
  const name = isDone ? 'Copiado' : label;
  return withText ? (
    <Button variant={variant} size={size} leftSection={icon} aria-label={name} onClick={copy}>
      {isDone || withText === true ? name : withText}
    </Button>
  ) : (
    <ActionIcon aria-label={name} title={label} onClick={copy}>
      {icon}
    </ActionIcon>
  );
}
