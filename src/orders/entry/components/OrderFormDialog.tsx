import { Button, CloseButton, Modal } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { useModulos } from '@/access/data/useModulos';
import { OnScreen } from '@/backend/queries';
import { pressEscape } from '@/kit/dialogs/backButton';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { useLayer } from '@/kit/dialogs/layers';
import { MessageCard } from '@/kit/lists/MessageCard';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { errorMessageOf } from '@/shared/errors';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { useOrderCatalog } from '../data/useMarket';
import { type OrderForm, type OrderFormInputs, useOrderForm } from '../data/useOrderForm';
import { isDirty, type OrderDraft } from '../rules/draft';
import styles from './frame/frame.module.css';
import { OfflineOrderBadge } from './frame/OfflineOrderBadge';
import { useBackGuard } from './frame/useBackGuard';
import { OrderFormBody } from './OrderFormBody';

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
  if (!open) return <CatalogAtHand />;
  return (
    <OnScreen value={true}>
      <OpenOrderForm {...props} />
    </OnScreen>
  );
}

function CatalogAtHand() {
  const [isIdle, setIsIdle] = useState(false);
  // The page that offers the form comes first.
  useEffect(() => runWhenIdle(() => setIsIdle(true)), []);
  return isIdle ? <CatalogReads /> : null;
}

function CatalogReads() {
  useOrderCatalog();
  return null;
}

function OpenOrderForm({ onOpenChange, ...inputs }: Omit<OrderFormDialogProps, 'open'>) {
  const form = useOrderForm({ ...inputs, onSaved: () => onOpenChange(false) });
  const { draft } = form;
  const close = () => {
    form.forgetTyped();
    onOpenChange(false);
  };
  const { pedidoInteligentePermitido } = useModulos();
  const isTop = useLayer(true, { watchesBackButton: true });
  const isAsking = useRef(false);

  /** Answers whether the form stays open for now. */
  function requestClose(): boolean {
    // An order on its way can't be taken back, and a refused one must still be here.
    if (form.isSaving) return true;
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
    pressEscape();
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
    >
      <header className={styles.head}>
        <div className={styles.titles}>
          <Modal.Title className={styles.title} tabIndex={-1} data-autofocus>
            {titleOf(draft, inputs.orderId)}
          </Modal.Title>
          {draft.keepAsDraft && <span className={styles.draftBadge}>Rascunho</span>}
        </div>
        <OfflineOrderBadge isEditing={Boolean(inputs.orderId)} />
        <CloseButton aria-label="Fechar" onClick={requestClose} />
      </header>
      {form.isLoading ? (
        <Opening form={form} />
      ) : (
        <OrderFormBody form={form} hasSmartOrder={pedidoInteligentePermitido} onCancel={requestClose} />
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
