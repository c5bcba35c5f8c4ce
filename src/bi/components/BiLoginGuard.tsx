/*
 * Shows its children to a signed-in user, a spinner while that is still loading, and otherwise
 * goes to /auth.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { PageSpinner } from '@/kit/page/PageSpinner';

export function BiLoginGuard({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const { effectiveUserId } = useEffectiveUser();
  if (loading) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  // A new key mounts the children afresh, so no state passes between users.
  return <Fragment key={effectiveUserId}>{children}</Fragment>;
}
