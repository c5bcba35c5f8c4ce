export type ProfileApproval = { aprovado?: boolean | null; ativo?: boolean | null };

export type ProtectedFacts = {
  stillLoading: boolean;
  waitedLongEnough: boolean;
  signedIn: boolean;
  isOnline: boolean;
  /** The last user of this device left data that can be worked with offline. */
  lastUserUsableOffline: boolean;
  /** The same, for the user who is signed in now. */
  ownDataUsableOffline: boolean;
  /** Missing while the profile is unread, also when reading it failed. */
  profile: ProfileApproval | null | undefined;
  vendedor: { ativo?: boolean | null } | null | undefined;
};

export type ProtectedDecision =
  | 'wait'
  | 'session-expired-offline'
  | 'sign-in'
  | 'awaiting-approval'
  | 'deactivated'
  | 'offline-unavailable'
  | 'open';

/** Who may see a screen for signed-in people. The order matters: an unapproved person never sees "deactivated". */
export function decideProtected(facts: ProtectedFacts): ProtectedDecision {
  if (facts.stillLoading && !facts.waitedLongEnough) return 'wait';
  if (!facts.signedIn) {
    return !facts.isOnline && facts.lastUserUsableOffline ? 'session-expired-offline' : 'sign-in';
  }
  if (facts.profile && (facts.profile.aprovado === false || facts.profile.ativo === false)) {
    return 'awaiting-approval';
  }
  if (facts.vendedor && !facts.vendedor.ativo) return 'deactivated';
  if (!facts.isOnline && !facts.ownDataUsableOffline) return 'offline-unavailable';
  return 'open';
}
