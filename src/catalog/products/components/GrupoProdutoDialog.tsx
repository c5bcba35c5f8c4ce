import { type DialogState, RecordDialog } from '../../components/RecordDialog';
import type { RecordField } from '../../rules/recordForm';
import { type ProductGroup, useSaveGrupoProdutos } from '../data/productGroups';

type Fields = Pick<ProductGroup, 'codigo' | 'nome' | 'descricao' | 'ativo'>;

const defaults: Fields = { codigo: '', nome: '', descricao: '', ativo: true };

const fields: RecordField<Fields>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, placeholder: 'Ex: GRP001', half: true },
  { name: 'nome', label: 'Nome', kind: 'text', required: true, placeholder: 'Nome do grupo', half: true },
  {
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    lines: 3,
    placeholder: 'Descrição do grupo (opcional)',
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

export function GrupoProdutoDialog({
  editingGrupo,
  ...state
}: DialogState & { editingGrupo?: ProductGroup | null }) {
  const save = useSaveGrupoProdutos(editingGrupo);
  return (
    <RecordDialog
      {...state}
      titles={['Novo Grupo de Produtos', 'Editar Grupo de Produtos']}
      submitLabels={['Salvar', 'Salvar']}
      fields={fields}
      defaults={defaults}
      stored={editingGrupo}
      save={(values, newRecordId) => save({ ...values, descricao: values.descricao || null }, newRecordId)}
    />
  );
}
