import { useNavigate } from 'react-router';
import { useTenantImpersonation } from '@/access/data/TenantImpersonationProvider';
import { ActingAsStrip } from '@/shell/components/ActingAsStrip';
import styles from './ImpersonationBanner.module.css';

/** A platform operator at work in a company; nothing else on the page tells whose it is. */
export function ImpersonationBanner() {
  const { impersonation, stopImpersonation } = useTenantImpersonation();
  const navigate = useNavigate();
  if (!impersonation.active) return null;

  function leave() {
    stopImpersonation();
    void navigate('/super-admin');
  }

  return (
    <div className={styles.bar}>
      <ActingAsStrip leaveLabel="Sair do Modo Admin" onLeave={leave}>
        <span>
          🔧 Gerenciando: <strong>{impersonation.tenant.name}</strong> (modo Super Admin)
        </span>
      </ActingAsStrip>
    </div>
  );
}
