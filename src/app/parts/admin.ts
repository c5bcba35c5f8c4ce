export { AdminPage } from '@/admin/screens/AdminPage';
export { AprovacaoProspeccaoPage } from '@/customers/prospects/screens/AprovacaoProspeccaoPage';
export { ExportacaoErpPage } from '@/orders/backoffice/erp/screens/ExportacaoErpPage';
