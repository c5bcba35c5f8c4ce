/*
 * Lays out the sync page: load diagnostics and the user's own sync cards for everybody, the tenant
 * panel for admins only. Until the role is known, isAdmin is undefined and the panel stays out.
 */
import { useIsAdmin } from '@/access/data/roles';
import { AppPage } from '@/shell/components/AppPage';
import { MyLastSyncCard, MySyncHistory } from '../components/MySyncCards';
import { OfflineLoadDiagnostics } from '../components/OfflineLoadDiagnostics';
import { TenantSyncAdminPanel } from '../components/TenantSyncAdminPanel';

export function OfflineSyncReportsPage() {
  const { data: isAdmin } = useIsAdmin();
  return (
    <AppPage title="Sincronização Offline" subtitle="Tempos e volumes das cargas para uso sem internet">
      <OfflineLoadDiagnostics />
      <MyLastSyncCard />
      <MySyncHistory />
      {isAdmin && <TenantSyncAdminPanel />}
    </AppPage>
  );
}
