import { createContext, useContext } from 'react';
import type { ActivityStatus, Deal } from '../rules/deals';

/** What cards and rows show of a deal beyond its own row, and what they open. */
export type DealDesk = {
  customers: ReadonlyMap<string, string>;
  /** Undefined until they are read: nobody knows then who bought nothing. */
  orderCounts: ReadonlyMap<string, number> | undefined;
  activities: ReadonlyMap<string, ActivityStatus>;
  onOpen: (deal: Deal) => void;
  onHistory: (clienteId: string, name: string) => void;
};

export const DealDeskContext = createContext<DealDesk | null>(null);

export function useDealDesk(): DealDesk {
  const desk = useContext(DealDeskContext);
  if (!desk) throw new Error('A deal is shown outside of its pipeline');
  return desk;
}
