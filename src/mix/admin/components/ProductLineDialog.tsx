/*
 * Creates or edits a product line in one dialog. RecordDialog holds the form state and does the
 * writing through productLineWrites, while the inputs are drawn here by the render function.
 * Whether a line is new or existing depends only on editing: null means new, with starting values
 * from newLine(count).
 */
import { ColorInput, TextInput } from '@mantine/core';
import type { ProductLine } from '@/catalog/products/data/productLines';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import type { RecordField } from '@/shared/recordForm';
import { productLineWrites } from '../data/productLines';
import { lineColorPalette, newLine } from '../rules/productLine';

/**
 * Taken from newLine, so a value added there becomes known to the fields and the form as well.
 */
type Values = ReturnType<typeof newLine>;

/**
 * Declared apart because it is used twice: once in the checked list and once to draw the input.
 */
const nameField: RecordField<Values> = {
  name: 'nome',
  label: 'Nome',
  kind: 'text',
  placeholder: 'Ex: Premium',
  required: true,
};
const activeField: RecordField<Values> = { name: 'ativo', label: 'Linha ativa', kind: 'switch' };
/**
 * The dialog gets an empty fields list because the inputs are drawn by hand, so the required
 * fields must be named here to be checked. The code's error then comes back through form.errors.
 */
const checked: readonly RecordField<Values>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true },
  nameField,
];

type Props = DialogState & { editing: ProductLine | null; count: number };

/**
 * Nullable columns are filled in before editing: a missing cor becomes undefined, ordem 0 and
 * ativo true. The ?? operator keeps a stored false or 0 as it is. The code has its own input
 * because it is capped at 20 characters and upper-cased while typing, so "premium" is held as
 * "PREMIUM".
 */
export const ProductLineDialog = ({ editing, count, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Linha de Produto', 'Editar Linha de Produto']}
    fields={[]}
    checkedFields={checked}
    defaults={newLine(count)}
    stored={
      editing && {
        ...editing,
        cor: editing.cor ?? undefined,
        ordem: editing.ordem ?? 0,
        ativo: editing.ativo ?? true,
      }
    }
    writes={productLineWrites}
  >
    {(form) => (
      <>
        <TextInput
          label="Código"
          placeholder="EX: PREMIUM"
          required
          maxLength={20}
          value={form.values.codigo}
          error={form.errors?.codigo}
          onChange={(event) => form.onChange({ codigo: event.currentTarget.value.toUpperCase() })}
        />
        <RecordFields fields={[nameField]} {...form} />
        <ColorInput
          label="Cor"
          swatches={lineColorPalette}
          swatchesPerRow={10}
          closeOnColorSwatchClick
          value={form.values.cor}
          onChange={(cor) => form.onChange({ cor })}
        />
        <RecordFields fields={[activeField]} {...form} />
      </>
    )}
  </RecordDialog>
);
