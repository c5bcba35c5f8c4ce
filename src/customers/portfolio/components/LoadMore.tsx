import { Loader } from '@mantine/core';
import { useEffect, useRef } from 'react';
import styles from './ClientesToolbar.module.css';

/** Asks for the next rows a little before the last one is reached. */
export function LoadMore({ isLoading, onReached }: { isLoading: boolean; onReached: () => void }) {
  const mark = useRef<HTMLDivElement>(null);
  const reached = useRef(onReached);
  useEffect(() => {
    reached.current = onReached;
  });
  useEffect(() => {
    if (isLoading || !mark.current) return;
    // Watched anew after each page: what stays in sight is told only once.
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && reached.current(), {
      rootMargin: '600px',
    });
    observer.observe(mark.current);
    return () => observer.disconnect();
  }, [isLoading]);
  return (
    <div ref={mark} className={styles.more} role="status">
      {isLoading ? (
        <>
          <Loader size={18} /> Carregando mais...
        </>
      ) : (
        'Role para carregar mais'
      )}
    </div>
  );
}
