import type { TablerIcon } from '@tabler/icons-react';
import { Link } from 'react-router';
import { type Tone, toneClass } from '@/kit/marks/tones';
import styles from './BannerLink.module.css';

type Props = { to?: string; tone: Tone; icon: TablerIcon; title: string; text: string; action?: string };

/** Work that waits, told across the whole page; a tap anywhere leads to it, where there is an address to go to. */
export function BannerLink({ to, tone, icon: Icon, title, text, action }: Props) {
  const className = `${styles.banner} ${toneClass(tone)}`;
  const told = (
    <>
      <Icon size={24} aria-hidden />
      <span>
        <strong>{title}</strong>
        {text}
      </span>
    </>
  );
  if (!to) return <div className={className}>{told}</div>;
  return (
    <Link to={to} className={className}>
      {told}
      {action && <b>{action}</b>}
    </Link>
  );
}
