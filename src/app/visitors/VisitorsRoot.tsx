/*
 * Builds the whole tree for visitors: query cache, look, notices, router and the offline mark.
 * Each page sits in Suspense for its loading and in an error boundary around that, which therefore
 * also catches a page whose code fails to load. The boundary is keyed by path, so an error on one
 * route does not stay on screen after moving to another.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { Suspense } from 'react';
import { BrowserRouter, Route, Routes } from 'react-router';
import { NotFoundPage } from '@/access/screens/NotFoundPage';
import { OnScreen } from '@/backend/queries';
import { salesMaterialRoutes } from '@/help/routes';
import { NoticeViewports } from '@/kit/dialogs/NoticeViewports';
import { KitProvider } from '@/kit/look/KitProvider';
import { HistoryKeeper } from '@/kit/page/HistoryKeeper';
import { PageErrorBoundary } from '@/kit/page/PageErrorBoundary';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { storefrontRoutes } from '@/shop/storefront/routes';
import { OfflineMark } from './OfflineMark';

const MINUTE_MS = 60_000;

/**
 * Lives at module level, so a new render does not empty the cache. Data stays fresh for 5 × 60,000
 * = 300,000 ms: rows read at 10:00 are reused by a page opened at 10:04.
 */
const queryClient = new QueryClient({
  defaultOptions: {
    // Asked once also where the device reports no network: it may be wrong.
    queries: { staleTime: 5 * MINUTE_MS, refetchOnWindowFocus: false, networkMode: 'offlineFirst' },
    mutations: { networkMode: 'offlineFirst' },
  },
});

/**
 * The path also serves as React key, so it must be unique across both lists.
 */
const routes = [...storefrontRoutes, ...salesMaterialRoutes];

/** Nothing here knows of a session, a company, or work that waits on the device. */
export const VisitorsRoot = () => (
  <QueryClientProvider client={queryClient}>
    <KitProvider>
      <NoticeViewports />
      <BrowserRouter>
        <HistoryKeeper />
        <Routes>
          {routes.map(({ path, screen: Screen }) => (
            <Route
              key={path}
              path={path}
              element={
                <PageErrorBoundary key={path}>
                  <Suspense fallback={<PageSpinner fullScreen />}>
                    <OnScreen value={true}>
                      <Screen />
                    </OnScreen>
                  </Suspense>
                </PageErrorBoundary>
              }
            />
          ))}
          <Route path="*" element={<NotFoundPage />} />
        </Routes>
      </BrowserRouter>
      <OfflineMark />
    </KitProvider>
  </QueryClientProvider>
);
