export { RoteirizacaoPage } from '@/visits/plans/screens/RoteirizacaoPage';
export { RoteiroEditorPage } from '@/visits/plans/screens/RoteiroEditorPage';
