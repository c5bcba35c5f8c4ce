import { Button } from '@mantine/core';
import { IconHammer } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { MessageScreen } from '@/kit/lists/MessageCard';

/** Stands at the address of a screen that does not exist yet. */
export function PendingPage() {
  const { user, signOut } = useAuth();
  return (
    <MessageScreen
      icon={IconHammer}
      title="Esta tela ainda não existe"
      text="O endereço está certo, mas esta parte do sistema ainda não foi construída."
      actions={
        <>
          <Button component={Link} to="/">
            Voltar ao início
          </Button>
          {/* Somebody whose first page is this one has no menu to leave by. */}
          {user && (
            <Button variant="default" onClick={signOut}>
              Sair
            </Button>
          )}
        </>
      }
    />
  );
}
