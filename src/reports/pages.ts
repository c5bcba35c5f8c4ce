export { RelatoriosPage } from '@/reports/analytics/screens/RelatoriosPage';
export { MetasPage } from '@/reports/goals/screens/MetasPage';
