import { PasswordInput, Text } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { type AdminUsuario, useUpdatePassword } from '../data/usuarios';
import { passwordFault } from '../rules/userFilters';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario };

export function AlterarSenhaDialog({ opened, onClose, usuario }: Props) {
  const [password, setPassword] = useState('');
  const [repeated, setRepeated] = useState('');
  const update = useUpdatePassword();

  useOnOpen(opened, () => {
    setPassword('');
    setRepeated('');
  });

  function submit() {
    const fault = passwordFault(password, repeated);
    if (fault) return notice.error(fault);
    update.mutate({ userId: usuario.id, newPassword: password }, { onSuccess: onClose });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Alterar Senha"
      submitDisabled={!password || !repeated}
      busy={update.isPending}
      onSubmit={submit}
    >
      <Text>
        Alterando senha de <b>{usuario.nome}</b> ({usuario.email})
      </Text>
      <PasswordInput
        label="Nova Senha"
        placeholder="Mínimo 6 caracteres"
        autoComplete="new-password"
        value={password}
        onChange={(event) => setPassword(event.currentTarget.value)}
      />
      <PasswordInput
        label="Confirmar Senha"
        placeholder="Repita a senha"
        autoComplete="new-password"
        value={repeated}
        onChange={(event) => setRepeated(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
