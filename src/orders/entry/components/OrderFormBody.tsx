/*
 * Lays out the order form once an order can be written: the open tab in a scrolling column, alerts
 * and totals under it as soon as there are lines, and the dialogs that stand over it. The parts
 * read `draft` and change it with events through `send`, while the search, the smart order and the
 * stock check are opened by local state here. Saving goes through the one `flow` that the header,
 * the buttons and `SaveDialogs` share. Below desktop width a bottom bar takes the place of the
 * upper tabs and the footer.
 */
import { Button } from '@mantine/core';
import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { UnreadReads } from '@/kit/lists/UnreadReads';
import { BottomActionBar } from '@/kit/page/BottomActionBar';
import { useBarHeight } from '@/kit/page/useBarHeight';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { StockCheckDialog } from '@/mix/components/StockCheckDialog';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { countOf } from '@/shared/text';
import type { OrderForm } from '../data/useOrderForm';
import type { OrderDraft } from '../rules/draft';
import type { OrderTab } from '../rules/events';
import { orderFlex } from '../rules/flex/orderFlex';
import type { OrderFormItem } from '../rules/orderLine';
import { CombosTab } from './combos/CombosTab';
import { ChoiceDialog } from './frame/ChoiceDialog';
import { DraftQuestions } from './frame/DraftQuestions';
import styles from './frame/frame.module.css';
import { ObstacleHint, RunningTotal } from './frame/RunningTotal';
import { FormTabs, SaveButtons, ThumbRow } from './frame/SaveButtons';
import { SaveDialogs } from './frame/SaveDialogs';
import { useSaveFlow } from './frame/useSaveFlow';
import { HeaderAlerts } from './header/HeaderAlerts';
import { HeaderTab } from './header/HeaderTab';
import { ItemsTab } from './items/ItemsTab';
import { SearchButton } from './items/SearchButton';
import { MixAdvice } from './mix/MixAdvice';
import { SmartOrder } from './mix/SmartOrder';
import { OrderProductSearch, type SearchedFor } from './search/OrderProductSearch';
import { FlexResumoCard } from './totals/FlexResumoCard';
import { OrderAlerts } from './totals/OrderAlerts';
import { OrderTotalsPanel } from './totals/OrderTotalsPanel';

type Props = {
  form: OrderForm;
  /** The company works with suggestions and shelf readings. */
  hasSmartOrder?: boolean;
  onCancel: () => void;
};

/** Everything under the form's title, once there is an order to write. */
export function OrderFormBody({ form, hasSmartOrder = false, onCancel }: Props) {
  const flow = useSaveFlow(form);
  const { draft, send } = form;
  const { tab } = draft;
  const isCompact = useIsBelowDesktop();
  // Null keeps the search closed; otherwise it tells whether a product is wanted for sale or as a
  // bonus, so one search serves both buttons.
  const [searched, setSearched] = useState<SearchedFor | null>(null);
  const [isSmartOpen, setIsSmartOpen] = useState(false);
  // The line whose stock is being checked. Closing and saving both set it back to null, which
  // unmounts the dialog, so the next line starts with a fresh one.
  const [counted, setCounted] = useState<OrderFormItem | null>(null);
  // Needs a customer as well as the company's setting: with an empty `clientId` the items tab gets
  // no handlers for the smart order and the stock check, and `SmartOrder` isn't mounted.
  const isSmart = hasSmartOrder && draft.clientId !== '';
  const scroller = useScrollOfTab(tab);
  // Keeps its identity as long as `send` does, and drops what `send` returns.
  const show = useCallback((tab: OrderTab) => void send({ type: 'tabShown', tab }), [send]);
  const searchSale = () => setSearched('sale');

  return (
    <>
      {!isCompact && <FormTabs draft={draft} onShow={show} />}
      {/* What is changed while the order is on its way would not be in it. */}
      <div ref={scroller} className={styles.scroller} inert={form.isSaving}>
        <div className={styles.column}>
          <FailedReads names={form.failedReads} retry={form.retryReads} />
          {tab === 'capa' && (
            <>
              <HeaderAlerts draft={draft} />
              <HeaderTab form={form} flow={flow} />
            </>
          )}
          {tab === 'itens' && (
            <ItemsTab
              draft={draft}
              send={send}
              onSearch={searchSale}
              onBonusSearch={() => setSearched('bonus')}
              onSmartOrder={isSmart ? () => setIsSmartOpen(true) : undefined}
              onStockCheck={isSmart ? setCounted : undefined}
            >
              {draft.items.length === 0 && <HeaderAlerts draft={draft} />}
              <MixAdvice form={form} />
            </ItemsTab>
          )}
          {tab === 'combos' && <CombosTab draft={draft} send={send} />}
          {draft.items.length > 0 && (
            <>
              <OrderAlerts draft={draft} />
              <OrderTotalsPanel draft={draft} send={send} />
              <OrderFlexPreview draft={draft} />
            </>
          )}
        </div>
      </div>

      {isCompact ? (
        <BottomActionBar>
          <ObstacleHint draft={draft} onShow={show} onSearch={searchSale} />
          <div className={styles.thumbs}>
            {(tab === 'itens' || draft.items.length > 0) && (
              <div className={styles.thumbTop}>
                {tab === 'itens' && (
                  <SearchButton disabled={!draft.priceTableId || form.isSaving} onClick={searchSale} />
                )}
                <RunningTotal draft={draft} />
              </div>
            )}
            <ThumbRow draft={draft} flow={flow} onShow={show} />
          </div>
        </BottomActionBar>
      ) : (
        <Foot>
          <RunningTotal draft={draft} />
          <ObstacleHint draft={draft} onShow={show} onSearch={searchSale} />
          <div className={styles.footButtons}>
            <SaveButtons draft={draft} flow={flow} onCancel={onCancel} />
          </div>
        </Foot>
      )}

      <OrderProductSearch form={form} searchedFor={searched} onClose={() => setSearched(null)} />
      {isSmart && <SmartOrder form={form} open={isSmartOpen} onOpenChange={setIsSmartOpen} />}
      {counted && (
        <StockCheckDialog
          open
          onOpenChange={() => setCounted(null)}
          clienteId={draft.clientId}
          productId={counted.productId}
          productCode={counted.productCode}
          productName={counted.productName}
          onSaved={() => setCounted(null)}
        />
      )}
      <SaveDialogs draft={draft} flow={flow} />
      <UnfinishedOrder form={form} />
      <DraftQuestions draft={draft} send={send} />
    </>
  );
}

/** After a crash or a reload, what was being typed can go on. */
function UnfinishedOrder({ form }: { form: OrderForm }) {
  // Leaving the question through `onClose` counts as going on, so only the explicit second choice
  // gives up what was typed.
  const { unfinished, resumeUnfinished, dropUnfinished, clientList } = form;
  if (!unfinished) return null;
  // The customer may not be in `clientList`; with three items the text then ends in "um pedido,
  // com 3 itens."
  const customer = clientList.find(({ id }) => id === unfinished.clientId);
  return (
    <ChoiceDialog
      opened
      onClose={resumeUnfinished}
      title="Continuar pedido não salvo?"
      choices={[
        { label: 'Continuar pedido', onChoose: resumeUnfinished },
        { label: 'Descartar', onChoose: dropUnfinished },
      ]}
    >
      O aplicativo foi fechado antes de salvar
      {customer ? ` o pedido de ${customerNameOf(customer)}` : ' um pedido'}
      {unfinished.items.length > 0 && `, com ${countOf(unfinished.items.length, 'item', 'itens')}`}.
    </ChoiceDialog>
  );
}

/**
 * `orderFlex` is worked out on each render of this component, which the body mounts only for an
 * order with at least one line.
 */
function OrderFlexPreview({ draft }: { draft: OrderDraft }) {
  const summary = orderFlex(draft);
  return <FlexResumoCard summary={summary} isLoading={summary.isLoading} flexEnabled={summary.flexEnabled} />;
}

/**
 * Being a component of its own, it runs `useBarHeight` only while the wide layout is mounted, with
 * the ref on the footer itself.
 */
function Foot({ children }: { children: ReactNode }) {
  const foot = useRef<HTMLElement>(null);
  useBarHeight(foot);
  return (
    <footer ref={foot} className={styles.foot}>
      {children}
    </footer>
  );
}

/**
 * Failed reads are named with or without a connection, but the wording differs, and the retry
 * button shows only online.
 */
function FailedReads({ names, retry }: { names: readonly string[]; retry: () => void }) {
  const { isOnline } = useOnlineStatus();
  // Without a line the form goes on with what the device knows, and says only what it can't check.
  if (names.length === 0) return isOnline && <UnreadReads isOverPage />;
  return (
    <div className={styles.failed} role="status">
      <span>
        {isOnline ? 'Não foi possível carregar' : 'Sem conexão para conferir'}: {names.join(', ')}.
      </span>
      {isOnline && (
        <Button size="sm" variant="default" onClick={retry}>
          Tentar novamente
        </Button>
      )}
    </div>
  );
}

/** Each tab comes back where it was left: a look at the header must not lose the place among sixty lines. */
function useScrollOfTab(tab: OrderTab) {
  const scroller = useRef<HTMLDivElement>(null);
  // A ref, because remembering a place must not render the form again. A tab that was never
  // scrolled has no entry and opens at the top.
  const places = useRef<Partial<Record<OrderTab, Place>>>({});
  // A layout effect runs when the new tab's content is in the document but not yet painted, so the
  // jump isn't seen. The old listener is also gone before a scroll event caused by the swap could
  // be booked under the tab just left.
  useLayoutEffect(() => {
    const box = scroller.current;
    if (!box) return;
    returnTo(box, places.current[tab]);
    // Closes over the `tab` of its own run, so a place is stored under the tab whose content was
    // scrolled.
    const remember = () => {
      places.current[tab] = placeOf(box);
    };
    box.addEventListener('scroll', remember, { passive: true });
    return () => box.removeEventListener('scroll', remember);
  }, [tab]);
  return scroller;
}

/** Lines out of sight have only a guessed height, so the place is that of a line, where there is one. */
type Place = { top: number; lineId?: string; lineTop: number };

function placeOf(box: HTMLElement): Place {
  const { top, left, width } = box.getBoundingClientRect();
  const line = document.elementFromPoint(left + width / 2, top + 24)?.closest<HTMLElement>('[data-line]');
  // `lineTop` counts from the box, not from the window: a line at 180 in a box that starts at 200
  // gives -20, so its first 20 pixels are scrolled away.
  return {
    top: box.scrollTop,
    lineId: line?.dataset.line,
    lineTop: line ? line.getBoundingClientRect().top - top : 0,
  };
}

function returnTo(box: HTMLElement, place: Place | undefined) {
  const line = place?.lineId && box.querySelector(`[data-line="${place.lineId}"]`);
  // No place yet, a place without a line, or a line removed since then: the pixel offset has to
  // do, or 0 where there is none.
  if (!line) {
    box.scrollTop = place?.top ?? 0;
    return;
  }
  // Scrolls by the difference between where the line stands and where it stood: now at 350 in a
  // box at 200, with a `lineTop` of -20, it adds 350 - 200 + 20 = 170. A line already in place
  // adds 0, so running it again does no harm.
  const align = () => {
    box.scrollTop += line.getBoundingClientRect().top - box.getBoundingClientRect().top - place.lineTop;
  };
  // The scroll event this causes stores a new place object; `place` here stays the one passed in,
  // so the later run still aims at the same spot.
  align();
  // The lines around it get their true heights with the first frame.
  requestAnimationFrame(() => requestAnimationFrame(align));
}
