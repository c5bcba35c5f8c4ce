/*
 * Describes the form for a payment method as data for RecordDialog, which edits editingForma when
 * there is one and otherwise starts from the defaults.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { codeField, descriptionField } from '@/shared/recordFields';
import type { RecordField } from '@/shared/recordForm';
import { type PaymentForm, paymentFormWrites } from '../data/paymentTerms';

/**
 * Pick limits the form to these three columns; another one has to be added here, in the defaults
 * and in the fields.
 */
type Fields = Pick<PaymentForm, 'codigo' | 'descricao' | 'ativo'>;

/**
 * A new method starts out active.
 */
const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  codeField('Ex: BOL'),
  descriptionField('Ex: Boleto Bancário'),
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

type Props = DialogState & { editingForma?: PaymentForm | null };

export const FormaPagamentoDialog = ({ editingForma, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Forma de Pagamento', 'Editar Forma']}
    fields={fields}
    defaults={defaults}
    stored={editingForma}
    writes={paymentFormWrites}
  />
);
