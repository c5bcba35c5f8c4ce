export { CrmPlaybooksPage } from './playbooks/screens/CrmPlaybooksPage';
export { CrmProposalsPage } from './proposals/screens/CrmProposalsPage';
export { CrmReportsPage } from './reports/screens/CrmReportsPage';
