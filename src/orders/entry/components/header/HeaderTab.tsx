import { Switch, Textarea, TextInput } from '@mantine/core';
import { DatePickerInput } from '@mantine/dates';
import { IconCalendar, IconMapPinCheck } from '@tabler/icons-react';
import { useMemo } from 'react';
import { addDays, todayKey } from '@/shared/dates';
import type { OrderForm } from '../../data/useOrderForm';
import { allowedConditions, allowedPriceTables, conditionOf, tableOf } from '../../rules/header/choices';
import { customerLabel } from '../../rules/header/customer';
import type { OrderHeader } from '../../rules/orderHeader';
import type { SaveFlow } from '../frame/useSaveFlow';
import { HeaderPicker } from './HeaderPicker';
import styles from './header.module.css';
import { customerOptions, labelledText, namedText, optionsOf, tableText } from './headerOptions';

const NO_CUSTOMERS =
  'Nenhuma carga offline disponível neste aparelho. Conecte-se uma vez para baixar sua carteira.';

/** Of a choice made earlier that the list no longer offers. */
const textOf = <Row extends { id: string }>(
  rows: readonly Row[],
  id: string,
  write: (row: Row) => string,
): string | null => {
  if (!id) return null;
  const row = rows.find((each) => each.id === id);
  return row ? write(row) : 'Selecione...';
};

/** For whom, at which prices, paid how and delivered when. */
export function HeaderTab({ form, flow }: { form: OrderForm; flow: SaveFlow }) {
  const { draft, send, chooseCustomer, clientList, sellers } = form;
  const { market } = draft;
  const change = (changes: Partial<Omit<OrderHeader, 'clientId' | 'priceTableId'>>) =>
    send({ type: 'headerChanged', changes });
  const customers = useMemo(() => customerOptions(clientList), [clientList]);
  const table = tableOf(draft);
  const condition = conditionOf(draft);
  const method = market.methods.find(({ id }) => id === draft.paymentMethodId);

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
        value={draft.paymentConditionId}
        text={condition && labelledText(condition)}
        prompt="Selecione a condição"
        searchPlaceholder="Pesquisar condição..."
        emptyText="Nenhuma condição encontrada."
        options={optionsOf(allowedConditions(draft), labelledText)}
        onPick={(paymentConditionId) => change({ paymentConditionId })}
      />
      <HeaderPicker
        label="Forma de Pagamento"
        required
        title="Selecionar forma de pagamento"
        value={draft.paymentMethodId}
        text={method ? labelledText(method) : null}
        prompt="Selecione a forma"
        searchPlaceholder="Pesquisar forma..."
        emptyText="Nenhuma forma encontrada."
        options={optionsOf(market.methods, labelledText)}
        onPick={(paymentMethodId) => change({ paymentMethodId })}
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
          value={draft.vendedorIdOverride}
          text={textOf(sellers, draft.vendedorIdOverride, namedText)}
          prompt="Selecione o vendedor"
          searchPlaceholder="Pesquisar vendedor..."
          emptyText="Nenhum vendedor encontrado."
          options={optionsOf(sellers, namedText)}
          onPick={(vendedorIdOverride) => change({ vendedorIdOverride })}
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
        value={draft.filialId}
        text={textOf(market.branches, draft.filialId, namedText)}
        prompt="Selecione a filial"
        searchPlaceholder="Pesquisar filial..."
        emptyText="Nenhuma filial encontrada."
        options={optionsOf(market.branches, namedText)}
        onPick={(filialId) => change({ filialId })}
      />
      <HeaderPicker
        label="Operação"
        title="Selecionar operação"
        value={draft.operacaoId}
        text={textOf(market.operations, draft.operacaoId, labelledText)}
        prompt="Selecione a operação"
        searchPlaceholder="Pesquisar operação..."
        emptyText="Nenhuma operação encontrada."
        options={optionsOf(market.operations, labelledText)}
        onPick={(operacaoId) => change({ operacaoId })}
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
