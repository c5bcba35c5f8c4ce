/*
 * Builds a menu of the module's pages and gives it to `ModuleMenu` with the leader's name on top.
 * The path ties the parts together: it finds the icon and is compared with the current route.
 * `isDesk` switches between two forms, one with an arrow home in the head and a foot line, the
 * other with home as the last link.
 */
import { ActionIcon } from '@mantine/core';
import {
  IconArrowLeft,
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
  type TablerIcon,
} from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { useIsAdmin } from '@/access/data/roles';
import { StatusPill } from '@/kit/marks/StatusPill';
import { ModuleMenu } from '@/shell/components/ModuleMenu';
import { useCurrentLeader } from '../data/leader';
import { isCurrentLeadershipLink, leadershipLinks } from '../rules/navigation';
import styles from './LeadershipMenu.module.css';

/**
 * Keys have to equal the link paths to the letter. The type promises an icon for any string, so a
 * forgotten page is no type error; it shows up as the dashboard icon.
 */
export const leadershipIcons: Record<string, TablerIcon> = {
  '/lideranca': IconLayoutDashboard,
  '/lideranca/radar-excecoes': IconRadar2,
  '/lideranca/equipe': IconUsers,
  '/lideranca/score-qualidade': IconChartDots,
  '/lideranca/visitas': IconMapPinCheck,
  '/lideranca/agenda': IconCalendar,
  '/lideranca/despesas': IconReceipt2,
  '/lideranca/questionarios': IconClipboardList,
  '/lideranca/relatorio-questionarios': IconFileAnalytics,
  '/lideranca/pedido-inteligente': IconSparkles,
  '/lideranca/configuracoes': IconSettings,
};

type Props = {
  /** Beside the page; otherwise it slides in over it. */
  isDesk?: boolean;
  onFollow?: () => void;
  /**
   * Placed after the names in both forms; what it does is up to the caller.
   */
  closeButton?: ReactNode;
};

/** Whose view it is, and all pages of the module. */
export function LeadershipMenu({ isDesk = false, onFollow, closeButton }: Props) {
  const { pathname } = useLocation();
  const { lider, selectedLeader } = useCurrentLeader();
  // Stays false until the role has been read.
  const isAdmin = useIsAdmin().data === true;
  // `/lideranca/equipe` finds `IconUsers`; a path without an entry in `leadershipIcons` takes
  // `IconLayoutDashboard`.
  const links = leadershipLinks(isAdmin, isDesk).map(({ title, path }) => ({
    label: title,
    path,
    icon: leadershipIcons[path] ?? IconLayoutDashboard,
    isCurrent: isCurrentLeadershipLink(path, pathname),
  }));
  // Added after the mapping and so brings its own icon: `/` has no entry in `leadershipIcons` and
  // would otherwise get the dashboard's.
  const home = { label: 'Início', path: '/', icon: IconArrowLeft, isCurrent: false };
  return (
    <ModuleMenu
      label="Liderança"
      links={isDesk ? links : [...links, home]}
      onFollow={onFollow}
      head={
        <>
          <div className={styles.head}>
            {isDesk && (
              <ActionIcon component={Link} to="/" aria-label="Voltar ao início">
                <IconArrowLeft size={20} aria-hidden />
              </ActionIcon>
            )}
            <span className={styles.names}>
              <strong>Liderança</strong>
              {lider && <span>{lider.nome}</span>}
            </span>
            {closeButton}
          </div>
          {selectedLeader && (
            <div className={styles.viewing}>
              <StatusPill
                tone="warning"
                label={`${isDesk ? 'Visualizando' : 'Visualizando como'}: ${selectedLeader.nome}`}
              />
            </div>
          )}
        </>
      }
      foot={isDesk && <p className={styles.foot}>Módulo de Liderança</p>}
    />
  );
}
