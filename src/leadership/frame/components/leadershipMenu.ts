/*
 * Lists the pages for the module's menu and for the bottom bar of narrow screens;
 * `LeadershipLayout` turns both into links with `moduleLinks`.
 */
import {
  IconCalendar,
  IconChartDots,
  IconClipboardList,
  IconFileAnalytics,
  IconLayoutDashboard,
  IconMapPinCheck,
  IconRadar2,
  IconReceipt2,
  IconSettings,
  IconSparkles,
  IconUsers,
} from '@tabler/icons-react';
import type { ModuleEntry } from '@/shell/rules/moduleMenu';

/**
 * The layout passes this as the role and the settings entry names it in `roles`; both have to be
 * the same string.
 */
export const ADMIN = 'admin';

/**
 * The layout drops the entry whose path equals `DESK_ONLY` on narrow screens, so a path changed
 * only here would bring that page back there.
 */
export const leadershipMenuItems: readonly ModuleEntry[] = [
  { label: 'Dashboard', path: '/lideranca', icon: IconLayoutDashboard },
  { label: 'Radar de Exceções', path: '/lideranca/radar-excecoes', icon: IconRadar2 },
  { label: 'Minha Equipe', path: '/lideranca/equipe', icon: IconUsers },
  { label: 'Score Qualidade', path: '/lideranca/score-qualidade', icon: IconChartDots },
  { label: 'Análise de Visitas', path: '/lideranca/visitas', icon: IconMapPinCheck },
  { label: 'Minha Agenda', path: '/lideranca/agenda', icon: IconCalendar },
  { label: 'Despesas', path: '/lideranca/despesas', icon: IconReceipt2 },
  { label: 'Questionários', path: '/lideranca/questionarios', icon: IconClipboardList },
  { label: 'Relatório Questionários', path: '/lideranca/relatorio-questionarios', icon: IconFileAnalytics },
  { label: 'Pedido Inteligente', path: '/lideranca/pedido-inteligente', icon: IconSparkles },
  { label: 'Configurações', path: '/lideranca/configuracoes', icon: IconSettings, roles: [ADMIN] },
];

/**
 * These pages are in the full menu as well, two of them under shorter labels. None names a role,
 * and the layout passes null as the role for this bar.
 */
export const leadershipBottomNavItems: readonly ModuleEntry[] = [
  { label: 'Dashboard', path: '/lideranca', icon: IconLayoutDashboard },
  { label: 'Equipe', path: '/lideranca/equipe', icon: IconUsers },
  { label: 'Agenda', path: '/lideranca/agenda', icon: IconCalendar },
  { label: 'Despesas', path: '/lideranca/despesas', icon: IconReceipt2 },
];
