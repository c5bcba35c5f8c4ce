/*
 * Shows a strip with the name of the simulated user and a button that ends the simulation. It
 * renders nothing unless the role query has confirmed an administrator and a simulation is active;
 * while the role is still loading it stays away. The seller code is added only when the user has
 * one.
 */
import { IconEye } from '@tabler/icons-react';
import { useAdminSimulation } from '@/access/data/AdminSimulationProvider';
import { useIsAdminRole } from '@/access/data/roles';
import { ActingAsStrip } from './ActingAsStrip';

/** While an administrator sees with another's eyes, every page says so. */
export function SimulationBanner() {
  const isAdmin = useIsAdminRole().data === true;
  const { simulation, stopSimulation } = useAdminSimulation();
  if (!isAdmin || !simulation.active) return null;
  const { nome, vendedorCodigo } = simulation.user;
  return (
    <ActingAsStrip leaveLabel="Sair" onLeave={stopSimulation}>
      <IconEye size={18} aria-hidden />
      <span>
        Simulando: <strong>{nome}</strong>
        {vendedorCodigo && ` (cód. ${vendedorCodigo})`}
      </span>
    </ActingAsStrip>
  );
}
