import { memo, useMemo } from 'react';
import { SelectField } from '@/kit/pickers/SelectField';
import { useGruposProdutosAtivos } from '../../products/data/productGroups';

type Props = { value: string; onChange: (group: string) => void };

export const GroupFilter = memo(function GroupFilter({ value, onChange }: Props) {
  const { data: groups } = useGruposProdutosAtivos();
  const options = useMemo(
    () => [
      { value: 'all', label: 'Todos os grupos' },
      { value: 'sem-grupo', label: 'Sem grupo' },
      ...(groups ?? []).map(({ id, nome }) => ({ value: id, label: nome })),
    ],
    [groups],
  );
  return (
    <SelectField
      label="Grupo"
      hideLabel
      options={options}
      value={value}
      onChange={(group) => onChange(group ?? 'all')}
    />
  );
});
