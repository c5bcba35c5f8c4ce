/*
 * Lists the kinds of record found in a backup, with their counts, and lets the user untick some
 * before the import starts. The parent owns the entries; only the choice is kept here, and it is
 * handed over when the start button is pressed.
 */
import { Badge, Button, Checkbox, Group, Stack, Text } from '@mantine/core';
import { useState } from 'react';
import { formatNumber } from '@/shared/numbers';
import { toggled } from '@/shared/toggled';
import {
  type BackupEntries,
  type BackupPart,
  backupKinds,
  backupParts,
  companionOf,
} from '../rules/backupFile';

type Props = {
  entries: BackupEntries;
  onCancel: () => void;
  /**
   * Gets main kinds only. Prices and order items are not named in it, as importBackup adds them to
   * their kind.
   */
  onStart: (chosen: readonly BackupPart[]) => void;
};

/** What the file holds, to be taken or left out. */
export function BackupPreview({ entries, onCancel, onStart }: Props) {
  // A kind without records is not offered, even if its companion has some; importBackup skips it
  // by the same test.
  const found = backupKinds.filter((kind) => entries[kind].length > 0);
  // Everything found starts ticked. The initial value is read only on mount, so other entries need
  // a fresh mount.
  const [chosen, setChosen] = useState<readonly BackupPart[]>(found);
  // Takes undefined so that the result of companionOf can be passed straight in; a kind without
  // companion counts 0.
  const countOf = (part: BackupPart | undefined) => (part ? entries[part].length : 0);
  // Companions count too: 150 products and 1 price table with 3 prices make 154. At 0 the start
  // button is disabled.
  const total = chosen.reduce((sum, kind) => sum + countOf(kind) + countOf(companionOf(kind)), 0);
  return (
    <Stack gap="md">
      <Text fw={600}>Selecione os dados a importar</Text>
      {found.map((kind) => (
        <Group key={kind} gap="xs">
          <Checkbox
            label={backupParts[kind].label}
            checked={chosen.includes(kind)}
            onChange={() => setChosen(toggled(chosen, kind))}
          />
          <Badge color="gray">{formatNumber(countOf(kind), 0)} registros</Badge>
          {countOf(companionOf(kind)) > 0 && (
            <Badge color="gray">
              {formatNumber(countOf(companionOf(kind)), 0)} {kind === 'pedidos' ? 'itens' : 'preços'}
            </Badge>
          )}
        </Group>
      ))}
      <Text>
        Total selecionado: <strong>{formatNumber(total, 0)}</strong> registros
      </Text>
      <Group justify="flex-end" gap="xs">
        <Button variant="default" onClick={onCancel}>
          Cancelar
        </Button>
        <Button disabled={total === 0} onClick={() => onStart(chosen)}>
          Iniciar Importação
        </Button>
      </Group>
    </Stack>
  );
}
