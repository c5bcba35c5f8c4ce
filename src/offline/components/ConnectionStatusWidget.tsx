import { Badge, Button, Loader, Popover, Progress, Switch } from '@mantine/core';
import {
  IconAlertTriangle,
  IconCloudUpload,
  IconDatabase,
  IconRefresh,
  IconWifi,
  IconWifi2,
  IconWifiOff,
} from '@tabler/icons-react';
import { useContext, useState } from 'react';
import { isNavigatorOnline } from '../connection/monitor';
import { useConnectionQuality } from '../connection/useConnectionQuality';
import { useOfflineQueue } from '../outbox/useOfflineQueue';
import { useRefusedWrites } from '../outbox/useRefusedWrites';
import { progressPercent, progressText } from '../rules/catalogLoad';
import { type ConnectionLook, connectionLook, isWeakSignal } from '../rules/connectionLook';
import { OfflineSyncContext, type OfflineSyncContextValue } from '../sync/offlineSyncContext';
import styles from './ConnectionStatusWidget.module.css';
import { PendingOrdersPopover } from './PendingOrdersPopover';
import { RefusedWrites } from './RefusedWrites';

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
  const hasNetwork = isNavigatorOnline();
  const look = connectionLook({ ...connection, hasNetwork });
  const Icon = ICONS[look.tone];
  const isUnprepared = sync?.syncStatus.bootPhase === 'failed' && !sync.syncStatus.backgroundSync;
  const failure =
    refusedWrites.refused.length > 0
      ? 'Alterações não aceitas'
      : isUnprepared && 'Modo offline não preparado';
  const isQuiet = look.tone === 'online' && !failure;
  return (
    <div className={styles.corner} data-quiet={isQuiet || undefined}>
      <Popover position="top-start" width="min(23rem, 100vw - 1.5rem)" trapFocus>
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
          <header className={styles.head}>
            <h2>Status de Conexão</h2>
            <Badge
              className={styles.state}
              color={BADGE_COLORS[look.tone]}
              variant={look.tone === 'online' ? 'light' : 'filled'}
            >
              {look.badge}
            </Badge>
          </header>
          <Overrides connection={connection} />
          {isWeakSignal({ ...connection, hasNetwork }) && !connection.manualOverride && (
            <WeakSignal connection={connection} />
          )}
          <RefusedWrites {...refusedWrites} />
          {sync && <Preparation sync={sync} />}
          {sync && <OfflineData sync={sync} isOnline={connection.isEffectivelyOnline} />}
        </Popover.Dropdown>
      </Popover>
      <QueuedWritesButton isOnline={connection.isEffectivelyOnline} />
      <PendingOrdersPopover />
    </div>
  );
}

const BADGE_COLORS: Record<ConnectionLook['tone'], string> = {
  manualOffline: 'gray',
  weak: 'yellow',
  manualOnline: 'blue',
  online: 'green',
  offline: 'red',
};

function PillBadges({ status }: { status: OfflineSyncContextValue['syncStatus'] }) {
  const { backgroundSync, catalogProgress, offlineCounts } = status;
  const hasOfflineData = Object.values(offlineCounts).some((count) => count > 0);
  return (
    <>
      {backgroundSync && (
        <span className={styles.loading}>
          <Loader size={12} color="currentColor" />
          {catalogProgress ? `${catalogProgress.current}/${catalogProgress.total}` : '…'}
        </span>
      )}
      {hasOfflineData && !backgroundSync && (
        <IconDatabase size={14} className={styles.stored} role="img" aria-label="Dados offline disponíveis" />
      )}
    </>
  );
}

type Connection = ReturnType<typeof useConnectionQuality>;

function Overrides({ connection }: { connection: Connection }) {
  const { manualOverride, setManualOverride } = connection;
  return (
    <section className={styles.box}>
      <Switch
        label="Forçar modo offline"
        description="Para testar em campo"
        labelPosition="left"
        size="sm"
        classNames={{ body: styles.switch, labelWrapper: styles.switchLabel }}
        checked={manualOverride === 'offline'}
        onChange={(event) => setManualOverride(event.currentTarget.checked ? 'offline' : null)}
      />
      <Switch
        label="Forçar modo online"
        description="Ignora detecção de sinal fraco"
        labelPosition="left"
        size="sm"
        classNames={{ body: styles.switch, labelWrapper: styles.switchLabel }}
        checked={manualOverride === 'online'}
        onChange={(event) => setManualOverride(event.currentTarget.checked ? 'online' : null)}
      />
      {manualOverride && (
        <Button variant="subtle" size="sm" fullWidth onClick={() => setManualOverride(null)}>
          Voltar ao modo automático
        </Button>
      )}
    </section>
  );
}

function WeakSignal({ connection: { lastLatencyMs, recheck } }: { connection: Connection }) {
  const latency = lastLatencyMs ? `${Math.round(lastLatencyMs)}ms` : '—';
  const [isTesting, setIsTesting] = useState(false);
  const test = async () => {
    setIsTesting(true);
    await recheck();
    setIsTesting(false);
  };
  return (
    <section className={styles.box} data-tone="warning">
      <h3>Modo offline automático ativado</h3>
      <p>Latência {latency}. Novos pedidos ficam na fila e são enviados quando o sinal melhorar.</p>
      <Button variant="default" size="sm" loading={isTesting} onClick={test}>
        Testar sinal agora
      </Button>
    </section>
  );
}

function Preparation({ sync: { syncStatus, retryInitialSync } }: { sync: OfflineSyncContextValue }) {
  const { backgroundSync, bootPhase, catalogProgress } = syncStatus;
  if (backgroundSync) {
    return (
      <section className={styles.box} data-tone="accent">
        <h3 className={styles.withIcon}>
          <Loader size={16} />
          Preparando dados offline
        </h3>
        <Progress
          size="sm"
          value={progressPercent(catalogProgress)}
          aria-label="Preparação dos dados offline"
        />
        <p>
          {progressText(catalogProgress)} O app continua liberado; o modo offline só fica garantido ao final.
        </p>
      </section>
    );
  }
  if (bootPhase !== 'failed') return null;
  return (
    <section className={styles.box} data-tone="danger">
      <h3>Modo offline não preparado</h3>
      <p>A carga de catálogos falhou. Você segue usando o app online.</p>
      <Button variant="default" size="sm" onClick={retryInitialSync}>
        Tentar novamente
      </Button>
    </section>
  );
}

function OfflineData({ sync, isOnline }: { sync: OfflineSyncContextValue; isOnline: boolean }) {
  const { offlineCounts, lastSync, issyncing } = sync.syncStatus;
  const counts = [
    ['Clientes:', offlineCounts.clientes],
    ['Produtos:', offlineCounts.produtos],
    ['Pedidos:', offlineCounts.pedidos],
    ['Roteiros:', offlineCounts.roteiros],
  ] as const;
  return (
    <section className={styles.data}>
      <h3>Dados Offline Disponíveis</h3>
      <dl className={styles.counts}>
        {counts.map(([label, count]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{count.toLocaleString('pt-BR')}</dd>
          </div>
        ))}
      </dl>
      {lastSync && <p>Última sync: {lastSync.toLocaleTimeString()}</p>}
      {isOnline && (
        <Button
          variant="light"
          size="sm"
          fullWidth
          disabled={issyncing}
          onClick={() => sync.forceSync()}
          leftSection={issyncing ? <Loader size={16} /> : <IconRefresh size={18} aria-hidden />}
        >
          {issyncing ? 'Sincronizando...' : 'Forçar Sincronização'}
        </Button>
      )}
    </section>
  );
}

function QueuedWritesButton({ isOnline }: { isOnline: boolean }) {
  const { pendingCount, isSyncing, syncNow } = useOfflineQueue();
  if (pendingCount === 0) return null;
  const waiting = isOnline
    ? `${pendingCount} operação(ões) pendente(s) - clique para sincronizar`
    : `${pendingCount} operação(ões) aguardando conexão`;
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
