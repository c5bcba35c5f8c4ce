/*
 * Covers the app with a full-screen modal while the first catalog load runs or after it has
 * failed. The phase picks the view: "failed" leads to the retry screen, and other phases show the
 * progress. The failure screen has a variant for when the user has forced offline mode, because
 * retrying cannot help until that is lifted. The component holds no state of its own; its parent
 * decides when it appears and what the buttons do.
 */
import { Button, Loader, Modal, Progress } from '@mantine/core';
import { IconAlertTriangle, IconCloudOff, IconWifi } from '@tabler/icons-react';
import { recheckConnection } from '../connection/monitor';
import { useConnectionQuality } from '../connection/useConnectionQuality';
import { type CatalogProgress, progressPercent, progressText } from '../rules/catalogLoad';
import type { BootPhase } from '../sync/bootstrap';
import styles from './OfflinePreparationOverlay.module.css';

/**
 * progress is null while there is none to report; it goes unchanged to the two helpers that turn
 * it into a percentage and a text.
 */
type Props = {
  progress: CatalogProgress | null;
  issyncing: boolean;
  phase: BootPhase;
  isOnline: boolean;
  onRetry: () => void;
  onContinueOnline: () => void;
};

/** Stands before the whole app while a device without any catalog cannot be used yet. */
export function OfflinePreparationOverlay(props: Props) {
  // Permanently opened, with an empty onClose and each way of closing switched off: it goes away
  // only when the parent stops rendering it.
  return (
    <Modal
      opened
      fullScreen
      onClose={() => {}}
      withCloseButton={false}
      closeOnEscape={false}
      closeOnClickOutside={false}
      transitionProps={{ duration: 0 }}
      zIndex={1000}
    >
      <div className={styles.panel}>
        {props.phase === 'failed' ? <Failed {...props} /> : <Preparing {...props} />}
      </div>
    </Modal>
  );
}

function Failed({ isOnline, onRetry, onContinueOnline }: Props) {
  // The override is read here because it takes precedence over isOnline: a forced offline mode
  // gets its own screen, whose button sets the override to null.
  const { manualOverride, setManualOverride } = useConnectionQuality();
  // The switch that brought the user here lies covered.
  if (manualOverride === 'offline') return <ForcedOffline onLeave={() => setManualOverride(null)} />;
  // The connection is checked anew along with the load, since a stale offline state may be what
  // stopped the last attempt.
  const retry = () => {
    // Not awaited, so the retry starts without waiting for the outcome of the check.
    void recheckConnection();
    onRetry();
  };
  // Continuing without offline data is offered only when online; with neither network nor local
  // copy, retrying is the one way on.
  return (
    <>
      <IconAlertTriangle size={44} stroke={1.5} className={styles.alert} aria-hidden />
      <Modal.Title className={styles.title}>Não foi possível preparar o modo offline</Modal.Title>
      {isOnline ? (
        <p className={styles.text}>
          A carga de dados falhou e não há uma cópia local válida neste aparelho. O modo offline ainda{' '}
          <strong>não está preparado</strong>.
        </p>
      ) : (
        <p className={styles.text}>
          Este aparelho não tem uma cópia local válida e você está <strong>sem conexão</strong>. Conecte-se à
          internet uma vez para preparar o modo offline.
        </p>
      )}
      <Button onClick={retry} data-autofocus>
        Tentar novamente
      </Button>
      {isOnline && (
        <Button variant="subtle" onClick={onContinueOnline}>
          Continuar online sem modo offline
        </Button>
      )}
    </>
  );
}

const ForcedOffline = ({ onLeave }: { onLeave: () => void }) => (
  <>
    <IconCloudOff size={44} stroke={1.5} aria-hidden />
    <Modal.Title className={styles.title}>O modo offline está forçado</Modal.Title>
    <p className={styles.text}>
      Este aparelho ainda não tem uma cópia local dos dados. Volte ao modo automático para baixá-la.
    </p>
    <Button onClick={onLeave} data-autofocus>
      Voltar ao modo automático
    </Button>
  </>
);

function Preparing({ progress, issyncing, phase }: Props) {
  const percent = progressPercent(progress);
  // Either sign is enough. At 100 percent the text already speaks of finishing, even if the phase
  // has not reached "finalizing"; at 99 percent in another phase it still comes from progressText.
  const isStoring = phase === 'finalizing' || percent >= 100;
  return (
    <>
      {issyncing ? <Loader size={44} /> : <IconWifi size={44} stroke={1.5} aria-hidden />}
      <Modal.Title className={styles.title}>Preparando dados offline</Modal.Title>
      <p className={styles.text}>
        Baixando catálogos para que você possa emitir pedidos mesmo sem internet. Isso acontece apenas na
        primeira vez.
      </p>
      <Progress value={percent} className={styles.bar} aria-label="Preparação dos dados offline" />
      <p className={styles.step} role="status">
        {isStoring ? 'Finalizando armazenamento local…' : progressText(progress)}
      </p>
      <p className={styles.hint}>
        <IconCloudOff size={18} aria-hidden />
        Após esta etapa, o app funciona offline para emissão e consulta de pedidos.
      </p>
    </>
  );
}
