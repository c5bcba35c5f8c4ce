/*
 * Draws the corner button that sums up the connection, with the panel it opens, and beside it the
 * button for queued writes and the pending orders. The widget reads connection, sync context and
 * refused writes once, derives a single `look` from the connection, and passes all of it on, so
 * that button and panel agree. The queue is the exception: its button reads that by itself.
 */
import { Loader, Popover } from '@mantine/core';
import {
  IconAlertTriangle,
  IconCloudUpload,
  IconDatabase,
  IconWifi,
  IconWifi2,
  IconWifiOff,
} from '@tabler/icons-react';
import { useContext } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { isNavigatorOnline } from '../connection/monitor';
import { useConnectionQuality } from '../connection/useConnectionQuality';
import { useOfflineQueue } from '../outbox/useOfflineQueue';
import { useRefusedWrites } from '../outbox/useRefusedWrites';
import { type ConnectionLook, connectionLook } from '../rules/connectionLook';
import { OfflineSyncContext, type OfflineSyncContextValue } from '../sync/offlineSyncContext';
import { ConnectionPanel } from './ConnectionPanel';
import styles from './ConnectionStatusWidget.module.css';
import { PendingOrdersPopover } from './PendingOrdersPopover';

/**
 * `satisfies` makes the compiler demand an icon for each tone, while every entry keeps its own
 * component type and can be rendered as `Icon`.
 */
const ICONS = {
  manualOffline: IconWifiOff,
  weak: IconWifi2,
  manualOnline: IconWifi,
  online: IconWifi,
  offline: IconWifiOff,
} satisfies Record<ConnectionLook['tone'], unknown>;

/** Always at hand in the corner: is there a connection, and what still waits on this device? */
export function ConnectionStatusWidget() {
  const connection = useConnectionQuality();
  // Also stands where no offline data is kept, as on the sign-in page of a test.
  const sync = useContext(OfflineSyncContext);
  const refusedWrites = useRefusedWrites();
  // Read at render time and not subscribed to here, so a change shows with the next render.
  const hasNetwork = isNavigatorOnline();
  const layer = usePopoverLayer();
  const look = connectionLook({ ...connection, hasNetwork });
  const Icon = ICONS[look.tone];
  // False without a sync context, and false while a background sync runs. The panel uses the same
  // condition for its failure box, so the warning on the button has its explanation inside.
  const isUnprepared = sync?.syncStatus.bootPhase === 'failed' && !sync.syncStatus.backgroundSync;
  // One warning fits on the button, and refused writes go before a failed preparation. With
  // neither, the value is false and no icon is drawn.
  const failure =
    refusedWrites.refused.length > 0
      ? 'Alterações não aceitas'
      : isUnprepared && 'Modo offline não preparado';
  const isQuiet = look.tone === 'online' && !failure;
  // React would write a false `data-` attribute as the text "false"; undefined leaves it out
  // altogether.
  return (
    <div className={styles.corner} data-quiet={isQuiet || undefined}>
      <Popover {...layer} position="top-start" width="min(23rem, 100vw - 1.5rem)" trapFocus>
        <Popover.Target>
          <button type="button" className={styles.pill} data-tone={look.tone} aria-label={look.label}>
            <Icon size={20} aria-hidden />
            <span className={styles.pillLabel}>{look.label}</span>
            {sync && <PillBadges status={sync.syncStatus} />}
            {failure && (
              <IconAlertTriangle size={16} className={styles.alert} role="img" aria-label={failure} />
            )}
          </button>
        </Popover.Target>
        <Popover.Dropdown className={styles.panel}>
          <ConnectionPanel {...{ look, connection, refusedWrites, sync }} />
        </Popover.Dropdown>
      </Popover>
      <QueuedWritesButton isOnline={connection.isEffectivelyOnline} />
      <PendingOrdersPopover />
    </div>
  );
}

/**
 * The loader shows the progress as 3/12, or an ellipsis while a sync runs without any progress to
 * report.
 */
function PillBadges({ status }: { status: OfflineSyncContextValue['syncStatus'] }) {
  const { backgroundSync, catalogProgress, offlineCounts } = status;
  // One kind of record above zero is enough for the icon; it doesn't say that the data is
  // complete.
  const hasOfflineData = Object.values(offlineCounts).some((count) => count > 0);
  return (
    <>
      {backgroundSync && (
        <span className={styles.loading}>
          <Loader size={12} color="currentColor" />
          {catalogProgress ? `${catalogProgress.current}/${catalogProgress.total}` : '…'}
        </span>
      )}
      {hasOfflineData && (
        <IconDatabase size={14} className={styles.stored} role="img" aria-label="Dados offline disponíveis" />
      )}
    </>
  );
}

/**
 * Vanishes when nothing waits. Offline it stays as a plain count that can't be clicked, and during
 * a sync it is disabled too, so `syncNow` is not called a second time from here.
 */
function QueuedWritesButton({ isOnline }: { isOnline: boolean }) {
  const { pendingCount, isSyncing, syncNow } = useOfflineQueue();
  if (pendingCount === 0) return null;
  const waiting = isOnline
    ? `${pendingCount} operação(ões) pendente(s) - clique para sincronizar`
    : `${pendingCount} operação(ões) aguardando conexão`;
  // Serves as both tooltip and accessible name, as the button itself shows nothing but an icon and
  // a number.
  const hint = isSyncing ? 'Sincronizando...' : waiting;
  const Icon = isOnline ? IconCloudUpload : IconWifiOff;
  return (
    <button
      type="button"
      className={styles.pill}
      title={hint}
      aria-label={hint}
      disabled={!isOnline || isSyncing}
      onClick={() => syncNow()}
    >
      {isSyncing ? <Loader size={18} /> : <Icon size={20} aria-hidden />}
      <span className={styles.waitingCount}>{pendingCount}</span>
    </button>
  );
}
