import type { TablerIcon } from '@tabler/icons-react';
import { isCurrentLink } from './menu';

export type ModuleEntry<Role extends string = string> = {
  label: string;
  path: string;
  icon: TablerIcon;
  /** Without them everybody sees it, also who has no role. */
  roles?: readonly Role[];
};

/** What somebody with this role sees. The first page of a module stands above the others: it is lit only on itself. */
export const moduleLinks = (entries: readonly ModuleEntry[], role: string | null, pathname: string) =>
  entries
    .filter(({ roles }) => !roles || (role !== null && roles.includes(role)))
    .map((entry) => ({
      ...entry,
      isCurrent:
        entry.path === entries[0]?.path ? entry.path === pathname : isCurrentLink(entry.path, pathname),
    }));
