import { companyPeople } from './companyPeople';
import { companySettings } from './companySettings';
import { enterCompany } from './enterCompany';
import type { WorkspaceActions } from './workspaceCall';

export const workspaceActions: WorkspaceActions = {
  enter_company: enterCompany,
  ...companySettings,
  ...companyPeople,
};
