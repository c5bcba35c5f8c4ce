import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { PageSpinner } from '@/kit/PageSpinner';

export function BiLoginGuard({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  if (loading) return <PageSpinner fullScreen />;
  return user ? children : <Navigate to="/auth" replace />;
}
