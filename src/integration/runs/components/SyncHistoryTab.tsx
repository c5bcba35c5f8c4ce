/*
 * Shows the recent sync runs under a toolbar for clearing and reloading them, and lets a running
 * one be cancelled. The log query feeds the button states and, through QueryState, the table,
 * which receives its action column from here as a callback. A cancel click passes through a
 * confirmation before the mutation gets the run. Nothing is copied into local state, so what is
 * drawn follows the query and the two mutations.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconCircleX, IconHistory, IconRefresh, IconTrash } from '@tabler/icons-react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useCancelRun, useClearLogs, useSyncLogs } from '../data/syncLogs';
import type { SyncRun } from '../rules/syncRun';
import { SyncRunsTable } from './SyncRunsTable';

/** Every run of every source, with what it brought and where it failed. */
export function SyncHistoryTab() {
  const query = useSyncLogs();
  const clear = useClearLogs();
  const cancel = useCancelRun();

  // The question names the source because cancelRun also fails that source's pending and
  // processing queue jobs, not just this log.
  async function ask(run: SyncRun) {
    const isSure = await confirmAction({
      title: 'Cancelar processo de sincronização?',
      message: (
        <>
          Isso marcará o log <b>{run.source_name}</b> como erro e cancelará todos os jobs pendentes ou em
          processamento dessa fonte na fila. Esta ação não pode ser desfeita.
        </>
      ),
      confirmLabel: 'Sim, cancelar',
      cancelLabel: 'Voltar',
      danger: true,
    });
    // The whole run goes along: cancelRun needs its id for the log and its source fields to find
    // the queue jobs.
    if (isSure) cancel.mutate(run);
  }

  // Clearing is disabled while data is undefined as well as for an empty list. For a run that
  // isn't running, actionOf returns false, which React draws as nothing. The cancel mutation is
  // shared by the rows, so its pending flag puts every cancel button into loading at once.
  return (
    <>
      <div className={parts.toolbar} data-spread>
        <p className={parts.quiet}>Histórico das últimas sincronizações de todas as fontes</p>
        <div className={parts.toolbar}>
          <Button
            variant="default"
            leftSection={<IconTrash size={16} aria-hidden />}
            disabled={!query.data?.length}
            loading={clear.isPending}
            onClick={() => clear.mutate()}
          >
            Limpar Logs
          </Button>
          <Button
            variant="default"
            leftSection={<IconRefresh size={16} aria-hidden />}
            loading={query.isLoading}
            onClick={() => void query.refetch()}
          >
            Atualizar
          </Button>
        </div>
      </div>
      <QueryState
        query={query}
        empty={{ icon: IconHistory, title: 'Nenhum log de sincronização encontrado' }}
      >
        {(runs) => (
          <SyncRunsTable
            runs={runs}
            actionOf={(run) =>
              run.status === 'running' && (
                <ActionIcon
                  variant="default"
                  title="Cancelar processo"
                  aria-label="Cancelar processo"
                  loading={cancel.isPending}
                  onClick={() => void ask(run)}
                >
                  <IconCircleX size={16} aria-hidden />
                </ActionIcon>
              )
            }
          />
        )}
      </QueryState>
    </>
  );
}
