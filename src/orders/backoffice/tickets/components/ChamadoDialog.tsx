/*
 * Shows one ticket in a dialog and lets staff change its status or sector, follow its history and
 * write to it. The outer component remembers the last ticket id, and the title and the body both
 * read by that id. The body hands the loaded ticket down with a timeline that loads on its own, so
 * the fields and the message form need not wait for the history. Status, sector and messages are
 * saved through mutations, while the draft, the internal mark and the AI summary live in local
 * state that ends with the ticket's key.
 */
import { Button, Checkbox, Group, SimpleGrid, Textarea } from '@mantine/core';
import { IconSend, IconSparkles } from '@tabler/icons-react';
import { useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { useChamadoAiResume, useChamadoAiSugerirResposta } from '../data/chamadoAi';
import { type Chamado, useChamado, useChamadoDetail } from '../data/chamados';
import { useEnviarMensagemChamado, useUpdateChamado } from '../data/chamadoWrites';
import { chamadoTimeline, type Mensagem, type Movimento } from '../rules/tickets';
import {
  chamadoPrioridadeLabels,
  chamadoSetores,
  chamadoStatusLabels,
  optionsOf,
  prioridadeTones,
  statusTones,
  wordOf,
} from '../rules/vocabulary';
import { ChamadoAprovacoesPanel } from './ChamadoAprovacoesPanel';
import styles from './tickets.module.css';

/**
 * A null id means closed; any string, even an empty one, opens the dialog.
 */
type Props = { id: string | null; onClose: () => void };

/**
 * Used for the deadline pill and for both kinds of history entry, so a change here shows in all of
 * them.
 */
export const formatMoment = (value: string) => `${formatDayMonth(value)} ${formatTime(value)}`;

/** One ticket, and all that is done about it. */
export function ChamadoDialog({ id, onClose }: Props) {
  // Still there while the dialog fades.
  const [shownId, setShownId] = useState(id);
  // Setting state during render makes React render again at once, before anything is painted. The
  // comparison is what stops this from looping. Going from 'a' to null keeps 'a' on show while the
  // dialog closes; opening 'b' next replaces it without a frame of the old ticket.
  if (id && id !== shownId) setShownId(id);
  return (
    <ViewDialog opened={id !== null} onClose={onClose} title={<TicketTitle id={shownId} />}>
      <TicketBody id={shownId} />
    </ViewDialog>
  );
}

/**
 * The waiting text stands for as long as there is no ticket data, so a ticket that is gone keeps
 * it too; the body is what tells the user about that.
 */
function TicketTitle({ id }: { id: string | null }) {
  const ticket = useChamado(id).data;
  return ticket ? `#${ticket.numero_chamado} — ${ticket.titulo}` : 'Carregando...';
}

/**
 * Three reads with separate states. The ticket decides whether anything is drawn, while messages
 * and movements are awaited one inside the other, since the timeline needs both before it can put
 * them together. Keying by the ticket's id remounts everything below when another ticket is shown,
 * so a draft or a summary of one ticket never turns up in the next.
 */
function TicketBody({ id }: { id: string | null }) {
  const { chamado, mensagens, movimentos } = useChamadoDetail(id);
  return (
    <QueryState query={chamado}>
      {(found) =>
        found ? (
          <Ticket
            key={found.id}
            chamado={found}
            timeline={
              <QueryState query={mensagens}>
                {(said) => (
                  <QueryState query={movimentos}>
                    {(done) => <Timeline chamado={found} mensagens={said} movimentos={done} />}
                  </QueryState>
                )}
              </QueryState>
            }
          />
        ) : (
          <p className={parts.quiet}>Este chamado não existe mais.</p>
        )
      }
    </QueryState>
  );
}

/**
 * Holds no copy of the ticket's fields: the selects show what was loaded, so a new status appears
 * once the ticket is read again. One mutation serves both selects, and both are disabled while it
 * runs, so that a second change can't start from here before the first has ended.
 */
function Ticket({ chamado, timeline }: { chamado: Chamado; timeline: React.ReactNode }) {
  const { id, status, setor_destino: setor, prioridade, data_limite, descricao } = chamado;
  const update = useUpdateChamado();
  const userId = useAuth().user?.id;
  // Sends only the changed column, for example { status: value }, and leaves the others as they
  // are stored. The selects call it only for a value that is neither empty nor the present one, so
  // picking the same entry again writes nothing.
  const change = (patch: Partial<Chamado>) => update.mutate({ id, patch });
  return (
    <div className={styles.stack}>
      <div className={styles.pills}>
        <StatusPill
          tone={wordOf(statusTones, status, 'neutral')}
          label={wordOf(chamadoStatusLabels, status)}
        />
        <StatusPill
          tone={wordOf(prioridadeTones, prioridade, 'neutral')}
          label={wordOf(chamadoPrioridadeLabels, prioridade)}
        />
        <StatusPill tone="neutral" label={wordOf(chamadoSetores, setor)} />
        {data_limite && <StatusPill tone="neutral" label={`SLA: ${formatMoment(data_limite)}`} />}
      </div>
      {descricao && <p className={styles.text}>{descricao}</p>}
      <SimpleGrid cols={2} spacing="sm">
        <SelectField
          label="Status"
          value={status}
          onChange={(value) => value && value !== status && change({ status: value })}
          options={optionsOf(chamadoStatusLabels)}
          disabled={update.isPending}
        />
        <SelectField
          label="Encaminhar setor"
          value={setor}
          onChange={(value) => value && value !== setor && change({ setor_destino: value })}
          options={optionsOf(chamadoSetores)}
          disabled={update.isPending}
        />
      </SimpleGrid>
      <ChamadoAprovacoesPanel chamadoId={id} setor={setor} />
      {timeline}
      <Conversation chamadoId={id} isRequester={chamado.usuario_solicitante_id === userId} />
    </div>
  );
}

type TimelineProps = { chamado: Chamado; mensagens: Mensagem[]; movimentos: Movimento[] };

/**
 * Mixes messages and movements into one list of entries, told apart by `kind`. Movements become a
 * single line of text; anything else is drawn as a message, with its own heading for internal
 * notes.
 */
function Timeline({ chamado, mensagens, movimentos }: TimelineProps) {
  const userId = useAuth().user?.id;
  // The last argument is true when the viewer opened the ticket himself, so that the rule can take
  // account of who is reading.
  const entries = chamadoTimeline(mensagens, movimentos, chamado.usuario_solicitante_id === userId);
  // Judged on the combined entries, so a ticket with movements but no messages still shows its
  // list.
  if (entries.length === 0) return <p className={parts.quiet}>Sem mensagens ainda.</p>;
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: scrolls by keyboard
    <ul className={styles.timeline} aria-label="Histórico do chamado" tabIndex={0}>
      {entries.map((entry) =>
        entry.kind === 'movimento' ? (
          <li key={entry.id} className={styles.event}>
            {entry.text} · {formatMoment(entry.created_at)}
          </li>
        ) : (
          <li key={entry.id} className={styles.message} data-internal={entry.isInternal || undefined}>
            <div className={styles.messageHead}>
              <span>{entry.isInternal ? 'Nota interna' : 'Mensagem'}</span>
              <span>{formatMoment(entry.created_at)}</span>
            </div>
            <p className={styles.text}>{entry.mensagem}</p>
          </li>
        ),
      )}
    </ul>
  );
}

/**
 * The AI buttons and the message form share this component because a suggested reply goes straight
 * into the draft. Nothing is sent by the suggestion itself: the user can edit the text and must
 * still submit it.
 */
function Conversation({ chamadoId, isRequester }: { chamadoId: string; isRequester: boolean }) {
  // Written by typing and by the AI suggestion. A suggestion replaces the whole draft, but an
  // empty one is ignored, so it can't wipe what was typed.
  const [mensagem, setMensagem] = useState('');
  const [isInternal, setIsInternal] = useState(false);
  // Empty means no summary panel. An empty answer from a later request therefore hides the earlier
  // summary.
  const [resumo, setResumo] = useState('');
  const send = useEnviarMensagemChamado(chamadoId);
  const summarize = useChamadoAiResume();
  const suggest = useChamadoAiSugerirResposta();
  const ticket = { chamado_id: chamadoId };
  return (
    <>
      <Group gap="xs">
        <Button
          variant="default"
          size="sm"
          leftSection={<IconSparkles size={18} aria-hidden />}
          disabled={summarize.isPending}
          onClick={() => summarize.mutate(ticket, { onSuccess: setResumo })}
        >
          {summarize.isPending ? 'Resumindo...' : 'Resumo executivo (IA)'}
        </Button>
        <Button
          variant="default"
          size="sm"
          leftSection={<IconSparkles size={18} aria-hidden />}
          disabled={suggest.isPending}
          onClick={() => suggest.mutate(ticket, { onSuccess: (text) => text && setMensagem(text) })}
        >
          {suggest.isPending ? 'Gerando...' : 'Sugerir resposta (IA)'}
        </Button>
      </Group>
      {resumo && (
        <div className={styles.summary}>
          <h3 className={styles.subtitle}>Resumo gerado por IA</h3>
          <p className={styles.text}>{resumo}</p>
        </div>
      )}
      <form
        className={styles.stack}
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          const visibilidade = isInternal ? 'interna' : 'publica';
          // Surrounding blanks are cut, as in the test that disables the button for a blank draft.
          // The draft is cleared only on success, so a failed send leaves the text ready for
          // another try. The internal mark is not reset: after one internal note the next message
          // is internal too until the box is cleared.
          send.mutate({ mensagem: mensagem.trim(), visibilidade }, { onSuccess: () => setMensagem('') });
        }}
      >
        <Textarea
          aria-label="Mensagem"
          rows={2}
          autosize
          minRows={2}
          maxRows={8}
          placeholder="Escreva uma mensagem... use @setor para mencionar"
          value={mensagem}
          onChange={(event) => setMensagem(event.currentTarget.value)}
        />
        <div className={styles.bar}>
          <Checkbox
            label="Nota interna (não visível ao solicitante)"
            // He would never see again what he wrote.
            disabled={isRequester}
            checked={isInternal}
            onChange={(event) => setIsInternal(event.currentTarget.checked)}
          />
          <Button
            type="submit"
            leftSection={<IconSend size={18} aria-hidden />}
            loading={send.isPending}
            disabled={mensagem.trim() === ''}
          >
            Enviar
          </Button>
        </div>
      </form>
    </>
  );
}
