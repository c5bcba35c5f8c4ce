/*
 * Draws still pictures of the app's screens from small components that keep no state. A tutorial
 * nests them: a Panel is the frame, Rows or Tiles make a list in it, and Row or Bar are items of
 * such a list. Colour comes as an accent for the large parts and as a tone for the small ones, and
 * either becomes a class name. The icons are hidden from screen readers, since text stands beside
 * them.
 */
import { Button } from '@mantine/core';
import type { TablerIcon } from '@tabler/icons-react';
import type { CSSProperties, ReactNode } from 'react';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { type Accent, accentClass } from '../accents';
import styles from './mockups.module.css';

type Headed = { icon: TablerIcon; title: string; accent: Accent };

/** The module itself: what every tutorial begins with. */
export const IntroCard = ({ icon: Icon, title, accent, text }: Headed & { text: string }) => (
  <div className={`${styles.intro} ${accentClass(accent)}`}>
    <Icon size={40} stroke={1.6} aria-hidden />
    <div>
      <strong>{title}</strong>
      <span>{text}</span>
    </div>
  </div>
);

/** A part of a screen. */
export const Panel = ({
  icon: Icon,
  title,
  accent,
  aside,
  children,
}: Headed & { aside?: ReactNode; children: ReactNode }) => (
  <div className={`${styles.panel} ${accentClass(accent)}`}>
    <div className={styles.head}>
      <Icon size={18} aria-hidden />
      <strong>{title}</strong>
      {aside}
    </div>
    {children}
  </div>
);

/**
 * Renders a ul, so its children must render li elements, as Row and Bar do.
 */
export const Rows = ({ children }: { children: ReactNode }) => <ul className={styles.rows}>{children}</ul>;

type RowProps = {
  name: ReactNode;
  detail?: ReactNode;
  /** Stands at the end of the line. */
  value?: ReactNode;
  icon?: TablerIcon;
  /** Colours the icon or the dot, and the value. */
  tone?: Tone;
  /**
   * Can be combined with an icon; the dot then comes first.
   */
  hasDot?: boolean;
  /** The whole row is coloured, too. */
  isTinted?: boolean;
  /** Steps to the right. */
  level?: number;
};

/**
 * An isTinted of false becomes undefined, because React would otherwise write data-tinted="false",
 * which a selector for the mere attribute still matches. The value is compared with undefined, so
 * that a 0 is shown. A level of 2 moves the row 32 pixels, and level 0 sets no style.
 */
export const Row = ({ name, detail, value, icon: Icon, tone, hasDot, isTinted, level = 0 }: RowProps) => (
  <li
    className={`${styles.row} ${tone ? toneClass(tone) : ''}`}
    data-tinted={isTinted || undefined}
    style={level ? { marginLeft: level * 16 } : undefined}
  >
    {hasDot && <i className={styles.dot} />}
    {Icon && <Icon size={18} aria-hidden />}
    <span>
      {name}
      {detail && <small>{detail}</small>}
    </span>
    {value !== undefined && <b data-figures>{value}</b>}
  </li>
);

/** A share, as a number and as a bar. */
export const Bar = ({ name, percent, tone = 'accent' }: { name: string; percent: number; tone?: Tone }) => (
  <li className={`${styles.bar} ${toneClass(tone)}`}>
    <span>{name}</span>
    <b>{percent}%</b>
    <i style={{ '--share': `${percent}%` } as CSSProperties} />
  </li>
);

type Tile = { name: string; value?: ReactNode; detail?: string; icon?: TablerIcon; tone?: Tone };

/**
 * The name is the React key, so it must be unique within one grid. A tone tints the whole tile at
 * once, whereas a Row also needs isTinted. The cast is there because CSSProperties doesn't know
 * custom properties such as --columns.
 */
export const Tiles = ({ tiles, columns = 2 }: { tiles: readonly Tile[]; columns?: number }) => (
  <ul className={styles.tiles} style={{ '--columns': columns } as CSSProperties}>
    {tiles.map(({ name, value, detail, icon: Icon, tone }) => (
      <li key={name} className={tone && toneClass(tone)} data-tinted={tone ? true : undefined}>
        <span>
          {Icon && <Icon size={16} aria-hidden />} {name}
        </span>
        {value !== undefined && <b data-figures>{value}</b>}
        {detail && <small>{detail}</small>}
      </li>
    ))}
  </ul>
);

/** Looks like a button of the screen, and does nothing. */
export const DrawnButton = ({ children, isQuiet }: { children: ReactNode; isQuiet?: boolean }) => (
  <Button component="span" size="sm" variant={isQuiet ? 'default' : 'filled'} className={styles.button}>
    {children}
  </Button>
);

/** Things that follow one another, or stand side by side. */
export const Line = ({ children }: { children: ReactNode }) => <div className={styles.line}>{children}</div>;

/**
 * As with a tile, giving a tone also tints the box.
 */
export const Box = ({ name, detail, tone }: { name: ReactNode; detail?: string; tone?: Tone }) => (
  <div className={`${styles.box} ${tone ? toneClass(tone) : ''}`} data-tinted={tone ? true : undefined}>
    {name}
    {detail && <small>{detail}</small>}
  </div>
);

export const Note = ({ children }: { children: ReactNode }) => <p className={styles.note}>{children}</p>;
