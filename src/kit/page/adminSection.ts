import type { TablerIcon } from '@tabler/icons-react';
import type { ComponentType } from 'react';
import type { ModuloKey } from '@/access/rules/modulos';

/** A section of the administration. Each subject lists its own in its `adminSections.ts`. */
export type AdminSection = {
  label: string;
  subtitle: string;
  icon: TablerIcon;
  /** Left out of the menu for companies without this module. */
  modulo?: ModuloKey;
  content: ComponentType;
};

/** Under the name that stands in the address as `?section=`. */
export type AdminSections = Record<string, AdminSection>;
