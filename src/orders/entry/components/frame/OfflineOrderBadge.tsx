import { IconWifiOff } from '@tabler/icons-react';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import styles from './frame.module.css';

export function OfflineOrderBadge({ isEditing }: { isEditing: boolean }) {
  const { isOnline } = useOnlineStatus();
  if (isOnline) return null;
  return (
    <span className={styles.offline} role="status">
      <IconWifiOff size={14} aria-hidden />
      {/* A stored order is changed in the backend only; nothing of it waits here. */}
      {isEditing
        ? 'Modo offline — alterações só são salvas com sinal'
        : 'Modo offline — pedido será enviado ao reconectar'}
    </span>
  );
}
