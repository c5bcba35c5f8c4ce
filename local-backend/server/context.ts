import type { Claims } from './claims';
import type { Database } from './database';

/** What every part of the protocol works with; one per running backend. */
export type Context = {
  db: Database;
  /** Signs and checks every token. */
  secret: Uint8Array;
  anonKey: string;
  serviceRoleKey: string;
  /** The address clients reach, without a slash at its end; signed addresses start with it. */
  publicUrl: string;
};

export type BackendEnv = { Variables: { claims: Claims } };
