/*
 * Creates a user for one company, by default an administrator of both the tenant and the platform.
 * RecordFields draws the inputs from a list and merges changes into a single state object, which
 * is sent whole with the tenant's id. Leaving the dialog and finishing it are two separate paths,
 * because they keep different parts of what was typed.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import type { Tenant } from '@/access/rules/tenant';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import type { RecordField } from '@/shared/recordForm';
import { useCreateTenantUser } from '../data/tenants';
import { tenantMemberRoleOptions } from '../rules/tenants';

type Props = { opened: boolean; onClose: () => void; tenant: Tenant };

/**
 * The password's placeholder states the same number in words, so the two have to change together.
 */
const SHORTEST_PASSWORD = 6;

/**
 * The starting values also give the form its type: the names in the field list and the properties
 * sent at submit come from here.
 */
const defaults = { nome: '', email: '', password: '', role: 'admin', is_platform_admin: true };

const fields: readonly RecordField<typeof defaults>[] = [
  { name: 'nome', label: 'Nome Completo', kind: 'text', required: true, placeholder: 'Nome do usuário' },
  {
    name: 'email',
    label: 'E-mail',
    kind: 'text',
    type: 'email',
    required: true,
    placeholder: 'usuario@empresa.com.br',
  },
  {
    name: 'password',
    label: 'Senha',
    kind: 'text',
    type: 'password',
    required: true,
    placeholder: 'Mínimo 6 caracteres',
  },
  { name: 'role', label: 'Papel no Tenant', kind: 'choice', options: tenantMemberRoleOptions },
  {
    name: 'is_platform_admin',
    label: 'Administrador da Plataforma',
    kind: 'switch',
    description: 'Acesso ao painel Admin do sistema',
  },
];

export function NewTenantUserDialog({ opened, onClose, tenant }: Props) {
  const [user, setUser] = useState(defaults);
  const create = useCreateTenantUser();
  const { nome, email, password } = user;
  // Guards the submit button: the three texts must hold more than spaces, and the password is
  // measured as typed. With "12345" the button stays disabled, with "123456" it can be pressed.
  const isComplete =
    [nome, email, password].every((text) => text.trim()) && password.length >= SHORTEST_PASSWORD;

  /** The rest is still there at the next opening; a password is not left lying in a form. */
  function close() {
    setUser((current) => ({ ...current, password: '' }));
    onClose();
  }
  // Given to closeWhenDone as what follows the save: the next user starts from the defaults, with
  // role and platform switch reset too.
  function finish() {
    setUser(defaults);
    onClose();
  }

  return (
    <FormDialog
      opened={opened}
      onClose={close}
      title="Novo Usuário Administrador"
      submitLabel={create.isPending ? 'Criando...' : 'Criar Usuário'}
      submitDisabled={!isComplete}
      busy={create.isPending}
      changed={false}
      onSubmit={() => closeWhenDone(create.mutateAsync({ tenant_id: tenant.id, ...user }), finish)}
    >
      <Text c="dimmed">Crie um usuário administrador para o tenant {tenant.name}</Text>
      <RecordFields
        fields={fields}
        values={user}
        onChange={(more) => setUser((current) => ({ ...current, ...more }))}
      />
    </FormDialog>
  );
}
