import { Stack } from '@mantine/core';
import { AutoSyncCard } from './AutoSyncCard';
import { ConnectionsCard } from './ConnectionsCard';
import { CustomSqlsCard } from './CustomSqlsCard';
import { ExternalTablesCard } from './ExternalTablesCard';
import { SyncTablesCard } from './SyncTablesCard';
import type { OutsideDatabase } from './useOutsideDatabase';
import type { SyncPanel } from './useSyncPanel';

/** From the connection to the company's filled tables. */
export const DatabaseTab = ({ database, sync }: { database: OutsideDatabase; sync: SyncPanel }) => (
  <Stack gap="md">
    <ConnectionsCard database={database} sync={sync} />
    <ExternalTablesCard database={database} />
    <CustomSqlsCard database={database} />
    <SyncTablesCard sync={sync} />
    <AutoSyncCard />
  </Stack>
);
