/*
 * Shows the help centre as a list of modules beside a reading pane, which holds the chapter of the
 * chosen module or, with none chosen, the assistant. The search text narrows both the list and the
 * questions inside a chapter. On a phone only one pane fits, and a single flag says which; on
 * wider screens both stand side by side and the flag has no effect. The reading pane is keyed by
 * module, so moving to another one mounts its chapter afresh.
 */
import { Accordion, Button, UnstyledButton } from '@mantine/core';
import { IconArrowLeft, IconBook, IconHelpCircle, IconPlayerPlay, IconRobot } from '@tabler/icons-react';
import { Fragment, useLayoutEffect, useRef, useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { isSectionFound, questionsFound } from '../../rules/helpSearch';
import { accentClass } from '../accents';
import styles from './HelpCenterDialog.module.css';
import { type HelpSection, helpSections } from './helpLooks';
import { SupportChat } from './SupportChat';

/**
 * The parent owns whether the dialog is open; closing is only requested through onOpenChange.
 */
type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** The module that is shown first; without one the assistant is. */
  initialSection?: string;
};

/** Questions and answers about each module. Search and choice outlive closing; tutorials and talks begin anew. */
export function HelpCenterDialog({ open, onOpenChange, initialSection }: Props) {
  const [search, setSearch] = useState('');
  // The initial section is read on the first render only; a later change of the prop does not move
  // the choice.
  const [chosenId, setChosenId] = useState(initialSection);
  // An id that no section has leaves this undefined, and the assistant is shown as if nothing had
  // been chosen.
  const chosen = helpSections.find(({ id }) => id === chosenId);
  // There is room for one of the two panes only.
  const isPhone = useIsPhone();
  // Opened for a known module, a phone goes straight to its chapter; otherwise it begins with the
  // list, where the assistant is an entry of its own.
  const [isReading, setIsReading] = useState(chosen !== undefined);
  // Undefined stands for the assistant. The flag is set even when the same module is picked again,
  // since on a phone that is the way back from the list to the chapter.
  const read = (id: string | undefined) => {
    setChosenId(id);
    setIsReading(true);
  };
  // The two conditions around the panes are opposites on a phone, so exactly one pane is there,
  // and both hold on a wide screen. The current module is marked only on the latter, where list
  // and chapter are seen together.
  return (
    <PlainDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      size="56rem"
      fillsPhone
      title={
        <span className={styles.title}>
          <IconBook size={24} aria-hidden />
          <span>
            Central de Ajuda
            <small>Documentação e FAQ de todos os módulos do sistema</small>
          </span>
        </span>
      }
      classNames={{ content: styles.content, body: styles.body }}
    >
      <div className={styles.search}>
        <SearchField
          label="Buscar na documentação"
          placeholder="Buscar na documentação..."
          value={search}
          onChange={(text) => {
            setSearch(text);
            // Typing takes a phone back to the list, where the modules that match appear. The
            // chosen module is kept, so a wide screen goes on showing its chapter with fewer
            // questions.
            setIsReading(false);
          }}
        />
      </div>
      <div className={styles.panes}>
        {!(isPhone && isReading) && (
          <nav className={styles.modules} aria-label="Módulos">
            {isPhone && (
              <UnstyledButton className={styles.module} onClick={() => read(undefined)}>
                <IconRobot size={20} aria-hidden />
                <span>
                  Assistente IA<small>Pergunte com suas palavras</small>
                </span>
              </UnstyledButton>
            )}
            {helpSections
              .filter((section) => isSectionFound(section, search))
              .map(({ id, title, icon: Icon, color, content }) => (
                <UnstyledButton
                  key={id}
                  className={`${styles.module} ${accentClass(color)}`}
                  aria-current={id === chosen?.id && !isPhone ? 'true' : undefined}
                  onClick={() => read(id)}
                >
                  <Icon size={20} aria-hidden />
                  <span>
                    <span className={styles.name}>{title}</span>
                    <small>{content.length} perguntas</small>
                  </span>
                </UnstyledButton>
              ))}
          </nav>
        )}
        {!(isPhone && !isReading) && (
          <div key={chosen?.id} className={styles.reading}>
            {isPhone && (
              <Button
                variant="subtle"
                className={styles.back}
                leftSection={<IconArrowLeft size={18} aria-hidden />}
                onClick={() => setIsReading(false)}
              >
                Módulos
              </Button>
            )}
            {chosen ? <Chapter section={chosen} search={search} /> : <Assistant />}
          </div>
        )}
      </div>
      <div className={styles.foot}>
        <p>
          <IconHelpCircle size={16} aria-hidden /> Dica: Use o ícone{' '}
          <IconHelpCircle size={16} role="img" aria-label="de interrogação" /> nas abas para ajuda contextual
        </p>
        <Button variant="outline" onClick={() => onOpenChange(false)}>
          Fechar
        </Button>
      </div>
    </PlainDialog>
  );
}

/**
 * Fills the reading pane while no module is chosen. The chat is mounted only here, so picking a
 * module removes it along with whatever state it holds itself.
 */
const Assistant = () => (
  <div className={styles.assistant}>
    <IconBook size={44} stroke={1.2} aria-hidden />
    <strong>Central de Ajuda</strong>
    <p>Selecione um módulo ou pergunte ao assistente</p>
    <h3>
      <IconRobot size={20} aria-hidden /> Assistente IA
    </h3>
    <SupportChat />
  </div>
);

function Chapter({ section, search }: { section: HelpSection; search: string }) {
  // Icon and Tutorial are renamed with a capital because JSX takes a lower-case name for an HTML
  // tag. A section may come without a tutorial, and its block is then left out.
  const { icon: Icon, color, title, description, tutorial: Tutorial } = section;
  const heading = useRef<HTMLHeadingElement>(null);
  // Whoever searched wants the answers, which would stand below the tutorial and out of sight.
  const [isSearched] = useState(search.trim() !== '');
  // Runs before the browser paints, so the chapter appears at its questions without a visible
  // jump. Whether there was a search is settled when the chapter mounts; typing on while it is
  // open does not scroll it.
  useLayoutEffect(() => {
    if (isSearched) heading.current?.scrollIntoView();
  }, [isSearched]);
  // The accordion's value and the data-question attribute must both come from nameOf, as showWhole
  // finds the opened item by that name. Closing an item reports null, which is skipped. Panels
  // open without a transition, so the scroll that follows, put off by a timeout until the panel is
  // drawn, meets its full height.
  return (
    <>
      <div className={`${styles.chapter} ${accentClass(color)}`}>
        <Icon size={26} aria-hidden />
        <div>
          <h2>{title}</h2>
          <p>{description}</p>
        </div>
      </div>
      {Tutorial && (
        <div className={styles.tutorial}>
          <h3>
            <IconPlayerPlay size={20} aria-hidden /> Tutorial Interativo
          </h3>
          <Tutorial />
        </div>
      )}
      <h3 ref={heading}>
        <IconHelpCircle size={20} aria-hidden /> Perguntas Frequentes
      </h3>
      <Accordion order={4} transitionDuration={0} onChange={(name) => name && showWhole(name)}>
        {questionsFound(section, search).map(({ question, answer }) => (
          <Accordion.Item key={question} value={nameOf(question)} data-question={nameOf(question)}>
            <Accordion.Control icon={<IconHelpCircle size={18} aria-hidden />}>{question}</Accordion.Control>
            <Accordion.Panel className={styles.answer}>{withBoldTerms(answer)}</Accordion.Panel>
          </Accordion.Item>
        ))}
      </Accordion>
    </>
  );
}

/** Ids are made of it, and they take no spaces. */
const nameOf = (question: string) => question.replaceAll(' ', '-');

/** An answer opened at the lower edge would have to be scrolled to. */
const showWhole = (name: string) =>
  setTimeout(() =>
    document.querySelector(`[data-question="${CSS.escape(name)}"]`)?.scrollIntoView({ block: 'nearest' }),
  );

/**
 * Splitting at the marker puts the bold parts at odd places: 'Abra **Pedidos** agora' gives 'Abra
 * ', 'Pedidos' and ' agora', with place 1 in bold. An answer that starts with a marker yields an
 * empty first part, so the count still holds; a marker without its partner makes the rest bold.
 * The place can serve as key because the parts of an answer never change their order.
 */
const withBoldTerms = (answer: string) =>
  answer
    .split('**')
    .map((part, place) =>
      place % 2 ? <strong key={place}>{part}</strong> : <Fragment key={place}>{part}</Fragment>,
    );
