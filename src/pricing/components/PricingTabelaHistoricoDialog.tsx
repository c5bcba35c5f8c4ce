/*
 * Shows the audit log of one price table, read from the table record it is given and not from a
 * query of its own. Entries keep the order in which the log holds them.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import parts from '@/kit/look/parts.module.css';
import { formatDateTime } from '@/shared/dates';
import type { PricingTabela } from '../data/priceTables';
import styles from './pricing.module.css';

type Props = DialogState & { tabela: PricingTabela | null };

export function PricingTabelaHistoricoDialog({ tabela, open, onOpenChange }: Props) {
  // Without a table there is nothing to title or list, so not even the closed dialog is rendered.
  if (!tabela) return null;
  // A table whose log is null is treated like one with an empty log, and both lead to the message
  // instead of the list. Entries are keyed by time and action together, so that pair has to be
  // unique within a log.
  const entries = tabela.log_auditoria ?? [];
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Histórico de Alterações" size="md">
      {entries.length === 0 ? (
        <p className={parts.quiet}>Nenhum registro de auditoria</p>
      ) : (
        <ol className={styles.rows}>
          {entries.map(({ action, details, user_name, timestamp }) => (
            <li key={`${timestamp} ${action}`}>
              <div>
                <strong>{action}</strong>
                {user_name && <p className={parts.quiet}>por {user_name}</p>}
                {details && <p className={parts.quiet}>{details}</p>}
              </div>
              <span className={parts.quiet}>{formatDateTime(timestamp)}</span>
            </li>
          ))}
        </ol>
      )}
    </ViewDialog>
  );
}
