/**
 * Turns the connection facts into the words and tone shown to the user. The checks run in order
 * and the first match wins, so their sequence is the priority.
 */
export type ConnectionFacts = {
  /** The device itself reports a network, whatever the backend does. */
  hasNetwork: boolean;
  quality: 'good' | 'poor' | 'offline';
  isEffectivelyOnline: boolean;
  manualOverride: 'online' | 'offline' | null;
};

export type ConnectionLook = {
  /** On the floating button. */
  label: string;
  /** In the panel. */
  badge: string;
  tone: 'manualOffline' | 'weak' | 'manualOnline' | 'online' | 'offline';
};

export const isWeakSignal = ({ hasNetwork, quality }: Pick<ConnectionFacts, 'hasNetwork' | 'quality'>) =>
  hasNetwork && quality === 'poor';

export function connectionLook(facts: ConnectionFacts): ConnectionLook {
  if (facts.manualOverride === 'offline') return both('Offline (manual)', 'manualOffline');
  // Comes before the effective state: with a network, poor quality reads as weak even when
  // isEffectivelyOnline is false or the override is 'online'.
  if (isWeakSignal(facts)) return both('Sinal fraco', 'weak');
  if (!facts.isEffectivelyOnline) return both('Offline', 'offline');
  if (facts.manualOverride === 'online') return both('Online (manual)', 'manualOnline');
  return { label: 'Conectado', badge: 'Online', tone: 'online' };
}

const both = (text: string, tone: ConnectionLook['tone']): ConnectionLook => ({
  label: text,
  badge: text,
  tone,
});
