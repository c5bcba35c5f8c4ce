import { useIsRestoring } from '@tanstack/react-query';
import { Fragment, lazy, Suspense, useEffect } from 'react';
import { BrowserRouter, Route, Routes, useLocation } from 'react-router';
import { ModuloRoute } from '@/access/components/ModuloRoute';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useTenantImpersonation } from '@/access/data/TenantImpersonationProvider';
import { OnScreen } from '@/backend/queries';
import { GuidedSalePanel } from '@/calls/guidedSale';
import { LeadDetail } from '@/calls/leadDetail';
import { LeaveGuard } from '@/kit/dialogs/LeaveGuard';
import { NoticeViewports } from '@/kit/dialogs/NoticeViewports';
import type { AppRoute } from '@/kit/page/appRoute';
import { HistoryKeeper } from '@/kit/page/HistoryKeeper';
import { PageErrorBoundary } from '@/kit/page/PageErrorBoundary';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { loadPartsWhenIdle } from '@/kit/page/part';
import { ConnectionStatusWidget } from '@/offline/components/ConnectionStatusWidget';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { TicketFormHost } from '@/orders/backoffice/tickets/components/TicketFormHost';
import { OrderFormHost } from '@/orders/entry/components/OrderFormHost';
import { VISITOR_PATHS } from '@/shared/visitorPaths';
import { IosInstallPrompt } from '@/shell/install/components/IosInstallPrompt';
import { InstallBanner, useApkUpgradeToast } from '@/shell/install/components/useInstallHints';
import { useAppUpdateWatcher, useForcedModeToast } from '@/shell/update/data/useAppUpdateWatcher';
import { ReadAhead } from './ReadAhead';
import { routesNear } from './routes';

/** Marks the whole page while there is no network, for styles that depend on it. */
function useOfflineHtmlClass() {
  const { isOnline } = useOnlineStatus();
  useEffect(() => {
    document.documentElement.classList.toggle('offline', !isOnline);
  }, [isOnline]);
}

function GuardedScreen({ path, guard: Guard, modulo, screen: Screen }: AppRoute) {
  const { effectiveUserId } = useEffectiveUser();
  const { tenantId } = useTenantImpersonation().impersonation;
  // Until the saved results are back no query runs, and none says that it is loading: guards would turn people away.
  if (useIsRestoring()) return <PageSpinner fullScreen />;
  const content = (
    // Nothing chosen or typed as one person, or for one company, reaches the next.
    <PageErrorBoundary key={`${path} ${effectiveUserId} ${tenantId}`}>
      <Suspense fallback={<PageSpinner fullScreen />}>
        <OnScreen value={true}>
          <Screen />
        </OnScreen>
      </Suspense>
    </PageErrorBoundary>
  );
  const screen = modulo ? <ModuloRoute modulo={modulo}>{content}</ModuloRoute> : content;
  return Guard ? <Guard>{screen}</Guard> : screen;
}

/** The visitors' pages belong to another app, which the page chooses as it loads. */
function OpenVisitorsApp() {
  useEffect(() => window.location.reload(), []);
  return <PageSpinner fullScreen />;
}

function CurrentScreen() {
  const { pathname } = useLocation();
  return (
    <Routes>
      {VISITOR_PATHS.map((path) => (
        <Route key={path} path={path} element={<OpenVisitorsApp />} />
      ))}
      {routesNear(pathname).map((route) => (
        <Route key={route.path} path={route.path} element={<GuardedScreen {...route} />} />
      ))}
    </Routes>
  );
}

/** Cards of the salesperson's day show it on demand. */
const GuidedRun = lazy(async () => ({
  default: (await import('@/guided/components/PlaybookExecutionPanel')).PlaybookExecutionPanel,
}));

/** The inbox opens it beside a talk. */
const LeadOverPage = lazy(async () => ({
  default: (await import('@/crm/leads/smart/components/LeadOverPage')).LeadOverPage,
}));

export function AppRoutes() {
  const { user } = useAuth();
  useOfflineHtmlClass();
  useAppUpdateWatcher();
  useApkUpgradeToast();
  useForcedModeToast();
  useEffect(loadPartsWhenIdle, []);
  return (
    <>
      <NoticeViewports />
      <IosInstallPrompt />
      <InstallBanner />
      <BrowserRouter>
        <LeaveGuard>
          <HistoryKeeper />
          <GuidedSalePanel value={GuidedRun}>
            <LeadDetail value={LeadOverPage}>
              <CurrentScreen />
            </LeadDetail>
          </GuidedSalePanel>
          <Fragment key={user?.id}>
            <OrderFormHost />
            <OnScreen value={true}>
              <TicketFormHost />
            </OnScreen>
            <ReadAhead />
          </Fragment>
          {/* Anew with each user: what waits on the device is shown to its owner only. */}
          <ConnectionStatusWidget key={`status-${user?.id}`} />
        </LeaveGuard>
      </BrowserRouter>
    </>
  );
}
