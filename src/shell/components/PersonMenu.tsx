/*
 * Shows the signed-in person as a button that opens a small menu: the profile, the start page and
 * signing out. The name comes from the login, or from the snapshot kept on the device when the
 * login has none. Signing out goes through `maySignOut`, which may stop it.
 */
import { Menu } from '@mantine/core';
import { IconHome, IconLogout, IconUser } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { maySignOut } from './maySignOut';
import styles from './PersonMenu.module.css';

type Props = {
  profilePath: string;
  /** The picture alone. */
  isNarrow?: boolean;
  /**
   * Runs on a click on the profile entry, beside the navigation itself.
   */
  onFollow?: () => void;
};

/** The person at the foot of a module's menu, with the ways out. */
export function PersonMenu({ profilePath, isNarrow, onFollow }: Props) {
  const { user, signOut } = useAuth();
  // An empty name counts as missing too, because `||` is used and not `??`. The last word also
  // keeps the button's label and the avatar from being without a name.
  const name = user?.user_metadata.nome || getOfflineUserSnapshot(user?.id)?.nome || 'Usuário';
  return (
    <PageMenu position="top-start" width={220}>
      <Menu.Target>
        <button type="button" className={styles.person} aria-label={`Minha conta: ${name}`}>
          <PersonAvatar name={name} size={34} />
          {!isNarrow && <span>{name}</span>}
        </button>
      </Menu.Target>
      <Menu.Dropdown>
        <Menu.Label>Minha Conta</Menu.Label>

        <Menu.Item
          component={Link}
          to={profilePath}
          onClick={onFollow}
          leftSection={<IconUser size={18} aria-hidden />}
        >
          Perfil
        </Menu.Item>

        <Menu.Item component={Link} to="/" leftSection={<IconHome size={18} aria-hidden />}>
          Início
        </Menu.Item>
        <Menu.Divider />
        <Menu.Item
          color="red"
          onClick={async () => {
            // `maySignOut` has to be awaited: the bare promise is always truthy and would let
            // everyone through without waiting for the answer.
            if (await maySignOut()) void signOut();
          }}
          leftSection={<IconLogout size={18} aria-hidden />}
        >
          Sair
        </Menu.Item>
      </Menu.Dropdown>
    </PageMenu>
  );
}
