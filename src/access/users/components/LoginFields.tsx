/*
 * Supplies the login inputs that the user dialogs share, and the draft behind them. A dialog
 * passes a field function, which gives each input its value and change handler by name.
 */
import { PasswordInput, TextInput } from '@mantine/core';
import { useState } from 'react';

const EMPTY = { nome: '', email: '', password: '', confirmPassword: '' };
type LoginDraft = typeof EMPTY;

/** What is typed about a login; each dialog shows the fields that it changes. */
export function useLoginDraft() {
  const [draft, setDraft] = useState(EMPTY);
  return {
    draft,
    clear: () => setDraft(EMPTY),
    // The handler takes the value out of the event at once, since the updater may run after React
    // has cleared currentTarget. Building on the previous draft keeps the other fields.
    field: (name: keyof LoginDraft) => ({
      value: draft[name],
      onChange: ({ currentTarget: { value } }: React.ChangeEvent<HTMLInputElement>) =>
        setDraft((before) => ({ ...before, [name]: value })),
    }),
  };
}

type Props = { field: ReturnType<typeof useLoginDraft>['field'] };

/**
 * Kept apart from the draft, so a dialog with its own form state can supply the identity fields
 * too.
 */
type FieldProps = { value: string; onChange: React.ChangeEventHandler<HTMLInputElement> };

export const IdentityFields = ({ field }: { field: (name: 'nome' | 'email') => FieldProps }) => (
  <>
    <TextInput label="Nome" placeholder="Nome completo" autoComplete="off" {...field('nome')} />
    <TextInput
      label="Email"
      type="email"
      placeholder="nome@empresa.com.br"
      autoComplete="off"
      {...field('email')}
    />
  </>
);

export const NewPasswordFields = ({ field, label }: Props & { label: string }) => (
  <>
    <PasswordInput
      label={label}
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
  </>
);
