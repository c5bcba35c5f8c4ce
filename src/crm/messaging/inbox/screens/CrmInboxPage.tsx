/*
 * Shows the inbox: the list of conversations, the chosen talk and the panel of its contact. The
 * choice lives in the address, as "conversa", and is looked up in the loaded conversations; the
 * parts are drawn from that. An address with "contact" is turned into the talk of that contact, or
 * opens the dialog for a new one. Width decides the layout: a phone shows either list or talk, a
 * wide screen gives the panel a column, and below 1200 pixels it opens as a drawer.
 */
import { Drawer } from '@mantine/core';
import { useMediaQuery } from '@mantine/hooks';
import { IconMessages } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useLayer } from '@/kit/dialogs/layers';
import { MessageCard } from '@/kit/lists/MessageCard';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { CrmAccessGate, CrmLayout } from '../../../core/components/CrmPage';
import { useGatewayLine } from '../../settings/data/gateway';
import { ChatPanel } from '../components/ChatPanel';
import { ContactContextPanel } from '../components/ContactContextPanel';
import { ConversationList } from '../components/ConversationList';
import styles from '../components/Inbox.module.css';
import { NewTalkDialog } from '../components/NewTalkDialog';
import { useConversations, useFreshConversations } from '../data/conversations';

export const CrmInboxPage = () => (
  <CrmAccessGate>
    <CrmLayout>
      <Inbox />
    </CrmLayout>
  </CrmAccessGate>
);

function Inbox() {
  const isPhone = useIsPhone();
  // Measured during the first render already, so a wide screen does not start with the narrow
  // layout.
  const isWide = useMediaQuery('(min-width: 1200px)', false, { getInitialValueInEffect: false });
  const [params, setParams] = useSearchParams();
  const query = useConversations();
  const { data: conversations, isFetching: isReading } = query;
  // Column and drawer have separate states: the column is open from the start, while the drawer
  // waits to be opened.
  const [isPanelWanted, setIsPanelWanted] = useState(true);
  const [isDrawerOpen, setIsDrawerOpen] = useState(false);
  const [isStarting, setIsStarting] = useState(false);
  const line = useGatewayLine();
  useFreshConversations();
  // The drawer asks this before it closes, so that closing a layer above it does not take the
  // drawer along.
  const isTop = useLayer(isDrawerOpen);

  const selectedId = params.get('conversa');
  // Undefined while the list is loading and for an id that is not in it; the page then looks as if
  // nothing were chosen.
  const selected = conversations?.find(({ id }) => id === selectedId);
  const wantedContact = params.get('contact');
  const ofContact = conversations?.find(({ contact }) => contact.id === wantedContact)?.id;

  const offeredContact = useRef<string | null>(null);

  /** On a phone the list and a talk are two pages: one step back leads to the list. */
  const select = (id: string | null) =>
    setParams(id ? { conversa: id } : {}, { replace: !isPhone || selectedId !== null });

  // Nothing is decided before conversations are there. A found talk replaces the address, so that
  // a step back does not return to "contact" and get sent forward again.
  useEffect(() => {
    if (!wantedContact || !conversations) return;
    if (ofContact) setParams({ conversa: ofContact }, { replace: true });
    // The list kept on the device may not know a new talk yet. Offered once: who has declined is not asked again.
    else if (!isReading && offeredContact.current !== wantedContact) {
      // A ref, as remembering the offer needs no new drawing. A different contact in the address
      // is offered afresh.
      offeredContact.current = wantedContact;
      setIsStarting(true);
    }
  }, [wantedContact, ofContact, conversations, isReading, setParams]);

  const panel = selected && (
    <ContactContextPanel contactId={selected.contact.id} conversationId={selected.id} />
  );
  // Also sets data-panel on the page, but there a selected talk is required too.
  const isPanelShown = isWide && isPanelWanted;
  return (
    <main className={styles.inbox} data-panel={(isPanelShown && selected && true) || undefined}>
      {(!isPhone || !selected) && (
        <ConversationList
          query={query}
          selectedId={selectedId}
          onSelect={select}
          onNew={() => setIsStarting(true)}
          line={line}
        />
      )}
      {selected ? (
        <ChatPanel
          conversation={selected}
          isPanelShown={isWide ? isPanelWanted : isDrawerOpen}
          onTogglePanel={() => (isWide ? setIsPanelWanted(!isPanelWanted) : setIsDrawerOpen(true))}
          onBack={() => select(null)}
        />
      ) : (
        !isPhone && (
          <div className={styles.column}>
            <MessageCard
              icon={IconMessages}
              title="Selecione uma conversa"
              text="Escolha uma conversa da lista para começar"
            />
          </div>
        )
      )}
      {isPanelShown && panel && <div className={styles.column}>{panel}</div>}
      <Drawer
        opened={!isWide && isDrawerOpen && Boolean(panel)}
        onClose={() => isTop() && setIsDrawerOpen(false)}
        position="right"
        size={360}
        title="Contato"
      >
        {panel}
      </Drawer>
      <NewTalkDialog
        open={isStarting}
        onOpenChange={setIsStarting}
        contactId={wantedContact}
        onStarted={select}
      />
    </main>
  );
}
