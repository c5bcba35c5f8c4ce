/*
 * Creates or edits a combo, its own fields and its product lines, in one form with a single save.
 * The field values live in `useDialogForm`; the lines come from the stored combo until the user
 * first touches them, and from then on live in the dialog's state. Submitting checks both and
 * sends an existing combo together with what the user had seen of it. Until the goods on sale have
 * loaded, nothing can be submitted, since the save needs their list.
 */
import { ActionIcon, Button, Stack, Text } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { QuantityField } from '@/kit/fields/QuantityField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { RecordFields } from '@/kit/records/RecordFields';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { newId as newKey } from '@/shared/ids';
import { errorsAfterChange, fieldErrors, loadedValues, type RecordField } from '@/shared/recordForm';
import { priceTag } from '../../rules/markup';
import { type SoldGood, useSoldGoods } from '../data/goods';
import { type Combo, useSaveCombo } from '../data/promotions';
import { type ComboDraftLine, draftLines, individualSum, lineColumns } from '../rules/combo';
import { dateFields, periodColumns, withDays } from '../rules/period';
import styles from './Promotions.module.css';

/**
 * `Values` is derived from these defaults. Without the casts TypeScript would take the empty
 * fields as null only and refuse a text or a price.
 */
const newCombo = {
  nome: '',
  descricao: null as string | null,
  preco_combo: null as number | null,
  imagem_url: null as string | null,
  data_inicio: null as string | null,
  data_fim: null as string | null,
};
type Values = typeof newCombo;

const fields: readonly RecordField<Values>[] = [
  { name: 'nome', label: 'Nome', kind: 'text', placeholder: 'Kit Lanche Completo', required: true },
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2 },
  { name: 'preco_combo', label: 'Preço do combo', kind: 'money', required: true },
  { name: 'imagem_url', label: 'URL da imagem', kind: 'text', placeholder: 'https://…' },
  ...dateFields,
];

/**
 * Applied to the seen values as well as to the present ones, so that both are compared in the same
 * form: an empty description and a missing one are both null and count as no change. The 0 only
 * satisfies the type, as the price is a required field checked before.
 */
const toColumns = (values: Values) => ({
  nome: values.nome,
  descricao: values.descricao || null,
  preco_combo: values.preco_combo ?? 0,
  imagem_url: values.imagem_url || null,
  ...periodColumns(values),
});

/**
 * `editing` is null for a new combo.
 */
type Props = DialogState & { vitrineId: string; editing: Combo | null };

/** A kit with its products; both are saved together. */
export function ComboDialog({ open, onOpenChange, vitrineId, editing }: Props) {
  const goods = useSoldGoods(vitrineId);
  const save = useSaveCombo();
  // Null means that no line has been touched. `seen` keeps the lines as they were before the first
  // change, and later changes carry it along untouched.
  const [edited, setEdited] = useState<{ lines: ComboDraftLine[]; seen: ComboDraftLine[] } | null>(null);
  // Holds the messages by field name, plus one under `lines` for the products.
  const [errors, setErrors] = useState<Partial<Record<string, string>>>({});
  const {
    form: values,
    seen,
    seenRow,
    change,
    newId,
  } = useDialogForm(open, withDays(loadedValues(newCombo, editing)), editing);
  // Changes and messages from an earlier opening must not show up in the next one.
  useOnOpen(open, () => {
    setEdited(null);
    setErrors({});
  });
  // A new combo has no stored lines and starts with an empty list.
  const lines = edited?.lines ?? draftLines(editing?.vitrine_combo_itens ?? []);

  function submit(sold: readonly SoldGood[]) {
    const found = fieldErrors(fields, values);
    // One message serves all lines; `ComboLines` shows it only beneath those without a product.
    if (lines.some(({ good }) => good === null)) found.lines = 'Escolha o produto';
    // Set even when nothing was found, which clears the messages of the last attempt.
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    const columns = toColumns(values);
    // A new combo is sent with all its columns and its shop, an existing one with its changes
    // only. The lines go as a whole in both cases. `seenLines` is null for a new combo; for an
    // existing one with untouched lines it equals the lines sent.
    return closeWhenDone(
      save.mutateAsync({
        id: editing?.id ?? newId,
        combo: editing
          ? changedColumns(toColumns(seen), columns, { fields, seenRow })
          : { ...columns, vitrine_id: vitrineId },
        lines: lines.map(lineColumns),
        seenLines: editing && (edited?.seen ?? lines).map(lineColumns),
        sold,
      }),
      () => onOpenChange(false),
    );
  }

  // `changed` is true once a line was touched and otherwise undefined, never false, because the
  // lines are kept outside the form's own values.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={editing ? 'Editar Combo' : 'Novo Combo'}
      submitLabel={editing ? 'Salvar' : 'Criar'}
      submitDisabled={!goods.data}
      changed={edited !== null || undefined}
      onSubmit={() => goods.data && submit(goods.data)}
      size="lg"
    >
      <RecordFields
        fields={fields}
        values={values}
        errors={errors}
        onChange={(more) => {
          change(more);
          // Works on the messages before it, so that one still standing for another field is not
          // lost.
          setErrors((before) => errorsAfterChange(before, more));
        }}
      />
      {/* Without the prices the saving shown in the shop would be made up. */}
      <QueryState query={goods}>
        {(sold) => (
          <ComboLines
            lines={lines}
            onChange={(next) => setEdited({ lines: next, seen: edited?.seen ?? lines })}
            sold={sold}
            error={errors.lines}
          />
        )}
      </QueryState>
    </FormDialog>
  );
}

type LinesProps = {
  lines: readonly ComboDraftLine[];
  onChange: (lines: ComboDraftLine[]) => void;
  sold: readonly SoldGood[];
  error?: string;
};

/**
 * Keeps no state of its own: each action builds a new list and hands it to `onChange`, and the
 * given lines are never altered.
 */
function ComboLines({ lines, onChange, sold, error }: LinesProps) {
  // Replaces the line at one place with a changed copy and passes the others on as they are.
  const change = (place: number, changes: Partial<ComboDraftLine>) =>
    onChange(lines.map((line, index) => (index === place ? { ...line, ...changes } : line)));
  const options = sold.map(({ id, nome, preco }) => ({ value: id, label: `${nome} - ${priceTag(preco)}` }));
  // The key of a line, not its place, identifies its row, so removing the first of three leaves
  // the other two fields with their own contents. An emptied quantity becomes 1, as the field
  // takes whole numbers from 1 up.
  return (
    <Stack gap="sm" mt="md">
      <div className={parts.toolbar} data-spread>
        <b>Itens do combo</b>
        <Button
          variant="default"
          leftSection={<IconPlus size={18} aria-hidden />}
          onClick={() => onChange([...lines, { key: newKey(), good: null, tipo: 'interno', quantidade: 1 }])}
        >
          Adicionar
        </Button>
      </div>
      {lines.map((line, place) => (
        <div key={line.key} className={styles.line}>
          <SelectField
            label={`Produto ${place + 1}`}
            placeholder="Selecionar produto..."
            options={options}
            valueLabel="Produto fora da vitrine"
            value={line.good}
            error={line.good === null ? error : undefined}
            onChange={(good) => {
              // The type follows the chosen product. If the product is not among those sold, the
              // line keeps the type it had.
              const tipo = sold.find(({ id }) => id === good)?.tipo ?? line.tipo;
              // Both values go in one call. Two calls would each start from the same `lines`, and
              // the second would undo the first.
              change(place, { good, tipo });
            }}
          />
          <QuantityField
            label="Quantidade"
            min={1}
            maxDigits={0}
            value={line.quantidade}
            onChange={(quantidade) => change(place, { quantidade: quantidade || 1 })}
          />
          <ActionIcon
            aria-label={`Remover produto ${place + 1}`}
            onClick={() => onChange(lines.filter((_, index) => index !== place))}
          >
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </div>
      ))}
      {lines.length > 0 && <Text fw={600}>Soma individual: {priceTag(individualSum(lines, sold))}</Text>}
    </Stack>
  );
}
