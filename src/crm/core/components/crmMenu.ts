/*
 * Holds the entries of the CRM menu as plain data: label, path, icon and, where needed, the roles
 * that may see them. It decides nothing itself; moduleLinks applies the roles and yields the links
 * for one member.
 */
import {
  IconActivity,
  IconBolt,
  IconBook2,
  IconBuilding,
  IconChartBar,
  IconFileText,
  IconInbox,
  IconLayoutDashboard,
  IconLayoutKanban,
  IconLifebuoy,
  IconMail,
  IconMessage2Bolt,
  IconPlugConnected,
  IconSettings,
  IconSparkles,
  IconSpeakerphone,
  IconTags,
  IconUsers,
} from '@tabler/icons-react';
import type { ModuleEntry } from '@/shell/rules/moduleMenu';

type CrmMemberRole = 'owner' | 'admin' | 'supervisor' | 'attendant';

/**
 * Roles do not include one another: a list names each role that it admits, so the owner and the
 * admin have to stand here too.
 */
const SUPERVISORS = ['owner', 'admin', 'supervisor'] as const;
const ADMINS = ['owner', 'admin'] as const;

/**
 * An entry without roles is for everybody, even a member whose role is null. Of the 18 entries two
 * are for SUPERVISORS and two for ADMINS, which leaves 14 for an attendant, 16 for a supervisor
 * and 18 for an owner.
 */
export const crmMenuEntries: readonly ModuleEntry<CrmMemberRole>[] = [
  { label: 'Dashboard', path: '/crm', icon: IconLayoutDashboard },
  { label: 'Pipeline', path: '/crm/pipeline', icon: IconLayoutKanban },
  { label: 'Inbox', path: '/crm/inbox', icon: IconInbox },
  { label: 'Contas', path: '/crm/accounts', icon: IconBuilding },
  { label: 'Contatos', path: '/crm/contacts', icon: IconUsers },
  { label: 'Atividades', path: '/crm/activities', icon: IconActivity },
  { label: 'Suporte', path: '/crm/tickets', icon: IconLifebuoy },
  { label: 'Leads Inteligentes', path: '/crm/leads', icon: IconSparkles },
  { label: 'Tags', path: '/crm/tags', icon: IconTags, roles: SUPERVISORS },
  { label: 'Respostas Rápidas', path: '/crm/quick-replies', icon: IconMessage2Bolt, roles: SUPERVISORS },
  { label: 'Campanhas', path: '/crm/campaigns', icon: IconSpeakerphone },
  { label: 'Propostas', path: '/crm/proposals', icon: IconFileText },
  { label: 'E-mails', path: '/crm/emails', icon: IconMail },
  { label: 'Automações', path: '/crm/automations', icon: IconBolt, roles: ADMINS },
  { label: 'Playbooks', path: '/crm/playbooks', icon: IconBook2 },
  { label: 'Relatórios', path: '/crm/reports', icon: IconChartBar },
  { label: 'RD Station', path: '/crm/integracoes/rdstation', icon: IconPlugConnected, roles: ADMINS },
  { label: 'Configurações', path: '/crm/settings', icon: IconSettings },
];
