/*
 * Creates or edits a combo that gives its discount on a group of eligible products. On opening,
 * the stored row is copied into local state: header values, product entries, and a settled copy of
 * both to compare with later. Edits then touch just that state, and the product list is ticked and
 * priced through the entries. Submitting settles and checks the values, requires at least one
 * product, and sends the whole combo or the columns that differ from the copy taken at opening.
 */
import { Group, Text } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { MoneyField } from '@/kit/fields/MoneyField';
import { CheckList } from '@/kit/records/CheckList';
import { RecordFields } from '@/kit/records/RecordFields';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import {
  errorsAfterChange,
  fieldErrors,
  loadedValues,
  type RecordField,
  settledValues,
} from '@/shared/recordForm';
import { useProductItems } from '../../products/components/useProductChoices';
import { useCreateComboGrupo, useUpdateComboGrupo } from '../data/groupCombos';
import type { GroupCombo } from '../rules/combo';
import { type GroupEntry, toggleGroupEntry } from '../rules/comboDraft';
import { OperationSelect } from './OperationSelect';

/**
 * The products are left out because they are kept as entries in a state of their own and join the
 * header again in submit.
 */
type Values = Omit<GroupCombo, 'id' | 'combos_grupo_produtos'>;

const defaults: Values = {
  codigo: '',
  nome: '',
  descricao: '',
  quantidade_minima: 1,
  quantidade_maxima_item: null,
  desconto_percentual: 0,
  ativo: true,
  permitir_desconto_b2b: false,
  data_inicio: null,
  data_fim: null,
};

/**
 * Used for drawing, for settling empty values and for checking. The maximum per item has no
 * whenEmpty because empty is a meaning of its own there; its minimum of 1 is also why a stored 0
 * has to be turned into null on opening.
 */
const fields: RecordField<Values>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, placeholder: 'CMG001', half: true },
  { name: 'nome', label: 'Nome', kind: 'text', required: true, placeholder: 'Promo Mix Bebidas', half: true },
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2, placeholder: 'Descrição da promoção...' },
  {
    name: 'quantidade_minima',
    label: 'Qtd. Mínima',
    kind: 'whole',
    required: true,
    min: 1,
    whenEmpty: 1,
    half: true,
  },
  {
    name: 'desconto_percentual',
    label: 'Desconto (%)',
    kind: 'percent',
    required: true,
    whenEmpty: 0,
    min: 0,
    max: 100,
    rangeText: 'O desconto deve ficar entre 0 e 100',
    half: true,
  },
  {
    name: 'quantidade_maxima_item',
    label: 'Qtd. Máxima por Item',
    kind: 'whole',
    min: 1,
    rangeText: 'Informe 1 ou mais, ou deixe em branco para não limitar',
    placeholder: 'Sem limite',
  },
  { name: 'data_inicio', label: 'Data Início', kind: 'date', half: true },
  { name: 'data_fim', label: 'Data Fim', kind: 'date', notBefore: 'data_inicio', half: true },
  { name: 'ativo', label: 'Ativo', kind: 'switch', half: true },
  {
    name: 'permitir_desconto_b2b',
    label: 'Aplicar desconto no B2B',
    kind: 'switch',
    half: true,
    description: 'Se ativado, o desconto será aplicado automaticamente no carrinho B2B',
  },
];

export function ComboGrupoDialog({
  open,
  onOpenChange,
  comboGrupo,
}: DialogState & { comboGrupo?: GroupCombo | null }) {
  const [values, setValues] = useState(defaults);
  // Baseline for the update: it must have the same shape as the combo built in submit, with the
  // products under the same key.
  const [loaded, setLoaded] = useState({});
  // The row as it was when the dialog opened. The prop may be replaced by a newer row while the
  // user types, so the update passes this one along with the comparison.
  const [seenRow, setSeenRow] = useState(comboGrupo);
  const [entries, setEntries] = useState<GroupEntry[]>([]);
  const [errors, setErrors] = useState({});
  const [search, setSearch] = useState('');
  // Derived from the entries instead of stored, so ticks and prices cannot disagree about which
  // products are in the group.
  const selected = entries.map((entry) => entry.produto_id);
  const products = useProductItems(search, 'Nenhum produto encontrado', selected, open);
  const create = useCreateComboGrupo();
  const update = useUpdateComboGrupo();

  // All local state is refilled here, which is what removes the leftovers of an earlier opening.
  // The returned id is used for a creation alone; an update takes the id of the row.
  const newComboId = useOnOpen(open, () => {
    const stored = loadedValues(defaults, comboGrupo);
    // Stored 0 means no limit, just as an empty field does.
    const begun = { ...stored, quantidade_maxima_item: stored.quantidade_maxima_item || null };
    // Keeps three columns of each stored product row, the ones an entry is edited by. Other
    // columns would otherwise travel into the comparison and the write. A new combo starts with an
    // empty list.
    const produtos = (comboGrupo?.combos_grupo_produtos ?? []).map(
      ({ produto_id, operacao, preco_unitario }) => ({ produto_id, operacao, preco_unitario }),
    );
    setValues(begun);
    setEntries(produtos);
    // Settled in the same way as in submit, so a value that is filled in merely by settling is not
    // taken for an edit. It is built from begun, because the state set above is not readable until
    // the next render.
    setLoaded({ ...settledValues(fields, begun), produtos });
    setSeenRow(comboGrupo);
    setErrors({});
    setSearch('');
  });
  const close = () => onOpenChange(false);

  function submit() {
    // Settling comes before the check, so the values that are checked are the ones that are sent.
    const settled = settledValues(fields, values);
    const found = fieldErrors(fields, settled);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    // The entries are not among the fields, so fieldErrors cannot report an empty list; it is told
    // by a notice instead and nothing is sent.
    if (entries.length === 0) return notice.error('Selecione ao menos um produto elegível');
    const combo = { ...settled, produtos: entries };
    return closeWhenDone(
      comboGrupo
        ? update.mutateAsync({ id: comboGrupo.id, ...changedColumns(loaded, combo, { seenRow }) })
        : create.mutateAsync({ id: newComboId, ...combo }),
      close,
    );
  }

  // Works on the latest entries rather than those of the render, so quick changes to operation and
  // price of one product both survive. An id without an entry changes nothing.
  const changeEntry = (id: string, changes: Partial<GroupEntry>) =>
    setEntries((before) =>
      before.map((entry) => (entry.produto_id === id ? { ...entry, ...changes } : entry)),
    );

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={comboGrupo ? 'Editar Combo por Grupo' : 'Novo Combo por Grupo'}
      submitLabel={comboGrupo ? 'Salvar' : 'Criar'}
      onSubmit={submit}
      size="lg"
    >
      <Text size="sm" c="dimmed">
        {comboGrupo
          ? 'Edite os detalhes do combo mix'
          : 'Crie um combo que aplica desconto quando a quantidade mínima de produtos elegíveis é atingida'}
      </Text>
      <RecordFields
        fields={fields}
        values={values}
        errors={errors}
        onChange={(changes) => {
          // Both updates build on the latest state, so several field changes before a render add
          // up instead of replacing each other.
          setValues((before) => ({ ...before, ...changes }));
          setErrors((before) => errorsAfterChange(before, changes));
        }}
      />
      <Text fw={600}>Produtos Elegíveis * ({entries.length} selecionados)</Text>
      <CheckList
        label="Produtos elegíveis"
        {...products}
        selected={selected}
        onToggle={(id) => setEntries((before) => toggleGroupEntry(before, id))}
        search={search}
        onSearchChange={setSearch}
        placeholder="Buscar produtos..."
        selectedFirst
        details={(id) => {
          // A product that is not selected has no entry, so no operation or price inputs are drawn
          // for it.
          const entry = entries.find((one) => one.produto_id === id);
          return (
            entry && (
              <Group grow gap="xs">
                <OperationSelect
                  label="Operação"
                  hideLabel
                  placeholder="Operação"
                  value={entry.operacao}
                  onChange={(operacao) => changeEntry(id, { operacao })}
                />
                <MoneyField
                  aria-label="Preço"
                  placeholder="Preço"
                  value={entry.preco_unitario}
                  onChange={(preco_unitario) => changeEntry(id, { preco_unitario })}
                />
              </Group>
            )
          );
        }}
      />
    </FormDialog>
  );
}
