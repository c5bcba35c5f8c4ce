import type { ReactNode } from 'react';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useModulos } from '../data/useModulos';
import { getModuloNome, isModuloOpen, type ModuloKey } from '../rules/modulos';
import { ModuloBloqueadoScreen } from './ModuloBloqueadoScreen';

type Props = { modulo: ModuloKey; children: ReactNode };

/** Opens only in companies that have the area. */
export function ModuloRoute({ modulo, children }: Props) {
  const { loading, modulos } = useModulos();
  if (loading) return <PageSpinner fullScreen />;
  return isModuloOpen(modulos, modulo) ? (
    children
  ) : (
    <ModuloBloqueadoScreen moduloNome={getModuloNome(modulo) ?? modulo} />
  );
}
