import { type CustomerType, useSaveTipoCliente } from '../data/customerTypes';
import type { RecordField } from '../rules/recordForm';
import { type DialogState, RecordDialog } from './RecordDialog';

type Fields = Pick<CustomerType, 'codigo' | 'descricao' | 'ativo'>;

const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  {
    name: 'codigo',
    label: 'Código',
    kind: 'text',
    maxLength: 20,
    required: true,
    requiredText: 'Código é obrigatório',
    placeholder: 'Ex: VAR',
  },
  {
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    maxLength: 100,
    required: true,
    requiredText: 'Descrição é obrigatória',
    placeholder: 'Ex: Varejo',
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch', description: 'Tipo de cliente disponível para uso' },
];

export function TipoClienteDialog({
  tipoCliente,
  ...state
}: DialogState & { tipoCliente?: CustomerType | null }) {
  const save = useSaveTipoCliente(tipoCliente);
  return (
    <RecordDialog
      {...state}
      titles={['Novo Tipo de Cliente', 'Editar Tipo de Cliente']}
      submitLabels={['Cadastrar', 'Salvar']}
      fields={fields}
      defaults={defaults}
      stored={tipoCliente}
      save={save}
    />
  );
}
