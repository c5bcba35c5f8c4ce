import { ActionIcon, Button } from '@mantine/core';
import { IconArrowLeft, IconEye, IconUserOff } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { ActingAsStrip } from '@/shell/components/ActingAsStrip';
import { BottomBar } from '@/shell/components/BottomBar';
import { MenuButton, MenuSidebar } from '@/shell/components/ModuleMenu';
import { SimulationBanner } from '@/shell/components/SimulationBanner';
import { useLeadershipView } from '../data/LeadershipViewProvider';
import { useCurrentLeader } from '../data/leader';
import {
  hasLeadershipBottomBar,
  isCurrentLeadershipLink,
  leadershipBottomNavItems,
} from '../rules/navigation';
import { type LeadershipHelp, LeadershipHelpPopover } from './LeadershipHelpPopover';
import styles from './LeadershipLayout.module.css';
import { LeadershipMenu, leadershipIcons } from './LeadershipMenu';
import { ViewAsLeaderPicker } from './ViewAsLeaderPicker';

type Props = {
  title?: string;
  /** On a phone in place of the menu. */
  showBackButton?: boolean;
  backTo?: string;
  /** One line on what the page shows, with its help beside it. */
  subtitle?: ReactNode;
  help?: LeadershipHelp;
  /** Buttons and choices at the right of the subtitle; on a phone below it. */
  actions?: ReactNode;
  /** For forms and reading: lines stay short on a wide screen. */
  narrow?: boolean;
  children: ReactNode;
};

/** Every page of the module: menu, title, whose view it is, and the content once the leader is known. */
export function LeadershipLayout({
  title = 'Liderança',
  showBackButton = false,
  backTo = '/lideranca',
  subtitle,
  help,
  actions,
  narrow,
  children,
}: Props) {
  const { pathname } = useLocation();
  const isBelowDesktop = useIsBelowDesktop();
  const hasBottomBar = isBelowDesktop && hasLeadershipBottomBar(pathname);
  return (
    <div className={styles.page} data-bottom-bar={hasBottomBar || undefined}>
      {!isBelowDesktop && (
        <MenuSidebar>
          <LeadershipMenu isDesk />
        </MenuSidebar>
      )}
      <div className={styles.content}>
        <header className={styles.bar}>
          {isBelowDesktop && (showBackButton ? <BackButton to={backTo} /> : <OpenMenu />)}
          <h1>{title}</h1>
          {!isBelowDesktop && <ViewingBadge />}
          <ViewAsLeaderPicker />
        </header>
        <SimulationBanner />
        {isBelowDesktop && <ViewingStrip />}
        <PageFrame narrow={narrow}>
          {(subtitle || help || actions) && (
            <div className={styles.intro}>
              <div className={styles.about}>
                {subtitle && <div className={styles.subtitle}>{subtitle}</div>}
                {help && <LeadershipHelpPopover {...help} />}
              </div>
              {actions && <div className={styles.actions}>{actions}</div>}
            </div>
          )}
          <LeaderKnown>{children}</LeaderKnown>
        </PageFrame>
        {hasBottomBar && (
          <BottomBar
            label="Liderança, principal"
            entries={leadershipBottomNavItems.map(({ title: label, path }) => ({
              label,
              path,
              icon: leadershipIcons[path]!,
              isCurrent: isCurrentLeadershipLink(path, pathname),
            }))}
          />
        )}
      </div>
    </div>
  );
}

/** Nothing is shown or written for a leader who is still being read, could not be read, or has left. */
function LeaderKnown({ children }: { children: ReactNode }) {
  const { query, isViewingAs, selectedLeader } = useCurrentLeader();
  const { setSelectedLeader } = useLeadershipView();
  return (
    <QueryState query={query}>
      {(leader) =>
        leader || !isViewingAs ? (
          children
        ) : (
          <MessageCard
            icon={IconUserOff}
            title={`${selectedLeader?.nome} não está mais ativo`}
            text="Escolha outro líder ou volte à sua visão."
            actions={<Button onClick={() => setSelectedLeader(null)}>Voltar à minha visão</Button>}
          />
        )
      }
    </QueryState>
  );
}

function ViewingBadge() {
  const { selectedLeader } = useLeadershipView();
  return selectedLeader && <StatusPill tone="warning" label={`Visualizando: ${selectedLeader.nome}`} />;
}

function ViewingStrip() {
  const { selectedLeader, setSelectedLeader } = useLeadershipView();
  return (
    selectedLeader && (
      <ActingAsStrip leaveLabel="Voltar à minha visão" onLeave={() => setSelectedLeader(null)}>
        <IconEye size={18} aria-hidden />
        <span>Visualizando como: {selectedLeader.nome}</span>
      </ActingAsStrip>
    )
  );
}

const BackButton = ({ to }: { to: string }) => (
  <ActionIcon component={Link} to={to} aria-label="Voltar">
    <IconArrowLeft size={22} aria-hidden />
  </ActionIcon>
);

const OpenMenu = () => (
  <MenuButton
    label="Menu da liderança"
    menu={(close, closeButton) => <LeadershipMenu onFollow={close} closeButton={closeButton} />}
  />
);
