import { PasswordInput, TextInput } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { notice } from '@/shared/notices';
import { useCreateUsuario } from '../data/usuarios';
import { passwordFault } from '../rules/userFilters';

const EMPTY = { nome: '', email: '', password: '', confirmPassword: '' };

type Props = { opened: boolean; onClose: () => void };

export function NovoUsuarioDialog({ opened, onClose }: Props) {
  const [form, setForm] = useState(EMPTY);
  const create = useCreateUsuario();
  const field = (name: keyof typeof EMPTY) => ({
    value: form[name],
    onChange: ({ currentTarget: { value } }: React.ChangeEvent<HTMLInputElement>) =>
      setForm((before) => ({ ...before, [name]: value })),
  });

  function submit() {
    const { confirmPassword, ...login } = form;
    const fault = passwordFault(login.password, confirmPassword);
    if (fault) return notice.error(fault);
    create.mutate(login, {
      onSuccess: () => {
        setForm(EMPTY);
        onClose();
      },
    });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Criar Novo Usuário"
      submitLabel="Criar Usuário"
      submitDisabled={!form.email || !form.nome || !form.password}
      busy={create.isPending}
      // What was typed is still there at the next opening.
      changed={false}
      onSubmit={submit}
    >
      <TextInput label="Nome" placeholder="Nome completo" autoComplete="off" {...field('nome')} />
      <TextInput
        label="Email"
        type="email"
        placeholder="nome@empresa.com.br"
        autoComplete="off"
        {...field('email')}
      />
      <PasswordInput
        label="Senha"
        placeholder="Mínimo 6 caracteres"
        autoComplete="new-password"
        {...field('password')}
      />
      <PasswordInput
        label="Confirmar Senha"
        placeholder="Repita a senha"
        autoComplete="new-password"
        {...field('confirmPassword')}
      />
    </FormDialog>
  );
}
