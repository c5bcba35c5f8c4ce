/*
 * Picks the product group by which the stock list is filtered, putting two fixed choices beside
 * the active groups from the query.
 */
import { memo } from 'react';
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import { useGruposProdutosAtivos } from '../../products/data/productGroups';

/**
 * These values share one space with the group ids. A cleared field comes back as 'all', so the
 * caller never receives null.
 */
const BESIDE_GROUPS = [
  { value: 'all', label: 'Todos os grupos' },
  { value: 'sem-grupo', label: 'Sem grupo' },
];

type Props = { value: string; onChange: (group: string) => void };

export const GroupFilter = memo(function GroupFilter({ value, onChange }: Props) {
  return (
    <SelectField
      label="Grupo"
      hideLabel
      options={BESIDE_GROUPS}
      query={useGruposProdutosAtivos()}
      toOption={namedOption}
      value={value}
      onChange={(group) => onChange(group ?? 'all')}
    />
  );
});
