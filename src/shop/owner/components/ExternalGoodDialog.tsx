/*
 * Creates or edits a product that the shop's owner enters by hand. The form is described as data,
 * with defaults, fields and a conversion to columns, and `RecordDialog` does the rest, saving
 * through `externalGoodWrites`.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { RecordField } from '@/shared/recordForm';
import { externalGoodWrites } from '../data/goods';
import type { ExternalGood } from '../rules/goods';

/**
 * Also the source of the type `Values`; the casts allow for what a field can hold besides its
 * default.
 */
const newGood = {
  nome: '',
  fornecedor_nome: null as string | null,
  preco_custo: null as number | null,
  preco_venda: null as number | null,
  estoque: 0 as number | null,
  unidade: 'UN',
  codigo_barras: null as string | null,
  descricao: null as string | null,
};
type Values = typeof newGood;

const fields: readonly RecordField<Values>[] = [
  { name: 'nome', label: 'Nome do Produto', kind: 'text', required: true },
  { name: 'fornecedor_nome', label: 'Fornecedor', kind: 'text', placeholder: 'Ex: Fornecedor ABC' },
  { name: 'preco_custo', label: 'Preço de Custo', kind: 'money', half: true },
  { name: 'preco_venda', label: 'Preço de Venda', kind: 'money', required: true, half: true },
  { name: 'estoque', label: 'Estoque', kind: 'decimal', min: 0, maxDigits: 3, whenEmpty: 0, half: true },
  { name: 'unidade', label: 'Unidade', kind: 'text', placeholder: 'UN', half: true },
  { name: 'codigo_barras', label: 'Código de Barras', kind: 'text' },
  { name: 'descricao', label: 'Descrição', kind: 'text' },
];

/**
 * Called in two steps: the first fixes the shop, the second is left to `RecordDialog` for the
 * values. Emptied texts become null, an emptied unit `UN` and an empty stock 0. The cost price is
 * passed on unchanged, so an unknown cost stays null and does not turn into 0.
 */
const toColumns = (vitrineId: string) => (values: Values) => ({
  ...values,
  vitrine_id: vitrineId,
  fornecedor_nome: values.fornecedor_nome || null,
  preco_venda: values.preco_venda ?? 0,
  estoque: values.estoque ?? 0,
  unidade: values.unidade || 'UN',
  codigo_barras: values.codigo_barras || null,
  descricao: values.descricao || null,
});

type Props = DialogState & { vitrineId: string; editing: ExternalGood | null };

/**
 * In both pairs of texts the first is for a new product and the second for an existing one.
 */
export const ExternalGoodDialog = ({ vitrineId, editing, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Cadastrar Produto Externo', 'Editar Produto']}
    submitLabels={['Cadastrar', 'Salvar']}
    fields={fields}
    defaults={newGood}
    stored={editing}
    toColumns={toColumns(vitrineId)}
    writes={externalGoodWrites}
  />
);
