import { ActionIcon } from '@mantine/core';
import { IconPencil, IconTrash } from '@tabler/icons-react';

type Props = { name: string; onEdit: () => void; onDelete: () => void };

/** What can be done with one tag or quick reply, beside it. */
export const WordActions = ({ name, onEdit, onDelete }: Props) => (
  <>
    <ActionIcon aria-label={`Editar ${name}`} onClick={onEdit}>
      <IconPencil size={18} aria-hidden />
    </ActionIcon>
    <ActionIcon aria-label={`Excluir ${name}`} onClick={onDelete}>
      <IconTrash size={18} aria-hidden />
    </ActionIcon>
  </>
);
