/*
 * Builds the side menu of the CRM: the company on top, the links in the middle and the person at
 * the foot. The role from the company context decides through crmMenuFor which links there are;
 * each then gets an icon by its path and a mark if it is the current page. The narrow form is
 * decided by the owner and passed down, so that head, links and foot change together. At the foot
 * stands a menu of its own for the profile, the start page and signing out.
 */
import { Menu } from '@mantine/core';
import {
  IconActivity,
  IconBolt,
  IconBook2,
  IconBuilding,
  IconChartBar,
  IconFileText,
  IconHome,
  IconInbox,
  IconLayoutDashboard,
  IconLayoutKanban,
  IconLifebuoy,
  IconLogout,
  IconMail,
  IconMessage2Bolt,
  IconPlugConnected,
  IconSettings,
  IconSparkles,
  IconSpeakerphone,
  IconTags,
  IconUser,
  IconUsers,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { useHasScreen } from '@/kit/page/ScreenLink';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { ModuleMenu } from '@/shell/components/ModuleMenu';
import { crmMenuFor } from '../rules/crmMenu';
import styles from './CrmMenu.module.css';

/**
 * Keyed by the exact path of a link. A path without an entry here still gets a link, but with the
 * dashboard icon, so a new page in the menu rules needs a line here too.
 */
const icons: Record<string, TablerIcon> = {
  '/crm': IconLayoutDashboard,
  '/crm/pipeline': IconLayoutKanban,
  '/crm/inbox': IconInbox,
  '/crm/accounts': IconBuilding,
  '/crm/contacts': IconUsers,
  '/crm/activities': IconActivity,
  '/crm/tickets': IconLifebuoy,
  '/crm/leads': IconSparkles,
  '/crm/tags': IconTags,
  '/crm/quick-replies': IconMessage2Bolt,
  '/crm/campaigns': IconSpeakerphone,
  '/crm/proposals': IconFileText,
  '/crm/emails': IconMail,
  '/crm/automations': IconBolt,
  '/crm/playbooks': IconBook2,
  '/crm/reports': IconChartBar,
  '/crm/integracoes/rdstation': IconPlugConnected,
  '/crm/settings': IconSettings,
};

type Props = {
  /** Icons alone, with their names as tooltips. */
  isNarrow?: boolean;
  /** At the right of the company's name. */
  tools?: ReactNode;
  onFollow?: () => void;
};

/** The company, the pages that the member may see, and the person. */
export function CrmMenu({ isNarrow = false, tools, onFollow }: Props) {
  // Compared as a whole with the path of each link: on '/crm/contacts' that link alone is current,
  // while a deeper path such as '/crm/contacts/7' marks none, and '/crm' is not marked on the
  // pages below it.
  const { pathname } = useLocation();
  const { company, companyRole } = useCrmCompany();
  // Undefined while the settings are not there; the first letter of the company's name then stands
  // in for the picture, or a C where the company is unknown too.
  const logo = useEmpresaConfig().data?.logo_url;
  return (
    <ModuleMenu
      label="CRM"
      isNarrow={isNarrow}
      onFollow={onFollow}
      links={crmMenuFor(companyRole).map((link) => ({
        ...link,
        icon: icons[link.path] ?? IconLayoutDashboard,
        isCurrent: link.path === pathname,
      }))}
      head={
        <div className={styles.head} data-narrow={isNarrow || undefined}>
          {!isNarrow && (
            <span className={styles.company}>
              {logo ? (
                <img src={logo} alt={company?.name ?? 'CRM'} />
              ) : (
                <span className={styles.initial} aria-hidden>
                  {(company?.name ?? 'C').charAt(0)}
                </span>
              )}
              <strong>{company?.name ?? 'CRM'}</strong>
            </span>
          )}
          {tools}
        </div>
      }
      foot={<PersonMenu isNarrow={isNarrow} onFollow={onFollow} />}
    />
  );
}

/**
 * Narrow hides the written name, so the button carries it in its aria-label in both forms. The
 * profile link shows only if the member has the settings screen.
 */
function PersonMenu({ isNarrow, onFollow }: Pick<Props, 'isNarrow' | 'onFollow'>) {
  const { user, signOut } = useAuth();
  const hasSettings = useHasScreen()('/crm/settings');
  // Joined by || and not ??, so that an empty name also falls through: first the account's own,
  // then the one kept for offline use, then the plain word.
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
        {hasSettings && (
          <Menu.Item
            component={Link}
            to="/crm/settings"
            onClick={onFollow}
            leftSection={<IconUser size={18} aria-hidden />}
          >
            Perfil
          </Menu.Item>
        )}
        <Menu.Item component={Link} to="/" leftSection={<IconHome size={18} aria-hidden />}>
          Início
        </Menu.Item>
        <Menu.Divider />
        <Menu.Item color="red" onClick={signOut} leftSection={<IconLogout size={18} aria-hidden />}>
          Sair
        </Menu.Item>
      </Menu.Dropdown>
    </PageMenu>
  );
}
