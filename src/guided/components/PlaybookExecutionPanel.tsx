/*
 * Takes a salesperson through a playbook and records the talk as a run: beginning it, ticking
 * objections, logging interactions and closing it as won or lost. Playbook and run are separate
 * queries, and the state of the run decides which controls are offered. One start mutation is
 * shared by the button, the steps and the objections, so a start under way is known to all three.
 * The form for interactions and the closing buttons appear only while the run is active.
 */
import { Accordion, Button, Checkbox, Textarea, TextInput } from '@mantine/core';
import { IconCheck, IconMoodSad, IconPlayerPlay } from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import { useKeptText } from '@/access/components/useKeptText';
import type { GuidedSale } from '@/calls/guidedSale';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { FilterChips } from '@/kit/fields/FilterChips';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { type PlaybookDetail, usePlaybookDetail } from '../data/playbooks';
import {
  subjectOf,
  useCreateLeadExecucaoInteracao,
  useRun,
  useRunObjections,
  useStartLeadExecucao,
  useTickObjection,
  useUpdateLeadExecucao,
} from '../data/runs';
import { inOrder, isActive, type Run } from '../rules/playbook';
import { CustomerIntelligencePanel } from './CustomerIntelligencePanel';
import styles from './PlaybookExecutionPanel.module.css';
import { RunSteps } from './RunSteps';

type Props = GuidedSale & {
  /** With what is worth knowing about the customer, where the screen around doesn't show it. */
  showCustomerContext?: boolean;
};

/** Leads a salesperson through a playbook and keeps what came of it. */
export function PlaybookExecutionPanel({ showCustomerContext, ...sale }: Props) {
  const playbook = usePlaybookDetail(sale.playbookId);
  return (
    <QueryState query={playbook}>
      {(found) =>
        // Deleted meanwhile: there is nothing to be led through.
        found && (
          <div className={styles.panel}>
            {/* Another talk begins with empty fields. */}
            <PlaybookRun key={subjectOf(sale)} playbook={found} sale={sale}>
              {showCustomerContext && sale.clienteId && (
                <CustomerIntelligencePanel clienteId={sale.clienteId} />
              )}
            </PlaybookRun>
          </div>
        )
      }
    </QueryState>
  );
}

type RunProps = { playbook: PlaybookDetail; sale: GuidedSale; children: React.ReactNode };

function PlaybookRun({ playbook, sale, children }: RunProps) {
  const query = useRun(sale);
  const start = useStartLeadExecucao();
  // Without a subject nothing can be recorded: a hint takes the place of the start button and the
  // objections can't be ticked, but steps, scripts and objections can still be read.
  const hasSubject = subjectOf(sale) !== null;
  // Undefined means not known yet, null means known to be missing. The two must stay apart,
  // because only null lets a run begin.
  const run = query.data;
  // Nobody begins a second run because the first one could not be seen yet.
  const begin = hasSubject && run === null && !start.isPending ? () => start.mutate(sale) : undefined;
  // The run's etapa_atual counts from 1 along this sorted list, so at 3 the step at hand is
  // steps[2]. RunSteps gets the same list; a different order in one place would file interactions
  // under another step than the one shown.
  const steps = inOrder(playbook.etapas);
  return (
    <>
      <header className={styles.head}>
        <strong>Playbook: {playbook.nome}</strong>
        {run?.status === 'concluido' && <StatusPill size="sm" tone="success" label="Concluído" />}
        {run?.status === 'perdido' && <StatusPill size="sm" tone="danger" label="Perdido" />}
      </header>
      {playbook.objetivo && <p className={parts.quiet}>{playbook.objetivo}</p>}
      {children}
      {hasSubject ? (
        <QueryState query={query} loading={<StartButton isBusy />}>
          {() => !run && <StartButton isBusy={start.isPending} onStart={begin} />}
        </QueryState>
      ) : (
        <p className={parts.quiet}>Ligue um cliente para registrar esta conversa.</p>
      )}
      {steps.length > 0 && <RunSteps steps={steps} run={run} onStart={begin} />}
      <Scripts scripts={playbook.scripts} />
      <Objections
        objections={playbook.objecoes}
        run={run}
        getRun={hasSubject && run !== undefined ? async () => run ?? (await start.mutateAsync(sale)) : null}
      />
      {isActive(run) && (
        <>
          <InteractionForm runId={run.id} stepId={steps[run.etapa_atual - 1]?.id} />
          <Closing runId={run.id} />
        </>
      )}
    </>
  );
}

/**
 * Also stands in while the run is being looked up, busy and without a handler, so the button holds
 * its place and can't be used too early.
 */
const StartButton = ({ isBusy, onStart }: { isBusy: boolean; onStart?: () => void }) => (
  <Button leftSection={<IconPlayerPlay size={18} aria-hidden />} loading={isBusy} onClick={onStart}>
    Iniciar Playbook
  </Button>
);

/**
 * A kind without an entry here is shown by its stored word.
 */
const scriptLabels: Record<string, string> = {
  abertura: '🎯 Abertura',
  diagnostico: '🔍 Diagnóstico',
  fechamento: '🤝 Fechamento',
};

const Scripts = ({ scripts }: { scripts: PlaybookDetail['scripts'] }) =>
  scripts.length > 0 && (
    <Accordion variant="contained">
      <Accordion.Item value="scripts">
        <Accordion.Control>Scripts de Abordagem ({scripts.length})</Accordion.Control>
        <Accordion.Panel>
          <ul className={styles.texts}>
            {scripts.map(({ id, tipo_script, texto_base }) => (
              <li key={id}>
                <strong>{scriptLabels[tipo_script] ?? tipo_script}</strong>
                <p className={styles.typed}>{texto_base}</p>
              </li>
            ))}
          </ul>
        </Accordion.Panel>
      </Accordion.Item>
    </Accordion>
  );

type ObjectionsProps = {
  objections: PlaybookDetail['objecoes'];
  run: Run | null | undefined;
  /** Answers the run, begun now where there was none; null while nobody knows whether there is one. */
  getRun: (() => Promise<Run>) | null;
};

/**
 * Keeps no copy of the ticks: what is checked comes from the list of raised objections alone.
 * Ticking before there is a run begins one through getRun, so a salesperson can start from here as
 * well.
 */
function Objections({ objections, run, getRun }: ObjectionsProps) {
  const raised = useRunObjections(run?.id);
  const tick = useTickObjection();
  // Covers the start of the run as well as the tick. The mutation's own pending state would begin
  // only after getRun has answered, and a second tap in between could begin another run.
  const [isTicking, setIsTicking] = useState(false);
  if (objections.length === 0) return null;
  const count = raised.data?.length ?? 0;
  // Ticking needs a known state of the run, no other tick under way and, where a run exists, its
  // loaded list, since the new value is the opposite of what that list says. Without a run there
  // is no list to wait for.
  const canTick = getRun && !isTicking && (!run || raised.data !== undefined);

  // Here isRaised is the state wanted, not the present one. The run is awaited first because the
  // tick is stored against it; if beginning it fails, no tick is sent.
  async function change(objectionId: string, isRaised: boolean) {
    if (!getRun) return;
    setIsTicking(true);
    try {
      await tick.mutateAsync({ run: await getRun(), objectionId, isRaised });
    } catch {
      // The writes have told it.
    } finally {
      // Runs after a failure too, or the boxes would stay locked until the panel is mounted anew.
      setIsTicking(false);
    }
  }

  return (
    <Accordion variant="contained">
      <Accordion.Item value="objections">
        <Accordion.Control>
          <span className={parts.toolbar}>
            Objeções Esperadas ({objections.length})
            {count > 0 && (
              <StatusPill size="sm" tone="warning" label={`${count} mencionada${count > 1 ? 's' : ''}`} />
            )}
          </span>
        </Accordion.Control>
        <Accordion.Panel>
          {run && raised.data === undefined && <QueryState query={raised}>{() => null}</QueryState>}
          <ul className={styles.texts}>
            {objections.map(({ id, objecao, resposta_sugerida }) => {
              // Unticked while the list still loads, but then the box is disabled as well, so
              // nobody acts on a guess.
              const isRaised = raised.data?.includes(id) ?? false;
              return (
                <li key={id} data-raised={isRaised || undefined}>
                  <Checkbox
                    checked={isRaised}
                    disabled={!canTick}
                    onChange={() => change(id, !isRaised)}
                    label={<strong>❝ {objecao}</strong>}
                  />
                  <p className={styles.typed}>→ {resposta_sugerida}</p>
                </li>
              );
            })}
          </ul>
        </Accordion.Panel>
      </Accordion.Item>
    </Accordion>
  );
}

/**
 * The values are what is stored as canal; the labels are only shown.
 */
const channels = [
  { value: 'telefone', label: '📞 Telefone' },
  { value: 'whatsapp', label: '💬 WhatsApp' },
  { value: 'visita', label: '🚗 Visita' },
  { value: 'email', label: '📧 E-mail' },
];

/**
 * Logs what the customer answered, under the step at hand. The step is undefined where the run's
 * position has no step in the playbook, and the interaction is then stored without one. The chosen
 * channel stays as it is after sending.
 */
function InteractionForm({ runId, stepId }: { runId: string; stepId: string | undefined }) {
  const [channel, setChannel] = useState('telefone');
  // The run's id is part of both keys, so the texts of two runs don't mix, and the different first
  // words keep the two fields apart.
  const answer = useKeptText(`retorno ${runId}`);
  const next = useKeptText(`próximo passo ${runId}`);
  const create = useCreateLeadExecucaoInteracao();

  function submit(event: FormEvent) {
    event.preventDefault();
    // A form around this one, such as a dialog's, is not meant.
    event.stopPropagation();
    // Spaces alone don't count as an answer; an accepted text is sent as typed, untrimmed.
    if (!answer.text.trim()) return;
    // The step and the next step are left out altogether when empty, so no blank value is sent for
    // them.
    const interaction = {
      execucao_id: runId,
      canal: channel,
      retorno_cliente: answer.text,
      ...(stepId && { etapa_id: stepId }),
      ...(next.text && { proximo_passo: next.text }),
    };
    // The marks are set in the callback and not right after sending. Each gets the very text that
    // went out in this submit, not whatever stands in the field later.
    void closeWhenDone(create.mutateAsync(interaction), () => {
      answer.markSent(answer.text);
      next.markSent(next.text);
    });
  }

  return (
    <form className={styles.block} onSubmit={submit}>
      <h3>Registrar interação</h3>
      <FilterChips label="Canal" options={channels} value={channel} onChange={setChannel} />
      <Textarea
        aria-label="Retorno do cliente"
        placeholder="Retorno do cliente..."
        autosize
        minRows={2}
        value={answer.text}
        onChange={({ currentTarget }) => answer.change(currentTarget.value)}
      />
      <TextInput
        aria-label="Próximo passo"
        placeholder="Próximo passo definido (opcional)"
        value={next.text}
        onChange={({ currentTarget }) => next.change(currentTarget.value)}
      />
      <Button type="submit" variant="default" disabled={!answer.text.trim()} loading={create.isPending}>
        Registrar
      </Button>
    </form>
  );
}

/**
 * Both ways of closing go through one mutation, so while either is being written neither button
 * can be pressed.
 */
function Closing({ runId }: { runId: string }) {
  const [isLosing, setIsLosing] = useState(false);
  const update = useUpdateLeadExecucao();
  // Writes the same word as status and as resultado, with the time taken from the device's clock.
  // The reason is added only for a loss. The promise is handed back because the callers differ:
  // the success button drops a failure, while the loss dialog waits for the outcome.
  const close = (status: 'concluido' | 'perdido', motivo_perda?: string) =>
    update.mutateAsync({
      id: runId,
      status,
      resultado: status,
      completed_at: new Date().toISOString(),
      ...(motivo_perda && { motivo_perda }),
    });
  return (
    <div className={styles.closing}>
      <Button
        variant="default"
        leftSection={<IconMoodSad size={18} aria-hidden />}
        disabled={update.isPending}
        onClick={() => setIsLosing(true)}
      >
        Registrar Perda
      </Button>
      <Button
        color="green"
        leftSection={<IconCheck size={18} aria-hidden />}
        loading={update.isPending}
        onClick={() => void close('concluido').catch(() => {})}
      >
        Concluir com Sucesso
      </Button>
      <LossDialog
        open={isLosing}
        onClose={() => setIsLosing(false)}
        onLose={(why) => close('perdido', why)}
      />
    </div>
  );
}

type LossProps = { open: boolean; onClose: () => void; onLose: (reason: string) => Promise<unknown> };

function LossDialog({ open, onClose, onLose }: LossProps) {
  const [reason, setReason] = useState('');
  // The dialog stays mounted between openings, so without this the reason typed last time would
  // still be there.
  useOnOpen(open, () => setReason(''));
  return (
    <FormDialog
      opened={open}
      onClose={onClose}
      title="Registrar Perda"
      submitLabel="Registrar Perda"
      submitDisabled={!reason.trim()}
      onSubmit={async () => {
        // The order matters: if the write fails, the line below is never reached, and the dialog
        // stays open with the reason still in it.
        await onLose(reason.trim());
        onClose();
      }}
      size="sm"
      danger
    >
      <TextInput
        label="Motivo da perda:"
        value={reason}
        onChange={({ currentTarget }) => setReason(currentTarget.value)}
      />
    </FormDialog>
  );
}
