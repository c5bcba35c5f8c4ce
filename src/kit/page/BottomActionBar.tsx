import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './BottomActionBar.module.css';
import { useBarHeight } from './useBarHeight';

type Props = {
  children: ReactNode;
  className?: string;
  /** Tells the page how much room to leave: `--bar-h` on the root. */
  reserveSpace?: boolean;
};

/** The main buttons of a touch screen, fixed under the thumb and above the system's keyboard. */
export function BottomActionBar({ children, className = '', reserveSpace = true }: Props) {
  const bar = useRef<HTMLDivElement>(null);

  useBarHeight(bar, reserveSpace);

  useLayoutEffect(() => {
    const viewport = window.visualViewport;
    const { current } = bar;
    if (!viewport || !current) return;
    const follow = () => {
      const keyboard = Math.max(0, window.innerHeight - viewport.height - viewport.offsetTop);
      current.style.transform = keyboard > 1 ? `translateY(-${keyboard}px)` : '';
    };
    follow();
    viewport.addEventListener('resize', follow);
    viewport.addEventListener('scroll', follow);
    return () => {
      viewport.removeEventListener('resize', follow);
      viewport.removeEventListener('scroll', follow);
      current.style.transform = '';
    };
  }, []);

  return (
    <div ref={bar} data-bottom-action-bar className={`${styles.bar} ${className}`}>
      {children}
    </div>
  );
}
