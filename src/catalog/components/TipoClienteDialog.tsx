import { type CustomerType, useSaveTipoCliente } from '../data/customerTypes';
import { codeField, descriptionField } from '../rules/masterFields';
import type { RecordField } from '../rules/recordForm';
import { MasterDialog } from './MasterDialog';
import type { DialogState } from './RecordDialog';

type Fields = Pick<CustomerType, 'codigo' | 'descricao' | 'ativo'>;

const defaults: Fields = { codigo: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  { ...codeField('Ex: VAR'), requiredText: 'Código é obrigatório' },
  { ...descriptionField('Ex: Varejo'), requiredText: 'Descrição é obrigatória' },
  { name: 'ativo', label: 'Ativo', kind: 'switch', description: 'Tipo de cliente disponível para uso' },
];

type Props = DialogState & { tipoCliente?: CustomerType | null };

export const TipoClienteDialog = ({ tipoCliente, ...state }: Props) => (
  <MasterDialog
    {...state}
    titles={['Novo Tipo de Cliente', 'Editar Tipo de Cliente']}
    submitLabels={['Cadastrar', 'Salvar']}
    fields={fields}
    defaults={defaults}
    stored={tipoCliente}
    useSave={useSaveTipoCliente}
  />
);
