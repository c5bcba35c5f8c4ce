/*
 * Lists the logged transfers to the ERP, each as a button that opens its details: the error, the
 * answer and the two payloads that were sent. The list holds the id of the open entry and hands
 * every row its state and a way to change it, so the rows keep no state themselves.
 */
import { IconChevronDown, IconChevronUp } from '@tabler/icons-react';
import { useState } from 'react';
import type { Row } from '@/backend/types';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import { useErpExportLog } from '../data/erpSend';
import { prettyJson } from '../rules/sendSettings';
import styles from './erp.module.css';

type LogEntry = Row<'erp_export_log'>;

/**
 * Adds the seconds, with two digits, behind the formatted time, so that attempts within one minute
 * can be told apart: 7 seconds become ":07".
 */
const withSeconds = (value: string) =>
  `${formatDateTime(value)}:${String(new Date(value).getSeconds()).padStart(2, '0')}`;

/** What was sent to the ERP, and what it answered. */
export function ErpExportHistory() {
  const log = useErpExportLog();
  // A single id, so opening one entry closes the other; a tap on the open one sets it back to
  // null.
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <Section title="Histórico de Envios">
      <QueryState query={log} empty={{ title: 'Nenhum envio registrado ainda.' }}>
        {(entries) => (
          <ul className={styles.log}>
            {entries.map((entry) => (
              <LogRow
                key={entry.id}
                entry={entry}
                isOpen={entry.id === openId}
                onToggle={() => setOpenId(entry.id === openId ? null : entry.id)}
              />
            ))}
          </ul>
        )}
      </QueryState>
    </Section>
  );
}

type RowProps = { entry: LogEntry; isOpen: boolean; onToggle: () => void };

/**
 * The head is always shown and leaves out what the entry lacks. The details are built only while
 * the row is open, so long payloads are not turned into text for closed rows.
 */
function LogRow({ entry, isOpen, onToggle }: RowProps) {
  const Chevron = isOpen ? IconChevronUp : IconChevronDown;
  return (
    <li>
      <button type="button" className={styles.logHead} aria-expanded={isOpen} onClick={onToggle}>
        <StatusPill tone={entry.success ? 'success' : 'danger'} label={entry.success ? 'OK' : 'Erro'} />
        <strong>{entry.pedido_numero ?? '-'}</strong>
        <span className={parts.quiet}>{withSeconds(entry.executed_at)}</span>
        {entry.executed_mode && <StatusPill tone="neutral" label={entry.executed_mode} size="sm" />}
        {entry.http_status && <span className={parts.quiet}>HTTP {entry.http_status}</span>}
        {entry.error && <span className={styles.error}>{entry.error}</span>}
        <Chevron size={18} aria-hidden />
      </button>
      {isOpen && (
        <div className={styles.logDetail}>
          <Block title="Mensagem de erro" text={entry.error || 'Nenhuma mensagem de erro registrada'} />
          <Block title="Resposta do ERP" text={prettyJson(entry.response_body) || 'Sem resposta do ERP'} />
          <Block title="Payload pedido" text={JSON.stringify(entry.payload_pedido, null, 2)} />
          <Block title="Payload itens" text={JSON.stringify(entry.payload_itens, null, 2)} />
        </div>
      )}
    </li>
  );
}

/**
 * The `pre` element keeps the line breaks and indentation of the JSON.
 */
const Block = ({ title, text }: { title: string; text: string }) => (
  <div>
    <h3>{title}</h3>
    <pre>{text}</pre>
  </div>
);
