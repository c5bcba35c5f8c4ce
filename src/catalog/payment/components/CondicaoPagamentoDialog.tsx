/*
 * Describes the form for a payment condition as data and leaves drawing, filling and saving it to
 * RecordDialog. A stored condition makes it an edit; without one the defaults stand for a new
 * record.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { codeField, descriptionField } from '@/shared/recordFields';
import type { RecordField } from '@/shared/recordForm';
import { type PaymentCondition, paymentConditionWrites } from '../data/paymentTerms';

/**
 * The id and campos_custom are left out, so the form has no field or default for them.
 */
type Fields = Omit<PaymentCondition, 'id' | 'campos_custom'>;

/**
 * The type makes the compiler ask for a value here when a required column is added to the row.
 */
const defaults: Fields = {
  codigo: '',
  descricao: '',
  parcelas: 1,
  dias_primeira_parcela: 0,
  intervalo_parcelas: 30,
  valor_minimo_parcela: 0,
  ativo: true,
};

/**
 * An emptied number falls back to its whenEmpty, which is 1 for parcelas and 0 for the others.
 */
const fields: RecordField<Fields>[] = [
  { ...codeField('Ex: 30D'), half: true },
  { name: 'parcelas', label: 'Parcelas', kind: 'whole', min: 1, whenEmpty: 1, half: true },
  descriptionField('Ex: 30 dias'),
  {
    name: 'dias_primeira_parcela',
    label: 'Dias 1ª Parcela',
    kind: 'whole',
    min: 0,
    whenEmpty: 0,
    half: true,
  },
  { name: 'intervalo_parcelas', label: 'Intervalo (dias)', kind: 'whole', min: 0, whenEmpty: 0, half: true },
  { name: 'valor_minimo_parcela', label: 'Valor Mínimo por Parcela (R$)', kind: 'money', whenEmpty: 0 },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

type Props = DialogState & { editingCondicao?: PaymentCondition | null };

/**
 * In toValues a parcelas of 0 or null becomes 1, while 3 stays 3.
 */
export const CondicaoPagamentoDialog = ({ editingCondicao, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Condição de Pagamento', 'Editar Condição']}
    fields={fields}
    defaults={defaults}
    stored={editingCondicao}
    // Fewer than one instalment is none at all.
    toValues={(condition) => ({ ...condition, parcelas: condition.parcelas || 1 })}
    writes={paymentConditionWrites}
  />
);
