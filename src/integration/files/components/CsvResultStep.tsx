/*
 * Shows a progress bar while `result` is missing, then the number of processed records and the
 * errors. Progress is measured against the lines found valid by the check, not against all lines
 * of the file.
 */
import { Group, Loader, Progress, Stack, Text } from '@mantine/core';
import parts from '@/kit/look/parts.module.css';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import type { CsvImportState } from './useCsvImport';

const MOST_ERRORS = 20;

export function CsvResultStep({ csv: { result, checked, done } }: { csv: CsvImportState }) {
  // Can be 0, so the bar tests for it before dividing: 50 done of 200 gives 25, and a total of 0
  // gives 0 instead of NaN.
  const total = checked?.validCount ?? 0;
  if (!result)
    return (
      <Stack gap="sm" py="md">
        <Group gap="sm">
          <Loader size="sm" />
          <Text fw={600}>Importando dados...</Text>
        </Group>
        <Progress value={total > 0 ? (done / total) * 100 : 0} aria-label="Importação" />
        <p className={parts.quiet}>
          {formatNumber(done)} de {formatNumber(total)}
        </p>
      </Stack>
    );
  const { updated, errors } = result;
  // With 23 errors, 20 are listed and 3 remain for the closing line. With 20 or fewer this is zero
  // or negative, and that line is left out.
  const rest = errors.length - MOST_ERRORS;
  return (
    <Stack gap="sm" py="md" role="status">
      <Text fw={600} c="var(--success)">
        {formatNumber(updated)} registros processados
      </Text>
      {errors.length > 0 && (
        <>
          <Text fw={600} c="var(--danger)">
            {countOf(errors.length, 'erro', 'erros')}
          </Text>
          <Stack gap={4} mah={200} style={{ overflowY: 'auto' }}>
            {errors.slice(0, MOST_ERRORS).map((error) => (
              <Text key={error} size="sm">
                {error}
              </Text>
            ))}
            {rest > 0 && <Text size="sm">... e mais {formatNumber(rest)} erros</Text>}
          </Stack>
        </>
      )}
    </Stack>
  );
}
