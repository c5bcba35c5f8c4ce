import { Button } from '@mantine/core';
import { useEffect, useState } from 'react';
import { countOf } from '@/shared/text';
import {
  listRefusedMutations,
  reviveRefusedMutations,
  subscribeMutationCount,
} from '../outbox/mutationQueue';
import type { QueuedMutation } from '../rules/storedRecords';
import { requestSync } from '../sync/scheduler';
import styles from './ConnectionStatusWidget.module.css';

/** Changes made offline that the backend did not take: what, why, and another try. */
export function RefusedWrites() {
  const [refused, setRefused] = useState<QueuedMutation[]>([]);

  useEffect(() => {
    const refresh = () =>
      listRefusedMutations().then(setRefused, (error) =>
        console.warn('[offlineSync] Leitura das alterações recusadas falhou:', error),
      );
    void refresh();
    return subscribeMutationCount(() => void refresh());
  }, []);

  if (refused.length === 0) return null;
  const reasons = [...new Set(refused.map(({ table, lastError }) => `${table}: ${lastError}`))];
  const retry = async () => {
    await reviveRefusedMutations();
    setRefused([]);
    requestSync('alterações recusadas');
  };
  return (
    <section className={styles.box} data-tone="danger">
      <h3>{countOf(refused.length, 'alteração não aceita', 'alterações não aceitas')} pelo servidor</h3>
      <ul className={styles.reasons}>
        {reasons.slice(0, 5).map((reason) => (
          <li key={reason}>{reason}</li>
        ))}
      </ul>
      <Button size="sm" variant="default" onClick={retry}>
        Enviar de novo
      </Button>
    </section>
  );
}
