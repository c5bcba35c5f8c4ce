/*
 * Asks how much of one product a customer has in stock and saves the count. The entry is kept as
 * text, and the number is derived from it at each render; phones fill it through the keypad, other
 * devices through a text field. Saving either reaches the server or keeps the count on the device,
 * and the notice tells which. Only after one of these does the dialog pass the number on and
 * close.
 */
import { TextInput, UnstyledButton } from '@mantine/core';
import { useState } from 'react';
import { isStockTooLarge, STOCK_TOO_LARGE } from '@/catalog/stock/rules/stockStatus';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { NumericKeypadDialog } from '@/kit/fields/NumericKeypadDialog';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { notice } from '@/shared/notices';
import { formatNumber, parseNumber } from '@/shared/numbers';
import { useRegisterStockCheck } from '../data/stockChecks';
import styles from './stockCheck.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clienteId: string;
  productId: string;
  productCode: string;
  productName: string;
  onSaved: (quantity: number) => void;
};

/** How many units of a product stand on the customer's shelf. */
export function StockCheckDialog({
  open,
  onOpenChange,
  clienteId,
  productId,
  productCode,
  productName,
  onSaved,
}: Props) {
  const { register, isOnline } = useRegisterStockCheck();
  const isPhone = useIsPhone();
  // Held as text so that a half-typed number is not rewritten while the user types. The keypad's
  // number is turned into text with a decimal comma before it is stored here.
  const [text, setText] = useState('0');
  const [isTyping, setIsTyping] = useState(false);
  // Text that yields no number counts as 0, and so does a negative one, so save always has a
  // number to work with.
  const quantity = Math.max(0, parseNumber(text) ?? 0);

  async function save() {
    if (isStockTooLarge(quantity)) return notice.error(STOCK_TOO_LARGE);
    // Decides, once the write is over, which message a count gets that stayed on the device.
    const wasOnline = isOnline;
    let hasArrived: boolean;
    try {
      // False is not a failure: the count is then kept on the device. A real failure throws and
      // lands in the catch.
      hasArrived = await register.mutateAsync({
        cliente_id: clienteId,
        produto_id: productId,
        quantidade_estoque: quantity,
      });
    } catch (error) {
      // The mutation has told the user; the number stays for another try.
      console.error('Erro ao registrar estoque:', error);
      // Leaves before onSaved and onOpenChange, so the caller gets no unsaved number and the
      // dialog stays open.
      return;
    }
    if (hasArrived) notice.success('Estoque PDV registrado');
    else if (wasOnline) notice.warning('Estoque salvo neste aparelho, mas ainda não chegou ao servidor');
    else notice.success('Estoque salvo offline (sincronizará quando online)');
    // Also runs when the count has not reached the server yet, so the caller must not take it as
    // proof of arrival.
    onSaved(quantity);
    onOpenChange(false);
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={
        <span className={styles.title}>
          Estoque no PDV {!isOnline && <StatusPill tone="warning" label="Offline" size="sm" />}
        </span>
      }
      size="sm"
      changed={false}
      submitLabel={register.isPending ? 'Salvando...' : 'Salvar'}
      onSubmit={save}
    >
      <p className={styles.hint}>Informe a quantidade em estoque no ponto de venda.</p>
      <div className={styles.product}>
        <code>{productCode}</code>
        <b>{productName}</b>
      </div>
      {isPhone ? (
        <div>
          <span className={styles.label}>Quantidade em Estoque</span>
          <UnstyledButton
            className={styles.number}
            aria-label={`Quantidade em Estoque ${formatNumber(quantity, 3)}`}
            onClick={() => setIsTyping(true)}
          >
            {formatNumber(quantity, 3)}
          </UnstyledButton>
        </div>
      ) : (
        <TextInput
          label="Quantidade em Estoque"
          placeholder="0"
          inputMode="decimal"
          autoComplete="off"
          data-autofocus
          classNames={{ input: styles.typed }}
          value={text}
          onFocus={(event) => event.currentTarget.select()}
          onChange={(event) => setText(event.currentTarget.value)}
        />
      )}
      {isTyping && (
        <NumericKeypadDialog
          open
          onOpenChange={setIsTyping}
          title="Quantidade em Estoque"
          value={quantity}
          decimalPlaces={0}
          onConfirm={(typed) => setText(String(typed).replace('.', ','))}
        />
      )}
    </FormDialog>
  );
}
