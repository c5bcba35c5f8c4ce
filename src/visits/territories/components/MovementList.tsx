/*
 * Lists the pending transfers of customers first and the history below them, each as a button that
 * takes its entry back. It keeps no state: entries, target names and actions come from
 * `movements`, which the map dialog creates and also uses to add transfers. While `isWriting` is
 * set, the buttons here are disabled.
 */
import { Button, Tooltip } from '@mantine/core';
import { IconArrowRight } from '@tabler/icons-react';
import type { VendedorId } from '@/shared/ids';
import styles from './territories.module.css';
import type { Movements } from './useMovements';

type Props = {
  movements: Movements;
  nameOf: (id: VendedorId | null) => string | undefined;
  colorOf: (id: VendedorId | null) => string;
};

/** What waits to be written, with what can be taken back under it. */
export function MovementList({ movements, nameOf, colorOf }: Props) {
  const { pending, history, isWriting } = movements;
  // Both lists must be empty for nothing to be drawn; history alone still gets its heading.
  if (pending.length + history.length === 0) return null;
  // Counts customers, not movements: two movements of 3 and 2 customers give "Pendentes (2)" above
  // and "Salvar Tudo (5 clientes)" below.
  const total = pending.reduce((sum, { clientIds }) => sum + clientIds.length, 0);
  const target = (id: VendedorId) => (
    <>
      <IconArrowRight size={16} aria-hidden />
      <span className={styles.dot} style={{ background: colorOf(id) }} />
      {movements.targetNames.get(id)}
    </>
  );
  return (
    <div className={styles.list}>
      <h3 className={styles.heading}>
        {pending.length > 0 ? `Pendentes (${pending.length})` : `Histórico (${history.length})`}
      </h3>
      {pending.map(({ id, clientIds, toSalespersonId }) => (
        <Tooltip key={id} label="Clique para remover">
          <button
            type="button"
            className={styles.movement}
            disabled={isWriting}
            onClick={() => movements.remove(id)}
          >
            {clientIds.length} {target(toSalespersonId)}
          </button>
        </Tooltip>
      ))}
      {history.map((entry) => {
        // An entry can hold customers of several sellers. An id that is null or has no known name
        // becomes 'Desconhecido'.
        const from = entry.from.map((id) => nameOf(id) ?? 'Desconhecido');
        // Duplicates are dropped after the ids have become names, so several unknown sellers fold
        // into one word: Ana, Ana and null read "Ana, Desconhecido". The same text goes to `undo`.
        const names = [...new Set(from)].join(', ');
        return (
          <Tooltip key={entry.id} label="Clique para desfazer">
            <button
              type="button"
              className={styles.movement}
              disabled={isWriting}
              onClick={() => movements.undo(entry, names)}
            >
              {entry.before.length} {names} {target(entry.toSalespersonId)}
            </button>
          </Tooltip>
        );
      })}
      {pending.length > 0 && (
        <Button disabled={isWriting} onClick={movements.save}>
          {isWriting ? 'Salvando...' : `Salvar Tudo (${total} clientes)`}
        </Button>
      )}
    </div>
  );
}
