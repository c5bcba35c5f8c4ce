/*
 * Draws a link to the rupture alerts with the number of products at risk, read from a shared query
 * hook.
 */
import { IconAlertOctagon } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useCriticalRuptureAlerts } from '../data/dayAtGlance';
import styles from './CriticalRuptures.module.css';

export function CriticalRuptures() {
  // Loading, missing data and a true zero all become 0, so nothing is drawn for them.
  const count = useCriticalRuptureAlerts().data?.count ?? 0;
  if (count === 0) return null;
  return (
    <Link to="/admin?section=alertas-ruptura" className={styles.banner}>
      <IconAlertOctagon size={24} aria-hidden />
      <span>
        <strong>Alertas de Ruptura Crítica</strong>
        {count} {count === 1 ? 'produto' : 'produtos'} com risco iminente de ruptura na sua carteira
      </span>
      <b>Ver</b>
    </Link>
  );
}
