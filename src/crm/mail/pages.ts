export { CrmEmailsPage } from './screens/CrmEmailsPage';
