/*
 * Takes an optional e-mail and a role, asks the backend for an invitation, then shows the
 * resulting link for copying. One piece of state, the link, decides the stage: while it is falsy
 * the form is drawn, and a successful mutation fills it so the next render swaps the form for the
 * read-only view. Nothing leads back from the view to the form except the reset that runs on
 * opening.
 */
import { Group, Text, TextInput } from '@mantine/core';
import { useState } from 'react';
import type { Tenant } from '@/access/rules/tenant';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { SelectField } from '@/kit/pickers/SelectField';
import { useGenerateTenantInvite } from '../data/tenants';
import { tenantMemberRoleOptions } from '../rules/tenants';

type Props = { opened: boolean; onClose: () => void; tenant: Tenant };

const TITLE = 'Gerar Link de Convite';

export function TenantInviteDialog({ opened, onClose, tenant }: Props) {
  const [email, setEmail] = useState('');
  const [role, setRole] = useState('admin');
  const [link, setLink] = useState('');
  const generate = useGenerateTenantInvite();

  // The members section keeps this dialog mounted while it is closed, so its state outlives a
  // closing. Without this reset, the next opening would still show the previous link instead of
  // the form.
  useOnOpen(opened, () => {
    setEmail('');
    setRole('admin');
    setLink('');
  });

  // The return has to stay below the hooks: both stages must call the same hooks in the same
  // order.
  if (link) {
    return (
      <ViewDialog opened={opened} onClose={onClose} title={TITLE}>
        <Group gap="xs" align="flex-end" wrap="nowrap">
          <TextInput
            flex={1}
            label="Link de Convite"
            readOnly
            value={link}
            onFocus={(event) => event.currentTarget.select()}
          />
          <CopyTextButton
            text={link}
            withText
            success="Link copiado para a área de transferência"
            failure="Não foi possível copiar o link"
          />
        </Group>
        <Text c="dimmed" size="sm" mt="xs">
          Este link expira em 7 dias
        </Text>
      </ViewDialog>
    );
  }
  // The e-mail is trimmed when it is sent, not while it is typed. The role setter skips a falsy
  // choice, so clearing the picker keeps the last role.
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title={TITLE}
      cancelLabel="Fechar"
      submitLabel={generate.isPending ? 'Gerando...' : 'Gerar Link'}
      busy={generate.isPending}
      changed={false}
      onSubmit={() =>
        generate.mutate(
          { tenantId: tenant.id, email: email.trim(), role },
          { onSuccess: ({ invite_url = '' }) => setLink(invite_url) },
        )
      }
    >
      <Text c="dimmed">
        Gere um link de convite para {tenant.name}. O usuário poderá se cadastrar usando este link.
      </Text>
      <TextInput
        label="E-mail (opcional)"
        type="email"
        placeholder="usuario@empresa.com.br"
        description="Deixe vazio para criar um convite aberto"
        value={email}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
      <SelectField
        label="Papel"
        options={tenantMemberRoleOptions}
        value={role}
        onChange={(value) => value && setRole(value)}
      />
    </FormDialog>
  );
}
