import { Button } from '@mantine/core';
import { IconHammer } from '@tabler/icons-react';
import { Link } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';

/** Stands at the address of a screen that does not exist yet. */
export function PendingPage() {
  return (
    <MessageScreen
      icon={IconHammer}
      title="Esta tela ainda não existe"
      text="O endereço está certo, mas esta parte do sistema ainda não foi construída."
      actions={
        <Button component={Link} to="/">
          Voltar ao início
        </Button>
      }
    />
  );
}
