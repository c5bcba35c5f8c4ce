import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { ModuloRoute } from '@/access/components/ModuloRoute';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsLeader } from '@/access/data/roles';
import { PageSpinner } from '@/kit/PageSpinner';

export function LeadershipRoute({ children }: { children: ReactNode }) {
  return (
    <ModuloRoute modulo="lideranca" moduloNome="Liderança">
      <LeaderOnly>{children}</LeaderOnly>
    </ModuloRoute>
  );
}

function LeaderOnly({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const leader = useIsLeader();
  if (loading || (user && leader.isLoading)) return <PageSpinner fullScreen />;
  if (!user) return <Navigate to="/auth" replace />;
  return leader.isLeader ? children : <Navigate to="/" replace />;
}
