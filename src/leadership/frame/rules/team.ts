import { type LoginId, type VendedorId, workLoginOf } from '@/shared/ids';
import { compareTexts } from '@/shared/text';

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
  /** With those who were switched off: what they did in the month stays the team's. */
  comDesligados: { vendedorIds: VendedorId[]; vendedorUserIds: LoginId[] };
};

const byCargoAndName = (a: TeamPerson, b: TeamPerson) =>
  (a.cargo ?? '').localeCompare(b.cargo ?? '') || compareTexts(a.nome, b.nome) || a.id.localeCompare(b.id);

const idsOf = (people: readonly TeamPerson[]) => ({
  vendedorIds: people.map(({ id }) => id),
  vendedorUserIds: people.map(workLoginOf),
});

export function teamOf(people: readonly TeamPerson[]): Team {
  const sorted = [...people].sort(byCargoAndName);
  const active = sorted.filter(({ ativo }) => ativo);
  return {
    equipe: active.map((vendedor) => ({ id: vendedor.id, vendedor_id: vendedor.id, vendedor })),
    ...idsOf(active),
    totalSubordinados: active.length,
    comDesligados: idsOf(sorted),
  };
}
