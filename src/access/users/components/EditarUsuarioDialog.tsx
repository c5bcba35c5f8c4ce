import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { type AdminUsuario, useUpdateUsuario } from '../data/usuarios';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario };

export function EditarUsuarioDialog({ opened, onClose, usuario }: Props) {
  const [nome, setNome] = useState('');
  const [email, setEmail] = useState('');
  const update = useUpdateUsuario();

  useOnOpen(opened, () => {
    setNome(usuario.nome);
    setEmail(usuario.email ?? '');
  });

  function submit() {
    if (!nome.trim()) return notice.error('Nome é obrigatório');
    if (!email.trim()) return notice.error('Email é obrigatório');
    update.mutate({ userId: usuario.id, nome: nome.trim(), email: email.trim() }, { onSuccess: onClose });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Editar Usuário"
      submitDisabled={!nome || !email}
      busy={update.isPending}
      onSubmit={submit}
    >
      <TextInput
        label="Nome"
        placeholder="Nome completo"
        value={nome}
        onChange={(event) => setNome(event.currentTarget.value)}
      />
      <TextInput
        label="Email"
        type="email"
        placeholder="nome@empresa.com.br"
        value={email}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
