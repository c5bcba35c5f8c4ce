/*
 * Shows a fixed refusal, which AdminRoute puts in place of its children; the way back is a plain
 * link that loads the page anew.
 */
import { Button } from '@mantine/core';
import { IconShieldLock } from '@tabler/icons-react';
import { MessageScreen } from '@/kit/lists/MessageCard';

export const AccessDenied = () => (
  <MessageScreen
    icon={IconShieldLock}
    tone="danger"
    title="Acesso Negado"
    text="Você não tem permissão para acessar esta área. Esta página é restrita a administradores."
    actions={
      <Button component="a" href="/" variant="subtle">
        Voltar ao início
      </Button>
    }
  />
);
