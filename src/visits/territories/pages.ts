export { RezoneamentoPage } from '@/visits/territories/screens/RezoneamentoPage';
export { RezoneamentoVisualPage } from '@/visits/territories/screens/RezoneamentoVisualPage';
