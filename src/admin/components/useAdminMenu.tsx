import { Badge } from '@mantine/core';
import { useModulos } from '@/access/data/useModulos';
import { isModuloOffered, type ModuloKey } from '@/access/rules/modulos';
import { usePendingWork } from './PendingWork';
import { adminSectionGroups } from './sections';

/** What the company may use, each section with the work that waits in it. */
export function useAdminMenu() {
  const { modulos } = useModulos();
  const isOffered = ({ modulo }: { modulo?: ModuloKey }) => !modulo || isModuloOffered(modulos, modulo);
  const pending = usePendingWork();
  const badgeOf = (id: string) => {
    const count = pending.find(({ sectionId }) => sectionId === id)?.count ?? 0;
    return count > 0 && <Badge color="red">{count}</Badge>;
  };
  return adminSectionGroups.filter(isOffered).map(({ label, sections }) => ({
    label,
    sections: sections.filter(isOffered).map((section) => ({
      ...section,
      address: `/admin?section=${section.id}`,
      badge: badgeOf(section.id),
    })),
  }));
}
