/** The wide tables of this page are made for a desk. */
export const DESK_ONLY = '/lideranca/pedido-inteligente';

/** Forms that have buttons of their own under the thumb. */
const WITHOUT_BOTTOM_BAR = ['/lideranca/despesas/nova', '/lideranca/agenda/', '/lideranca/atendimento/'];

export const hasLeadershipBottomBar = (pathname: string) =>
  !WITHOUT_BOTTOM_BAR.some((prefix) => pathname.startsWith(prefix));
