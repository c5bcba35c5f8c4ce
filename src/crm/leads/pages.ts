export { CrmCampaignsPage } from './campaigns/screens/CrmCampaignsPage';
export { CrmLeadsPage } from './smart/screens/CrmLeadsPage';
export { RdStationWebhooksPage } from './webhooks/screens/RdStationWebhooksPage';
