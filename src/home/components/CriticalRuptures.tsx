/*
 * Shows a red banner with the number of critical rupture alerts, which is a link for admins alone.
 */
import { IconAlertOctagon } from '@tabler/icons-react';
import { useIsAdmin } from '@/access/data/roles';
import { BannerLink } from '@/shell/components/BannerLink';
import { MOST_ALERTS, useCriticalRuptureAlerts } from '../data/dayAtGlance';

export function CriticalRuptures() {
  // Loading and failed reads count as 0 and show nothing. A count of 1 reads "1 produto", 10 reads
  // "Pelo menos 10 produtos".
  const count = useCriticalRuptureAlerts().data?.count ?? 0;
  const isAdmin = useIsAdmin().data;
  if (count === 0) return null;
  return (
    <BannerLink
      to={isAdmin ? '/admin?section=alertas-ruptura' : undefined}
      tone="danger"
      icon={IconAlertOctagon}
      title="Alertas de Ruptura Crítica"
      text={`${count === MOST_ALERTS ? 'Pelo menos ' : ''}${count} ${count === 1 ? 'produto' : 'produtos'} com risco iminente de ruptura na sua carteira`}
      action="Ver"
    />
  );
}
