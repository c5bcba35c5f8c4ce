/*
 * Frames a page of the module: it builds the menu for the width of the screen, names the leader
 * being looked at and decides whether the page's content or a message card is drawn.
 * `LeadershipLayout` works out the menus from the route and the admin role, while the small
 * components below it read the leader from the view context, so a page passes none of this in. A
 * `LeadershipViewProvider` has to stand above, since `useLeadershipView` throws without one.
 */
import { ActionIcon, Anchor, Box, Button } from '@mantine/core';
import { IconArrowLeft, IconEye, IconUserOff, IconUsersGroup } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { useIsAdmin } from '@/access/data/roles';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { ActingAsStrip } from '@/shell/components/ActingAsStrip';
import { BottomBar } from '@/shell/components/BottomBar';
import { ModulePage } from '@/shell/components/ModulePage';
import { NextStep } from '@/shell/components/NextStep';
import { moduleLinks } from '@/shell/rules/moduleMenu';
import { useLeadershipView } from '../data/LeadershipViewProvider';
import { useCurrentLeader } from '../data/leader';
import { DESK_ONLY, hasLeadershipBottomBar } from '../rules/navigation';
import { type LeadershipHelp, LeadershipHelpPopover } from './LeadershipHelpPopover';
import styles from './LeadershipLayout.module.css';
import { ADMIN, leadershipBottomNavItems, leadershipMenuItems } from './leadershipMenu';
import { ViewAsLeaderPicker } from './ViewAsLeaderPicker';

type Props = {
  title?: string;
  /** On a phone in place of the menu. */
  showBackButton?: boolean;
  /**
   * Counts only together with `showBackButton`; otherwise `ModulePage` gets `undefined`, whatever
   * is given here.
   */
  backTo?: string;
  /** One line on what the page shows, with its help beside it. */
  subtitle?: ReactNode;
  /**
   * Appears without a subtitle too: any one of `subtitle`, `help` and `actions` is enough to bring
   * up the intro row.
   */
  help?: LeadershipHelp;
  /** Buttons and choices at the right of the subtitle; on a phone below it. */
  actions?: ReactNode;
  /** For forms and reading: lines stay short on a wide screen. */
  narrow?: boolean;
  /** Judges a team: without a leader there is nothing to judge, and nothing to call well. */
  needsLeader?: boolean;
  /** Shows administrators every leader's entries, whoever is looked at. */
  spansLeaders?: boolean;
  /**
   * Handed in as elements, but their components mount only where `LeaderKnown` returns them, so
   * their hooks do not run behind one of its message cards.
   */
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
  needsLeader = false,
  spansLeaders = false,
  children,
}: Props) {
  const { pathname } = useLocation();
  // Picks the whole variant. Below desktop width the menu loses the `DESK_ONLY` page and gains a
  // link home, and the chosen leader is named in a strip above the content; on a desk a badge
  // beside the title does that.
  const isBelowDesktop = useIsBelowDesktop();
  // An answer that is not there yet is `undefined` and counts as no administrator, so the settings
  // entry can appear late but not too early.
  const isAdmin = useIsAdmin().data === true;
  // Needs both a narrow screen and a path outside the excluded prefixes: on a phone
  // `/lideranca/despesas` has the bar and `/lideranca/despesas/nova` has not. `ModulePage` and the
  // drawing of `BottomBar` below share this one value, so that they cannot disagree.
  const hasBottomBar = isBelowDesktop && hasLeadershipBottomBar(pathname);
  const links = moduleLinks(leadershipMenuItems, isAdmin ? ADMIN : null, pathname);
  // Put together by hand, as it is no entry of the module and does not pass through `moduleLinks`.
  // On a desk the arrow in `Brand` leads to the same place.
  const home = { label: 'Início', path: '/', icon: IconArrowLeft, isCurrent: false };
  return (
    <ModulePage
      name="Liderança"
      links={isBelowDesktop ? [...links.filter(({ path }) => path !== DESK_ONLY), home] : links}
      isWide={!isBelowDesktop}
      brand={<Brand isDesk={!isBelowDesktop} />}
      foot={() => !isBelowDesktop && <p className={styles.foot}>Módulo de Liderança</p>}
      bar={
        <>
          <h1>{title}</h1>
          {!isBelowDesktop && <ViewingBadge />}
          <ViewAsLeaderPicker />
        </>
      }
      backTo={showBackButton ? backTo : undefined}
      hasBottomBar={hasBottomBar}
    >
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
        {spansLeaders && <SpansLeaders />}
        <LeaderKnown isNeeded={needsLeader}>{children}</LeaderKnown>
      </PageFrame>
      {hasBottomBar && (
        <BottomBar
          label="Liderança, principal"
          entries={moduleLinks(leadershipBottomNavItems, null, pathname)}
        />
      )}
    </ModulePage>
  );
}

/** Whose view it is. */
function Brand({ isDesk }: { isDesk: boolean }) {
  // `lider` is the record that was read, the user's own or the chosen leader's; `selectedLeader`
  // is the choice itself. The pill can therefore stand here before the name does, or without it
  // when the chosen leader has no active record.
  const { lider, selectedLeader } = useCurrentLeader();
  return (
    <>
      <div className={styles.brand}>
        {isDesk && (
          <ActionIcon component={Link} to="/" aria-label="Voltar ao início">
            <IconArrowLeft size={20} aria-hidden />
          </ActionIcon>
        )}
        <span className={styles.names}>
          <strong>Liderança</strong>
          {lider && <span>{lider.nome}</span>}
        </span>
      </div>
      {selectedLeader && (
        <StatusPill
          tone="warning"
          label={`${isDesk ? 'Visualizando' : 'Visualizando como'}: ${selectedLeader.nome}`}
        />
      )}
    </>
  );
}

/** Nothing is shown or written for a leader who is still being read, could not be read, or has left. */
function LeaderKnown({ isNeeded, children }: { isNeeded: boolean; children: ReactNode }) {
  // `query` reads the chosen leader while `isViewingAs` holds and the user's own record otherwise.
  // Its data is null when no active record was found, which is a different case from a failed
  // read.
  const { query, isViewingAs, canViewAs, selectedLeader } = useCurrentLeader();
  // Only a list that was read and is empty has length 0. While it loads, or after a failure
  // without data, `data?.length` is `undefined` and the card asking for a choice is drawn, whose
  // picker then tells what became of the list.
  const { setSelectedLeader, leadersQuery } = useLeadershipView();
  // The order of the cases counts. An administrator without a record of their own, on a page that
  // needs a leader, gets one of the first two cards; on other pages the same user falls through to
  // the content, because `!isViewingAs` holds. The last card is left for a chosen leader whose
  // record came back null. The empty list has to be tested before the general request to choose,
  // which would otherwise cover it.
  return (
    <QueryState query={query}>
      {(leader) =>
        !leader && !isViewingAs && canViewAs && isNeeded && leadersQuery.data?.length === 0 ? (
          <MessageCard
            icon={IconUsersGroup}
            tone="neutral"
            title="Ninguém lidera uma equipe ainda"
            text={
              <>
                Dê a alguém um cargo de liderança e vincule a equipe a ele.{' '}
                <Anchor component={Link} to="/admin?section=estrutura-comercial">
                  Abrir a estrutura comercial
                </Anchor>
                <Box mt="sm">
                  <NextStep />
                </Box>
              </>
            }
          />
        ) : !leader && !isViewingAs && canViewAs && isNeeded ? (
          <MessageCard
            icon={IconEye}
            tone="neutral"
            title="Escolha um líder em Visualizar como"
            text="Você não tem uma equipe própria: esta página mostra o que é do líder escolhido."
            actions={<ViewAsLeaderPicker isInPage />}
          />
        ) : leader || !isViewingAs ? (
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

/**
 * In the user's own view `selectedLeader` is null, which React draws as nothing, so the note needs
 * both `spansLeaders` on the page and a chosen leader.
 */
function SpansLeaders() {
  const { selectedLeader } = useLeadershipView();
  return (
    selectedLeader && (
      <p className={parts.quiet}>
        Aqui estão os registros de todos os líderes, não só os de {selectedLeader.nome}.
      </p>
    )
  );
}

/**
 * Takes the name from the choice and not from the record, so it also stands there while the record
 * is being read or is gone.
 */
function ViewingBadge() {
  const { selectedLeader } = useLeadershipView();
  return selectedLeader && <StatusPill tone="warning" label={`Visualizando: ${selectedLeader.nome}`} />;
}

/**
 * Leaving passes null to the provider's setter, which clears the query string along with the
 * choice.
 */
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
