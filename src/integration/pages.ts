export { ApiKeysPage } from './keys/screens/ApiKeysPage';
export { DataSourcesPage } from './screens/DataSourcesPage';
