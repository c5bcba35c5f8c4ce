import { useMemo } from 'react';
import { stateOfOptions } from '@/kit/pickers/pickerOptions';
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

const NONE: Operation[] = [];

/** The commercial operation under which lines are written, by its code. */
export function OperationSelect({ separator = ' — ', ...field }: Props) {
  const operations = useAllOperacoes();
  const { data = NONE } = operations;
  const options = useMemo(
    () =>
      data.map(({ codigo, descricao, ativo }) => ({
        value: codigo,
        label: `${codigo}${separator}${descricao}${ativo ? '' : ' (inativa)'}`,
      })),
    [data, separator],
  );
  return <SelectField {...field} {...stateOfOptions(operations)} options={options} />;
}
