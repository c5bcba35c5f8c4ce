/*
 * Shows the buttons beside an open line: register its shelf stock, look at its sales history,
 * remove it. The first two appear only where they can work, and removal goes to the draft as an
 * event with the line's id. Whether the history dialog is open is the only state kept here.
 */
import { ActionIcon } from '@mantine/core';
import { IconClipboardCheck, IconHistory, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { ProductSalesHistoryDialog } from '../search/ProductSalesHistoryDialog';
import styles from './items.module.css';
import type { LineProps } from './lineContext';

/**
 * `compact` merely drops the hover titles of the first two buttons; their `aria-label` stays in
 * both layouts.
 */
type Props = Pick<LineProps, 'item' | 'context' | 'hasSalesHistory'> & { compact: boolean };

/** What else can be done with an open line. */
export function LineActions({ item, context, hasSalesHistory, compact }: Props) {
  // The history needs a customer code as well as known sales, because the dialog looks up one
  // product for one customer.
  const { send, customerCode, customerName, onStockCheck } = context;
  // The dialog is mounted while this is true and hands its own closing back through the setter, so
  // it starts afresh at each opening.
  const [showsHistory, setShowsHistory] = useState(false);
  return (
    <>
      <div className={styles.actions}>
        {onStockCheck && (
          <ActionIcon
            aria-label="Registrar estoque no PDV"
            title={compact ? undefined : 'Registrar estoque no PDV'}
            onClick={() => onStockCheck(item)}
          >
            <IconClipboardCheck size={20} aria-hidden />
          </ActionIcon>
        )}
        {hasSalesHistory && customerCode && (
          <ActionIcon
            aria-label="Histórico de vendas"
            title={compact ? undefined : 'Ver histórico de vendas deste produto para o cliente'}
            onClick={() => setShowsHistory(true)}
          >
            <IconHistory size={20} aria-hidden />
          </ActionIcon>
        )}
        <ActionIcon
          aria-label={`Remover ${item.productName}`}
          onClick={() => send({ type: 'lineRemoved', lineId: item.id })}
        >
          <IconTrash size={20} aria-hidden />
        </ActionIcon>
      </div>

      {showsHistory && (
        <ProductSalesHistoryDialog
          open
          onOpenChange={setShowsHistory}
          productCodigo={item.productCode}
          productNome={item.productName}
          clienteCodigo={customerCode}
          clienteNome={customerName}
        />
      )}
    </>
  );
}
