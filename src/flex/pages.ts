export { FlexPage } from '@/flex/screens/FlexPage';
export { FlexTransferenciasPage } from '@/flex/screens/FlexTransferenciasPage';
