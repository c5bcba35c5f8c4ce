/*
 * Guards the leadership pages in two layers: ModuloRoute for the "lideranca" module outside, then
 * LeaderOnly, which sends visitors without a session to sign in and those who are not leaders to
 * the start page.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { ModuloRoute } from '@/access/components/ModuloRoute';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsLeader } from '@/access/data/roles';
import { PageSpinner } from '@/kit/page/PageSpinner';

export function LeadershipRoute({ children }: { children: ReactNode }) {
  return (
    <ModuloRoute modulo="lideranca">
      <LeaderOnly>{children}</LeaderOnly>
    </ModuloRoute>
  );
}

function LeaderOnly({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const { effectiveUserId } = useEffectiveUser();
  const leader = useIsLeader();
  // The role is waited for only when there is a user; redirecting before it is known would turn
  // real leaders away.
  if (loading || (user && leader.isLoading)) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  if (!leader.isLeader) return <Navigate to="/" replace />;
  // A changed key makes React remount the pages, so no local state carries over from one effective
  // user to the next.
  return <Fragment key={effectiveUserId}>{children}</Fragment>;
}
