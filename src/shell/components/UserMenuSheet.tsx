/*
 * Shows the user's initials as a button that opens a sheet from the right with their identity,
 * tiles leading to other parts of the app, and the way out. Roles, company settings, modules and
 * pending approvals are gathered from their hooks and handed to `menuTiles`, which decides on the
 * tiles; only their icons are chosen here. Name and position fall back to the snapshot kept on the
 * device. Following a tile closes the sheet.
 */
import { Button } from '@mantine/core';
import {
  IconAdjustments,
  IconBrandHipchat,
  IconChartDots3,
  IconChartPie,
  IconCircleCheck,
  IconCoins,
  IconFileExport,
  IconLogout,
  IconMap2,
  IconMapRoute,
  IconPhotoScan,
  IconSettings,
  IconSparkles,
  IconTag,
  IconUser,
  IconUsersGroup,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { usePendingApprovalsCount } from '@/access/data/pendingApprovals';
import { useIsAdmin, useIsLeader, useMeuCargo } from '@/access/data/roles';
import { useModulos } from '@/access/data/useModulos';
import { useFlexEnabled } from '@/catalog/flex/data/flex';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { capitalize, initialsOf } from '@/shared/text';
import { InstallAppButton } from '../install/components/InstallAppButton';
import { displayNameOf } from '../rules/identityLook';
import { type MenuTile, menuTiles } from '../rules/menu';
import { CountBadge } from './CountBadge';
import { maySignOut } from './maySignOut';
import styles from './UserMenuSheet.module.css';

/**
 * Keyed by the exact path of a tile from `menuTiles`. A new path there needs an entry here, or its
 * tile appears with the settings icon.
 */
const icons: Record<string, TablerIcon> = {
  '/vendedores': IconUser,
  '/configuracoes': IconAdjustments,
  '/admin': IconSettings,
  '/exportacao-erp': IconFileExport,
  '/flex': IconCoins,
  '/crm': IconBrandHipchat,
  '/aprovacao-pedidos': IconCircleCheck,
  '/bi': IconChartPie,
  '/sales-intelligence': IconSparkles,
  '/pricing': IconTag,
  '/analise-mix': IconChartDots3,
  '/lideranca': IconUsersGroup,
  '/roteirizacao': IconMapRoute,
  '/trade': IconPhotoScan,
  '/rezoneamento': IconMap2,
};

/** The person behind the avatar, with the doors that are open to them. */
export function UserMenuSheet() {
  const [opened, setOpened] = useState(false);
  const close = () => setOpened(false);
  const { user, signOut } = useAuth();
  // Undefined while the role loads or when it can't be read. Comparing with `true` turns both into
  // "no", so nothing for administrators shows up before the role is confirmed.
  const isAdmin = useIsAdmin().data === true;
  const { isLeader } = useIsLeader();
  const { count: pendingApprovals } = usePendingApprovalsCount();
  const { data: company } = useEmpresaConfig();
  const { hasCompany, companyRole } = useCrmCompany();
  const modulos = useModulos();
  const { flexEnabled } = useFlexEnabled();
  // The source for what the hooks below can't supply, such as the position when its query has no
  // data. It may be missing itself, hence the optional reads of it.
  const snapshot = getOfflineUserSnapshot(user?.id);
  // The answer of the query wins over the snapshot; an empty position counts as missing and falls
  // through as well.
  const cargo = useMeuCargo().data?.cargo || snapshot?.vendedor?.cargo;

  // Only collects the possible names; `displayNameOf` settles which one is used. The result serves
  // the button's label, the initials and the head of the sheet alike.
  const name = displayNameOf({
    loginName: user?.user_metadata.nome,
    vendedorName: snapshot?.vendedor?.nome,
    savedName: snapshot?.nome,
    email: user?.email,
  });
  // Each answer is reduced to a plain yes or no first, so settings still on their way count as
  // switched off. CRM membership takes both a company and a role in it: a company without a role
  // gives false.
  const tiles = menuTiles({
    isAdmin,
    isLeader,
    flexEnabled,
    isCrmMember: hasCompany && Boolean(companyRole),
    mixEnabledByCompany: company?.modulo_mix_comercial_ativo === true,
    pendingApprovals,
    modulos,
  });

  // The dot on the avatar takes a pending approval and a role that handles them: with a count of 3
  // a leader sees it, and somebody who is neither leader nor administrator doesn't. The modules'
  // heading is left out when there are no tiles below it, while the account group is rendered in
  // any case.
  return (
    <>
      <button
        type="button"
        className={styles.avatar}
        onClick={() => setOpened(true)}
        aria-label={`Menu de ${name}`}
      >
        {initialsOf(name)}
        {pendingApprovals > 0 && (isAdmin || isLeader) && <span className={styles.dot} />}
      </button>
      <PlainDialog
        opened={opened}
        onClose={close}
        side="right"
        size="min(100%, 27rem)"
        title="Sua conta"
        classNames={{ body: styles.body }}
      >
        <div className={styles.person}>
          <span className={styles.avatar} data-large aria-hidden>
            {initialsOf(name)}
          </span>
          <div>
            <strong>{name}</strong>
            {cargo && (
              <p>
                {capitalize(cargo)}
                {snapshot?.vendedor?.codigo && ` · ${snapshot.vendedor.codigo}`}
              </p>
            )}
            {user?.email && <p>{user.email}</p>}
          </div>
        </div>
        <TileGroup title="Conta" tiles={tiles.conta} onChoose={close} />
        {tiles.modulos.length > 0 && <TileGroup title="Módulos" tiles={tiles.modulos} onChoose={close} />}
        <div className={styles.foot}>
          <InstallAppButton onAfterInstall={close} />
          <Button
            variant="outline"
            color="red"
            fullWidth
            leftSection={<IconLogout size={18} aria-hidden />}
            onClick={async () => {
              // Closed before the question, so that a dialog opened by `maySignOut` doesn't have
              // to share the screen with this sheet.
              close();
              // Without a connection `maySignOut` asks for confirmation first; a "no" there ends
              // it, and the user stays signed in with the sheet closed. Nothing here waits for
              // `signOut` to finish.
              if (await maySignOut()) void signOut();
            }}
          >
            Sair
          </Button>
        </div>
      </PlainDialog>
    </>
  );
}

/**
 * One titled block of tiles. The path serves as the React key, so two tiles of the same group must
 * not share one. A tile without a badge counts as 0.
 */
function TileGroup({ title, tiles, onChoose }: { title: string; tiles: MenuTile[]; onChoose: () => void }) {
  return (
    <section>
      <h2 className={styles.heading}>{title}</h2>
      <div className={styles.tiles}>
        {tiles.map(({ label, path, badge = 0 }) => {
          const Icon = icons[path] ?? IconSettings;
          return (
            <Link key={path} to={path} className={styles.tile} onClick={onChoose}>
              <Icon size={22} stroke={1.6} aria-hidden />
              {label}
              <CountBadge count={badge} />
            </Link>
          );
        })}
      </div>
    </section>
  );
}
