/*
 * Creates or edits a product group in a dialog. The field list, the starting values and the table
 * writes are handed to RecordDialog, which runs the form. A group in editingGrupo is passed on as
 * the stored record, and the open state goes through untouched.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { RecordField } from '@/shared/recordForm';
import { type ProductGroup, productGroupWrites } from '../data/productGroups';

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

type Props = DialogState & { editingGrupo?: ProductGroup | null };

/**
 * An emptied description is stored as null, not as an empty string: '' becomes null, while
 * 'Bebidas' stays as typed.
 */
export const GrupoProdutoDialog = ({ editingGrupo, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Novo Grupo de Produtos', 'Editar Grupo de Produtos']}
    submitLabels={['Salvar', 'Salvar']}
    fields={fields}
    defaults={defaults}
    stored={editingGrupo}
    toColumns={(values) => ({ ...values, descricao: values.descricao || null })}
    writes={productGroupWrites}
  />
);
