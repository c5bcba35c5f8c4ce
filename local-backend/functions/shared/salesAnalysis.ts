import { forCompanyAdmins } from './companyAdmins';

/** Runs one of the analyses of `72-sales-analyses.sql` over the caller's company. */
export const salesAnalysis = (
  name:
    | 'cluster_customers'
    | 'detect_sales_events'
    | 'generate_forecast'
    | 'generate_recommend_actions'
    | 'apply_learning'
    | 'generate_executive_snapshot',
) =>
  forCompanyAdmins(async ({ asService, tenantId }) => {
    await asService(`select private.${name}($1)`, [tenantId]);
    return { success: true };
  });
