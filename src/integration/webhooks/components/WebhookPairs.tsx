/*
 * Edits the list that maps fields of the received JSON to columns of the target table. The parent
 * owns the pairs: each edit builds a new array and hands it up through onChange, and the rows are
 * drawn again from what comes back. The column choices arrive as a query from outside, since they
 * depend on the chosen table.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core';
import { IconArrowRight, IconPlus, IconTrash } from '@tabler/icons-react';
import type { TableColumn } from '@/customers/customFields/data/customFields';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import { emptyPair, type MappingPair } from '../rules/webhook';
import styles from './webhooks.module.css';

type Props = {
  pairs: readonly MappingPair[];
  onChange: (pairs: MappingPair[]) => void;
  /** Of the target table. */
  columns: QueryLike<TableColumn[]>;
};

export function WebhookPairs({ pairs, onChange, columns }: Props) {
  const markChanged = useMarkChanged();
  // Typing, choosing, removing and adding all pass through here, so no edit reaches the parent
  // without the form being marked as changed. A new kind of edit should use it too.
  const change = (next: MappingPair[]) => {
    markChanged();
    onChange(next);
  };
  // Copies the one pair with this key and reuses the others. Changing the target of the second of
  // three pairs keeps its source, as the changes are spread over the old values.
  const changeOne = (key: string, changes: Partial<MappingPair>) =>
    change(pairs.map((pair) => (pair.key === key ? { ...pair, ...changes } : pair)));
  // Rows are keyed by the pair's own key, not by place: after the first row is removed, the second
  // keeps its input and focus, though its label now says 1. An unset target is '' in the pair but
  // null for the picker, so it is converted in both directions. A new pair needs a fresh id,
  // because changes and removals find it by key.
  return (
    <>
      <p className={parts.quiet}>Mapeie os campos do JSON recebido para as colunas da tabela destino</p>
      {pairs.map(({ key, source, target }, place) => (
        <div key={key} className={styles.pair}>
          <TextInput
            aria-label={`Campo fonte ${place + 1}`}
            placeholder="Campo fonte (JSON)"
            value={source}
            onChange={({ currentTarget }) => changeOne(key, { source: currentTarget.value })}
          />
          <IconArrowRight size={18} aria-hidden />
          <SelectField
            label={`Coluna destino ${place + 1}`}
            hideLabel
            placeholder="Coluna destino"
            query={columns}
            toOption={({ column_name }) => ({ value: column_name, label: column_name })}
            emptyText="Escolha antes a tabela destino, na aba Geral"
            value={target || null}
            valueLabel={target}
            onChange={(column) => changeOne(key, { target: column ?? '' })}
          />
          <ActionIcon
            color="red"
            aria-label={`Remover campo ${place + 1}`}
            title="Remover"
            onClick={() => change(pairs.filter((pair) => pair.key !== key))}
          >
            <IconTrash size={18} aria-hidden />
          </ActionIcon>
        </div>
      ))}
      <Button
        variant="default"
        leftSection={<IconPlus size={18} aria-hidden />}
        onClick={() => change([...pairs, emptyPair(newId())])}
      >
        Adicionar campo
      </Button>
    </>
  );
}
