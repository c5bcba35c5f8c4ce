export { CrmAutomationsPage } from './screens/CrmAutomationsPage';
