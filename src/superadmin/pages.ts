export { SuperAdminPage } from './screens/SuperAdminPage';
