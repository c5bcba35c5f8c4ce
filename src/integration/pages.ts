export { ApiKeysPage } from './keys/screens/ApiKeysPage';
