import { useMemo } from 'react';
import { SelectField } from '@/kit/pickers/SelectField';
import { type Operation, useAllOperacoes } from '../../data/operations';

type Props = {
  label: string;
  hideLabel?: boolean;
  placeholder?: string;
  value: string | null;
  onChange: (code: string | null) => void;
};

const NONE: Operation[] = [];

/** The commercial operation under which lines are written, by its code. */
export function OperationSelect(props: Props) {
  const { data = NONE } = useAllOperacoes();
  const options = useMemo(
    () =>
      data.map(({ codigo, descricao, ativo }) => ({
        value: codigo,
        label: `${codigo} - ${descricao}${ativo ? '' : ' (inativa)'}`,
      })),
    [data],
  );
  return <SelectField {...props} options={options} />;
}
