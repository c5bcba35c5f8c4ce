/*
 * Shows how far a running import is, as a bar and as a number, and names the part being written
 * once `part` is no longer null.
 */
import { Group, Loader, Progress, Stack, Text } from '@mantine/core';
import type { BackupPart } from '../rules/backupFile';

export const ImportProgress = ({ percent, part }: { percent: number; part: BackupPart | null }) => (
  <Stack gap="sm" py="md">
    <Group gap="sm">
      <Loader size="sm" />
      <Text fw={600}>Importando dados...</Text>
    </Group>
    {part && <Text c="dimmed">Importando {part}...</Text>}
    <Progress value={percent} aria-label="Importação" />
    <Text ta="right">{percent}%</Text>
  </Stack>
);
