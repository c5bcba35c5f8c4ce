import { type DialogState, RecordDialog } from '../../components/RecordDialog';
import type { RecordField } from '../../rules/recordForm';
import { type PriceTable, useSaveTabelaPreco } from '../data/priceTables';

type Fields = Pick<PriceTable, 'codigo' | 'nome' | 'percentual_ajuste' | 'ativo'>;

const defaults: Fields = { codigo: '', nome: '', percentual_ajuste: 0, ativo: true };

const fields: RecordField<Fields>[] = [
  {
    name: 'codigo',
    label: 'Código',
    kind: 'text',
    maxLength: 20,
    required: true,
    placeholder: 'Ex: TAB01',
    half: true,
  },
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    maxLength: 100,
    required: true,
    placeholder: 'Ex: Tabela Padrão',
    half: true,
  },
  {
    name: 'percentual_ajuste',
    label: 'Percentual de Ajuste (%)',
    kind: 'decimal',
    whenEmpty: 0,
    placeholder: '0',
    description: 'Percentual aplicado sobre o preço base dos produtos',
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

export function TabelaPrecoDialog({
  editingTabela,
  ...state
}: DialogState & { editingTabela?: PriceTable | null }) {
  const save = useSaveTabelaPreco(editingTabela);
  return (
    <RecordDialog
      {...state}
      titles={['Nova Tabela de Preço', 'Editar Tabela']}
      fields={fields}
      defaults={defaults}
      stored={editingTabela}
      save={save}
    />
  );
}
