/*
 * Writes and sends text messages, with the draft of each conversation kept in a store by its id
 * instead of in this component. Typing, picked replies and the sending flag all go through
 * changeDraft, and the field shows whatever the draft of the open conversation holds. Submitting
 * marks the draft as sending, sends it, and clears the text only on success. Quick replies and
 * templates are filled with the contact's details before they land in the draft.
 */
import { ActionIcon, Textarea } from '@mantine/core';
import { IconMessage2Bolt, IconSend, IconTemplate } from '@tabler/icons-react';
import { type FormEvent, useRef, useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useUnsavedWork } from '@/kit/dialogs/useUnsavedWork';
import parts from '@/kit/look/parts.module.css';
import { formatDate } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { useCrmQuickReplies } from '../../../core/data/catalogs';
import { realPhone } from '../../../core/rules/fields';
import { fillTemplateVariables, unfilledPlaceholders } from '../../words/rules/templateVariables';
import { useInboxContact, useMessageTemplates } from '../data/contactContext';
import type { Conversation } from '../data/conversations';
import { attemptOf, changeDraft, draftOf, useDraft, useHasDrafts } from '../data/drafts';
import { useSendText } from '../data/messages';
import { quickReplyHeadings, templateHeadings } from '../rules/replyGroups';
import styles from './Inbox.module.css';
import { MediaUploadButton } from './MediaUploadButton';
import { ReplyPicker } from './ReplyPicker';

/** Writes into one talk. Stays mounted from talk to talk, so that a message under way is never sent again. */
export function Composer({ conversation }: { conversation: Conversation }) {
  const { id, contact } = conversation;
  // Text and sending flag belong to this conversation, so a message under way in one does not lock
  // the field of another.
  const { text, isSending } = useDraft(id);
  const input = useRef<HTMLTextAreaElement>(null);
  const [wantsTemplates, setWantsTemplates] = useState(false);
  const send = useSendText();
  const company = useCrmCompany().company;
  const details = useInboxContact(contact.id).data;
  const replies = useCrmQuickReplies();
  // Templates are first asked for when their picker is opened, and the flag then stays on.
  const templates = useMessageTemplates(wantsTemplates);
  // Placeholders left unfilled are named beside the pickers as a reminder; they do not hold back
  // the sending.
  const missing = unfilledPlaceholders(text);
  useUnsavedWork(useHasDrafts());

  async function submit(event?: FormEvent) {
    event?.preventDefault();
    const content = text.trim();
    // The flag is read from the store, not from the last render, which may lag behind. A second
    // Enter pressed right after the first thus finds the sending already begun.
    if (!content || draftOf(id).isSending) return;
    const attempt = { content, id: attemptOf(id, content) };
    // The attempt is stored before the send and cleared only on success. After a failure it is
    // still on the draft when the next submit asks attemptOf for an id. `id` is the conversation
    // open at submit, so these changes reach the right draft even if the user has moved on.
    changeDraft(id, { isSending: true, attempt });
    try {
      await send.mutateAsync({ ...attempt, conversationId: id });
      changeDraft(id, { text: '', attempt: undefined });
    } catch (error) {
      // A failure keeps the text in the draft. Any reason that speaks of a lost connection, in
      // English or Portuguese, is replaced by one short notice.
      const reason = explainFailure(error) || 'Erro ao enviar';
      notice.error(/not connected|desconectado/i.test(reason) ? 'WhatsApp desconectado!' : reason);
    } finally {
      // Done in `finally`, so the field is unlocked after a failure as well as after a success.
      changeDraft(id, { isSending: false });
      // Back to where the writer was, unless he writes elsewhere by now.
      if (document.activeElement === document.body) input.current?.focus();
    }
  }

  // Puts a picked reply or template into the draft with its variables filled in. It replaces what
  // was written there; it does not add to it.
  function take(content: string) {
    // The details may not have loaded yet, so phone and name fall back to what the conversation
    // itself carries. A contact without a name is addressed by the phone.
    const phone = realPhone(details?.phone ?? contact.phone) ?? '';
    const nome = details?.name || contact.name || phone;
    const email = details?.email ?? '';
    const cargo = details?.cargo ?? '';
    const data = formatDate(new Date());
    // Two companies are in play: this one is the contact's own, used under `contato`, while the
    // outer `empresa` below is the company using the CRM.
    const empresa = details?.account?.razao_social || details?.account?.nome_fantasia || '';
    const filled = fillTemplateVariables(content, {
      ...{ nome, telefone: phone, email, cargo, data_atual: data, data },
      contato: { nome, telefone: phone, email, empresa, cargo },
      empresa: { nome: company?.name },
    });
    changeDraft(id, { text: filled });
    // After the list has given the focus back to its button.
    setTimeout(() => input.current?.focus(), 50);
  }

  return (
    <form className={styles.composer} onSubmit={submit}>
      <div className={parts.line} style={{ gap: 4 }}>
        <MediaUploadButton conversationId={id} disabled={isSending} />
        <ReplyPicker
          label="Respostas rápidas"
          icon={IconMessage2Bolt}
          query={replies}
          texts={replies.data?.map((reply) => ({ ...reply, name: reply.title })) ?? []}
          headings={quickReplyHeadings}
          placeholder="Buscar resposta rápida..."
          emptyTexts={['Nenhuma resposta rápida', 'Nenhuma resposta encontrada.']}
          onPick={take}
        />
        <ReplyPicker
          label="Templates"
          icon={IconTemplate}
          query={templates}
          texts={templates.data?.filter(({ is_active }) => is_active) ?? []}
          headings={templateHeadings}
          placeholder="Buscar template..."
          emptyTexts={[
            'Nenhum template cadastrado. Crie templates em Campanhas → Templates',
            'Nenhum template encontrado.',
          ]}
          onOpen={() => setWantsTemplates(true)}
          onPick={take}
        />
        {missing.length > 0 && (
          <span className={parts.quiet} role="status">
            Falta preencher: {missing.join(', ')}
          </span>
        )}
      </div>
      <div className={styles.write}>
        <Textarea
          ref={input}
          aria-label="Mensagem"
          placeholder="Digite sua mensagem..."
          autosize
          minRows={1}
          maxRows={6}
          value={text}
          disabled={isSending}
          onChange={({ currentTarget }) => changeDraft(id, { text: currentTarget.value })}
          onKeyDown={(event) => {
            // Shift+Enter keeps its usual line break. An Enter that only confirms a character in
            // an input method must not send the message, hence isComposing.
            if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
            // Keeps the Enter that sends from also adding a line break to the text.
            event.preventDefault();
            // The promise can be left alone, since submit reports a failed send itself.
            void submit();
          }}
        />
        <ActionIcon
          type="submit"
          variant="filled"
          color="accent"
          size={44}
          aria-label="Enviar"
          disabled={!text.trim()}
          loading={isSending}
        >
          <IconSend size={20} aria-hidden />
        </ActionIcon>
      </div>
    </form>
  );
}
