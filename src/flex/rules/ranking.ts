/*
 * Nets a month's movements per salesperson and returns the highest and the lowest balances.
 * `rankMonth` goes through the movements once, adding up in a map by id, and then splits the
 * result by sign, so a balance of zero is in neither list.
 */
import { monthBalance } from '@/catalog/flex/rules/flex';
import type { VendedorId } from '@/shared/ids';
import { roundToCents } from '@/shared/money';

export type RankedMovement = {
  vendedor_id: VendedorId | null;
  transaction_type: string;
  amount: number | string | null;
  vendedor: { nome: string; codigo: string | null; cargo: string | null; ativo: boolean | null } | null;
};

export type RankedAccount = {
  id: VendedorId;
  current_balance: number;
  vendedor: { nome: string; codigo: string | null };
};

/**
 * Kept in lower case; whoever compares a cargo with these must lower it first.
 */
export const flexLeaderCargos = ['diretor', 'gerente', 'coordenador', 'supervisor'];

/**
 * Applies to each list by itself, so up to 30 people come back.
 */
const PLACES = 15;

/** Salespeople by what the month left them; leaders and people who have gone take no place. */
export function rankMonth(movements: readonly RankedMovement[]) {
  const accounts = new Map<VendedorId, RankedAccount>();
  for (const { vendedor_id: id, vendedor, ...movement } of movements) {
    // Only an explicit false excludes: null in `ativo` still counts as active.
    if (!id || !vendedor || vendedor.ativo === false) continue;
    if (flexLeaderCargos.includes(vendedor.cargo?.toLowerCase() ?? '')) continue;
    // Rounded after each movement, so that no fraction of a cent decides the sign at the end.
    const current_balance = roundToCents((accounts.get(id)?.current_balance ?? 0) + monthBalance([movement]));
    accounts.set(id, { id, vendedor, current_balance });
  }
  const positive = [...accounts.values()]
    .filter(({ current_balance }) => current_balance > 0)
    .sort((a, b) => b.current_balance - a.current_balance);
  const negative = [...accounts.values()]
    .filter(({ current_balance }) => current_balance < 0)
    .sort((a, b) => a.current_balance - b.current_balance);
  return { positive: positive.slice(0, PLACES), negative: negative.slice(0, PLACES) };
}
