import { Button } from '@mantine/core';
import { IconShieldLock } from '@tabler/icons-react';
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useEffectiveUser } from '../data/AdminSimulationProvider';
import { useAuth } from '../data/AuthProvider';
import { useIsAdminRole } from '../data/roles';

/** Administrators only, also while they look at the app as somebody else. */
export function AdminRoute({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const { effectiveUserId } = useEffectiveUser();
  const isAdmin = useIsAdminRole();

  if (loading || isAdmin.isLoading) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  if (isAdmin.data !== true) {
    return (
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
  }
  return <Fragment key={effectiveUserId}>{children}</Fragment>;
}
