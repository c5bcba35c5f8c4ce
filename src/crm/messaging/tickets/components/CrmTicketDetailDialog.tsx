/*
 * Shows one ticket in a dialog, with its status to change, its facts and its comments. The row
 * handed over by the caller is drawn at once, and Details replaces it with a fresh reading when
 * that arrives. Comments are read on their own by ticket id, and below them a new one is written.
 * A status change and a new comment are each written by their own hook; there is no common save.
 */
import { Button, Checkbox, Textarea } from '@mantine/core';
import { useState } from 'react';
import { useKeptText } from '@/access/components/useKeptText';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDateTime, formatDayMonth, formatTime } from '@/shared/dates';
import { nameOfAccount } from '../../../core/accounts/rules/names';
import {
  type Ticket,
  useAddCrmTicketComment,
  useCrmTicket,
  useCrmTicketComments,
  useSetTicketStatus,
} from '../data/tickets';
import { pillOf, ticketPriorities, ticketStatuses } from '../rules/tickets';
import styles from './TicketDetail.module.css';

export function CrmTicketDetailDialog({
  open,
  onOpenChange,
  ticket,
}: DialogState & { ticket: Ticket | null }) {
  // The key makes each ticket start with fresh state, so a status change under way or the internal
  // tick does not show on another ticket. The title comes from the row handed over, not from the
  // later reading.
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title={ticket?.titulo} size="lg">
      {ticket && <Details key={ticket.id} given={ticket} />}
    </ViewDialog>
  );
}

function Details({ given }: { given: Ticket }) {
  // Until there is a reading the row handed over stands in, so what follows needs no loading
  // state.
  const ticket = useCrmTicket(given.id).data ?? given;
  // While a change is on its way the field shows the chosen status: from 'aberto' to 'resolvido'
  // it reads 'resolvido' at once. Should the write fail, it returns to ticket.status. A cleared
  // selection writes nothing.
  const setStatus = useSetTicketStatus();
  const { id, account, contact, descricao, first_response_at } = ticket;
  return (
    <>
      <SelectField
        label="Status"
        options={ticketStatuses}
        value={setStatus.isPending ? setStatus.variables.status : ticket.status}
        onChange={(status) => status && setStatus.mutate({ id, status })}
      />
      <div className={styles.part}>
        <FactList
          facts={[
            ['Prioridade', <StatusPill key="p" size="sm" {...pillOf(ticketPriorities, ticket.prioridade)} />],
            ['Criado em', formatDateTime(ticket.created_at)],
            [
              '1ª Resposta',
              first_response_at
                ? `${formatDayMonth(first_response_at)} ${formatTime(first_response_at)}`
                : 'Aguardando',
            ],
            ['Conta', account && nameOfAccount(account)],
            ['Contato', contact && (contact.name || contact.phone)],
          ]}
        />
      </div>
      {descricao && (
        <div className={styles.part}>
          <h3>Descrição</h3>
          <p className={styles.text}>{descricao}</p>
        </div>
      )}
      <Comments ticketId={id} />
    </>
  );
}

function Comments({ ticketId }: { ticketId: string }) {
  const comments = useCrmTicketComments(ticketId);
  const add = useAddCrmTicketComment();
  // Kept under a name with the ticket's id, so each ticket has its own draft.
  const comment = useKeptText(`ticket ${ticketId}`);
  // The click sends this text and gives the same text to markSent, so the hook learns exactly what
  // went out, even if more has been typed since. Blanks alone disable the button, but the text is
  // sent untrimmed.
  const content = comment.text;
  // Starts unticked, so a comment is not internal unless marked.
  const [isInternal, setIsInternal] = useState(false);
  return (
    <div className={styles.part}>
      <h3>Comentários{comments.data && ` (${comments.data.length})`}</h3>
      <QueryState query={comments}>
        {(list) =>
          list.length === 0 ? (
            <p className={parts.quiet}>Nenhum comentário ainda</p>
          ) : (
            // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
            <ul className={styles.comments} tabIndex={0} aria-label="Comentários">
              {list.map((one) => (
                <li key={one.id} data-internal={one.is_internal || undefined}>
                  <span className={parts.line}>
                    <small>{formatDateTime(one.created_at)}</small>
                    {one.is_internal && <StatusPill size="sm" tone="warning" label="Interno" />}
                  </span>
                  <p className={styles.text}>{one.content}</p>
                </li>
              ))}
            </ul>
          )
        }
      </QueryState>
      <Textarea
        mt="sm"
        aria-label="Comentário"
        placeholder="Adicionar comentário..."
        autosize
        minRows={2}
        value={content}
        onChange={({ currentTarget }) => comment.change(currentTarget.value)}
      />
      <div className={parts.toolbar} data-spread style={{ marginTop: 10 }}>
        <Checkbox
          label="Comentário interno (não visível para cliente)"
          checked={isInternal}
          onChange={({ currentTarget }) => setIsInternal(currentTarget.checked)}
        />
        <Button
          disabled={!content.trim()}
          loading={add.isPending}
          onClick={() =>
            closeWhenDone(add.mutateAsync({ ticketId, content, isInternal }), () => comment.markSent(content))
          }
        >
          Enviar
        </Button>
      </div>
    </div>
  );
}
