import { Switch, Textarea, TextInput } from '@mantine/core';
import { DatePickerInput } from '@mantine/dates';
import { IconCalendar, IconMapPinCheck } from '@tabler/icons-react';
import { useMemo } from 'react';
import { addDays, todayKey } from '@/shared/dates';
import type { OrderForm } from '../../data/useOrderForm';
import { allowedConditions, allowedPriceTables, tableOf } from '../../rules/header/choices';
import { customerLabel } from '../../rules/header/customer';
import type { OrderHeader } from '../../rules/orderHeader';
import type { SaveFlow } from '../frame/useSaveFlow';
import { HeaderPicker } from './HeaderPicker';
import styles from './header.module.css';
import { customerOptions, labelledText, namedText, optionsOf, tableText } from './headerOptions';

const NO_CUSTOMERS =
  'Nenhuma carga offline disponível neste aparelho. Conecte-se uma vez para baixar sua carteira.';

/** For whom, at which prices, paid how and delivered when. */
export function HeaderTab({ form, flow }: { form: OrderForm; flow: SaveFlow }) {
  const { draft, send, chooseCustomer, clientList, sellers } = form;
  const { market } = draft;
  const change = (changes: Partial<Omit<OrderHeader, 'clientId' | 'priceTableId'>>) =>
    send({ type: 'headerChanged', changes });
  const customers = useMemo(() => customerOptions(clientList), [clientList]);
  const table = tableOf(draft);
  /** A choice among rows; one made earlier may not be offered any more. */
  const choice = <Row extends { id: string }>(
    field: 'paymentConditionId' | 'paymentMethodId' | 'vendedorIdOverride' | 'filialId' | 'operacaoId',
    rows: readonly Row[],
    write: (row: Row) => string,
    offered = rows,
  ) => {
    const chosen = rows.find(({ id }) => id === draft[field]);
    return {
      value: draft[field],
      text: chosen ? write(chosen) : draft[field] && 'Selecione...',
      options: optionsOf(offered, write),
      onPick: (id: string) => change({ [field]: id }),
    };
  };

  return (
    <div className={styles.fields} data-begun={draft.clientId !== '' || undefined}>
      <HeaderPicker
        label="Cliente"
        required
        title="Selecionar cliente"
        value={draft.clientId}
        text={customerLabel(draft)}
        prompt="Selecione o cliente"
        searchPlaceholder="Buscar cliente..."
        emptyText={clientList.length === 0 ? NO_CUSTOMERS : 'Nenhum cliente encontrado.'}
        options={customers}
        onPick={chooseCustomer}
      />
      <HeaderPicker
        label="Tabela de Preços"
        required
        title="Selecionar tabela de preços"
        value={draft.priceTableId}
        text={table && tableText(table)}
        prompt="Selecione a tabela"
        searchPlaceholder="Pesquisar tabela..."
        emptyText="Nenhuma tabela encontrada."
        options={optionsOf(allowedPriceTables(draft), tableText)}
        onPick={(priceTableId) => send({ type: 'priceTableChosen', priceTableId })}
      />
      <HeaderPicker
        label="Condição de Pagamento"
        required
        title="Selecionar condição de pagamento"
        prompt="Selecione a condição"
        searchPlaceholder="Pesquisar condição..."
        emptyText="Nenhuma condição encontrada."
        {...choice('paymentConditionId', market.conditions, labelledText, allowedConditions(draft))}
      />
      <HeaderPicker
        label="Forma de Pagamento"
        required
        title="Selecionar forma de pagamento"
        prompt="Selecione a forma"
        searchPlaceholder="Pesquisar forma..."
        emptyText="Nenhuma forma encontrada."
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
          title="Selecionar vendedor"
          prompt="Selecione o vendedor"
          searchPlaceholder="Pesquisar vendedor..."
          emptyText="Nenhum vendedor encontrado."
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
      <HeaderPicker
        label="Filial"
        title="Selecionar filial"
        prompt="Selecione a filial"
        searchPlaceholder="Pesquisar filial..."
        emptyText="Nenhuma filial encontrada."
        {...choice('filialId', market.branches, namedText)}
      />
      <HeaderPicker
        label="Operação"
        title="Selecionar operação"
        prompt="Selecione a operação"
        searchPlaceholder="Pesquisar operação..."
        emptyText="Nenhuma operação encontrada."
        {...choice('operacaoId', market.operations, labelledText)}
      />
      <DatePickerInput
        label="Data de Entrega"
        withAsterisk
        placeholder="Selecione a data"
        valueFormat="DD/MM/YYYY"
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
