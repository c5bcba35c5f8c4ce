import { Badge } from '@mantine/core';
import { useMediaQuery } from '@mantine/hooks';
import { useEffect, useRef } from 'react';
import { Link, useSearchParams } from 'react-router';
import { useModulos } from '@/access/data/useModulos';
import { isModuloOffered, type ModuloKey } from '@/access/rules/modulos';
import { ListCard } from '@/kit/lists/ListCard';
import { AppPage } from '@/shell/components/AppPage';
import { ImpersonationBanner } from '../components/ImpersonationBanner';
import { PendingWork, usePendingWork } from '../components/PendingWork';
import { adminSectionGroups, allAdminSections } from '../components/sections';
import styles from './AdminPage.module.css';

/** Room for the menu beside the sections. */
const WIDE = '(min-width: 62em)';

const addressOf = (id: string) => `/admin?section=${id}`;

/** The sections stand beside their menu on a desk; on a phone the menu is a page of its own. */
export function AdminPage() {
  const [params] = useSearchParams();
  const isWide = useMediaQuery(WIDE, undefined, { getInitialValueInEffect: false });
  const wanted = allAdminSections.find((section) => section.id === params.get('section'));
  const section = wanted ?? (isWide ? allAdminSections[0] : undefined);
  const Content = section?.content;
  return (
    <AppPage
      title="Administração"
      subtitle={section?.subtitle ?? 'Cadastros e regras da empresa'}
      back={section && !isWide ? '/admin' : undefined}
    >
      <ImpersonationBanner />
      <PendingWork sectionId={section?.id} />
      <div className={styles.layout}>
        {(isWide || !section) && <Menu currentId={section?.id} isWide={!!isWide} />}
        {Content && (
          <div className={styles.content}>
            <Content key={section.id} />
          </div>
        )}
      </div>
    </AppPage>
  );
}

function Menu({ currentId, isWide }: { currentId?: string; isWide: boolean }) {
  const { modulos } = useModulos();
  const isOffered = ({ modulo }: { modulo?: ModuloKey }) => !modulo || isModuloOffered(modulos, modulo);
  const pending = usePendingWork();
  const menu = useRef<HTMLElement>(null);
  // Opened by its address, a section far down would be marked out of sight.
  useEffect(() => {
    if (currentId) menu.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [currentId]);
  const badgeOf = (id: string) => {
    const count = pending.find(({ sectionId }) => sectionId === id)?.count ?? 0;
    return count > 0 && <Badge color="red">{count}</Badge>;
  };
  return (
    <nav ref={menu} className={styles.menu} aria-label="Administração">
      {adminSectionGroups.filter(isOffered).map((group) => (
        <div key={group.label}>
          <h2 className={styles.group}>{group.label}</h2>
          <div className={isWide ? undefined : styles.cards}>
            {group.sections.filter(isOffered).map(({ id, label, subtitle, icon: Icon }) =>
              isWide ? (
                <Link
                  key={id}
                  to={addressOf(id)}
                  className={styles.link}
                  aria-current={id === currentId ? 'page' : undefined}
                >
                  <Icon size={19} aria-hidden />
                  <span className={styles.label}>{label}</span>
                  {badgeOf(id)}
                </Link>
              ) : (
                <ListCard
                  key={id}
                  to={addressOf(id)}
                  title={label}
                  subtitle={subtitle}
                  leading={<Icon size={22} aria-hidden />}
                  aside={badgeOf(id)}
                />
              ),
            )}
          </div>
        </div>
      ))}
    </nav>
  );
}
