/*
 * Keeps track of which user an administrator is simulating, in React state for the screens and in
 * the tab's storage so that a reload restores it. Starting and stopping change both places and
 * then empty the query cache. `useEffectiveUser` joins this state with the real login and gives
 * screens the id whose data they show.
 */
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useState } from 'react';
import { queryClient } from '@/offline/queries/queryClient';
import { asLoginId, type LoginId } from '@/shared/ids';
import { parseJsonLeniently } from '@/shared/json';
import { tabText } from '@/shared/textStorage';
import {
  ADMIN_SIMULATION_KEY,
  type AdminSimulationState,
  NO_SIMULATION,
  type SimulatedUser,
  simulationOf,
} from '../rules/adminSimulation';
import { useAuth } from './AuthProvider';

export type AdminSimulation = {
  simulation: AdminSimulationState;
  startSimulation: (user: SimulatedUser) => void;
  stopSimulation: () => void;
};

/**
 * Outside the provider nobody is simulated and both actions do nothing, so `useEffectiveUser` then
 * falls back to the signed-in user.
 */
const AdminSimulationContext = createContext<AdminSimulation>({
  simulation: NO_SIMULATION,
  startSimulation: () => {},
  stopSimulation: () => {},
});

export const useAdminSimulation = () => useContext(AdminSimulationContext);

/**
 * Runs once as the initial state. A stored value without a `userId` counts as no simulation.
 */
function storedSimulation(): AdminSimulationState {
  const stored = parseJsonLeniently<SimulatedUser>(tabText.read(ADMIN_SIMULATION_KEY));
  return stored?.userId ? simulationOf(stored) : NO_SIMULATION;
}

/** Lets an administrator see the app as one of the company's users does; the session stays their own. */
export function AdminSimulationProvider({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth();
  const [simulation, setSimulation] = useState(storedSimulation);

  const startSimulation = useCallback((simulated: SimulatedUser) => {
    tabText.write(ADMIN_SIMULATION_KEY, JSON.stringify(simulated));
    setSimulation(simulationOf(simulated));
    // Answers already in the cache were read for the person shown before, and must not appear
    // under the new one.
    queryClient.clear();
  }, []);

  const stopSimulation = useCallback(() => {
    tabText.remove(ADMIN_SIMULATION_KEY);
    setSimulation(NO_SIMULATION);
    queryClient.clear();
  }, []);

  // Waiting for `loading` matters: the user is also null while the session is being read, and a
  // reload would otherwise end the simulation at once.
  const nobodySignedIn = !loading && !user;
  useEffect(() => {
    if (!nobodySignedIn) return;
    tabText.remove(ADMIN_SIMULATION_KEY);
    setSimulation(NO_SIMULATION);
  }, [nobodySignedIn]);

  const value = useMemo(
    () => ({ simulation, startSimulation, stopSimulation }),
    [simulation, startSimulation, stopSimulation],
  );
  return <AdminSimulationContext value={value}>{children}</AdminSimulationContext>;
}

/** Whose visits, goals and figures a screen shows. */
export function useEffectiveUser(): { effectiveUserId: LoginId | null; isSimulating: boolean } {
  const { user } = useAuth();
  const { simulation } = useAdminSimulation();
  // The simulated user comes first: if login A simulates B, screens get B's id and `isSimulating`
  // is true, while `useAuth` goes on returning A.
  if (simulation.active) return { effectiveUserId: asLoginId(simulation.userId), isSimulating: true };
  return { effectiveUserId: user ? asLoginId(user.id) : null, isSimulating: false };
}
