/*
 * Shows one administration section at a time, chosen by the section parameter of the address. The
 * parameter is looked up in the flat section list, and the screen width decides what happens
 * without a match. The section found then supplies the subtitle, the menu highlight and the
 * component to draw.
 */
import { useMediaQuery } from '@mantine/hooks';
import { useSearchParams } from 'react-router';
import { HelpCenterMark } from '@/calls/helpCenter';
import { HelpCenterButton } from '@/help/components/centre/HelpCenterButton';
import { PlaceParamsContext } from '@/kit/dialogs/typedWork';
import { AppPage } from '@/shell/components/AppPage';
import { AdminCards } from '../components/AdminCards';
import { AdminSidebar } from '../components/AdminSidebar';
import { PendingWork } from '../components/PendingWork';
import { allAdminSections } from '../sections';
import styles from './AdminPage.module.css';

const PLACE_PARAMS = ['section'];

/** Room for the menu beside the sections. */
const WIDE = '(min-width: 62em)';

/** The sections stand beside their menu on a desk; on a phone the menu is a page of its own. */
export function AdminPage() {
  const [params] = useSearchParams();
  // Reading the media query during the first render keeps a wide screen from starting out in the
  // phone layout.
  const isWide = useMediaQuery(WIDE, undefined, { getInitialValueInEffect: false });
  const wanted = allAdminSections.find((section) => section.id === params.get('section'));
  // A missing or unknown id falls back to the first section on a wide screen. On a narrow one it
  // stays undefined, which brings up the cards instead.
  const section = wanted ?? (isWide ? allAdminSections[0] : undefined);
  const Content = section?.content;
  // The key on Content remounts it when the section changes, so local state does not carry over
  // even if two sections share a component.
  return (
    <AppPage
      title="Administração"
      subtitle={section?.subtitle ?? 'Cadastros e regras da empresa'}
      back={section && !isWide ? '/admin' : undefined}
    >
      <PendingWork sectionId={section?.id} />
      <div className={styles.layout}>
        {isWide && section && <AdminSidebar currentId={section.id} />}
        {!section && <AdminCards />}
        {Content && (
          <div className={styles.content}>
            <PlaceParamsContext value={PLACE_PARAMS}>
              <HelpCenterMark value={HelpCenterButton}>
                <Content key={section.id} />
              </HelpCenterMark>
            </PlaceParamsContext>
          </div>
        )}
      </div>
    </AppPage>
  );
}
