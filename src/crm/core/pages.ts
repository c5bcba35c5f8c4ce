export { CrmAccountsPage } from '@/crm/core/accounts/screens/CrmAccountsPage';
export { CrmContactsPage } from '@/crm/core/accounts/screens/CrmContactsPage';
export { CrmDashboardPage } from '@/crm/core/dashboard/screens/CrmDashboardPage';
export { CrmPipelinePage } from '@/crm/core/pipeline/screens/CrmPipelinePage';
