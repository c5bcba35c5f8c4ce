import type { ReactNode } from 'react';
import { AccessDenied } from '@/access/components/AccessDenied';
import { UnreadAccess } from '@/access/components/UnreadAccess';
import { useIsAdmin } from '@/access/data/roles';
import { PageSpinner } from '@/kit/page/PageSpinner';

/** The settings of the module; an administrator who looks through a user's eyes sees what that user sees. */
export function AdminsOnly({ children }: { children: ReactNode }) {
  const isAdmin = useIsAdmin();
  if (isAdmin.isLoading) return <PageSpinner fullScreen />;
  if (isAdmin.data === undefined) return <UnreadAccess readAgain={isAdmin.refetch} />;
  return isAdmin.data ? children : <AccessDenied />;
}
