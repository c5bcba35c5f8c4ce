import { Button, Group, Modal, Text, TextInput } from '@mantine/core';
import { IconCheck, IconCopy } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { FormDialog } from '@/kit/FormDialog';
import { SegmentedFilter } from '@/kit/SegmentedFilter';
import { notice } from '@/shared/notices';
import { type InviteRole, useGenerateTenantInvite } from '../data/usuarios';

type Props = { opened: boolean; onClose: () => void };

const TITLE = 'Gerar Link de Convite';

export function ConviteDialog({ opened, onClose }: Props) {
  const [email, setEmail] = useState('');
  const [role, setRole] = useState<InviteRole>('user');
  const [link, setLink] = useState('');
  const generate = useGenerateTenantInvite();

  useEffect(() => {
    if (!opened) return;
    setEmail('');
    setRole('user');
    setLink('');
  }, [opened]);

  if (link) {
    return (
      <Modal opened={opened} onClose={onClose} title={TITLE}>
        <InviteLink link={link} />
        <Group justify="flex-end" mt="lg">
          <Button onClick={onClose}>Fechar</Button>
        </Group>
      </Modal>
    );
  }
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title={TITLE}
      submitLabel="Gerar Link"
      busy={generate.isPending}
      changed={false}
      onSubmit={() => generate.mutate({ email, inviteRole: role }, { onSuccess: setLink })}
    >
      <Text c="dimmed">
        Gere um link para convidar novos usuários para a empresa. O link expira em 7 dias.
      </Text>
      <TextInput
        label="Email (opcional)"
        type="email"
        placeholder="nome@empresa.com.br"
        description="Se preenchido, apenas este email poderá usar o convite."
        value={email}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
      <div>
        <Text fw={600} size="sm" mb={6}>
          Papel
        </Text>
        <SegmentedFilter
          label="Papel"
          fullWidth
          value={role}
          onChange={setRole}
          options={[
            { value: 'user', label: 'Usuário' },
            { value: 'admin', label: 'Administrador' },
          ]}
        />
      </div>
    </FormDialog>
  );
}

const SHOWN_COPIED_MS = 2_000;

function InviteLink({ link }: { link: string }) {
  const [isCopied, setIsCopied] = useState(false);

  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), SHOWN_COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);

  async function copy() {
    try {
      await navigator.clipboard.writeText(link);
      setIsCopied(true);
      notice.success('Link copiado!');
    } catch {
      notice.error('Erro ao copiar link');
    }
  }

  return (
    <>
      <Group gap="xs" align="flex-end" wrap="nowrap">
        <TextInput
          flex={1}
          label="Link do convite"
          readOnly
          value={link}
          onFocus={(event) => event.currentTarget.select()}
        />
        <Button
          variant="default"
          leftSection={isCopied ? <IconCheck size={18} aria-hidden /> : <IconCopy size={18} aria-hidden />}
          onClick={copy}
        >
          {isCopied ? 'Copiado' : 'Copiar'}
        </Button>
      </Group>
      <Text c="dimmed" size="sm" mt="xs">
        Compartilhe este link com o usuário que deseja convidar.
      </Text>
    </>
  );
}
