/*
 * Joins the address lists of the subjects into one table and hands out the rows that could match a
 * given address. The choice looks at the first segment alone, so it may keep rows that the router
 * then turns down. It holds for that first word only: rows picked for /crm do not include those of
 * /flex, so moving there needs a new call.
 */
import { accessRoutes } from '@/access/routes';
import { adminRoutes } from '@/admin/routes';
import { b2bRoutes } from '@/b2b/routes';
import { biRoutes } from '@/bi/routes';
import { catalogRoutes } from '@/catalog/routes';
import { crmAutomationsRoutes } from '@/crm/automations/routes';
import { crmCoreRoutes } from '@/crm/core/routes';
import { crmLeadsRoutes } from '@/crm/leads/routes';
import { crmMailRoutes } from '@/crm/mail/routes';
import { crmMessagingRoutes } from '@/crm/messaging/routes';
import { crmSellingRoutes } from '@/crm/selling/routes';
import { customersRoutes } from '@/customers/routes';
import { flexRoutes } from '@/flex/routes';
import { guidedRoutes } from '@/guided/routes';
import { homeRoutes } from '@/home/routes';
import { integrationRoutes } from '@/integration/routes';
import type { AppRoute } from '@/kit/page/appRoute';
import { leadershipRoutes } from '@/leadership/routes';
import { mixAnalysisRoutes } from '@/mix/analysis/routes';
import { offlineRoutes } from '@/offline/routes';
import { ordersRoutes } from '@/orders/routes';
import { pricingRoutes } from '@/pricing/routes';
import { reportsRoutes } from '@/reports/routes';
import { shellRoutes } from '@/shell/routes';
import { shopRoutes } from '@/shop/routes';
import { superadminRoutes } from '@/superadmin/routes';
import { visitsRoutes } from '@/visits/routes';

/** Each subject brings its own addresses. */
const routes: readonly AppRoute[] = [
  ...accessRoutes,
  ...offlineRoutes,
  ...shellRoutes,
  ...catalogRoutes,
  ...mixAnalysisRoutes,
  ...customersRoutes,
  ...ordersRoutes,
  ...visitsRoutes,
  ...flexRoutes,
  ...pricingRoutes,
  ...reportsRoutes,
  ...leadershipRoutes,
  ...guidedRoutes,
  ...crmCoreRoutes,
  ...crmMessagingRoutes,
  ...crmLeadsRoutes,
  ...crmMailRoutes,
  ...crmAutomationsRoutes,
  ...crmSellingRoutes,
  ...biRoutes,
  ...b2bRoutes,
  ...shopRoutes,
  ...integrationRoutes,
  ...adminRoutes,
  ...superadminRoutes,
  ...homeRoutes,
];

/**
 * '/CRM/leads' splits into '', 'CRM' and 'leads', so the result is 'crm'; '/' gives an empty
 * string, and '*' gives undefined. Case is dropped because React Router ignores it by default. A
 * path that began with a parameter, such as '/:id', would yield ':id' and be filtered out, so the
 * first segment has to be a fixed word.
 */
const firstWord = (path: string) => path.split('/')[1]?.toLowerCase();

/** Those that an address may belong to: the router weighs all that it is given, which a slow phone feels at the start. */
export const routesNear = (pathname: string) =>
  routes.filter(({ path }) => path === '*' || firstWord(path) === firstWord(pathname));
