export { BiPage } from '@/bi/screens/BiPage';
