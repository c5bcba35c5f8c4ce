import { isCurrentLink } from '@/shell/rules/menu';

export type LeadershipLink = { title: string; path: string; adminOnly?: boolean };

export const leadershipMenuItems: readonly LeadershipLink[] = [
  { title: 'Dashboard', path: '/lideranca' },
  { title: 'Radar de Exceções', path: '/lideranca/radar-excecoes' },
  { title: 'Minha Equipe', path: '/lideranca/equipe' },
  { title: 'Score Qualidade', path: '/lideranca/score-qualidade' },
  { title: 'Análise de Visitas', path: '/lideranca/visitas' },
  { title: 'Minha Agenda', path: '/lideranca/agenda' },
  { title: 'Despesas', path: '/lideranca/despesas' },
  { title: 'Questionários', path: '/lideranca/questionarios' },
  { title: 'Relatório Questionários', path: '/lideranca/relatorio-questionarios' },
  { title: 'Pedido Inteligente', path: '/lideranca/pedido-inteligente' },
  { title: 'Configurações', path: '/lideranca/configuracoes', adminOnly: true },
];

/** The wide tables of this page are made for a desk. */
const DESK_ONLY = '/lideranca/pedido-inteligente';

export const leadershipLinks = (isAdmin: boolean, isDesk: boolean) =>
  leadershipMenuItems.filter(
    ({ path, adminOnly }) => (isAdmin || !adminOnly) && (isDesk || path !== DESK_ONLY),
  );

export const leadershipBottomNavItems: readonly LeadershipLink[] = [
  { title: 'Dashboard', path: '/lideranca' },
  { title: 'Equipe', path: '/lideranca/equipe' },
  { title: 'Agenda', path: '/lideranca/agenda' },
  { title: 'Despesas', path: '/lideranca/despesas' },
];

/** Forms that have buttons of their own under the thumb. */
const WITHOUT_BOTTOM_BAR = ['/lideranca/despesas/nova', '/lideranca/agenda/'];

export const hasLeadershipBottomBar = (pathname: string) =>
  !WITHOUT_BOTTOM_BAR.some((prefix) => pathname.startsWith(prefix));

/** The dashboard stands above all other pages and is lit only on itself. */
export const isCurrentLeadershipLink = (path: string, pathname: string) =>
  path === '/lideranca' ? pathname === path : isCurrentLink(path, pathname);
