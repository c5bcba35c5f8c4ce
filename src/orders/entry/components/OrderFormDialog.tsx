import { Button, CloseButton, Modal } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { BottomActionBar } from '@/kit/BottomActionBar';
import { confirmAction } from '@/kit/confirmAction';
import { useLayer } from '@/kit/layers';
import { MessageCard } from '@/kit/MessageCard';
import { PageSpinner } from '@/kit/PageSpinner';
import { useIsBelowDesktop } from '@/kit/useIsBelowDesktop';
import { errorMessageOf } from '@/shared/errors';
import { countOf } from '@/shared/text';
import { type OrderForm, type OrderFormInputs, useOrderForm } from '../data/useOrderForm';
import { isDirty, type OrderDraft } from '../rules/draft';
import type { OrderTab } from '../rules/events';
import { orderFlex } from '../rules/flex/orderFlex';
import { customerName } from '../rules/header/customer';
import { CombosTab } from './combos/CombosTab';
import { ChoiceDialog } from './frame/ChoiceDialog';
import { DraftQuestions } from './frame/DraftQuestions';
import styles from './frame/frame.module.css';
import { OfflineOrderBadge } from './frame/OfflineOrderBadge';
import { ObstacleHint, RunningTotal } from './frame/RunningTotal';
import { FormTabs, SaveButtons, ThumbRow } from './frame/SaveButtons';
import { SaveDialogs } from './frame/SaveDialogs';
import { useBackGuard } from './frame/useBackGuard';
import { type SaveFlow, useSaveFlow } from './frame/useSaveFlow';
import { HeaderAlerts } from './header/HeaderAlerts';
import { HeaderTab } from './header/HeaderTab';
import { ItemsTab } from './items/ItemsTab';
import { SearchButton } from './items/SearchButton';
import { OrderProductSearch, type SearchedFor } from './search/OrderProductSearch';
import { FlexResumoCard } from './totals/FlexResumoCard';
import { OrderAlerts } from './totals/OrderAlerts';
import { OrderTotalsPanel } from './totals/OrderTotalsPanel';

export type OrderFormDialogProps = Omit<OrderFormInputs, 'onSaved'> & {
  open: boolean;
  /** With false when the form closes itself: after a save, and after the user has left it. */
  onOpenChange: (open: boolean) => void;
};

/**
 * The one form in which orders are taken, changed and copied: `orderId` changes that order,
 * `replicateFromOrderId` copies it into a new one, `preselectedClientId` begins one for that customer.
 */
export function OrderFormDialog({ open, ...props }: OrderFormDialogProps) {
  // Taken off the screen when closed: the next order starts from nothing.
  return open ? <OpenOrderForm {...props} /> : null;
}

function OpenOrderForm({ onOpenChange, ...inputs }: Omit<OrderFormDialogProps, 'open'>) {
  const form = useOrderForm({ ...inputs, onSaved: () => onOpenChange(false) });
  const { draft } = form;
  const close = () => {
    form.forgetTyped();
    onOpenChange(false);
  };
  const flow = useSaveFlow(form);
  const isTop = useLayer(true);
  const isAsking = useRef(false);

  /** Answers whether the form stays open for now. */
  function requestClose(): boolean {
    if (!isDirty(draft)) {
      close();
      return false;
    }
    if (!isAsking.current) {
      isAsking.current = true;
      void confirmAction({
        title: 'Abandonar pedido?',
        message: 'Você tem dados não salvos. Tem certeza que deseja sair e perder as alterações?',
        confirmLabel: 'Sair e descartar',
        cancelLabel: 'Continuar editando',
        danger: true,
      }).then((leave) => {
        isAsking.current = false;
        if (leave) close();
      });
    }
    return true;
  }
  useBackGuard(() => {
    if (isTop()) return requestClose();
    // The device's back button closes what stands over the form, as the Escape key does.
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    return true;
  });

  return (
    <Modal
      opened
      onClose={() => isTop() && requestClose()}
      fullScreen
      radius={0}
      withCloseButton={false}
      transitionProps={{ transition: 'fade', duration: 120 }}
      classNames={{ content: styles.dialog, body: styles.body }}
      aria-label={titleOf(draft, inputs.orderId)}
    >
      <header className={styles.head}>
        <div className={styles.titles}>
          <h1 className={styles.title}>{titleOf(draft, inputs.orderId)}</h1>
          <OfflineOrderBadge />
          {draft.keepAsDraft && <span className={styles.draftBadge}>Rascunho</span>}
        </div>
        <CloseButton aria-label="Fechar" onClick={requestClose} />
      </header>
      {form.isLoading ? (
        <Opening form={form} />
      ) : (
        <OrderFormBody form={form} flow={flow} onCancel={requestClose} />
      )}
    </Modal>
  );
}

const titleOf = ({ editedOrder }: OrderDraft, orderId: string | null | undefined) =>
  orderId ? `Editar Pedido ${editedOrder?.numero ?? ''}`.trim() : 'Novo Pedido';

function Opening({ form }: { form: OrderForm }) {
  const { sourceError, isBlockedByFailure, retrySource, retryReads } = form;
  if (!sourceError && !isBlockedByFailure) return <PageSpinner />;
  return (
    <MessageCard
      icon={IconCloudOff}
      tone="danger"
      title="Não foi possível abrir o pedido"
      text={sourceError ? errorMessageOf(sourceError) : 'Os dados do catálogo não puderam ser carregados.'}
      actions={
        <Button
          onClick={() => {
            if (sourceError) void retrySource();
            retryReads();
          }}
        >
          Tentar novamente
        </Button>
      }
    />
  );
}

type BodyProps = { form: OrderForm; flow: SaveFlow; onCancel: () => void };

function OrderFormBody({ form, flow, onCancel }: BodyProps) {
  const { draft, send } = form;
  const { tab } = draft;
  const isCompact = useIsBelowDesktop();
  const [searched, setSearched] = useState<SearchedFor | null>(null);
  const scroller = useScrollOfTab(tab);
  const show = useCallback((tab: OrderTab) => void send({ type: 'tabShown', tab }), [send]);
  const searchSale = () => setSearched('sale');

  return (
    <>
      {!isCompact && <FormTabs draft={draft} onShow={show} />}
      <div ref={scroller} className={styles.scroller}>
        <div className={styles.column}>
          {form.hasFailedReads && <FailedReads retry={form.retryReads} />}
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
            />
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
          <ObstacleHint draft={draft} onShow={show} />
          {(tab === 'itens' || draft.items.length > 0) && (
            <div className={styles.thumbTop}>
              {tab === 'itens' && <SearchButton disabled={!draft.priceTableId} onClick={searchSale} />}
              <RunningTotal draft={draft} />
            </div>
          )}
          <ThumbRow draft={draft} flow={flow} onShow={show} />
        </BottomActionBar>
      ) : (
        <footer className={styles.foot}>
          <RunningTotal draft={draft} />
          <ObstacleHint draft={draft} onShow={show} />
          <div className={styles.footButtons}>
            <SaveButtons draft={draft} flow={flow} onCancel={onCancel} />
          </div>
        </footer>
      )}

      <OrderProductSearch form={form} searchedFor={searched} onClose={() => setSearched(null)} />
      <SaveDialogs draft={draft} flow={flow} />
      <UnfinishedOrder form={form} />
      <DraftQuestions draft={draft} send={send} />
    </>
  );
}

/** After a crash or a reload, what was being typed can go on. */
function UnfinishedOrder({ form }: { form: OrderForm }) {
  const { unfinished, resumeUnfinished, dropUnfinished, clientList } = form;
  if (!unfinished) return null;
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
      {customer ? ` o pedido de ${customerName(customer)}` : ' um pedido'}
      {unfinished.items.length > 0 && `, com ${countOf(unfinished.items.length, 'item', 'itens')}`}.
    </ChoiceDialog>
  );
}

function OrderFlexPreview({ draft }: { draft: OrderDraft }) {
  const summary = orderFlex(draft);
  return <FlexResumoCard summary={summary} isLoading={summary.isLoading} flexEnabled={summary.flexEnabled} />;
}

const FailedReads = ({ retry }: { retry: () => void }) => (
  <div className={styles.failed} role="alert">
    <span>Parte dos dados do pedido não pôde ser carregada.</span>
    <Button size="sm" variant="default" onClick={retry}>
      Tentar novamente
    </Button>
  </div>
);

/** Each tab comes back where it was left: a look at the header must not lose the place among sixty lines. */
function useScrollOfTab(tab: OrderTab) {
  const scroller = useRef<HTMLDivElement>(null);
  const places = useRef<Partial<Record<OrderTab, number>>>({});
  useLayoutEffect(() => {
    const box = scroller.current;
    if (!box) return;
    box.scrollTop = places.current[tab] ?? 0;
    const remember = () => {
      places.current[tab] = box.scrollTop;
    };
    box.addEventListener('scroll', remember, { passive: true });
    return () => box.removeEventListener('scroll', remember);
  }, [tab]);
  return scroller;
}
