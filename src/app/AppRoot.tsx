/*
 * Wraps the routes in the providers they draw on, from the query cache outermost to the cart
 * innermost. Importing the module already has an effect, since the call above the component runs
 * before anything is drawn.
 */
import { PersistQueryClientProvider } from '@tanstack/react-query-persist-client';
import { AdminSimulationProvider } from '@/access/data/AdminSimulationProvider';
import { AuthProvider } from '@/access/data/AuthProvider';
import { CrmCompanyProvider } from '@/access/data/CrmCompanyProvider';
import { TenantImpersonationProvider } from '@/access/data/TenantImpersonationProvider';
import { TenantProvider } from '@/access/data/TenantProvider';
import { B2BCartProvider } from '@/b2b/data/B2BCartProvider';
import { KitProvider } from '@/kit/look/KitProvider';
import { OfflineSyncProvider } from '@/offline/components/OfflineSyncProvider';
import { queryClient, queryPersistOptions } from '@/offline/queries/queryClient';
import { VisualPreferencesLoader } from '@/shell/components/VisualPreferencesLoader';
import { AppRoutes } from './AppRoutes';
import { keepSalesDayAtHand } from './keepAtHand';

// Runs once, when the module is first evaluated, and not again with later renders.
keepSalesDayAtHand();

/** Each provider relies only on those around it: the order matters. */
export function AppRoot() {
  // The query provider encloses the rest so that queries can be used at every level, and so that
  // the routes can tell whether the saved cache is still being restored. AppRoutes also reads the
  // login, the simulated user and the impersonated company, so it has to stay inside those three
  // providers.
  return (
    <PersistQueryClientProvider client={queryClient} persistOptions={queryPersistOptions}>
      <KitProvider>
        <VisualPreferencesLoader>
          <AuthProvider>
            <AdminSimulationProvider>
              <TenantImpersonationProvider>
                <TenantProvider>
                  <OfflineSyncProvider>
                    <CrmCompanyProvider>
                      <B2BCartProvider>
                        <AppRoutes />
                      </B2BCartProvider>
                    </CrmCompanyProvider>
                  </OfflineSyncProvider>
                </TenantProvider>
              </TenantImpersonationProvider>
            </AdminSimulationProvider>
          </AuthProvider>
        </VisualPreferencesLoader>
      </KitProvider>
    </PersistQueryClientProvider>
  );
}
