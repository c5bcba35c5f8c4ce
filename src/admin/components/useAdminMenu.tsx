import { Badge } from '@mantine/core';
import { useSearchParams } from 'react-router';
import { useModulos } from '@/access/data/useModulos';
import { isModuloOffered, type ModuloKey } from '@/access/rules/modulos';
import { adminSectionGroups } from '../sections';
import { usePendingWork } from './PendingWork';

/** A month that was chosen for one list of goals holds for the others, too. */
const KEPT = ['mes', 'ano'];

/** What the company may use, each section with the work that waits in it. */
export function useAdminMenu() {
  const { modulos } = useModulos();
  const [params] = useSearchParams();
  const kept = [...params].filter(([name]) => KEPT.includes(name));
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
      address: `/admin?${new URLSearchParams([['section', section.id], ...kept])}`,
      badge: badgeOf(section.id),
    })),
  }));
}
