import { useMediaQuery } from '@mantine/hooks';
import { Link, useSearchParams } from 'react-router';
import { ListCard } from '@/kit/ListCard';
import { AppPage } from '@/shell/components/AppPage';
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
      title={section?.label ?? 'Administração'}
      subtitle={section?.subtitle ?? 'Cadastros e regras da empresa'}
      back={section && !isWide ? '/admin' : undefined}
    >
      <div className={styles.layout}>
        {(isWide || !section) && <Menu currentId={section?.id} isWide={!!isWide} />}
        {Content && (
          <div>
            <Content key={section.id} />
          </div>
        )}
      </div>
    </AppPage>
  );
}

function Menu({ currentId, isWide }: { currentId?: string; isWide: boolean }) {
  return (
    <nav className={styles.menu} aria-label="Administração">
      {adminSectionGroups.map((group) => (
        <div key={group.label}>
          <h2 className={styles.group}>{group.label}</h2>
          <div className={isWide ? undefined : styles.cards}>
            {group.sections.map(({ id, label, subtitle, icon: Icon }) =>
              isWide ? (
                <Link
                  key={id}
                  to={addressOf(id)}
                  className={styles.link}
                  aria-current={id === currentId ? 'page' : undefined}
                >
                  <Icon size={19} aria-hidden />
                  {label}
                </Link>
              ) : (
                <ListCard
                  key={id}
                  to={addressOf(id)}
                  title={label}
                  subtitle={subtitle}
                  leading={<Icon size={22} aria-hidden />}
                />
              ),
            )}
          </div>
        </div>
      ))}
    </nav>
  );
}
