/*
 * Offers the commercial operations in a clearable select whose value is the operation's code, or
 * null once cleared.
 */
import { useCallback } from 'react';
import { SelectField } from '@/kit/pickers/SelectField';
import { type Operation, useAllOperacoes } from '../../data/operations';

type Props = {
  label: string;
  hideLabel?: boolean;
  placeholder?: string;
  /** Between code and description. */
  separator?: string;
  value: string | null;
  onChange: (code: string | null) => void;
};

/** The commercial operation under which lines are written, by its code. */
export function OperationSelect({ separator = ' — ', ...field }: Props) {
  const operations = useAllOperacoes();
  // Keeps the same function between renders until the separator changes. Inactive operations stay
  // in the list, marked in their label, so a code already in use still finds its name.
  const toOption = useCallback(
    ({ codigo, descricao, ativo }: Operation) => ({
      value: codigo,
      label: `${codigo}${separator}${descricao}${ativo ? '' : ' (inativa)'}`,
    }),
    [separator],
  );
  return <SelectField {...field} clearable query={operations} toOption={toOption} />;
}
