export { CrmLeadsPage } from './smart/screens/CrmLeadsPage';
