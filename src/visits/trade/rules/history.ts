import { type DayKey, dayKeyOf } from '@/shared/dates';

export type RecentProduct = { id: string; codigo: string; nome: string };

/** The same day some months ago; one that the month lacks runs over into the next. */
export function historyStart(months: number, now = new Date()): DayKey {
  return dayKeyOf(new Date(now.getFullYear(), now.getMonth() - months, now.getDate()));
}

type Purchase = { produto_id: string | null; produto_codigo: string | null; produto_nome: string | null };

export function recentProductsOf(purchases: readonly Purchase[]): RecentProduct[] {
  const products = new Map<string, RecentProduct>();
  for (const { produto_id: id, produto_codigo, produto_nome } of purchases) {
    if (id && !products.has(id))
      products.set(id, { id, codigo: produto_codigo ?? '', nome: produto_nome ?? '' });
  }
  return [...products.values()];
}
