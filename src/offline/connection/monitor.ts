/*
 * Weighs three kinds of evidence: its own probes, the outcomes that other code reports, and the
 * signals of the device. All of it meets in one module-level state, created at load from the
 * stored override and the browser's flag. A probe runs from recheckConnection through
 * applyHeartbeatResult and qualityAfter to publishConnectionState, which works out
 * isEffectivelyOnline anew and tells the listeners. Regular probes and device signals begin only
 * with startConnectionMonitor; rechecks on demand and reported samples work without it.
 */
import { anonKey, backendUrl } from '@/backend/env';
import { isNativeApp, onNativeNetworkChange, readNativeNetwork } from '@/shared/device';
import { parseJsonLeniently } from '@/shared/json';
import { createListeners } from '@/shared/listeners';
import { deviceText } from '@/shared/textStorage';

/** Decides for the whole app whether calls to the backend are worth making now. */
export type ConnectionQuality = 'good' | 'poor' | 'offline';
export type ConnectionOverride = 'online' | 'offline' | null;

export type ConnectionState = {
  quality: ConnectionQuality;
  isEffectivelyOnline: boolean;
  lastLatencyMs: number | null;
  lastCheckAt: number | null;
  /**
   * Slow answers in a row. A failed probe leaves it as it was, and a downgrade by
   * recordConnectionSample adds one.
   */
  consecutivePoor: number;
  consecutiveGood: number;
  consecutiveUnreachable: number;
  /**
   * As of the last recorded sample: old failures aren't dropped until another sample comes in.
   */
  windowFailures: number;
  windowSamples: number;
  /** Set by hand in the field, kept across restarts; `null` is automatic. */
  manualOverride: ConnectionOverride;
};

export type ConnectionSettings = {
  heartbeatIntervalMs: number;
  /** A reachable backend that answers more slowly than this is "poor". */
  heartbeatPoorMs: number;
  windowMs: number;
  windowFailuresToPoor: number;
  unreachableSamplesToOffline: number;
  requiredGoodSamples: number;
};

type ConnectionSample = { ts: number; ok: boolean; timeout: boolean };

type ConnectionInformation = EventTarget & { effectiveType?: string; downlink?: number; rtt?: number };

const SETTINGS_KEY = 'connQuality.settings.v1';
const OVERRIDE_KEY = 'connQuality.manualOverride.v1';
const PROBE_LIMIT_MS = 8_000;

/**
 * Stored values win one by one over the defaults: a stored heartbeatIntervalMs of 10000 changes
 * the interval and leaves the rest. Read once, when the module loads.
 */
function loadConnectionSettings(): ConnectionSettings {
  return {
    heartbeatIntervalMs: 25_000,
    heartbeatPoorMs: 3_000,
    windowMs: 60_000,
    windowFailuresToPoor: 3,
    unreachableSamplesToOffline: 2,
    requiredGoodSamples: 3,
    ...parseJsonLeniently<Partial<ConnectionSettings>>(deviceText.read(SETTINGS_KEY)),
  };
}

function loadOverride(): ConnectionOverride {
  const stored = deviceText.read(OVERRIDE_KEY);
  return stored === 'online' || stored === 'offline' ? stored : null;
}

const browserSaysOnline = () => globalThis.navigator?.onLine ?? true;

const settings = loadConnectionSettings();
const listeners = createListeners<ConnectionState>();
let samples: ConnectionSample[] = [];
/** Known only inside the native shell. */
let nativeConnected: boolean | null = null;
let hasReachedBackend = false;
let isStarted = false;
let lastLookAt = 0;
/**
 * initialState is hoisted, but browserSaysOnline is a const and must be defined above this line.
 */
let state = initialState(loadOverride());

function initialState(manualOverride: ConnectionOverride): ConnectionState {
  const deviceOnline = browserSaysOnline();
  const isOffline = manualOverride === 'offline' || (manualOverride === null && !deviceOnline);
  return {
    quality: isOffline ? 'offline' : 'good',
    isEffectivelyOnline: manualOverride !== 'offline' && deviceOnline,
    lastLatencyMs: null,
    lastCheckAt: null,
    consecutivePoor: 0,
    consecutiveGood: 0,
    consecutiveUnreachable: 0,
    windowFailures: 0,
    windowSamples: 0,
    manualOverride,
  };
}

/** What the device itself says of its network, whether or not the backend can be reached. */
export const isNavigatorOnline = (): boolean => nativeConnected ?? browserSaysOnline();

export const getConnectionState = (): ConnectionState => ({ ...state });

/** Read offline copies now instead of asking the backend? */
export const isOfflineNow = (): boolean => !state.isEffectivelyOnline;

/** The listener is called at once, then at every publication. Returns the function that unsubscribes. */
export function subscribeConnectionState(listener: (state: ConnectionState) => void): () => void {
  // The wrapper ignores what notify passes and hands out a fresh copy, so no listener can alter
  // the shared state.
  const unsubscribe = listeners.add(() => listener(getConnectionState()));
  listener(getConnectionState());
  return unsubscribe;
}

/**
 * The order sets the priority: forced offline beats all else, a device without network beats
 * forced online, and forced online beats only the judged quality.
 */
function isEffectivelyOnline(): boolean {
  if (state.manualOverride === 'offline') return false;
  return isNavigatorOnline() && (state.manualOverride === 'online' || state.quality !== 'offline');
}

function publishConnectionState(changes: Partial<ConnectionState> = {}) {
  state = { ...state, ...changes };
  state.isEffectivelyOnline = isEffectivelyOnline();
  listeners.notify(state);
}

function applyHeartbeatResult(reachable: boolean, latencyMs: number | null, poor: boolean) {
  state = { ...state, lastLatencyMs: latencyMs, lastCheckAt: Date.now() };
  if (reachable) hasReachedBackend = true;
  // Under an override only latency and time are updated here; counters and quality stay, so probes
  // can't undo what was set by hand.
  if (state.manualOverride) return publishConnectionState();

  if (reachable) {
    state.consecutiveUnreachable = 0;
    state.consecutivePoor = poor ? state.consecutivePoor + 1 : 0;
    state.consecutiveGood = poor ? 0 : state.consecutiveGood + 1;
  } else {
    state.consecutiveUnreachable += 1;
    state.consecutiveGood = 0;
  }
  publishConnectionState({ quality: qualityAfter(reachable, poor) });
}

function qualityAfter(reachable: boolean, poor: boolean): ConnectionQuality {
  const { quality, consecutiveUnreachable } = state;
  if (!isNavigatorOnline()) return 'offline';
  if (reachable) {
    if (quality === 'offline') console.info('[connQuality] Servidor alcançável novamente');
    return poor ? 'poor' : 'good';
  }
  // With the default of 2, the first failed probe keeps 'good' or 'poor' and the second gives
  // 'offline'. Being offline already returns here, so the warning isn't logged again.
  if (quality === 'offline' || consecutiveUnreachable < settings.unreachableSamplesToOffline) return quality;
  console.warn('[connQuality] Servidor inalcançável — modo offline');
  return 'offline';
}

/** Asks the backend once whether it is there. Never fails. */
export async function recheckConnection(): Promise<void> {
  if (!isNavigatorOnline()) return applyHeartbeatResult(false, null, false);
  // An answer slower than heartbeatPoorMs must still fit in the limit to be judged poor. The
  // defaults give max(5000, 8000) = 8000; a heartbeatPoorMs of 7000 gives 9000, once the backend
  // has been reached.
  const limitMs = hasReachedBackend
    ? Math.max(settings.heartbeatPoorMs + 2_000, PROBE_LIMIT_MS)
    : PROBE_LIMIT_MS;
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), limitMs);
  const startedAt = Date.now();
  lastLookAt = startedAt;
  try {
    const { status } = await fetch(`${backendUrl}/rest/v1/`, {
      method: 'HEAD',
      headers: { apikey: anonKey },
      cache: 'no-store',
      signal: abort.signal,
    });
    const latencyMs = Date.now() - startedAt;
    // A refusal is an answer too: only a backend that fails itself counts as out of reach.
    const reachable = status < 500;
    applyHeartbeatResult(reachable, latencyMs, reachable && latencyMs > settings.heartbeatPoorMs);
    // Has to follow the heartbeat, which would overwrite it: with three failures still in the
    // window, a good probe sets 'good' and this lowers it to 'poor' at once.
    recordConnectionSample(reachable);
  } catch {
    applyHeartbeatResult(false, null, false);
    recordConnectionSample(false, { timeout: true });
  } finally {
    clearTimeout(timer);
  }
}

const SOONEST_LOOK_MS = 3_000;

/** For whoever has just failed or found the app offline: the regular look may be half a minute away. */
export function lookAgainSoon(): void {
  // lastLookAt is the start of the last request, so a burst of failing calls doesn't send a probe
  // for each of them.
  if (!isStarted || Date.now() - lastLookAt < SOONEST_LOOK_MS) return;
  void recheckConnection();
}

/** How a call to the backend went. Many failures lower "good" to "poor"; this never sets offline. */
export function recordConnectionSample(ok: boolean, { timeout = false }: { timeout?: boolean } = {}) {
  const now = Date.now();
  samples.push({ ts: now, ok, timeout });
  samples = samples.filter((sample) => sample.ts >= now - settings.windowMs);
  const windowFailures = samples.filter((sample) => !sample.ok || sample.timeout).length;
  // Stored without telling the listeners, who see the new counts at the next publication.
  state = { ...state, windowSamples: samples.length, windowFailures };
  // Only 'good' is lowered, so further failures don't raise consecutivePoor, and an offline state
  // isn't turned into 'poor'.
  if (windowFailures >= settings.windowFailuresToPoor && state.quality === 'good') {
    publishConnectionState({
      quality: 'poor',
      consecutivePoor: state.consecutivePoor + 1,
      consecutiveGood: 0,
    });
  }
}

export function setConnectionOverride(mode: ConnectionOverride) {
  state = { ...state, manualOverride: mode };
  if (mode) deviceText.write(OVERRIDE_KEY, mode);
  else deviceText.remove(OVERRIDE_KEY);

  if (mode === 'offline') {
    state.quality = 'offline';
    state.consecutiveGood = 0;
    state.consecutiveUnreachable = settings.unreachableSamplesToOffline;
    console.warn('[connQuality] Manual override: OFFLINE');
  } else if (mode === 'online') {
    state.quality = 'good';
    state.consecutivePoor = 0;
    state.consecutiveUnreachable = 0;
    state.consecutiveGood = settings.requiredGoodSamples;
    console.info('[connQuality] Manual override: ONLINE');
  } else {
    console.info('[connQuality] Manual override desativado — modo automático');
    // Until this probe is answered, the quality set by the former override stays: after a forced
    // offline the app remains offline for now.
    void recheckConnection();
  }
  publishConnectionState();
}

/** Probes the backend and follows the device's own signals for the rest of the run. */
export function startConnectionMonitor() {
  // A second call would double the interval and the event listeners. Without a window isStarted
  // stays false, which also keeps lookAgainSoon idle.
  if (isStarted || typeof window === 'undefined') return;
  isStarted = true;

  void recheckConnection();
  setInterval(() => void recheckConnection(), settings.heartbeatIntervalMs);

  window.addEventListener('online', () => {
    // Raises the quality without waiting for the probe. With the counters at zero, it takes two
    // failed probes by default to go offline again.
    publishConnectionState({
      consecutiveGood: 0,
      consecutivePoor: 0,
      consecutiveUnreachable: 0,
      quality: 'good',
    });
    void recheckConnection();
  });
  window.addEventListener('offline', () => publishConnectionState({ quality: 'offline' }));
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void recheckConnection();
  });

  followConnectionType();
  if (isNativeApp()) void followNativeNetwork();
}

async function followNativeNetwork() {
  onNativeNetworkChange((connected) => {
    // Read before nativeConnected is overwritten: only a change from false to true restores
    // 'good', while other reports of a connection just start a probe.
    const wasDisconnected = nativeConnected === false;
    nativeConnected = connected;
    if (!connected) return publishConnectionState({ quality: 'offline' });
    if (wasDisconnected) publishConnectionState({ consecutiveUnreachable: 0, quality: 'good' });
    void recheckConnection();
  });
  const connected = await readNativeNetwork();
  if (connected === null) return;
  nativeConnected = connected;
  publishConnectionState();
  void recheckConnection();
}

const connectionInformation = () =>
  (globalThis.navigator as (Navigator & { connection?: ConnectionInformation }) | undefined)?.connection;

function followConnectionType() {
  connectionInformation()?.addEventListener?.('change', () => {
    const hint = connectionTypeHint();
    // Counts as a failed probe, not a slow one: by default, two such hints with no reachable probe
    // between them give 'offline'. The last latency is kept.
    if (hint === 'poor') applyHeartbeatResult(false, state.lastLatencyMs, false);
    if (hint === 'good') void recheckConnection();
  });
}

function connectionTypeHint(): 'good' | 'poor' | null {
  const information = connectionInformation();
  if (!information) return null;
  const { effectiveType, downlink, rtt } = information;
  const isSlowType = effectiveType === 'slow-2g' || effectiveType === '2g';
  // A downlink of 0 isn't taken as narrow.
  const isNarrow = typeof downlink === 'number' && downlink > 0 && downlink < 0.5;
  if (isSlowType || isNarrow || (typeof rtt === 'number' && rtt > 800)) return 'poor';
  // A missing downlink counts as 1 and fails the test, a missing rtt as 0 and passes: 4g with
  // downlink 5 and no rtt is 'good', 4g alone is null.
  return effectiveType === '4g' && (downlink ?? 1) > 1 && (rtt ?? 0) < 400 ? 'good' : null;
}
