/*
 * Shows the sync queue with counters, a status filter and a table whose rows can be started at
 * once or selected for deletion. useSyncQueue supplies the jobs; the filter narrows them for the
 * table while the counters keep using the full list. Selected ids live in the tab, since the
 * toolbar button, the table and the dialog share them. The button opens the dialog, and a
 * successful deletion closes it and empties the selection.
 */
import { ActionIcon, Badge, Button, Group, Loader, Text } from '@mantine/core';
import {
  IconCircleCheck,
  IconCircleX,
  IconClock,
  IconPlayerPlay,
  IconRefresh,
  IconTrash,
} from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { useDeleteJobs, useProcessJob, useSyncQueue } from '../data/syncQueue';
import {
  type JobStatus,
  jobSourceLabel,
  jobStatuses,
  jobStatusOf,
  type SyncJob,
  secondsBetween,
} from '../rules/syncRun';

/**
 * Keyed by the same statuses as jobStatuses, because StatusBadge looks up both with one key. A
 * status added there needs an icon here too.
 */
const icons = {
  pending: IconClock,
  processing: IconRefresh,
  completed: IconCircleCheck,
  failed: IconCircleX,
};
/**
 * Chips follow the key order of jobStatuses: pending, processing, completed, failed. Object.keys
 * is typed as string[], hence the cast.
 */
const statusOptions = (Object.keys(jobStatuses) as JobStatus[]).map((value) => ({
  value,
  label: jobStatuses[value].label,
}));
/**
 * A job in processing can't be ticked; the other statuses can, completed included.
 */
const canSelect = ({ status }: SyncJob) => status !== 'processing';

/**
 * The column holds free text, so jobStatusOf narrows it first. A value outside the four, say
 * 'paused', is drawn like 'pending' instead of failing on a missing colour or icon. Processing
 * gets a moving loader in place of its icon.
 */
function StatusBadge({ status }: { status: string }) {
  const known = jobStatusOf(status);
  const Icon = icons[known];
  return (
    <Badge
      variant="light"
      color={jobStatuses[known].color}
      leftSection={known === 'processing' ? <Loader size={12} aria-hidden /> : <Icon size={13} aria-hidden />}
    >
      {jobStatuses[known].label}
    </Badge>
  );
}

/** What waits to be synchronised, and what has become of it. */
export function SyncQueueTab() {
  // Both counters come from the fetched list before filtering, so changing the chips doesn't alter
  // them. They cover at most the 50 newest jobs that the query loads.
  const { query, activeJobs, pendingJobs } = useSyncQueue();
  const isPhone = useIsPhone();
  const process = useProcessJob();
  // Completed jobs are hidden until their chip is chosen.
  const [statuses, setStatuses] = useState<JobStatus[]>(['pending', 'processing', 'failed']);
  // Ids are held instead of job objects, so a choice still matches after a refetch has replaced
  // the objects.
  const [selected, setSelected] = useState<string[]>([]);
  const [isDeleting, setIsDeleting] = useState(false);
  return (
    <QueryState query={query}>
      {(jobs) => {
        // No chosen chip means no filter. With one pending and one completed job, the initial
        // chips leave the pending one, and an empty choice shows both. The cast is for the
        // compiler: includes on JobStatus[] would refuse a plain string.
        const shown = jobs.filter(({ status }) =>
          statuses.length === 0 ? true : (statuses as string[]).includes(status),
        );
        // The list can be empty merely because of the chips, so that case has its own message
        // here. The chips stay above it, which lets the user widen the filter again.
        return (
          <>
            <div className={parts.toolbar} data-spread>
              <div className={parts.toolbar}>
                <Badge variant="dot" color="blue" size="lg">
                  Processando: {activeJobs.length}
                </Badge>
                <Badge variant="dot" color="yellow" size="lg">
                  Na fila: {pendingJobs.length}
                </Badge>
              </div>
              {selected.length > 0 && (
                <Button
                  color="red"
                  leftSection={<IconTrash size={16} aria-hidden />}
                  onClick={() => setIsDeleting(true)}
                >
                  Excluir {selected.length}
                </Button>
              )}
            </div>
            <FilterChips
              label="Status"
              multiple
              options={statusOptions}
              value={statuses}
              onChange={setStatuses}
            />
            {shown.length === 0 ? (
              <MessageCard icon={IconClock} title="Nenhum job com os filtros selecionados" />
            ) : (
              <DataTable
                label="Fila de sincronização"
                rows={shown}
                rowKey={({ id }) => id}
                minWidth={900}
                selection={{ selected, onChange: setSelected, canSelect, rowLabel: 'Selecionar job' }}
                columns={[
                  { key: 'fonte', title: 'Fonte', isMain: true, cell: ({ source_name }) => source_name },
                  {
                    key: 'tipo',
                    title: 'Tipo',
                    cell: ({ source_type }) => <Badge variant="default">{jobSourceLabel(source_type)}</Badge>,
                  },
                  {
                    key: 'status',
                    title: 'Status',
                    cell: ({ status }) => <StatusBadge status={status} />,
                  },
                  {
                    key: 'criado',
                    title: 'Criado em',
                    cell: ({ created_at }) => `${formatDayMonth(created_at)} ${formatTime(created_at)}`,
                  },
                  {
                    key: 'duracao',
                    title: 'Duração',
                    // A job from 10:00:00 to 10:00:42 shows "42s". When either time is missing
                    // secondsBetween gives null and the fallback decides: started but unfinished
                    // is in progress, not started is a dash. A result of "0s" stays, since ??
                    // reacts to null and undefined, not to falsy values in general.
                    cell: ({ started_at, finished_at }) =>
                      secondsBetween(started_at, finished_at) ??
                      (started_at && !finished_at ? 'Em andamento...' : '-'),
                  },
                  {
                    key: 'erro',
                    title: 'Erro',
                    onPhone: 'wide',
                    // Off the phone the text is cut to one line of 260 pixels, and the title
                    // attribute holds the rest. On a phone it is shown whole, as there is no
                    // hovering to rely on.
                    cell: ({ error_message }) => (
                      <Text
                        size="sm"
                        {...(!isPhone && { lineClamp: 1, maw: 260 })}
                        title={error_message ?? undefined}
                      >
                        {error_message ?? '-'}
                      </Text>
                    ),
                  },
                  {
                    key: 'acoes',
                    title: 'Ação',
                    onPhone: 'corner',
                    // Only waiting and failed jobs can be started by hand; for other statuses the
                    // cell is false and stays blank. One mutation serves all rows, so its
                    // variables are compared with the row's id to make just the clicked button
                    // spin.
                    cell: ({ id, status }) =>
                      ['pending', 'failed'].includes(status) && (
                        <ActionIcon
                          variant="default"
                          title="Processar agora"
                          aria-label="Processar agora"
                          loading={process.isPending && process.variables === id}
                          onClick={() => process.mutate(id)}
                        >
                          <IconPlayerPlay size={16} aria-hidden />
                        </ActionIcon>
                      ),
                  },
                ]}
              />
            )}
            <DeleteJobs
              ids={selected}
              opened={isDeleting}
              onClose={() => setIsDeleting(false)}
              onDeleted={() => setSelected([])}
            />
          </>
        );
      }}
    </QueryState>
  );
}

/**
 * onClose merely hides the dialog and is also what the cancel button calls. onDeleted reports
 * success and empties the parent's selection, so it must not run on a plain close.
 */
type DeleteProps = { ids: readonly string[]; opened: boolean; onClose: () => void; onDeleted: () => void };

/** Looks like every question, but stays until the jobs are gone: a refusal leaves them chosen. */
function DeleteJobs({ ids, opened, onClose, onDeleted }: DeleteProps) {
  // mutateAsync returns a promise that closeWhenDone can wait for. Closing and clearing sit in its
  // callback and not after the call, because clearing at once would lose the chosen ids if the
  // deletion were refused.
  const remove = useDeleteJobs();
  const confirm = () =>
    closeWhenDone(remove.mutateAsync(ids), () => {
      onClose();
      onDeleted();
    });
  // Initial focus goes to the cancel button, so pressing Enter right after opening doesn't delete.
  // While the request runs, one button is disabled and the other loading, which prevents a second
  // request from a repeated click.
  return (
    <PlainDialog
      opened={opened}
      onClose={onClose}
      title={`Excluir ${ids.length} job(s)?`}
      size="sm"
      withCloseButton={false}
    >
      <Text mb="md">Esta ação não pode ser desfeita. Os jobs selecionados serão removidos da fila.</Text>
      <Group grow preventGrowOverflow={false} gap="xs">
        <Button variant="default" disabled={remove.isPending} onClick={onClose} data-autofocus>
          Cancelar
        </Button>
        <Button color="red" loading={remove.isPending} onClick={confirm}>
          Excluir
        </Button>
      </Group>
    </PlainDialog>
  );
}
