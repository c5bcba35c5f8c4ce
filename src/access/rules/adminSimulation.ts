/**
 * Describes whether an admin is simulating a user, as a union told apart by `active`. `user` and
 * `userId` are both set or both null, and `simulationOf` copies the id from the user so that the
 * two agree.
 */
export type SimulatedUser = {
  userId: string;
  nome: string;
  email: string | null;
  vendedorCodigo: string | null;
  cargo: string | null;
};

export type AdminSimulationState =
  { active: true; user: SimulatedUser; userId: string } | { active: false; user: null; userId: null };

export const NO_SIMULATION: AdminSimulationState = { active: false, user: null, userId: null };

export const simulationOf = (user: SimulatedUser): AdminSimulationState => ({
  active: true,
  user,
  userId: user.userId,
});

/** Where the tab remembers the simulation. Signing out removes it. */
export const ADMIN_SIMULATION_KEY = 'admin_simulating_user';
