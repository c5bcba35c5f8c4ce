import { MasterDialog } from '../../components/MasterDialog';
import type { DialogState } from '../../components/RecordDialog';
import { codeField, descriptionField } from '../../rules/masterFields';
import type { RecordField } from '../../rules/recordForm';
import { type PaymentForm, useSaveFormaPagamento } from '../data/paymentTerms';

type Fields = Pick<PaymentForm, 'codigo' | 'descricao' | 'ativo'>;

const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  codeField('Ex: BOL'),
  descriptionField('Ex: Boleto Bancário'),
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

type Props = DialogState & { editingForma?: PaymentForm | null };

export const FormaPagamentoDialog = ({ editingForma, ...state }: Props) => (
  <MasterDialog
    {...state}
    titles={['Nova Forma de Pagamento', 'Editar Forma']}
    fields={fields}
    defaults={defaults}
    stored={editingForma}
    useSave={useSaveFormaPagamento}
  />
);
