import { IconWifiOff } from '@tabler/icons-react';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import styles from './frame.module.css';

export function OfflineOrderBadge() {
  const { isOnline } = useOnlineStatus();
  if (isOnline) return null;
  return (
    <span className={styles.offline} role="status">
      <IconWifiOff size={14} aria-hidden />
      Modo offline — pedido será enviado ao reconectar
    </span>
  );
}
