export { CrmActivitiesPage } from './activities/screens/CrmActivitiesPage';
export { CrmInboxPage } from './inbox/screens/CrmInboxPage';
export { CrmSettingsPage } from './settings/screens/CrmSettingsPage';
export { CrmTicketsPage } from './tickets/screens/CrmTicketsPage';
export { CrmQuickRepliesPage } from './words/screens/CrmQuickRepliesPage';
export { CrmTagsPage } from './words/screens/CrmTagsPage';
