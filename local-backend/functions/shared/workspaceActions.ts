/*
 * Gathers the actions on one company into a single table, keyed by action name; where two names
 * are equal, the later spread wins.
 */
import { companyPeople } from './companyPeople';
import { companyRecords } from './companyRecords';
import { companySettings } from './companySettings';
import { companySync } from './companySync';
import { enterCompany } from './enterCompany';
import type { WorkspaceActions } from './workspaceCall';

export const workspaceActions: WorkspaceActions = {
  enter_company: enterCompany,
  ...companySettings,
  ...companyPeople,
  ...companyRecords,
  ...companySync,
};
