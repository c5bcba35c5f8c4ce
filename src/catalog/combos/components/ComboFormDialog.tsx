/*
 * Creates or edits a combo with a fixed list of products. Until the first change the form shows a
 * draft derived from the loaded combo, or from the defaults for a new one; after that it shows the
 * edited copy held in state. Header fields, added products and line edits all go through change,
 * which also keeps the draft as it stood before the first edit. Submitting checks the header, then
 * sends either the whole new combo or the columns that differ from that earlier draft. The totals
 * are worked out from the current lines on each render.
 */
import { Badge, Group, Stack, Text } from '@mantine/core';
import { IconPackage } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { SelectField } from '@/kit/pickers/SelectField';
import { RecordFields } from '@/kit/records/RecordFields';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { changedColumns } from '@/shared/changedColumns';
import { newId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { errorsAfterChange, fieldErrors, loadedValues, type RecordField } from '@/shared/recordForm';
import { useAllProdutos } from '../../products/data/products';
import { useCombo, useCreateCombo, useUpdateCombo } from '../data/fixedCombos';
import { type Combo, type ComboWithItens, comboTotal, wholePercent } from '../rules/combo';
import { addComboLine, type ComboLine, comboItems, comboLines } from '../rules/comboDraft';
import { ComboLineRow } from './ComboLineRow';

/**
 * The suggested price is left out because it is not typed in here and writtenCombo does not send
 * it.
 */
type Header = Omit<Combo, 'id' | 'preco_sugerido'>;
type Draft = { header: Header; lines: ComboLine[] };

const defaults: Header = {
  codigo: '',
  nome: '',
  descricao: '',
  desconto_percentual: 0,
  ativo: true,
  permitir_desconto_b2b: false,
  data_inicio: null,
  data_fim: null,
};

/**
 * Drives both the drawing of the header and its check in submit, so a rule changed here affects
 * both. The lines are not covered by it; the submit button is disabled while there are none.
 */
const fields: RecordField<Header>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, placeholder: 'Ex: CMB001', half: true },
  { name: 'nome', label: 'Nome', kind: 'text', required: true, placeholder: 'Ex: Kit Verão', half: true },
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2, placeholder: 'Descrição do combo...' },
  {
    name: 'desconto_percentual',
    label: 'Desconto (%)',
    kind: 'percent',
    min: 0,
    max: 100,
    rangeText: 'O desconto deve ficar entre 0 e 100',
    placeholder: 'Ex: 10',
    description: 'Percentual de economia exibido ao cliente',
  },
  { name: 'ativo', label: 'Combo ativo', kind: 'switch', half: true },
  {
    name: 'permitir_desconto_b2b',
    label: 'Aplicar desconto no B2B',
    kind: 'switch',
    half: true,
    description: 'Se ativado, o desconto percentual será aplicado automaticamente no carrinho B2B',
  },
  {
    name: 'data_inicio',
    label: 'Data de Início',
    kind: 'date',
    half: true,
    placeholder: 'Sem data de início',
    description: 'Deixe em branco para ativar imediatamente',
  },
  {
    name: 'data_fim',
    label: 'Data de Fim',
    kind: 'date',
    half: true,
    notBefore: 'data_inicio',
    placeholder: 'Sem data de fim',
    description: 'Deixe em branco para não expirar',
  },
];

/**
 * Without a combo the lines start empty. This runs on each render until something is edited, so it
 * must stay free of side effects.
 */
const draftOf = (combo: ComboWithItens | null | undefined): Draft => ({
  header: loadedValues(defaults, combo),
  lines: combo ? comboLines(combo) : [],
});

/**
 * Brings a draft into the form that is saved: texts trimmed, a missing description as '' and a
 * missing discount as 0. Submit uses it for both sides of its comparison, so a name that merely
 * gained a trailing space does not differ.
 */
const writtenCombo = ({ header, lines }: Draft) => ({
  ...header,
  codigo: header.codigo.trim(),
  nome: header.nome.trim(),
  descricao: header.descricao?.trim() ?? '',
  desconto_percentual: header.desconto_percentual ?? 0,
  itens: comboItems(lines),
});

export function ComboFormDialog({
  open,
  onOpenChange,
  editingComboId,
}: DialogState & { editingComboId?: string | null }) {
  const isEditing = !!editingComboId;
  const combo = useFreshStart(useCombo(editingComboId ?? null, open), open && isEditing);
  // Null means nothing has been changed yet. That also tells the dialog whether there are changes,
  // and lets late-arriving data fill the form without overwriting typed values.
  const [edited, setEdited] = useState<Draft | null>(null);
  /** As it was when the first change was made. */
  const [loaded, setLoaded] = useState<Draft | null>(null);
  const [errors, setErrors] = useState({});
  const create = useCreateCombo();
  const update = useUpdateCombo();
  const draft = edited ?? draftOf(isEditing ? combo.data : null);
  const { header, lines } = draft;
  // A new combo needs no loading. When editing, the form waits for the data, but once something
  // was edited it stays on screen even if the query has no data for a moment.
  const isReady = !isEditing || edited !== null || !!combo.data;

  // Dropping the edits makes the draft follow the stored combo or the defaults again. The returned
  // id is sent with a creation, so it is known before the write and does not come from its answer.
  const newComboId = useOnOpen(open, () => {
    setEdited(null);
    setErrors({});
  });
  const close = () => onOpenChange(false);

  // Errors are set even when there are none, which clears old messages. With errors left nothing
  // is sent; otherwise the promise is returned so that the form dialog can follow the save.
  function submit() {
    const found = fieldErrors(fields, header);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    const written = writtenCombo(draft);
    return closeWhenDone(
      editingComboId
        ? update.mutateAsync({
            id: editingComboId,
            ...changedColumns(writtenCombo(loaded ?? draft), written),
          })
        : create.mutateAsync({ id: newComboId, ...written }),
      close,
    );
  }

  // Merges into the draft of the current render, not into pending state. Two calls in one event
  // would keep just the second, so changes to header and lines that belong together must go in one
  // call.
  function change(changes: Partial<Draft>) {
    // Taken just at the first change, while draft is still the untouched one. Later changes must
    // not replace it, or the comparison at saving would miss the earlier edits.
    if (!edited) setLoaded(draft);
    setEdited({ ...draft, ...changes });
  }
  // Finds the line by its own id, not by its product, and copies it, so the other lines keep their
  // identity.
  const changeLine = (id: string, changes: Partial<ComboLine>) =>
    change({ lines: lines.map((line) => (line.id === id ? { ...line, ...changes } : line)) });

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={isEditing ? 'Editar Combo' : 'Novo Combo'}
      submitLabel={isEditing ? 'Salvar Alterações' : 'Criar Combo'}
      submitDisabled={!isReady || !header.codigo.trim() || !header.nome.trim() || lines.length === 0}
      onSubmit={submit}
      changed={edited !== null}
      size="xl"
    >
      {isReady ? (
        <>
          <RecordFields
            fields={fields}
            values={header}
            errors={errors}
            onChange={(changes) => {
              change({ header: { ...header, ...changes } });
              setErrors((before) => errorsAfterChange(before, changes));
            }}
          />
          <ProductAdder
            lines={lines}
            onAdd={(product) => change({ lines: addComboLine(lines, product, newId()) })}
          />
          <Text fw={600}>Itens do Combo ({lines.length})</Text>
          {lines.length === 0 && (
            <MessageCard
              icon={IconPackage}
              title="Nenhum produto adicionado"
              text="Busque e adicione produtos ao combo acima"
            />
          )}
          {lines.map((line) => (
            <ComboLineRow
              key={line.id}
              line={line}
              onChange={(changes) => changeLine(line.id, changes)}
              onRemove={() => change({ lines: lines.filter((other) => other.id !== line.id) })}
            />
          ))}
          {lines.length > 0 && (
            <ComboTotals
              count={lines.length}
              total={comboTotal(comboItems(lines))}
              discount={header.desconto_percentual ?? 0}
            />
          )}
        </>
      ) : (
        <QueryState query={combo} loading={<PageSpinner />}>
          {() => null}
        </QueryState>
      )}
    </FormDialog>
  );
}

type AllProducts = NonNullable<ReturnType<typeof useAllProdutos>['data']>;
/**
 * One shared array while the products load. A fresh [] written as the default would differ on each
 * render and make the options below be rebuilt each time.
 */
const NO_PRODUCTS: AllProducts = [];

function ProductAdder({
  lines,
  onAdd,
}: {
  lines: readonly ComboLine[];
  onAdd: (product: AllProducts[number]) => void;
}) {
  const productList = useAllProdutos();
  const { data: products = NO_PRODUCTS } = productList;
  // Products already in the combo stay in the list but are disabled and marked as added, so they
  // can be found yet not picked twice. Inactive ones can still be picked and carry '(inativo)' in
  // their label. The lines are a dependency because adding or removing one changes these marks.
  const options = useMemo(() => {
    const added = new Set(lines.map((line) => line.produto_id));
    return products.map((product) => ({
      value: product.id,
      label: `${product.codigo} ${product.nome}${product.ativo ? '' : ' (inativo)'}`,
      description: added.has(product.id) ? 'Já adicionado' : formatMoney(product.preco_base ?? 0),
      disabled: added.has(product.id),
    }));
  }, [products, lines]);
  return (
    <SelectField
      label="Adicionar Produto"
      placeholder="Buscar produto por nome ou código..."
      query={productList}
      emptyText="Nenhum produto encontrado"
      options={options}
      value={null}
      onChange={(id) => {
        // The field works as a button-like picker: its value is fixed to null, so it is empty
        // again after each pick. A cleared or unknown id finds no product and adds nothing.
        const product = products.find((one) => one.id === id);
        if (product) onAdd(product);
      }}
    />
  );
}

function ComboTotals({ count, total, discount }: { count: number; total: number; discount: number }) {
  // The discount is a percentage, not a fraction: 10 on a total of 200 saves 20, and 180 is shown
  // as the price. At 0 the saving is 0, and the badge, the struck-out original and the saving line
  // are left out.
  const saving = (total * discount) / 100;
  return (
    <Group justify="space-between" align="flex-end">
      <Group gap="xs">
        <Text>{count} produto(s)</Text>
        {discount > 0 && <Badge color="green">Economia de {wholePercent(discount)}%</Badge>}
      </Group>
      <Stack gap={0} align="flex-end" ml="auto">
        <Text size="sm" c="dimmed">
          {discount > 0 ? 'Valor original: ' : 'Preço Total do Combo:'}
          {discount > 0 && <s>{formatMoney(total)}</s>}
        </Text>
        <Text size="xl" fw={650}>
          {formatMoney(total - saving)}
        </Text>
        {discount > 0 && (
          <Text size="sm" c="green">
            Cliente economiza {formatMoney(saving)}
          </Text>
        )}
      </Stack>
    </Group>
  );
}
