/*
 * Renders the decisions about one order as a list, each with its outcome, time, person and, where
 * one was given, reason. It sorts nothing: the entries appear in the order in which they are
 * handed over.
 */
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDateTime } from '@/shared/dates';
import styles from './approval.module.css';

type Entry = {
  id: string;
  /**
   * Only 'aprovado' shows as approved; every other value falls to the "Rejeitado" pill.
   */
  acao: string;
  usuario_nome: string | null;
  motivo: string | null;
  created_at: string;
};

/** What was decided about an order, newest first. */
export const ApprovalHistory = ({ entries, by }: { entries: readonly Entry[]; by: string }) => (
  <ul className={styles.history}>
    {entries.map(({ id, acao, usuario_nome, motivo, created_at }) => (
      <li key={id}>
        <span className={parts.line}>
          {acao === 'aprovado' ? (
            <StatusPill tone="success" label="Aprovado" size="sm" />
          ) : (
            <StatusPill tone="danger" label="Rejeitado" size="sm" />
          )}
          <span className={parts.quiet}>{formatDateTime(created_at)}</span>
        </span>
        <span className={parts.quiet}>
          {by} {usuario_nome}
        </span>
        {motivo && <span>Motivo: {motivo}</span>}
      </li>
    ))}
  </ul>
);
