/*
 * Renders the header of an order draft as a form that holds no field values of its own. Values are
 * read from `draft`; edits go back as events through `send`, through `chooseCustomer` for the
 * customer, or through `flow` for the draft switch. The payment, seller, branch and operation
 * pickers share one builder that joins a draft field to its rows, its texts and its read state.
 * The offered price tables and payment conditions are worked out from the draft at each render,
 * and a hook at the end puts the first focus on a desktop layout.
 */
import { Switch, Textarea, TextInput } from '@mantine/core';
import { DatePickerInput } from '@mantine/dates';
import { IconCalendar, IconMapPinCheck } from '@tabler/icons-react';
import { useEffect, useMemo, useRef } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { addDays, todayKey } from '@/shared/dates';
import type { OrderForm } from '../../data/useOrderForm';
import { orderChecks } from '../../rules/checks/orderChecks';
import { allowedConditions, allowedPriceTables, tableOf } from '../../rules/header/choices';
import { customerLabel } from '../../rules/header/customer';
import type { OrderHeader } from '../../rules/orderHeader';
import type { SaveFlow } from '../frame/useSaveFlow';
import { HeaderPicker } from './HeaderPicker';
import styles from './header.module.css';
import { customerOptions, labelledText, namedText, optionsOf, tableText } from './headerOptions';

/**
 * Given to the customer picker just while the client list is empty. A search that finds nothing in
 * a filled list gets `undefined` here, so it isn't mistaken for missing offline data.
 */
const NO_CUSTOMERS =
  'Nenhuma carga offline disponível neste aparelho. Conecte-se uma vez para baixar sua carteira.';

/** For whom, at which prices, paid how and delivered when. */
export function HeaderTab({ form, flow }: { form: OrderForm; flow: SaveFlow }) {
  const { draft, send, chooseCustomer, clientList, sellers, optionReads } = form;
  const { market } = draft;
  // Customer and price table are left out of the type because they have their own ways in,
  // `chooseCustomer` and the `priceTableChosen` event. A change to either must not be slipped in
  // as a plain header change.
  const change = (changes: Partial<Omit<OrderHeader, 'clientId' | 'priceTableId'>>) =>
    send({ type: 'headerChanged', changes });
  // Building the options sorts the whole customer list, so it is repeated when `clientList`
  // changes and not at each keystroke in the text fields below.
  const customers = useMemo(() => customerOptions(clientList), [clientList]);
  const table = tableOf(draft);
  /** A choice among rows; one made earlier may not be offered any more. */
  const choice = <Row extends { id: string }>(
    field: 'paymentConditionId' | 'paymentMethodId' | 'vendedorIdOverride' | 'filialId' | 'operacaoId',
    rows: readonly Row[],
    write: (row: Row) => string,
    offered = rows,
  ) => {
    // Searched in `rows`, not in `offered`, so a choice that has since been withdrawn keeps its
    // name. With conditions A and B, only B allowed and A in the draft, the field reads A while
    // the list offers just B.
    const chosen = rows.find(({ id }) => id === draft[field]);
    // Three cases for the text: a row that is found gives its label, an id without a row gives
    // "Selecione...", and an empty field passes its own empty value on.
    return {
      value: draft[field],
      text: chosen ? write(chosen) : draft[field] && 'Selecione...',
      options: optionsOf(offered, write),
      // TypeScript widens a computed key of a union type, so the compiler doesn't check this
      // object closely. The union on `field` is what keeps other keys out.
      onPick: (id: string) => change({ [field]: id }),
      read: optionReads[field],
    };
  };

  const calendar = usePopoverLayer();
  const fields = useFirstChoiceAtDesk(draft.clientId);

  return (
    <div ref={fields} className={styles.fields} data-begun={draft.clientId !== '' || undefined}>
      <HeaderPicker
        label="Cliente"
        required
        noun="o cliente"
        value={draft.clientId}
        text={customerLabel(draft)}
        searchPlaceholder="Buscar cliente..."
        emptyText={clientList.length === 0 ? NO_CUSTOMERS : undefined}
        options={customers}
        onPick={chooseCustomer}
      />
      <HeaderPicker
        label="Tabela de Preços"
        required
        noun="a tabela"
        longNoun="tabela de preços"
        value={draft.priceTableId}
        text={table && tableText(table)}
        options={optionsOf(allowedPriceTables(draft), tableText)}
        onPick={(priceTableId) => send({ type: 'priceTableChosen', priceTableId })}
      />
      <HeaderPicker
        label="Condição de Pagamento"
        required
        noun="a condição"
        longNoun="condição de pagamento"
        {...choice('paymentConditionId', market.conditions, labelledText, allowedConditions(draft))}
        isRefused={orderChecks(draft).conditionNotAllowed}
      />
      <HeaderPicker
        label="Forma de Pagamento"
        required
        noun="a forma"
        longNoun="forma de pagamento"
        {...choice('paymentMethodId', market.methods, labelledText)}
      />
      <TextInput
        label="Ordem de Compra"
        placeholder="Número da OC do cliente"
        value={draft.purchaseOrder}
        onChange={(event) => change({ purchaseOrder: event.currentTarget.value })}
        autoComplete="off"
      />
      {market.isAdmin && (
        <HeaderPicker
          label="Vendedor responsável"
          required
          noun="o vendedor"
          {...choice('vendedorIdOverride', sellers, namedText)}
          disabled={!draft.clientId}
          note={
            draft.clientId &&
            !draft.vendedorIdOverride && (
              <p className={styles.missing}>
                Como administrador, selecione o vendedor responsável pelo pedido.
              </p>
            )
          }
        />
      )}
      <HeaderPicker label="Filial" noun="a filial" {...choice('filialId', market.branches, namedText)} />
      <HeaderPicker
        label="Operação"
        noun="a operação"
        {...choice('operacaoId', market.operations, labelledText)}
      />
      <DatePickerInput
        label="Data de Entrega"
        wrapperProps={{ 'data-obstacle': draft.deliveryDate ? undefined : 'Data de Entrega' }}
        withAsterisk
        placeholder="Selecione a data"
        valueFormat="DD/MM/YYYY"
        popoverProps={calendar}
        value={draft.deliveryDate}
        minDate={addDays(todayKey(), 1)}
        onChange={(deliveryDate) => change({ deliveryDate })}
        leftSection={<IconCalendar size={18} aria-hidden />}
      />
      <Textarea
        className={styles.wide}
        label="Observações"
        placeholder="Observações do pedido..."
        rows={2}
        value={draft.observations}
        onChange={(event) => change({ observations: event.currentTarget.value })}
      />
      {draft.capturedPosition && (
        <p className={`${styles.captured} ${styles.wide}`}>
          <IconMapPinCheck size={18} aria-hidden />
          Localização capturada com sucesso
        </p>
      )}
      <Switch
        className={styles.wide}
        labelPosition="left"
        label="Manter em rascunho"
        checked={draft.keepAsDraft}
        onChange={(event) =>
          event.currentTarget.checked ? flow.setKeepAsDraft(true) : flow.ask('leaveDraft')
        }
      />
    </div>
  );
}

/** At a desk a new order begins with the keyboard, so the customer's field is where it starts. */
function useFirstChoiceAtDesk(clientId: string) {
  // Has to be attached to the element around the pickers; while it is null, the focus call below
  // does nothing.
  const fields = useRef<HTMLDivElement>(null);
  // Only the value from the first render counts, since `useRef` ignores its argument afterwards:
  // choosing or clearing a customer later doesn't move the focus. The layout hook stands before
  // `&&` on purpose, because behind it the hook would be skipped whenever a customer is set, and
  // React needs the same hooks in each render.
  const isWanted = useRef(!useIsBelowDesktop() && clientId === '');
  // Runs on mount and takes the first button in document order. That is the customer's picker as
  // long as it stays first among the fields, so putting another button above it would move the
  // starting point.
  useEffect(() => {
    if (!isWanted.current) return;
    // After the dialog has given the focus to its title.
    const timer = setTimeout(() => fields.current?.querySelector('button')?.focus());
    // If the tab goes away before the timer fires, the focus must not be pulled about afterwards.
    return () => clearTimeout(timer);
  }, []);
  return fields;
}
