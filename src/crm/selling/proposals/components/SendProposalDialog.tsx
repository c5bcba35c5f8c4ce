/*
 * Lets the user pick WhatsApp or e-mail, edit the message and send the proposal to its contact.
 * The way chosen decides the target, and submitting stays disabled while there is none. Without a
 * contact, a card takes the place of the fields.
 */
import { Textarea } from '@mantine/core';
import { IconAddressBookOff } from '@tabler/icons-react';
import { useState } from 'react';
import { realPhone } from '@/crm/core/rules/fields';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { MessageCard } from '@/kit/lists/MessageCard';
import parts from '@/kit/look/parts.module.css';
import { formatStoredPhone } from '@/shared/documents';
import type { Proposal } from '../data/proposals';
import { useSendProposal } from '../data/sendProposal';

type Props = { proposal: Proposal; onClose: () => void };

/**
 * The const assertion keeps the values as literals, so they fit the two ways that the state below
 * accepts.
 */
const ways = [
  { value: 'whatsapp', label: 'WhatsApp' },
  { value: 'email', label: 'E-mail' },
] as const;

/** How the document reaches the contact. */
export function SendProposalDialog({ proposal, onClose }: Props) {
  const { contact } = proposal;
  const phone = realPhone(contact?.phone);
  const email = contact?.email;
  // WhatsApp comes first whenever there is a phone. E-mail is preselected only for a contact with
  // an e-mail and no phone; with neither, WhatsApp stays chosen and the missing phone is named.
  const [via, setVia] = useState<'whatsapp' | 'email'>(phone || !email ? 'whatsapp' : 'email');
  const [text, setText] = useState('Olá! Segue a nossa proposta. Qualquer dúvida, estou à disposição.');
  const send = useSendProposal();
  // Also falsy when there is no contact at all, so the same check disables submitting beneath the
  // card.
  const target = via === 'whatsapp' ? phone && formatStoredPhone(phone) : email;
  return (
    <FormDialog
      opened
      onClose={onClose}
      title="Enviar Proposta"
      submitLabel="Enviar"
      submitDisabled={!target}
      changed={false}
      onSubmit={() => closeWhenDone(send.mutateAsync({ proposal, via, text: text.trim() }), onClose)}
    >
      {contact ? (
        <>
          <SegmentedFilter label="Enviar por" options={ways} value={via} onChange={setVia} fullWidth />
          <div>
            <strong>{contact.name}</strong>
            <div className={parts.quiet}>
              {target ||
                (via === 'whatsapp' ? 'Este contato não tem telefone.' : 'Este contato não tem e-mail.')}
            </div>
          </div>
          <Textarea
            label="Mensagem"
            autosize
            minRows={3}
            value={text}
            onChange={({ currentTarget }) => setText(currentTarget.value)}
          />
          <p className={parts.quiet}>A proposta vai em PDF.</p>
        </>
      ) : (
        <MessageCard
          icon={IconAddressBookOff}
          title="Proposta sem contato"
          text="Edite a proposta e escolha quem vai recebê-la."
        />
      )}
    </FormDialog>
  );
}
