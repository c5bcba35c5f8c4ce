import DOMPurify from 'dompurify';
import { useEffect, useRef } from 'react';
import styles from './EmailPreview.module.css';

const allowed = {
  ALLOWED_TAGS: ['b', 'i', 'em', 'strong', 'a', 'p', 'br', 'ul', 'ol', 'li', 'h1', 'h2', 'h3', 'span', 'div'],
  ALLOWED_ATTR: ['href', 'target', 'rel', 'style', 'class'],
};

/** HTML that people typed, as its reader sees it; what could do anything is taken out. */
export function EmailPreview({ html }: { html: string }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const clean = DOMPurify.sanitize(html, { ...allowed, RETURN_DOM_FRAGMENT: true });
    box.current?.replaceChildren(clean ?? '');
  }, [html]);
  return <div ref={box} className={styles.preview} />;
}
