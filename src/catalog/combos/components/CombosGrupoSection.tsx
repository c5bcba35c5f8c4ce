/*
 * Lists the combos that give a discount from a minimum quantity on, and wires the list to its
 * query, its deletion and its dialog. `RecordList` supplies the row being edited, which goes to
 * `ComboGrupoDialog` as `comboGrupo` while the rest of the dialog state is passed through. The
 * visibility button uses the scope `combo_grupo`, which keeps these rules apart from those of the
 * other kinds of combo in the same table.
 */
import { Badge } from '@mantine/core';
import { IconStack2 } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, nameColumn, validityColumn } from '@/kit/records/recordCells';
import { countOf } from '@/shared/text';
import { useCombosGrupo, useDeleteComboGrupo } from '../data/groupCombos';
import { wholePercent } from '../rules/combo';
import { ComboGrupoDialog } from './ComboGrupoDialog';
import { VisibilityButton } from './VisibilityButton';

export function CombosGrupoSection() {
  const combos = useCombosGrupo();
  const remove = useDeleteComboGrupo();
  return (
    <RecordList
      title="Combos Mix (Por Quantidade)"
      newLabel="Novo Combo Mix"
      query={combos}
      nameOf={(row) => row.nome}
      columns={[
        codeColumn(),
        nameColumn(),
        {
          key: 'minimo',
          title: 'Qtd Mínima',
          // A missing minimum is shown as 0; `countOf` gets both the singular and the plural word.
          cell: (row) => (
            <Badge color="gray" miw="max-content">
              {countOf(row.quantidade_minima ?? 0, 'item', 'itens')}
            </Badge>
          ),
        },
        {
          key: 'desconto',
          title: 'Desconto',
          cell: (row) => (
            <Badge color="green" miw="max-content">
              {wholePercent(row.desconto_percentual)}%
            </Badge>
          ),
        },
        {
          key: 'produtos',
          title: 'Produtos',
          // Counts the linked products, with 0 when the relation is absent. The no-break space
          // keeps number and word on one line.
          cell: (row) => `${row.combos_grupo_produtos?.length ?? 0}\u00a0produto(s)`,
        },
        validityColumn(),
        activeColumn(),
      ]}
      empty={{
        icon: IconStack2,
        title: 'Nenhum combo mix cadastrado',
        text: 'Crie combos que dão desconto quando o cliente compra uma quantidade mínima de produtos elegíveis',
      }}
      rowActions={(row) => <VisibilityButton combo={row} escopo="combo_grupo" />}
      deletion={{
        title: 'Excluir Combo Mix',
        message: 'Tem certeza que deseja excluir este combo mix? Esta ação não pode ser desfeita.',
        // Only the id is needed, as the delete works on the combo's own table.
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <ComboGrupoDialog {...state} comboGrupo={editing} />}
    />
  );
}
