export { CrmAccountsPage } from '@/crm/core/accounts/screens/CrmAccountsPage';
export { CrmContactsPage } from '@/crm/core/accounts/screens/CrmContactsPage';
