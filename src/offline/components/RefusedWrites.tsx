/*
 * Lists the reasons why queued changes were refused and offers to send them again; renders nothing
 * when there are none.
 */
import { Button } from '@mantine/core';
import { countOf } from '@/shared/text';
import { describeRefusedWrite } from '../rules/sendFailures';
import type { QueuedMutation } from '../rules/storedRecords';
import { requestSync } from '../sync/scheduler';
import styles from './ConnectionStatusWidget.module.css';

/**
 * Limits the listed reasons only; the heading counts all refused changes.
 */
const MOST_REASONS = 5;

type Props = { refused: QueuedMutation[]; revive: () => Promise<void> };

/** Changes made offline that the backend did not take: what, why, and another try. */
export function RefusedWrites({ refused, revive }: Props) {
  if (refused.length === 0) return null;
  // Equal reasons merge, which also keeps the list keys unique: 8 changes with 2 distinct reasons
  // give two lines.
  const reasons = [...new Set(refused.map(describeRefusedWrite))];
  const sendAgain = async () => {
    // Awaited so that the sync is requested after the changes are revived; if this rejects, none
    // is requested.
    await revive();
    requestSync('alterações recusadas');
  };
  return (
    <section className={styles.box} data-tone="danger">
      <h3>{countOf(refused.length, 'alteração não aceita', 'alterações não aceitas')} pelo servidor</h3>
      <ul className={styles.reasons}>
        {reasons.slice(0, MOST_REASONS).map((reason) => (
          <li key={reason}>{reason}</li>
        ))}
      </ul>
      <Button size="sm" variant="default" onClick={sendAgain}>
        Enviar de novo
      </Button>
    </section>
  );
}
