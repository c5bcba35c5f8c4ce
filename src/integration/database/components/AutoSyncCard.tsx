/*
 * Shows the hourly schedule as a switch and, while it is on, the times of the last and next run.
 * The switch displays the stored value and not a local copy, so it follows the config that the
 * hook returns. It is locked while a write is pending.
 */
import { Switch } from '@mantine/core';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { Section } from '@/kit/page/Section';
import { formatDate, formatTime } from '@/shared/dates';
import { useSyncSchedule } from '../../data/syncSchedule';

const momentText = (moment: string | null) => moment && `${formatDate(moment)} às ${formatTime(moment)}`;

export function AutoSyncCard() {
  // A missing row is not treated as empty: isEmpty returns false, so the switch still appears,
  // unchecked, and its first use creates the row.
  const { query, config, isUpdating, setEnabled } = useSyncSchedule();
  return (
    <Section title="Agendamento Automático">
      <QueryState query={query} isEmpty={() => false}>
        {() => (
          <>
            <Switch
              label="Sincronização Automática"
              description="Executa a sincronização de todas as tabelas a cada hora"
              checked={config?.enabled ?? false}
              disabled={isUpdating}
              onChange={({ currentTarget }) => setEnabled(currentTarget.checked)}
            />
            {config?.enabled && (
              <FigureRow
                plain
                figures={[
                  {
                    key: 'last',
                    title: 'Última sincronização',
                    value: momentText(config.last_sync_at) ?? 'Nunca executada',
                  },
                  {
                    key: 'next',
                    title: 'Próxima sincronização',
                    value: momentText(config.next_sync_at) ?? 'Aguardando...',
                  },
                ]}
              />
            )}
          </>
        )}
      </QueryState>
    </Section>
  );
}
