import { type ClienteStatusKey, mayBuy } from './credit';

export type Deed =
  'unlink' | 'move' | 'link' | 'linkSeller' | 'order' | 'bills' | 'orders' | 'health' | 'edit';

type Situation = {
  statusKey: ClienteStatusKey;
  isVinculado: boolean;
  isAdmin: boolean;
  /** Whether the place offers changes of the portfolio, orders and bills at all. */
  showVinculoActions: boolean;
  hasOrder: boolean;
  hasBills: boolean;
};

/** What this person may do with a customer, in the order in which it is offered. */
export function deedsFor(situation: Situation): Deed[] {
  const { isVinculado, isAdmin, showVinculoActions } = situation;
  const isMine = isVinculado || isAdmin;
  const offered: [Deed, boolean][] = [
    ['order', mayBuy(situation.statusKey) && isMine && situation.hasOrder],
    ['link', showVinculoActions && !isVinculado && !isAdmin],
    ['linkSeller', showVinculoActions && isAdmin],
    ['bills', situation.hasBills],
    ['orders', isVinculado],
    ['health', isMine],
    ['edit', isMine],
    ['move', showVinculoActions && isVinculado && isAdmin],
    ['unlink', showVinculoActions && isVinculado && isAdmin],
  ];
  return offered.filter(([, isOffered]) => isOffered).map(([deed]) => deed);
}
