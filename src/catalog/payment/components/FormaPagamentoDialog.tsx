import { type DialogState, RecordDialog } from '../../components/RecordDialog';
import type { RecordField } from '../../rules/recordForm';
import { type PaymentForm, useSaveFormaPagamento } from '../data/paymentTerms';

type Fields = Pick<PaymentForm, 'codigo' | 'descricao' | 'ativo'>;

const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', maxLength: 20, required: true, placeholder: 'Ex: BOL' },
  {
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    maxLength: 100,
    required: true,
    placeholder: 'Ex: Boleto Bancário',
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

export function FormaPagamentoDialog({
  editingForma,
  ...state
}: DialogState & { editingForma?: PaymentForm | null }) {
  const save = useSaveFormaPagamento(editingForma);
  return (
    <RecordDialog
      {...state}
      titles={['Nova Forma de Pagamento', 'Editar Forma']}
      fields={fields}
      defaults={defaults}
      stored={editingForma}
      save={save}
    />
  );
}
