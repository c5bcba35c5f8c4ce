import { forCompanyAdmins } from './shared/companyAdmins';

/** One working day in a notebook; who needs longer asks again. */
const LIFETIME_SECONDS = 12 * 60 * 60;

/** Never the project's own key: the credential is its administrator's, and row security holds it to the company. */
export default forCompanyAdmins(async ({ publicUrl, tenantId, signForCaller }) => ({
  SUPABASE_URL: publicUrl,
  SUPABASE_SERVICE_ROLE_KEY: await signForCaller(LIFETIME_SECONDS),
  TENANT_ID: tenantId,
}));
