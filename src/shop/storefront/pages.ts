export { LojaCartPage } from './screens/LojaCartPage';
export { LojaCheckoutPage } from './screens/LojaCheckoutPage';
export { LojaOrderPage } from './screens/LojaOrderPage';
export { LojaOrdersPage } from './screens/LojaOrdersPage';
export { LojaPage } from './screens/LojaPage';
