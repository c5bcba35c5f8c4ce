/*
 * Draws a chat panel where a question, typed or picked from the suggestions, goes out together
 * with the whole talk before it, and the answer grows on the screen as it arrives. Both ways of
 * asking end in one function, which keeps the list of messages, the streaming flag and the error
 * text in step. The flag locks the field and the send button during an answer, and two effects
 * follow the state: one scrolls the talk down, the other gives the focus back.
 */
import { ActionIcon, Button, Loader, TextInput } from '@mantine/core';
import { IconAlertCircle, IconRobot, IconSend, IconSparkles, IconUser } from '@tabler/icons-react';
import { type FormEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { askAssistant } from '../../data/askAssistant';

import { type ChatMessage, supportChatSuggestions } from '../../rules/chat';
import styles from './SupportChat.module.css';

/** Questions in one's own words. The talk lasts as long as the panel is on the screen. */
export function SupportChat() {
  const [messages, setMessages] = useState<readonly ChatMessage[]>([]);
  const [text, setText] = useState('');
  const [isStreaming, setIsStreaming] = useState(false);
  const [error, setError] = useState('');
  const panel = useRef<HTMLElement>(null);
  const talk = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: follows each word that arrives
  useLayoutEffect(() => {
    // Runs before the browser paints, so new text is never seen below the fold first. An empty
    // talk is left at its top, where the welcome begins.
    if (talk.current && messages.length > 0) talk.current.scrollTop = talk.current.scrollHeight;
  }, [messages, isStreaming]);

  // The field could not keep the focus while it was locked; whoever went elsewhere meanwhile stays there.
  useEffect(() => {
    // An empty talk means that nothing has been asked yet, so opening the panel does not take the
    // focus from the rest of the page.
    if (isStreaming || messages.length === 0) return;
    const { activeElement } = document;
    if (activeElement === document.body || panel.current?.contains(activeElement)) {
      field.current?.focus({ preventScroll: true });
    }
  }, [isStreaming, messages.length]);

  async function ask(question: string) {
    // Trimming serves only this test; the question itself is sent as it was typed. The suggestions
    // are not disabled during an answer, so the streaming check has to stand here too.
    if (!question.trim() || isStreaming) return;
    // This snapshot ends with the new question and is the base for every update of the answer.
    const asked: ChatMessage[] = [...messages, { role: 'user', content: question }];
    setError('');
    setText('');
    setMessages(asked);
    setIsStreaming(true);
    try {
      // Each call rebuilds the list from the snapshot, so content must be the whole answer so far,
      // not just the new piece: "Ol" and then "Olá" leave one bubble with "Olá".
      await askAssistant(asked, (content) => setMessages([...asked, { role: 'assistant', content }]));
    } catch (failure) {
      // Whatever part of the answer had arrived stays in the talk, and so does the question, which
      // goes out again with the next one.
      const message = explainFailure(failure);
      setError(message);
      notice.error(message);
    }
    // Reached after success and after a handled failure alike; it unlocks the field, and the focus
    // effect then runs.
    setIsStreaming(false);
  }

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    void ask(text);
  }

  // Messages can be keyed by their place because the list only grows at its end or has its last
  // answer replaced. The "Pensando..." bubble shows while the last message is still the user's, so
  // the first piece of the answer takes its place.
  return (
    <section ref={panel} className={styles.panel} aria-label="Assistente de Suporte">
      <header>
        <IconRobot size={24} aria-hidden />
        <div>
          <strong>Assistente de Suporte</strong>
          <p>Pergunte sobre qualquer funcionalidade</p>
        </div>
        <IconSparkles size={18} className={styles.pulse} aria-hidden />
      </header>
      <div
        ref={talk}
        className={styles.talk}
        role="log"
        aria-label="Conversa"
        // Read out as a whole once it is there, not word by word.
        aria-busy={isStreaming}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by keyboard
        tabIndex={0}
      >
        {messages.length === 0 ? (
          <div className={styles.welcome}>
            <IconRobot size={40} stroke={1.4} aria-hidden />
            <strong>Olá! Sou o assistente de suporte.</strong>
            <p>Posso ajudar com dúvidas sobre o sistema.</p>
            <p>Sugestões:</p>
            {supportChatSuggestions.map((question) => (
              <Button key={question} size="sm" radius="xl" variant="default" onClick={() => ask(question)}>
                {question}
              </Button>
            ))}
          </div>
        ) : (
          messages.map(({ role, content }, place) => (
            <Bubble key={place} isOwn={role === 'user'}>
              {content}
            </Bubble>
          ))
        )}
        {isStreaming && messages.at(-1)?.role === 'user' && (
          <Bubble>
            <Loader size={14} aria-hidden /> Pensando...
          </Bubble>
        )}
      </div>
      {error && (
        <p className={styles.error}>
          <IconAlertCircle size={18} aria-hidden /> {error}
        </p>
      )}
      <form onSubmit={submit}>
        <TextInput
          ref={field}
          aria-label="Sua pergunta"
          placeholder="Digite sua pergunta..."
          autoComplete="off"
          value={text}
          disabled={isStreaming}
          onChange={(event) => setText(event.currentTarget.value)}
        />
        <ActionIcon
          type="submit"
          variant="filled"
          size="xl"
          aria-label="Enviar pergunta"
          disabled={isStreaming || !text.trim()}
        >
          {isStreaming ? <Loader size={18} color="gray" aria-hidden /> : <IconSend size={20} aria-hidden />}
        </ActionIcon>
      </form>
    </section>
  );
}

const Bubble = ({ isOwn, children }: { isOwn?: boolean; children: ReactNode }) => {
  const Icon = isOwn ? IconUser : IconRobot;
  // With undefined React leaves the attribute out, whereas false would be written as
  // data-own="false" and still match a selector that tests only for its presence.
  return (
    <div className={styles.message} data-own={isOwn || undefined}>
      <Icon size={20} role="img" aria-label={isOwn ? 'Você' : 'Assistente'} />
      <div>{children}</div>
    </div>
  );
};
