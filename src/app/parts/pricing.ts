export { PricingEnginePage } from '@/pricing/screens/PricingEnginePage';
