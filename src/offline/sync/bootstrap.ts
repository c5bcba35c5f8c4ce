/** Loads the catalog in the background after the start, then what else is useful offline. */
export type BootPhase = 'idle' | 'running' | 'finalizing' | 'ready' | 'stale' | 'failed';

export type BootstrapInput = {
  userId: string;
  tenantId: string;
  runCriticalSync: () => Promise<unknown>;
  isCatalogUsable: (userId: string, tenantId: string) => boolean;
  /** When the catalog on the device was completed; tells a new one from the one before. */
  getReadinessStamp?: () => number | null;
  runComplementary: () => Promise<unknown>;
  onPhase?: (phase: BootPhase) => void;
};

export type BootstrapResult = {
  phase: 'ready' | 'stale' | 'failed';
  /** Still running; await it if wanted. */
  complementary: Promise<unknown>;
  usingPreviousSnapshot: boolean;
};

const running = new Map<string, Promise<BootstrapResult>>();

const keyOf = (userId: string, tenantId: string) => `${userId}:${tenantId}`;

export function runOfflineBootstrap(input: BootstrapInput): Promise<BootstrapResult> {
  const key = keyOf(input.userId, input.tenantId);
  const current = running.get(key);
  if (current) return current;
  const started = bootstrap(input).finally(() => running.delete(key));
  running.set(key, started);
  return started;
}

/**
 * For a start that changed circumstances have brought about. An earlier load that lost the network may still be
 * ending: its failure says nothing of this one.
 */
export async function runBootstrapAnew(
  input: BootstrapInput,
  isStillWanted: () => boolean,
): Promise<BootstrapResult> {
  const isJoining = running.has(keyOf(input.userId, input.tenantId));
  const result = await runOfflineBootstrap(input);
  return isJoining && result.phase !== 'ready' && isStillWanted() ? runOfflineBootstrap(input) : result;
}

async function bootstrap(input: BootstrapInput): Promise<BootstrapResult> {
  const { userId, tenantId, onPhase } = input;
  const isUsable = () => input.isCatalogUsable(userId, tenantId);
  const stamp = () => input.getReadinessStamp?.() ?? null;
  const usableBefore = isUsable();
  const stampBefore = stamp();

  onPhase?.('running');
  let hasFailed = false;
  try {
    await input.runCriticalSync();
  } catch (error) {
    hasFailed = true;
    console.error('[offlineBootstrap] Falha na fase crítica:', error);
  }
  onPhase?.('finalizing');

  const usableNow = isUsable();
  const stampAfter = stamp();
  const isNewCatalog = stampBefore === null || stampAfter === null || stampBefore !== stampAfter;
  const usingPreviousSnapshot = usableNow && usableBefore && (hasFailed || !isNewCatalog);
  const phase = usingPreviousSnapshot ? 'stale' : usableNow && !hasFailed ? 'ready' : 'failed';
  onPhase?.(phase);

  const complementary =
    phase === 'failed'
      ? Promise.resolve()
      : input.runComplementary().catch((error) => {
          console.warn('[offlineBootstrap] Fase complementar falhou (não bloqueante):', error);
        });
  return { phase, complementary, usingPreviousSnapshot };
}
