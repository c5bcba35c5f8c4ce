/*
 * Shows a company's automatic sync schedules, each with a switch and, while it is on, the times of
 * the last and next run. Flipping a switch saves the new state under the schedule's id. An empty
 * list gets a plain note, with no way to create a schedule from here.
 */
import { Switch, Text } from '@mantine/core';
import { FactList } from '@/kit/lists/FactList';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { formatDate, formatTime } from '@/shared/dates';
import { useSaveWorkspaceSyncSchedule, useWorkspaceSyncSchedule } from '../data/workspaceSync';

/**
 * A null time gives the wording passed in, so the same helper says 'Nunca executada' for the last
 * run and 'Aguardando...' for the next.
 */
const moment = (at: string | null, missing: string) =>
  at ? `${formatDate(at)} às ${formatTime(at)}` : missing;

/**
 * The switches keep no state of their own: they show the row from the query, so their position
 * follows the data and not the click.
 */
export function WorkspaceScheduleCard({ tenantId }: { tenantId: string }) {
  const schedules = useWorkspaceSyncSchedule(tenantId);
  const save = useSaveWorkspaceSyncSchedule(tenantId);
  return (
    <Section title="Agendamento Automático">
      <QueryState query={schedules} loading={<SkeletonRows count={1} />}>
        {(rows) =>
          rows.length === 0 ? (
            <Text c="dimmed">Nenhum agendamento configurado</Text>
          ) : (
            rows.map(({ id, enabled, last_sync_at, next_sync_at }) => (
              <div key={id}>
                <Switch
                  label="Sincronização Automática"
                  description="Executa a sincronização de todas as tabelas a cada hora"
                  checked={enabled}
                  onChange={({ currentTarget: { checked } }) => save.mutate({ id, enabled: checked })}
                />
                {enabled && (
                  <FactList
                    facts={[
                      ['Última sincronização', moment(last_sync_at, 'Nunca executada')],
                      ['Próxima sincronização', moment(next_sync_at, 'Aguardando...')],
                    ]}
                  />
                )}
              </div>
            ))
          )
        }
      </QueryState>
    </Section>
  );
}
