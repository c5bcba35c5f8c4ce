import type { ReactNode } from 'react';
import { AccessDenied } from '@/access/components/AccessDenied';
import { useIsAdmin } from '@/access/data/roles';
import { PageSpinner } from '@/kit/page/PageSpinner';

/** The settings of the module; an administrator who looks through a user's eyes sees what that user sees. */
export function AdminsOnly({ children }: { children: ReactNode }) {
  const isAdmin = useIsAdmin();
  if (isAdmin.isLoading) return <PageSpinner fullScreen />;
  return isAdmin.data === true ? children : <AccessDenied />;
}
