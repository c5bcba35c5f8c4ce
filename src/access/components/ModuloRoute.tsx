/*
 * Shows its children when the company's module list opens the requested module, and otherwise
 * tells an unread list apart from a real refusal.
 */
import type { ReactNode } from 'react';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useTenant } from '../data/TenantProvider';
import { useModulos } from '../data/useModulos';
import { getModuloNome, isModuloOpen, type ModuloKey } from '../rules/modulos';
import { ModuloBloqueadoScreen } from './ModuloBloqueadoScreen';
import { UnreadAccess } from './UnreadAccess';

type Props = { modulo: ModuloKey; children: ReactNode };

/** Opens only in companies that have the area. */
export function ModuloRoute({ modulo, children }: Props) {
  const { loading, isUnknown, modulos } = useModulos();
  const { refetch } = useTenant();
  if (loading) return <PageSpinner fullScreen />;
  // Tested before `isUnknown`, so a module that counts as open is shown even if the list is
  // unknown.
  if (isModuloOpen(modulos, modulo)) return children;
  return isUnknown ? (
    <UnreadAccess readAgain={refetch} />
  ) : (
    <ModuloBloqueadoScreen moduloNome={getModuloNome(modulo) ?? modulo} />
  );
}
