import { shareOf } from '@/shared/numbers';
export type LossReason = { reason: string; count: number; total_value: number };
export type SellerPerformance = {
  user_id: string;
  user_name: string;
  deals_won: number;
  deals_lost: number;
  total_value: number;
};
/** The backend's sums over the deals created in a period. */
export type CrmReport = {
  total: number;
  won: number;
  lost: number;
  wonValue: number;
  previousWonValue: number;
  leadsCount: number;
  activitiesCount: number;
  sellers: SellerPerformance[];
  lossReasons: LossReason[];
};

export const averageOf = (sum: number, count: number) => (count > 0 ? sum / count : 0);

export const winRate = ({ deals_won, deals_lost }: SellerPerformance) =>
  shareOf(deals_won, deals_won + deals_lost);

/** Against the time before; nothing can be said where nothing was won then. */
export const changeOf = (now: number, before: number) => (before > 0 ? ((now - before) / before) * 100 : 0);

/** The best at closing, where that is not already the one who sold most. */
export function topConverter(sellers: readonly SellerPerformance[]): string | undefined {
  const best = Math.max(...sellers.map(winRate));
  const first = sellers.findIndex((seller) => winRate(seller) === best);
  return first > 0 ? sellers[first]?.user_id : undefined;
}

export type Target = {
  period_type: string;
  target_value: number;
  target_deals: number | null;
  achieved_value: number;
  achieved_deals: number;
};

export function targetProgress({ target_value, target_deals, achieved_value, achieved_deals }: Target) {
  const value = shareOf(achieved_value, target_value);
  const state =
    value >= 100
      ? ({ label: 'Atingida ✓', tone: 'success' } as const)
      : value >= 70
        ? ({ label: 'Em progresso', tone: 'info' } as const)
        : ({ label: 'Atenção', tone: 'danger' } as const);
  return { value, deals: Math.min(100, shareOf(achieved_deals, target_deals ?? 0)), state };
}
