/*
 * Lists a lead's comments and lets the user add or delete them. The text being typed belongs to
 * the parent, while the list and both mutations come from the lead comment hooks. Typing goes up
 * through onTextChange, and both Enter and the button end in send, which clears the field only
 * once the comment is stored.
 */
import { ActionIcon, TextInput } from '@mantine/core';
import { IconSend, IconTrash } from '@tabler/icons-react';
import { type Dispatch, type KeyboardEvent, type SetStateAction, useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { formatAge } from '@/shared/dates';
import { useAddLeadComment, useDeleteLeadComment, useLeadComments } from '../data/leadComments';
import styles from './leads.module.css';

/**
 * The parent holds the text so that it can count an unsent comment as unsaved work and store it
 * with its own save. The updater form of onTextChange is needed by send.
 */
type Props = { leadId: string; text: string; onTextChange: Dispatch<SetStateAction<string>> };

/** Stands in the lead's form, so that its field sends by itself. */
export function LeadComments({ leadId, text, onTextChange }: Props) {
  const comments = useLeadComments(leadId);
  const add = useAddLeadComment();
  const remove = useDeleteLeadComment();
  // The delete mutation is shared by the whole list, so its pending state alone cannot tell which
  // row should show the spinner.
  const [removing, setRemoving] = useState<string | null>(null);

  // If "Ligar" is sent and the field reads "Ligar amanhã" when the answer comes, the longer text
  // stays; if it still reads "Ligar", it becomes empty.
  function send() {
    // Blank text is dropped here as well, because Enter gets this far even while the button is
    // disabled.
    const content = text.trim();
    // What was typed stays until it is stored, and what was typed since after it.
    if (content)
      add.mutate({ leadId, content }, { onSuccess: () => onTextChange((now) => (now === text ? '' : now)) });
  }

  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Enter') return;
    // Without this, Enter in a text input would submit the form around it and save the whole lead.
    // It is stopped with Shift held too, where nothing is sent.
    event.preventDefault();
    if (!event.shiftKey) send();
  }

  return (
    <section className={`${styles.group} ${styles.stack}`}>
      <h3>Comentários</h3>
      <div className={parts.line}>
        <TextInput
          flex={1}
          aria-label="Comentário"
          placeholder="Adicionar comentário..."
          value={text}
          onChange={({ currentTarget }) => onTextChange(currentTarget.value)}
          onKeyDown={handleKey}
        />
        <ActionIcon
          size={44}
          aria-label="Enviar comentário"
          disabled={!text.trim()}
          loading={add.isPending}
          onClick={send}
        >
          <IconSend size={20} aria-hidden />
        </ActionIcon>
      </div>
      <QueryState query={comments}>
        {(list) =>
          list.length === 0 ? (
            <p className={parts.quiet}>Nenhum comentário ainda</p>
          ) : (
            <ul className={`${styles.list} ${styles.comments}`}>
              {list.map(({ id, user, created_at, content }) => (
                <li key={id} className={parts.line} data-spread>
                  <div>
                    <strong>{user?.nome || 'Usuário'}</strong>{' '}
                    <span className={parts.quiet}>{formatAge(created_at)}</span>
                    <div>{content}</div>
                  </div>
                  <ActionIcon
                    aria-label={`Excluir comentário: ${content}`}
                    loading={remove.isPending && removing === id}
                    onClick={() => {
                      // Set together with the mutation, so that the spinner lands on the row that
                      // was clicked.
                      setRemoving(id);
                      remove.mutate(id);
                    }}
                  >
                    <IconTrash size={18} aria-hidden />
                  </ActionIcon>
                </li>
              ))}
            </ul>
          )
        }
      </QueryState>
    </section>
  );
}
