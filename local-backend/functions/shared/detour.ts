/** Roads turn: a way through a city is about so much longer than the straight line. */
export const DETOUR = 1.3;
