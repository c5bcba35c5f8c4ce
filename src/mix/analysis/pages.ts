export { AnaliseMixPage } from '@/mix/analysis/screens/AnaliseMixPage';
