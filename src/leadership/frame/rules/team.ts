import type { LoginId, VendedorId } from '@/shared/ids';

/** The groups of the list of leaders, from the top down. */
export const leaderCargoLabels = {
  diretor: 'Diretor',
  gerente: 'Gerente',
  coordenador: 'Coord./Supervisor',
} as const;

export type LeaderCargo = keyof typeof leaderCargoLabels;
export const LEADER_CARGO_ORDER = Object.keys(leaderCargoLabels) as LeaderCargo[];

export type TeamPerson = {
  id: VendedorId;
  user_id: LoginId | null;
  codigo: string;
  nome: string;
  email: string | null;
  celular: string | null;
  cargo: string | null;
  ativo: boolean | null;
};

export type TeamMember = { id: VendedorId; vendedor_id: VendedorId; vendedor: TeamPerson };

/** Orders, portfolios and appointments name a person by the record, visits and goals by the login. */
export type Team = {
  equipe: TeamMember[];
  vendedorIds: VendedorId[];
  vendedorUserIds: LoginId[];
  totalSubordinados: number;
};

const byCargoAndName = (a: TeamPerson, b: TeamPerson) =>
  (a.cargo ?? '').localeCompare(b.cargo ?? '') ||
  a.nome.localeCompare(b.nome, 'pt-BR') ||
  a.id.localeCompare(b.id);

export function teamOf(people: readonly TeamPerson[]): Team {
  const sorted = [...people].sort(byCargoAndName);
  return {
    equipe: sorted.map((vendedor) => ({ id: vendedor.id, vendedor_id: vendedor.id, vendedor })),
    vendedorIds: sorted.map(({ id }) => id),
    vendedorUserIds: sorted.flatMap(({ user_id }) => user_id ?? []),
    totalSubordinados: sorted.length,
  };
}
