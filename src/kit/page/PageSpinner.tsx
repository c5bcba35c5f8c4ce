import { Loader, VisuallyHidden } from '@mantine/core';
import styles from '../lists/MessageCard.module.css';

type Props = {
  label?: string;
  /** Fills the window instead of a part of the page. */
  fullScreen?: boolean;
};

export function PageSpinner({ label, fullScreen }: Props) {
  return (
    <div className={styles.spinner} data-full={fullScreen || undefined} role="status">
      <Loader size={32} aria-hidden />
      {label ? <span>{label}</span> : <VisuallyHidden>Carregando…</VisuallyHidden>}
    </div>
  );
}
