import { Button } from '@mantine/core';
import { Link } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { UnbuiltPage } from './UnbuiltPage';

/** Somebody whose first page is an unbuilt one has no menu to leave by. */
export function PendingPage() {
  const { user, signOut } = useAuth();
  return (
    <UnbuiltPage
      actions={
        <>
          <Button component={Link} to="/">
            Voltar ao início
          </Button>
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
