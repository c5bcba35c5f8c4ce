export { B2BCartPage } from './screens/B2BCartPage';
export { B2BCatalogPage } from './screens/B2BCatalogPage';
export { B2BOrdersPage } from './screens/B2BOrdersPage';
