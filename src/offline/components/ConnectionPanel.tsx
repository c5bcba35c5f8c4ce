/*
 * Draws the panel behind the connection button, from state that its caller hands in. The header
 * shows the current look, the switches override the detected connection, and further boxes appear
 * when they have something to tell: a weak signal, refused writes, the preparation of offline data
 * and the data held. Changes go back through the functions inside `connection` and `sync`, so the
 * panel itself keeps no connection state; the one local state marks a running signal test.
 */
import { Badge, Button, Loader, Progress, Switch } from '@mantine/core';
import { IconRefresh } from '@tabler/icons-react';
import { useState } from 'react';
import parts from '@/kit/look/parts.module.css';
import { clockAheadMs } from '@/shared/clock';
import { formatTime } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import { isNavigatorOnline } from '../connection/monitor';
import type { useConnectionQuality } from '../connection/useConnectionQuality';
import type { useRefusedWrites } from '../outbox/useRefusedWrites';
import { progressPercent, progressText } from '../rules/catalogLoad';
import { type ConnectionLook, isWeakSignal } from '../rules/connectionLook';
import type { OfflineSyncContextValue } from '../sync/offlineSyncContext';
import styles from './ConnectionStatusWidget.module.css';
import { RefusedWrites } from './RefusedWrites';

/**
 * The Record type demands a colour for each tone, so a tone added to `ConnectionLook` does not
 * compile until it has one here.
 */
const BADGE_COLORS: Record<ConnectionLook['tone'], string> = {
  manualOffline: 'gray',
  weak: 'yellow',
  manualOnline: 'blue',
  online: 'green',
  offline: 'red',
};

type Connection = ReturnType<typeof useConnectionQuality>;

type Props = {
  look: ConnectionLook;
  connection: Connection;
  refusedWrites: ReturnType<typeof useRefusedWrites>;
  /** Null where no offline data is kept. */
  sync: OfflineSyncContextValue | null;
};

/** What the corner's button opens: the connection, what the device holds, and the means to influence both. */
export function ConnectionPanel({ look, connection, refusedWrites, sync }: Props) {
  // `hasNetwork` is read from the browser at each render and placed last, so that it wins over a
  // field of the same name in `connection`. A manual override hides the weak signal box below,
  // whose text speaks of the automatic mode.
  const isWeak = isWeakSignal({ ...connection, hasNetwork: isNavigatorOnline() });
  return (
    <>
      <header className={parts.toolbar} data-spread>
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
      {isWeak && !connection.manualOverride && <WeakSignal connection={connection} />}
      <RefusedWrites {...refusedWrites} />
      {sync && <Preparation sync={sync} />}
      {sync && <OfflineData sync={sync} isOnline={connection.isEffectivelyOnline} />}
    </>
  );
}

/**
 * Everything but `mode` is spread onto the Switch as its label and description, so a further key
 * here would become a property of the Switch.
 */
const OVERRIDES = [
  { mode: 'offline', label: 'Forçar modo offline', description: 'Para testar em campo' },
  { mode: 'online', label: 'Forçar modo online', description: 'Ignora detecção de sinal fraco' },
] as const;

/**
 * Both switches read the one `manualOverride`, so they can't be on together: turning on the second
 * replaces the first. Turning a switch off sets null, the same as the button for returning to
 * automatic mode, which shows only while an override is set.
 */
function Overrides({ connection: { manualOverride, setManualOverride } }: { connection: Connection }) {
  return (
    <section className={styles.box}>
      {OVERRIDES.map(({ mode, ...texts }) => (
        <Switch
          key={mode}
          {...texts}
          labelPosition="left"
          size="sm"
          classNames={{ body: styles.switch, labelWrapper: styles.switchLabel }}
          checked={manualOverride === mode}
          onChange={(event) => setManualOverride(event.currentTarget.checked ? mode : null)}
        />
      ))}
      {manualOverride && (
        <Button variant="subtle" size="sm" fullWidth onClick={() => setManualOverride(null)}>
          Voltar ao modo automático
        </Button>
      )}
    </section>
  );
}

function WeakSignal({ connection: { lastLatencyMs, recheck } }: { connection: Connection }) {
  // Without a measurement, or with one of 0, a dash stands in for the number; 412.6 reads as
  // 413ms.
  const latency = lastLatencyMs ? `${Math.round(lastLatencyMs)}ms` : '—';
  const [isTesting, setIsTesting] = useState(false);
  // The button shows its loader, and takes no second click, while `recheck` is being awaited.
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

/**
 * A running background sync is looked at first, so its progress replaces the failure box even if
 * `bootPhase` still says `failed`. With neither a sync nor a failure nothing is drawn.
 */
function Preparation({ sync: { syncStatus, retryInitialSync } }: { sync: OfflineSyncContextValue }) {
  const { backgroundSync, bootPhase, catalogProgress } = syncStatus;
  if (backgroundSync) {
    return (
      <section className={styles.box} data-tone="accent">
        <h3 className={parts.line}>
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

/**
 * The counts are shown with or without a connection, but the sync button needs `isOnline`, which
 * the panel fills from `isEffectivelyOnline`. While `issyncing` holds, the button stays visible
 * but disabled, so one pass can't be started on top of another from here. The time of the last
 * sync is left out as long as there is none.
 */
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
            <dd>{formatNumber(count)}</dd>
          </div>
        ))}
      </dl>
      {lastSync && <p>Última sync: {formatTime(lastSync)}</p>}
      <ClockNote />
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

/**
 * Ten minutes. A smaller difference, in either direction, draws no note.
 */
const WORTH_A_WORD_MS = 10 * 60_000;

/** Whoever wonders about the times that he reads looks here. */
function ClockNote() {
  // Positive when the device runs ahead, negative when it runs behind. The size is worked out from
  // the absolute value, and the sign returns only in the choice between `adiantado` and
  // `atrasado`.
  const ahead = clockAheadMs();
  if (Math.abs(ahead) < WORTH_A_WORD_MS) return null;
  const minutes = Math.round(Math.abs(ahead) / 60_000);
  // Each unit begins at two of its kind: 119 minutes stay minutes, 120 become 2 hours, and 2880
  // become 2 days. Rounding within a unit means that 150 minutes read as 3 hours.
  const size =
    minutes < 120
      ? countOf(minutes, 'minuto', 'minutos')
      : minutes < 48 * 60
        ? countOf(Math.round(minutes / 60), 'hora', 'horas')
        : countOf(Math.round(minutes / 1440), 'dia', 'dias');
  return (
    <p>
      O relógio deste aparelho está {size} {ahead > 0 ? 'adiantado' : 'atrasado'}. Confira a data e a hora.
    </p>
  );
}
