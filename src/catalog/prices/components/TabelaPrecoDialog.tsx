/*
 * Describes the form for creating or editing a price table and hands it to `RecordDialog`, which
 * gets the field list, the starting values, the stored row and the writes. `Fields` ties the
 * defaults and the field list to the same four columns, so one that is missing from `defaults` is
 * a type error.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { codeField } from '@/shared/recordFields';
import type { RecordField } from '@/shared/recordForm';
import { type PriceTable, priceTableWrites } from '../data/priceTables';

type Fields = Pick<PriceTable, 'codigo' | 'nome' | 'percentual_ajuste' | 'ativo'>;

/**
 * An adjustment of 0 leaves the base price as it is: in `priceInTable`, 10 * (1 + 0 / 100) stays
 * 10.
 */
const defaults: Fields = { codigo: '', nome: '', percentual_ajuste: 0, ativo: true };

const fields: RecordField<Fields>[] = [
  { ...codeField('Ex: TAB01'), half: true },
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

type Props = DialogState & { editingTabela?: PriceTable | null };

export const TabelaPrecoDialog = ({ editingTabela, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Tabela de Preço', 'Editar Tabela']}
    fields={fields}
    defaults={defaults}
    stored={editingTabela}
    writes={priceTableWrites}
  />
);
