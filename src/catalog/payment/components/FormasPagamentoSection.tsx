/*
 * Lists the payment methods with RecordList and hands it what it needs to delete a row or to open
 * the dialog for one. It is built like the section for payment conditions, but needs no columns of
 * its own beyond the shared ones.
 */
import { IconCreditCard } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, descriptionColumn } from '@/kit/records/recordCells';
import { useDeleteFormaPagamento, useFormasPagamento } from '../data/paymentTerms';
import { FormaPagamentoDialog } from './FormaPagamentoDialog';

export function FormasPagamentoSection() {
  const forms = useFormasPagamento();
  const remove = useDeleteFormaPagamento();
  return (
    <RecordList
      title="Formas de Pagamento"
      newLabel="Nova Forma"
      query={forms}
      nameOf={(row) => row.descricao}
      columns={[codeColumn(), descriptionColumn(), activeColumn()]}
      empty={{ icon: IconCreditCard, title: 'Nenhuma forma de pagamento cadastrada' }}
      deletion={{
        title: 'Excluir Forma',
        message: 'Tem certeza que deseja excluir esta forma de pagamento? Esta ação não pode ser desfeita.',
        // The mutation expects the id alone, so the row is unpacked here.
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <FormaPagamentoDialog {...state} editingForma={editing} />}
    />
  );
}
