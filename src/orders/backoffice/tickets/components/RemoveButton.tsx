/*
 * An icon-only button whose label is both its tooltip and its name for screen readers.
 */
import { ActionIcon } from '@mantine/core';
import { IconTrash } from '@tabler/icons-react';

export const RemoveButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <ActionIcon color="red" aria-label={label} title={label} onClick={onClick}>
    <IconTrash size={18} aria-hidden />
  </ActionIcon>
);
