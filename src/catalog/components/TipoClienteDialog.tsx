/*
 * Describes the form for a customer type as data and leaves state, checks and saving to
 * RecordDialog. The stored row, if there is one, selects editing; without it the defaults fill a
 * new record.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { codeField, descriptionField } from '@/shared/recordFields';
import type { RecordField } from '@/shared/recordForm';
import { type CustomerType, customerTypeWrites } from '../data/customerTypes';

/**
 * Limits the form to the columns that a person edits; the id is not among them.
 */
type Fields = Pick<CustomerType, 'codigo' | 'descricao' | 'ativo'>;

/**
 * A new type starts out active.
 */
const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  { ...codeField('Ex: VAR'), requiredText: 'Código é obrigatório' },
  { ...descriptionField('Ex: Varejo'), requiredText: 'Descrição é obrigatória' },
  { name: 'ativo', label: 'Ativo', kind: 'switch', description: 'Tipo de cliente disponível para uso' },
];

type Props = DialogState & { tipoCliente?: CustomerType | null };

export const TipoClienteDialog = ({ tipoCliente, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Novo Tipo de Cliente', 'Editar Tipo de Cliente']}
    submitLabels={['Cadastrar', 'Salvar']}
    fields={fields}
    defaults={defaults}
    stored={tipoCliente}
    writes={customerTypeWrites}
  />
);
