/** From the top of the sales team down. */
export const CARGOS = ['diretor', 'gerente', 'coordenador', 'vendedor', 'promotor'] as const;
export type Cargo = (typeof CARGOS)[number];

const LEADER_CARGOS: readonly Cargo[] = ['diretor', 'gerente', 'coordenador'];

export const isLeaderCargo = (cargo: string | null | undefined) => LEADER_CARGOS.includes(cargo as Cargo);

/** 1 stands highest; a cargo outside the list comes after all others. */
export function cargoRank(cargo: string | null | undefined): number {
  const place = CARGOS.indexOf(cargo as Cargo);
  return place < 0 ? CARGOS.length + 1 : place + 1;
}
