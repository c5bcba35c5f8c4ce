/*
 * Lists the payment conditions and wires creating, editing and deleting them into RecordList. The
 * rows come from the shared query, and the dialog gets the row being edited under the name
 * editingCondicao.
 */
import { IconCalendarDollar } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, descriptionColumn } from '@/kit/records/recordCells';
import { countOf } from '@/shared/text';
import { useCondicoesPagamento, useDeleteCondicaoPagamento } from '../data/paymentTerms';
import { CondicaoPagamentoDialog } from './CondicaoPagamentoDialog';

/**
 * The parcelas cell reads 0 or null as 1, giving "1x", the same rule the dialog applies before it
 * saves.
 */
export function CondicoesPagamentoSection() {
  const conditions = useCondicoesPagamento();
  const remove = useDeleteCondicaoPagamento();
  return (
    <RecordList
      title="Condições de Pagamento"
      newLabel="Nova Condição"
      query={conditions}
      nameOf={(row) => row.descricao}
      columns={[
        codeColumn(),
        descriptionColumn(),
        { key: 'parcelas', title: 'Parcelas', cell: (row) => `${row.parcelas || 1}x` },
        {
          key: 'primeira',
          title: '1ª Parcela',
          // Zero days is a real value here, so just a null is replaced, by 0.
          cell: (row) => countOf(row.dias_primeira_parcela ?? 0, 'dia', 'dias'),
        },
        {
          key: 'intervalo',
          title: 'Intervalo',
          // A null interval counts as 0 days too, not as the 30 that a new condition starts with.
          cell: (row) => countOf(row.intervalo_parcelas ?? 0, 'dia', 'dias'),
        },
        activeColumn(),
      ]}
      empty={{ icon: IconCalendarDollar, title: 'Nenhuma condição de pagamento cadastrada' }}
      deletion={{
        title: 'Excluir Condição',
        message:
          'Tem certeza que deseja excluir esta condição de pagamento? Esta ação não pode ser desfeita.',
        // The mutation takes the bare id, not the row.
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <CondicaoPagamentoDialog {...state} editingCondicao={editing} />}
    />
  );
}
