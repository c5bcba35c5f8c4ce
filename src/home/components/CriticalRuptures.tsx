import { IconAlertOctagon } from '@tabler/icons-react';
import { BannerLink } from '@/shell/components/BannerLink';
import { MOST_ALERTS, useCriticalRuptureAlerts } from '../data/dayAtGlance';

export function CriticalRuptures() {
  const count = useCriticalRuptureAlerts().data?.count ?? 0;
  if (count === 0) return null;
  return (
    <BannerLink
      to="/admin?section=alertas-ruptura"
      tone="danger"
      icon={IconAlertOctagon}
      title="Alertas de Ruptura Crítica"
      text={`${count === MOST_ALERTS ? 'Pelo menos ' : ''}${count} ${count === 1 ? 'produto' : 'produtos'} com risco iminente de ruptura na sua carteira`}
      action="Ver"
    />
  );
}
