export { InteligenciaPreditivaPage } from '@/pricing/intelligence/screens/InteligenciaPreditivaPage';
export { MlCredentialsPage } from '@/pricing/intelligence/screens/MlCredentialsPage';
export { SalesIntelligencePage } from '@/pricing/intelligence/screens/SalesIntelligencePage';
export { PricingEnginePage } from '@/pricing/screens/PricingEnginePage';
