/*
 * Lets a visitor through to the module's pages in stages: the session, `ModuloRoute`, the leader
 * role and last the view context that the pages read. A stage of this code that does not pass
 * draws a spinner, a redirect or a way to read again in place of what it encloses, so nothing
 * further in mounts. Two keyed fragments drop page state when the person behind the view changes.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { ModuloRoute } from '@/access/components/ModuloRoute';
import { UnreadAccess } from '@/access/components/UnreadAccess';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsLeader } from '@/access/data/roles';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { LeadershipViewProvider, useLeadershipView } from '../data/LeadershipViewProvider';

export function LeadershipRoute({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  // First of all: without a session no company is known, and so none of its modules.
  if (loading) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  // `PagesOfLeader` reads the view, so the provider has to enclose it. Being outside that keyed
  // fragment, the provider also keeps the choice when the pages are mounted anew.
  return (
    <ModuloRoute modulo="lideranca">
      <LeadershipGuard>
        <LeadershipViewProvider>
          <PagesOfLeader>{children}</PagesOfLeader>
        </LeadershipViewProvider>
      </LeadershipGuard>
    </ModuloRoute>
  );
}

/** What was chosen or typed for one leader's team has no place in another's. */
const PagesOfLeader = ({ children }: { children: ReactNode }) => (
  <Fragment key={useLeadershipView().selectedLeader?.id}>{children}</Fragment>
);

function LeadershipGuard({ children }: { children: ReactNode }) {
  const { effectiveUserId } = useEffectiveUser();
  const leader = useIsLeader();
  // Loading and unknown come before the refusal, so that a slow or failed read is not taken for a
  // no and does not send a leader away.
  if (leader.isLoading) return <PageSpinner fullScreen />;
  if (leader.isUnknown) return <UnreadAccess readAgain={leader.refetch} />;
  if (!leader.isLeader) return <Navigate to="/" replace />;
  // Another effective user mounts everything below anew, the view provider included, and its
  // chosen leader starts again at null.
  return <Fragment key={effectiveUserId}>{children}</Fragment>;
}
