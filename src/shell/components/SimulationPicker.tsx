/*
 * Lets an administrator pick a user to simulate, or leave the running simulation. The outer
 * component checks the role, and the inner one joins the simulation state with the list of
 * candidates, which is fetched only after the picker has been opened. A choice comes back as a
 * user id and is turned into the full candidate before the simulation starts.
 */
import { IconEye } from '@tabler/icons-react';
import { useState } from 'react';
import { useAdminSimulation } from '@/access/data/AdminSimulationProvider';
import { useIsAdminRole } from '@/access/data/roles';
import { joinFilled } from '@/shared/text';
import { useSimulationCandidates } from '../data/simulationCandidates';
import type { SimulationCandidate } from '../rules/simulationCandidates';
import { LookAsPicker } from './LookAsPicker';

/** An administrator looks at the app as somebody of the company. The running simulation never hides the way out. */
export function SimulationPicker() {
  // Undefined while the role loads, which counts as no. `Picker` is a component of its own so that
  // its hooks run only for administrators.
  const isAdmin = useIsAdminRole().data === true;
  return isAdmin ? <Picker /> : null;
}

function Picker() {
  const { simulation, startSimulation, stopSimulation } = useAdminSimulation();
  // Set on the first opening and never reset, so the query stays enabled after the picker closes.
  const [wasOpened, setWasOpened] = useState(false);
  const { data: candidates = [], isLoading, isError } = useSimulationCandidates(wasOpened);

  function choose(userId: string) {
    const chosen = candidates.find((candidate) => candidate.userId === userId);
    // An id that is no longer among the candidates leaves the simulation as it was.
    if (!chosen) return;
    const { nome, email, vendedorCodigo, cargo } = chosen;
    startSimulation({ userId, nome, email, vendedorCodigo, cargo });
  }

  const emptyText = isError ? 'Não foi possível carregar os usuários.' : 'Nenhum usuário encontrado.';
  return (
    <LookAsPicker
      trigger={{
        icon: IconEye,
        text: simulation.active ? 'Simulando' : 'Simular usuário',
        title: 'Simular outro usuário',
      }}
      isLooking={simulation.active}
      leaveLabel="Sair da simulação"
      onLeave={stopSimulation}
      groups={[{ label: 'Usuários do tenant', people: candidates.map(personOf) }]}
      onChoose={choose}
      searchPlaceholder="Buscar usuário..."
      searchLabel="Buscar usuário"
      emptyText={isLoading ? 'Carregando usuários...' : emptyText}
      onOpen={() => setWasOpened(true)}
    />
  );
}

/**
 * `value` is what `choose` gets back, so it must stay the user id. Without a seller code the first
 * detail stays falsy and doesn't become "Cód. null". Standing below `Picker` does no harm, as it
 * is read only on rendering, when the module has finished loading.
 */
const personOf = ({ userId, nome, vendedorCodigo, cargo, email }: SimulationCandidate) => ({
  value: userId,
  name: nome,
  details: joinFilled([vendedorCodigo && `Cód. ${vendedorCodigo}`, cargo, email], ' • '),
  keywords: [email, vendedorCodigo],
});
