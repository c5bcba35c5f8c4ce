import type { ComponentType, ReactNode } from 'react';
import type { ModuloKey } from '@/access/rules/modulos';

/** An address of the app. Each subject lists its own in its `routes.ts`. */
export type AppRoute = {
  path: string;
  /** Who may enter; a path without one is open to everybody. */
  guard?: ComponentType<{ children: ReactNode }>;
  /** The company must have this module, inside the guard. */
  modulo?: ModuloKey;
  screen: ComponentType;
};
