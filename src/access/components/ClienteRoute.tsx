/*
 * Decides whether a customer's page opens, asking for the sign-in first and for the customer link
 * second.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useAuth } from '../data/AuthProvider';
import { useIsCliente } from '../data/roles';
import { UnreadAccess } from './UnreadAccess';

/** People who buy for one of the company's customers. */
export function ClienteRoute({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const access = useIsCliente();

  if (loading || access.isLoading) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  // Undefined means that the link could not be read, so a retry is offered instead of the refusal
  // below.
  if (access.data === undefined) return <UnreadAccess readAgain={access.refetch} />;
  if (!access.data.isCliente || !access.data.clienteId) return <Navigate to="/" replace />;
  // Another login remounts the page and drops its state.
  return <Fragment key={user.id}>{children}</Fragment>;
}
