/*
 * Sums up a finished import from its tallies: one icon for the whole run, then a line for the
 * parts that had entries, with the refusals listed below it. It keeps no state; closing is left to
 * the parent.
 */
import { Badge, Button, Group, Stack, Text } from '@mantine/core';
import { IconAlertTriangle, IconCircleCheck } from '@tabler/icons-react';
import { VirtualList } from '@/kit/lists/VirtualList';
import type { ImportTallies } from '../data/importBackup';
import { allBackupParts, backupParts } from '../rules/backupFile';

/**
 * Pixels for one error line, used both as the list's estimate and for its height: 3 errors take
 * 72, while 7 would take 168 and are held at 160, where the list scrolls.
 */
const LINE_HEIGHT = 24;

/** How many of each kind arrived, and by name what was refused. */
export function ImportResult({ tallies, onClose }: { tallies: ImportTallies; onClose: () => void }) {
  // One error in one part is enough for the warning icon.
  const hasErrors = Object.values(tallies).some(({ errors }) => errors.length > 0);
  return (
    <Stack gap="md">
      <Group gap="sm">
        {hasErrors ? (
          <IconAlertTriangle color="var(--warning)" aria-hidden />
        ) : (
          <IconCircleCheck color="var(--success)" aria-hidden />
        )}
        <Text fw={600}>Importação Concluída</Text>
      </Group>
      {allBackupParts
        .filter((part) => tallies[part].total > 0)
        .map((part) => {
          // The numbers need not add up: a lost batch is a single error, so 250 entries may show
          // 150/250 with just one line below.
          const { imported, total, errors } = tallies[part];
          return (
            <div key={part}>
              <Group justify="space-between">
                {backupParts[part].label}
                <Badge color={errors.length > 0 ? 'red' : 'green'}>
                  {imported}/{total}
                </Badge>
              </Group>
              {errors.length > 0 && (
                <VirtualList
                  items={errors}
                  height={Math.min(160, errors.length * LINE_HEIGHT)}
                  estimatedHeight={LINE_HEIGHT}
                  gap={0}
                  label={`Erros em ${backupParts[part].label}`}
                  renderItem={(error) => (
                    <Text size="sm" c="var(--danger)">
                      {error}
                    </Text>
                  )}
                />
              )}
            </div>
          );
        })}
      <Group justify="flex-end">
        <Button onClick={onClose}>Fechar</Button>
      </Group>
    </Stack>
  );
}
