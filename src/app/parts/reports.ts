export { MetasPage } from '@/reports/goals/screens/MetasPage';
