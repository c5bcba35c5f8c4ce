/*
 * Decides what a drop in the hierarchy means without carrying it out. The order of the checks
 * matters: no target or the person's own row ends it, then the first level, and whatever remains
 * is taken as another person's id.
 */
import type { VendedorId } from '@/shared/ids';

export const ROOT_ZONE = 'primeiro-nivel';

type Person = { id: VendedorId; nome: string };
type Dragged = Person & { superiores: readonly Person[] };

export type DropOutcome =
  | { kind: 'nothing' }
  | { kind: 'alreadyThere'; superior: string }
  | { kind: 'toTop'; superioresAtuais: VendedorId[] }
  | { kind: 'move'; novoSuperiorId: VendedorId; superioresAtuais: VendedorId[] };

/** What letting go of a person over a row, the first level or nothing means. */
export function dropOutcome(
  { id, superiores }: Dragged,
  target: VendedorId | typeof ROOT_ZONE | null,
): DropOutcome {
  const superioresAtuais = superiores.map((superior) => superior.id);
  if (target === null || target === id) return { kind: 'nothing' };
  if (target === ROOT_ZONE) return { kind: 'toTop', superioresAtuais };
  // With no superiors, only is undefined and the drop is a move. With Ana and Bia, a drop on Ana
  // is also a move, because others still holds Bia.
  const [only, ...others] = superiores;
  if (only?.id === target && others.length === 0) return { kind: 'alreadyThere', superior: only.nome };
  return { kind: 'move', novoSuperiorId: target as VendedorId, superioresAtuais };
}
