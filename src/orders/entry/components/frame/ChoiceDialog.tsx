import { Button, type ButtonProps, Stack } from '@mantine/core';
import type { ReactNode } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import styles from './frame.module.css';

export type Choice = Pick<ButtonProps, 'color' | 'variant' | 'disabled' | 'loading'> & {
  label: string;
  onChoose: () => void;
};

type Props = {
  opened: boolean;
  /** Any other way of closing it. */
  onClose: () => void;
  title: string;
  children: ReactNode;
  /** The main one first. */
  choices: readonly Choice[];
};

/** A question over the form whose answers have names of their own. */
export function ChoiceDialog(props: Props) {
  // Not even drawn while closed: the form has a handful of them, and changes at every key.
  return props.opened ? <OpenChoice {...props} /> : null;
}

function OpenChoice({ opened, onClose, title, children, choices }: Props) {
  return (
    <PlainDialog opened={opened} onClose={onClose} title={title} size="sm" withCloseButton={false}>
      <div className={styles.question}>{children}</div>
      <Stack gap="xs" mt="md">
        {choices.map(({ label, onChoose, variant = 'default', ...look }, index) => (
          <Button
            key={label}
            {...look}
            variant={index === 0 ? 'filled' : variant}
            data-autofocus={index === 0 || undefined}
            onClick={onChoose}
          >
            {label}
          </Button>
        ))}
      </Stack>
    </PlainDialog>
  );
}
