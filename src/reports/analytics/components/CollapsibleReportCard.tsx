import { IconChevronDown, IconChevronUp } from '@tabler/icons-react';
import { type ReactNode, useId, useState } from 'react';
import styles from './reports.module.css';

/** Starts open; what is closed reads nothing. */
export function CollapsibleReportCard({ title, children }: { title: string; children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(true);
  const contentId = useId();
  const Chevron = isOpen ? IconChevronUp : IconChevronDown;
  return (
    <section className={styles.card}>
      <h2>
        <button
          type="button"
          className={styles.collapse}
          aria-expanded={isOpen}
          aria-controls={contentId}
          onClick={() => setIsOpen(!isOpen)}
        >
          {title}
          <Chevron size={20} aria-hidden />
        </button>
      </h2>
      {isOpen && (
        <div id={contentId} className={styles.content}>
          {children}
        </div>
      )}
    </section>
  );
}
