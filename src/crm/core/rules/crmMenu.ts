/**
 * Lists the entries of the CRM menu and picks those that a role gets to see, in the order in which
 * they are written.
 */
export type CrmMemberRole = 'owner' | 'admin' | 'supervisor' | 'attendant';

export type CrmMenuEntry = {
  label: string;
  path: string;
  /** Without them everybody sees it, also who has no role. */
  roles?: readonly CrmMemberRole[];
};

/**
 * Each list names every role it admits, because no rank is worked out: leaving `owner` out would
 * hide the entry from owners.
 */
const SUPERVISORS = ['owner', 'admin', 'supervisor'] as const;
const ADMINS = ['owner', 'admin'] as const;

export const crmMenuEntries: readonly CrmMenuEntry[] = [
  { label: 'Dashboard', path: '/crm' },
  { label: 'Pipeline', path: '/crm/pipeline' },
  { label: 'Inbox', path: '/crm/inbox' },
  { label: 'Contas', path: '/crm/accounts' },
  { label: 'Contatos', path: '/crm/contacts' },
  { label: 'Atividades', path: '/crm/activities' },
  { label: 'Suporte', path: '/crm/tickets' },
  { label: 'Leads Inteligentes', path: '/crm/leads' },
  { label: 'Tags', path: '/crm/tags', roles: SUPERVISORS },
  { label: 'Respostas Rápidas', path: '/crm/quick-replies', roles: SUPERVISORS },
  { label: 'Campanhas', path: '/crm/campaigns' },
  { label: 'Propostas', path: '/crm/proposals' },
  { label: 'E-mails', path: '/crm/emails' },
  { label: 'Automações', path: '/crm/automations', roles: ADMINS },
  { label: 'Playbooks', path: '/crm/playbooks' },
  { label: 'Relatórios', path: '/crm/reports' },
  { label: 'RD Station', path: '/crm/integracoes/rdstation', roles: ADMINS },
  { label: 'Configurações', path: '/crm/settings' },
];

/**
 * An unknown role is treated like none and gets the 14 open entries; a supervisor gets 16 and an
 * admin all 18. `some` compares against a plain string, which `includes` on the typed list would
 * not accept.
 */
export const crmMenuFor = (role: string | null) =>
  crmMenuEntries.filter(({ roles }) => !roles || roles.some((allowed) => allowed === role));
