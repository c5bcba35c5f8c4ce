export { CommercialPresentationPage } from './screens/CommercialPresentationPage';
export { CommercialProposalPage } from './screens/CommercialProposalPage';
