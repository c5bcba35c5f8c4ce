export { CentralPendenciasPage } from './screens/CentralPendenciasPage';
export { PainelGerencialPendenciasPage } from './screens/PainelGerencialPendenciasPage';
