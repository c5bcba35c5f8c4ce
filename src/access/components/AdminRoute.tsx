/*
 * Decides what stands in place of an administrator page: a spinner, the sign-in page, a retry, a
 * refusal or the page itself. The order of the checks matters, since an answer still loading must
 * not look like a refusal.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useEffectiveUser } from '../data/AdminSimulationProvider';
import { useAuth } from '../data/AuthProvider';
import { useIsAdminRole } from '../data/roles';
import { AccessDenied } from './AccessDenied';
import { UnreadAccess } from './UnreadAccess';

/** Administrators only, also while they look at the app as somebody else. */
export function AdminRoute({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const { effectiveUserId } = useEffectiveUser();
  const isAdmin = useIsAdminRole();

  if (loading || isAdmin.isLoading) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  // Undefined means that the role could not be read, which differs from a clear no.
  if (isAdmin.data === undefined) return <UnreadAccess readAgain={isAdmin.refetch} />;
  if (!isAdmin.data) return <AccessDenied />;
  // A new key remounts the page when the simulated user changes, so no state of the previous one
  // remains.
  return <Fragment key={effectiveUserId}>{children}</Fragment>;
}
