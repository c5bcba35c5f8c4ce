/*
 * Turns customers, price tables and other coded rows into picker options, each with the row's id
 * as value and a "code - name" text as label. The text functions are kept apart from `optionsOf`
 * so that a picker can write its chosen row exactly as the list does. Customers take their own
 * path: each name is worked out once, used for sorting and then reused in the label.
 */
import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { formatNumber } from '@/shared/numbers';
import { compareTexts, joinFilled } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';
import type { Labelled, OrderCustomer, OrderTable } from '../../rules/market';

/** " (+5%)", or nothing for a table that leaves the prices alone. */
function adjustmentText({ percentual_ajuste }: OrderTable): string {
  // The plus is added by hand, while a negative figure brings its own sign.
  const percent = toNumber(percentual_ajuste);
  return percent === 0 ? '' : ` (${percent > 0 ? '+' : ''}${formatNumber(percent)}%)`;
}

/**
 * Code 7, name Varejo and an adjustment of 5 give "7 - Varejo (+5%)"; with 0 the text ends after
 * the name.
 */
export const tableText = (table: OrderTable) => `${table.codigo} - ${table.nome}${adjustmentText(table)}`;
export const labelledText = ({ codigo, descricao }: Labelled) => `${codigo} - ${descricao}`;
export const namedText = ({ codigo, nome }: { codigo: string | null; nome: string }) => `${codigo} - ${nome}`;

export const optionsOf = <Row extends { id: string }>(
  rows: readonly Row[],
  textOf: (row: Row) => string,
): PickerOption[] => rows.map((row) => ({ value: row.id, label: textOf(row) }));

function customerDetails({ nome_fantasia, razao_social, cidade, uf }: OrderCustomer): string | undefined {
  // The registered name is added just where a trade name exists and differs from it, so the same
  // name isn't written twice.
  const registered = nome_fantasia && razao_social !== nome_fantasia ? razao_social : null;
  // Campinas and SP give "Campinas/SP"; without a state the slash goes too.
  const place = `${cidade ?? ''}${uf ? `/${uf}` : ''}`;
  // An empty text becomes `undefined`, so the option has no description at all.
  return joinFilled([registered, place], '\n') || undefined;
}

/** By the names that are shown, wherever the customers were read from. */
export const customerOptions = (customers: readonly OrderCustomer[]): PickerOption[] =>
  customers
    .map((customer) => ({ customer, name: customerNameOf(customer) ?? '' }))
    .sort((a, b) => compareTexts(a.name, b.name))
    .map(({ customer, name }) => ({
      value: customer.id,
      label: `${customer.codigo} - ${name}`,
      description: customerDetails(customer),
    }));
