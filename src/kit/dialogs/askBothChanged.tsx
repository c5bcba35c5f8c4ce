import { Stack, Text } from '@mantine/core';
import type { BothChanged } from '@/shared/bothChanged';
import { FactList } from '../lists/FactList';
import { confirmAction } from './confirmAction';

/** While one edited a record, another has saved the same fields of it: whose version stays? */
export const askBothChanged = (changes: readonly BothChanged[]) =>
  confirmAction({
    title: 'Um colega alterou o mesmo campo',
    message: (
      <Stack gap="sm">
        {changes.map(({ label, mine, theirs }) => (
          <div key={label}>
            <Text fw={600}>{label}</Text>
            <FactList
              facts={[
                ['Do colega', theirs],
                ['Sua', mine],
              ]}
            />
          </div>
        ))}
      </Stack>
    ),
    confirmLabel: 'Manter a minha',
    cancelLabel: 'Usar a do colega',
    mustAnswer: true,
  });
