/*
 * Lists the bonus combos with their operation, number of eligible products and tiers, and wires in
 * deletion, visibility and the edit dialog. Rows come from `useCombosMixBonus`, and the row being
 * edited is handed whole to `ComboMixBonusDialog`, which fills its form from it. Visibility rules
 * are kept under the scope `combo_mix_bonus`.
 */
import { Badge } from '@mantine/core';
import { IconGift } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, nameColumn, validityColumn } from '@/kit/records/recordCells';
import { useCombosMixBonus, useDeleteComboMixBonus } from '../data/mixBonusCombos';
import { ComboMixBonusDialog } from './ComboMixBonusDialog';
import { VisibilityButton } from './VisibilityButton';

export function CombosMixBonusSection() {
  const combos = useCombosMixBonus();
  const remove = useDeleteComboMixBonus();
  return (
    <RecordList
      title="Combo Mix Bonificação"
      newLabel="Novo Combo"
      query={combos}
      nameOf={(row) => row.nome}
      columns={[
        codeColumn(),
        nameColumn(),
        { key: 'operacao', title: 'Operação', cell: (row) => row.operacao || '—' },
        {
          key: 'elegiveis',
          title: 'Elegíveis',
          // Read without a fallback, as are the tiers below, so the query has to deliver both as
          // arrays, even when empty.
          cell: (row) => (
            <Badge color="gray" miw="max-content">
              {row.elegiveis.length}
            </Badge>
          ),
        },
        {
          key: 'faixas',
          title: 'Faixas (qtd → bônus)',
          // Tiers appear in the order they arrive: 25 with 1 and 50 with 4 read as 25→1 • 50→4. No
          // tiers give an empty cell.
          cell: (row) =>
            row.faixas
              .map((tier) => `${tier.qtd_venda_minima}→${tier.qtd_bonus_maxima}`)
              .join('\u00a0 •\u00a0 '),
        },
        validityColumn(),
        activeColumn(),
      ]}
      empty={{
        icon: IconGift,
        title: 'Nenhum combo de bonificação cadastrado',
        text: 'Defina faixas (ex.: 25→1, 50→4, 100→10) com produtos bonificados e preço unitário.',
      }}
      rowActions={(row) => <VisibilityButton combo={row} escopo="combo_mix_bonus" />}
      deletion={{
        title: 'Excluir Combo Mix Bonificação',
        message: 'Tem certeza? Esta ação não pode ser desfeita.',
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <ComboMixBonusDialog {...state} combo={editing} />}
    />
  );
}
