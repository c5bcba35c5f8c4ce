/*
 * Lists the fixed product combos with validity, price and discount, and lets the user switch one
 * on or off straight from the table. Unlike the other combo lists, its dialog receives just the id
 * of the edited row, which is undefined for a new combo. Visibility rules are kept under the scope
 * `combo`.
 */
import { Badge, Switch } from '@mantine/core';
import { IconPackage } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { codeColumn, nameColumn, validityColumn } from '@/kit/records/recordCells';
import { formatMoney } from '@/shared/money';
import { useCombos, useDeleteCombo, useToggleComboAtivo } from '../data/fixedCombos';
import { wholePercent } from '../rules/combo';
import { ComboFormDialog } from './ComboFormDialog';
import { VisibilityButton } from './VisibilityButton';

export function CombosSection() {
  const combos = useCombos();
  const remove = useDeleteCombo();
  const toggle = useToggleComboAtivo();
  return (
    <RecordList
      title="Combos de Produtos"
      newLabel="Novo Combo"
      query={combos}
      nameOf={(row) => row.nome}
      columns={[
        codeColumn(),
        nameColumn(),
        validityColumn(),
        {
          key: 'preco',
          title: 'Preço Total',
          align: 'right',
          // A combo without a suggested price is shown with a price of 0.
          cell: (row) => formatMoney(row.preco_sugerido ?? 0),
        },
        {
          key: 'desconto',
          title: 'Desconto',
          // `Number` accepts numeric text as well as numbers. Null becomes 0 and undefined becomes
          // NaN, and neither is above 0, so both show a dash like a discount of 0.
          cell: (row) =>
            Number(row.desconto_percentual) > 0 ? (
              <Badge color="green" miw="max-content">
                {wholePercent(row.desconto_percentual)}%
              </Badge>
            ) : (
              '-'
            ),
        },
        {
          key: 'ativo',
          title: 'Status',
          // The switch is controlled by the row, so its lasting position comes from the combos
          // query and not from the click. The change is written at once, without a confirmation.
          cell: (row) => (
            <Switch
              aria-label={`${row.nome} ativo`}
              display="inline-block"
              style={{ verticalAlign: 'middle' }}
              checked={row.ativo}
              onChange={(event) => toggle.mutate({ id: row.id, ativo: event.currentTarget.checked })}
            />
          ),
        },
      ]}
      empty={{ icon: IconPackage, title: 'Nenhum combo cadastrado' }}
      rowActions={(row) => <VisibilityButton combo={row} escopo="combo" />}
      deletion={{
        title: 'Excluir Combo',
        message: 'Tem certeza que deseja excluir este combo? Esta ação não pode ser desfeita.',
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <ComboFormDialog {...state} editingComboId={editing?.id} />}
    />
  );
}
