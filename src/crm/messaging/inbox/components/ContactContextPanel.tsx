/*
 * The side panel about the person in a conversation: contact facts, their company, its open leads
 * and the notes. Two ids drive it: the contact id loads the person and, through the account's
 * client, the leads, while the conversation id loads the notes. Leads can open a lead's detail or
 * start the guided sale suggested for them. Notes keeps the text being written under the
 * conversation's name.
 */
import { ActionIcon, Anchor, Button, TextInput } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { type FormEvent, Suspense, use, useState } from 'react';
import { useKeptText } from '@/access/components/useKeptText';
import { LeadDetail } from '@/calls/leadDetail';
import { GuidedSaleDialog } from '@/guided/components/GuidedSaleDialog';
import { usePlaybooks } from '@/guided/data/playbooks';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadReads } from '@/kit/lists/UnreadReads';
import parts from '@/kit/look/parts.module.css';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatAge } from '@/shared/dates';
import { joinFilled } from '@/shared/text';
import { nameOfAccount } from '../../../core/accounts/rules/names';
import { MailText } from '../../../core/components/MailText';
import { PhoneLink } from '../../../core/components/PhoneLink';
import { WebLink } from '../../../core/components/WebLink';
import { realPhone, webAddress } from '../../../core/rules/fields';
import { useAddNote, useConversationNotes, useInboxContact, useOpenLeads } from '../data/contactContext';
import { suggestedSale } from '../rules/suggestedSale';
import styles from './Inbox.module.css';

/**
 * Only these two statuses have a colour of their own; the others fall back to neutral in the list.
 */
const leadTones: Record<string, string> = { NOVO: 'info', EM_CONTATO: 'warning' };

type Props = { contactId: string; conversationId: string };

/** Who is writing, and what the company knows of him. */
export function ContactContextPanel({ contactId, conversationId }: Props) {
  // Only the part inside this query's QueryState waits for the contact. The notes sit outside it
  // and don't depend on the person having loaded.
  const contact = useInboxContact(contactId);
  // Phone and profile become links only when realPhone and webAddress accept them. Missing company
  // facts are filtered out before drawing, as each fact's text is also its key. Leads appear only
  // for an account tied to a client, since they are looked up by that client's id. Notes is keyed
  // by the conversation, so it mounts anew for another one.
  return (
    <aside className={styles.context} aria-label="Detalhes do contato">
      <UnreadReads />
      <QueryState query={contact}>
        {({ name, cargo, phone, email, linkedin, account }) => (
          <>
            <div>
              <h2>Detalhes do contato</h2>
              <div className={parts.line}>
                <PersonAvatar name={name ?? ''} size={48} />
                <div>
                  <strong>{name || 'Sem nome'}</strong>
                  {cargo && <div className={parts.quiet}>{cargo}</div>}
                </div>
              </div>
            </div>
            <FactList
              facts={[
                ['Telefone', realPhone(phone) && <PhoneLink phone={phone} />],
                [
                  'E-mail',
                  email && (
                    <Anchor inherit href={`mailto:${email}`}>
                      <MailText email={email} />
                    </Anchor>
                  ),
                ],
                ['Perfil', webAddress(linkedin) && <WebLink address={linkedin} label="LinkedIn" />],
              ]}
            />
            {account && (
              <div>
                <h3>Empresa</h3>
                <strong>{nameOfAccount(account)}</strong>
                {[
                  account.cnpj,
                  account.setor,
                  account.cidade && joinFilled([account.cidade, account.uf], '/'),
                ]
                  .filter(Boolean)
                  .map((fact) => (
                    <div key={fact} className={parts.quiet}>
                      {fact}
                    </div>
                  ))}
              </div>
            )}
            {account?.cliente_id && <Leads clienteId={account.cliente_id} />}
          </>
        )}
      </QueryState>
      <Notes key={conversationId} conversationId={conversationId} />
    </aside>
  );
}

/**
 * Lists the open leads of a client and, when one of them fits a playbook, offers the guided sale
 * for it.
 */
function Leads({ clienteId }: { clienteId: string }) {
  const leads = useOpenLeads(clienteId);
  const playbooks = usePlaybooks();
  const [isSelling, setIsSelling] = useState(false);
  // The id of the lead whose detail is open, or null when none is.
  const [openLead, setOpenLead] = useState<string | null>(null);
  // The detail component is supplied from elsewhere and may be absent, which is why it is tested
  // before drawing; a click on a lead then shows nothing. The Suspense around it keeps the list in
  // place while the detail loads.
  const Detail = use(LeadDetail);
  // Until both lists have loaded, the missing one counts as empty, so the suggestion may turn up
  // after the leads do.
  const sale = suggestedSale(leads.data ?? [], playbooks.data ?? []);
  // The detail is keyed by the lead, so choosing another one starts it afresh. With no leads the
  // whole block is left out, heading included. The guided sale receives the id of the suggested
  // lead, not of the one last opened, together with the client's id.
  return (
    <>
      {openLead && Detail && (
        <Suspense>
          <Detail key={openLead} leadId={openLead} onClose={() => setOpenLead(null)} />
        </Suspense>
      )}
      <QueryState query={leads}>
        {(list) =>
          list.length > 0 && (
            <>
              <div>
                <h3>Leads ({list.length})</h3>
                <ul>
                  {list.map(({ id, status, score, motivo }) => (
                    <li key={id}>
                      <button type="button" className={styles.lead} onClick={() => setOpenLead(id)}>
                        <span className={parts.line}>
                          <StatusPill size="sm" tone={leadTones[status] ?? 'neutral'} label={status} />
                          <strong>{score}</strong>
                        </span>
                        {motivo}
                      </button>
                    </li>
                  ))}
                </ul>
              </div>
              {sale && (
                <div>
                  <h3>Venda Guiada</h3>
                  <Button variant="default" fullWidth onClick={() => setIsSelling(true)}>
                    {sale.playbook.nome}
                  </Button>
                  <GuidedSaleDialog
                    open={isSelling}
                    onOpenChange={setIsSelling}
                    playbook={sale.playbook}
                    sale={{ leadId: sale.lead.id, clienteId }}
                  />
                </div>
              )}
            </>
          )
        }
      </QueryState>
    </>
  );
}

/**
 * Shows the notes of one conversation and the field for adding another.
 */
function Notes({ conversationId }: { conversationId: string }) {
  const notes = useConversationNotes(conversationId);
  const add = useAddNote();
  // The kept text is named after the conversation, so a half-written note for one never appears in
  // another.
  const note = useKeptText(`nota ${conversationId}`);

  function submit(event: FormEvent) {
    event.preventDefault();
    // Spaces around the note are dropped, and a note of nothing else is not sent.
    const content = note.text.trim();
    if (!content) return;
    // There is no dialog here: marking the text as sent takes the place of the closing function.
    // markSent gets the text as it stood at submit, with its spaces, since this function still
    // holds the values of that render; the saved note gets the trimmed one.
    void closeWhenDone(add.mutateAsync({ conversationId, content }), () => note.markSent(note.text));
  }

  // The button is off for a blank note and shows the write in progress. An empty list is handled
  // inside QueryState's child, so that a plain line of text stands under the field.
  return (
    <div>
      <h3>Notas</h3>
      <form className={styles.write} onSubmit={submit}>
        <TextInput
          aria-label="Nota"
          placeholder="Adicionar nota..."
          value={note.text}
          onChange={({ currentTarget }) => note.change(currentTarget.value)}
        />
        <ActionIcon
          type="submit"
          size={44}
          aria-label="Adicionar nota"
          disabled={!note.text.trim()}
          loading={add.isPending}
        >
          <IconPlus size={20} aria-hidden />
        </ActionIcon>
      </form>
      <QueryState query={notes}>
        {(list) =>
          list.length === 0 ? (
            <p className={parts.quiet}>Nenhuma nota</p>
          ) : (
            <ul>
              {list.map(({ id, content, created_at }) => (
                <li key={id}>
                  {content}
                  <div className={parts.quiet}>{formatAge(created_at)}</div>
                </li>
              ))}
            </ul>
          )
        }
      </QueryState>
    </div>
  );
}
