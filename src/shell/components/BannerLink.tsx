import type { TablerIcon } from '@tabler/icons-react';
import { Link } from 'react-router';
import { type Tone, toneClass } from '@/kit/marks/tones';
import styles from './BannerLink.module.css';

type Props = { to: string; tone: Tone; icon: TablerIcon; title: string; text: string; action?: string };

/** Work that waits, told across the whole page; a tap anywhere leads to it. */
export const BannerLink = ({ to, tone, icon: Icon, title, text, action }: Props) => (
  <Link to={to} className={`${styles.banner} ${toneClass(tone)}`}>
    <Icon size={24} aria-hidden />
    <span>
      <strong>{title}</strong>
      {text}
    </span>
    {action && <b>{action}</b>}
  </Link>
);
