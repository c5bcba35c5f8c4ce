import { type ComponentProps, memo } from 'react';
import { useLocation } from 'react-router';
import { OnScreen } from '@/backend/queries';
import { PageFrame } from '@/kit/page/PageFrame';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { isBottomNavHidden } from '../rules/menu';
import { AppHeader } from './AppHeader';
import styles from './AppPage.module.css';
import { BottomNav } from './BottomNav';

type Props = Omit<ComponentProps<typeof PageFrame>, 'title' | 'subtitle'> & {
  title: string;
  subtitle?: string;
};

/** A page draws itself again with every letter of a search; what stands around it need not. */
const Header = memo((props: ComponentProps<typeof AppHeader>) => (
  <OnScreen value={false}>
    <AppHeader {...props} />
  </OnScreen>
));
const Navigation = memo(() => (
  <OnScreen value={false}>
    <BottomNav />
  </OnScreen>
));

/** A page of the signed-in app: its header, the content in the kit's frame, and the bottom navigation. */
export function AppPage({ title, subtitle, back, ...frame }: Props) {
  const { pathname } = useLocation();
  // Between a phone's buttons it would be cut after two words.
  const isPhone = useIsPhone();
  return (
    <div className={styles.page} data-whole-height={isBottomNavHidden(pathname) || undefined}>
      <Header title={title} subtitle={isPhone ? undefined : subtitle} back={back} />
      <PageFrame subtitle={isPhone && subtitle} {...frame} />
      <Navigation />
    </div>
  );
}
