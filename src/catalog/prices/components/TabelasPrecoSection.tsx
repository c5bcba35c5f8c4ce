/*
 * Lists the price tables and ties three tasks to each row: editing it, deleting it and managing
 * its product prices. The list gets its rows from `useTabelasPreco` and opens `TabelaPrecoDialog`
 * for new and edited tables. The dialog for product prices stands beside the list, and its state
 * is held here, since a row action opens it.
 */
import { ActionIcon } from '@mantine/core';
import { IconCurrencyReal, IconTags } from '@tabler/icons-react';
import { useState } from 'react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, nameColumn } from '@/kit/records/recordCells';
import { formatPercent } from '@/shared/numbers';
import {
  countPricesOfTable,
  type PriceTable,
  useDeleteTabelaPreco,
  useTabelasPreco,
} from '../data/priceTables';
import { PrecosProdutoDialog } from './PrecosProdutoDialog';
import { TabelaPrecoDialog } from './TabelaPrecoDialog';

export function TabelasPrecoSection() {
  const tables = useTabelasPreco();
  const remove = useDeleteTabelaPreco();
  // Kept apart from `isPricing`: closing sets only the flag, so the dialog still has its table
  // while it goes away.
  const [priced, setPriced] = useState<PriceTable | null>(null);
  const [isPricing, setIsPricing] = useState(false);
  return (
    <>
      <RecordList
        title="Tabelas de Preço"
        newLabel="Nova Tabela"
        query={tables}
        nameOf={(row) => row.nome}
        columns={[
          codeColumn(),
          nameColumn(),
          {
            key: 'ajuste',
            title: 'Ajuste (%)',
            align: 'right',
            // A table without an adjustment is shown as 0 percent.
            cell: (row) => formatPercent(row.percentual_ajuste ?? 0),
          },
          activeColumn(),
        ]}
        empty={{ icon: IconTags, title: 'Nenhuma tabela de preço cadastrada' }}
        rowActions={(row) => (
          <ActionIcon
            title="Gerenciar preços"
            aria-label={`Gerenciar preços de ${row.nome}`}
            onClick={() => {
              // Both states are set in one handler, and React renders them together, so the dialog
              // never opens with the table of an earlier click.
              setPriced(row);
              setIsPricing(true);
            }}
          >
            <IconCurrencyReal size={19} aria-hidden />
          </ActionIcon>
        )}
        deletion={{
          title: 'Excluir Tabela',
          message: 'Tem certeza que deseja excluir esta tabela de preço? Esta ação não pode ser desfeita.',
          // Hands the deletion the number of product prices stored under this table.
          along: ({ id }) => countPricesOfTable(id),
          remove: (row) => remove.mutate(row.id),
        }}
        dialog={({ editing, ...state }) => <TabelaPrecoDialog {...state} editingTabela={editing} />}
      />
      <PrecosProdutoDialog open={isPricing} onOpenChange={setIsPricing} tabela={priced} />
    </>
  );
}
