/*
 * Creates or edits one markup rule of a shop in a dialog. The values sit in one flat object
 * whatever the kind of rule, and the kind chosen in tipo_filtro decides which pickers stand
 * between the head and foot fields. On the way to the database, toColumns turns that object into a
 * row and keeps only the filter columns of the chosen kind. The same form serves both cases: a
 * stored row fills it for editing, null leaves it with the defaults of a new rule.
 */
import { Stack } from '@mantine/core';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import type { RecordField } from '@/shared/recordForm';
import { markupRuleKinds } from '../../rules/markup';
import { useProductCategories } from '../data/goods';
import {
  type MarkupRuleRow,
  markupRuleWrites,
  useProductGroups,
  useShopCategories,
} from '../data/promotions';

/**
 * Values is derived from this object, so the casts matter: a bare null would be typed as null
 * alone, and the form could then hold no text or number there.
 */
const newRule = {
  nome: '',
  tipo_filtro: 'geral' as string,
  categoria_nome: null as string | null,
  categoria_id: null as string | null,
  grupo_id: null as string | null,
  preco_min: null as number | null,
  preco_max: null as number | null,
  markup_percentual: null as number | null,
  prioridade: 0 as number | null,
};
type Values = typeof newRule;

/**
 * The choices are built from markupRuleKinds, so a kind added there shows up here by itself. If it
 * has a filter of its own, it also needs its picker in the dialog and its line in toColumns.
 */
const head: readonly RecordField<Values>[] = [
  {
    name: 'nome',
    label: 'Nome da regra',
    kind: 'text',
    placeholder: 'Ex: Markup Bebidas 30%',
    required: true,
  },
  {
    name: 'tipo_filtro',
    label: 'Tipo de filtro',
    kind: 'choice',
    required: true,
    options: Object.entries(markupRuleKinds).map(([value, label]) => ({ value, label })),
  },
];
/**
 * Drawn only for a rule by price band. Neither bound is required, and an empty maximum is
 * announced as having no limit.
 */
const band: readonly RecordField<Values>[] = [
  { name: 'preco_min', label: 'Preço mínimo', kind: 'money', half: true },
  { name: 'preco_max', label: 'Preço máximo', kind: 'money', placeholder: 'Sem limite', half: true },
];
/**
 * These close the form for every kind of rule. The percentage may go far beyond 100, since a
 * markup can be larger than the price it is added to.
 */
const foot: readonly RecordField<Values>[] = [
  {
    name: 'markup_percentual',
    label: 'Markup (%)',
    kind: 'percent',
    max: 10_000,
    placeholder: 'Ex: 30',
    required: true,
    half: true,
  },
  {
    name: 'prioridade',
    label: 'Prioridade',
    description: 'Maior = mais prioritária',
    kind: 'whole',
    placeholder: '0',
    whenEmpty: 0,
    half: true,
  },
];

/** What belongs to another kind of rule stays in the form, and out of the record. */
const toColumns = (vitrineId: string) => (values: Values) => {
  // Lets a value through only under its own kind. With tipo_filtro 'grupo' and a category left
  // over from an earlier choice, grupo_id is kept while both category columns and both price
  // bounds become null.
  const ofKind = <Value,>(kind: keyof typeof markupRuleKinds, value: Value) =>
    values.tipo_filtro === kind ? value : null;
  // The columns of the other kinds are written as null and not left out, so that changing the kind
  // of a stored rule also clears what the former kind had filled.
  return {
    vitrine_id: vitrineId,
    nome: values.nome,
    tipo_filtro: values.tipo_filtro,
    categoria_nome: ofKind('categoria', values.categoria_nome),
    categoria_id: ofKind('categoria', values.categoria_id),
    grupo_id: ofKind('grupo', values.grupo_id),
    preco_min: ofKind('faixa_preco', values.preco_min),
    preco_max: ofKind('faixa_preco', values.preco_max),
    markup_percentual: values.markup_percentual ?? 0,
    prioridade: values.prioridade ?? 0,
  };
};

type Props = DialogState & { vitrineId: string; editing: MarkupRuleRow | null };

export function MarkupRuleDialog({ vitrineId, editing, ...state }: Props) {
  // Hooks may not depend on a condition, so these lists are asked for whichever kind is chosen.
  const categories = useProductCategories();
  const shopCategories = useShopCategories(vitrineId);
  const groups = useProductGroups();
  // The children draw the fields themselves, because the pickers have to stand between head and
  // foot; hence the empty fields, while checkedFields hands the dialog those that are drawn for
  // every kind.
  return (
    <RecordDialog
      {...state}
      titles={['Nova Regra de Markup', 'Editar Regra']}
      submitLabels={['Criar regra', 'Salvar']}
      fields={[]}
      checkedFields={[...head, ...foot]}
      defaults={newRule}
      stored={editing}
      toColumns={toColumns(vitrineId)}
      writes={markupRuleWrites}
    >
      {(form) => (
        <Stack>
          <RecordFields fields={head} {...form} />
          {form.values.tipo_filtro === 'categoria' && (
            <>
              <SelectField
                label="Categoria (produtos do distribuidor)"
                placeholder="Selecione..."
                clearable
                query={categories}
                toOption={(name) => ({ value: name, label: name })}
                value={form.values.categoria_nome}
                onChange={(categoria_nome) => form.onChange({ categoria_nome })}
              />
              {!!shopCategories.data?.length && (
                <SelectField
                  label="Categoria (produtos externos)"
                  placeholder="Selecione..."
                  clearable
                  query={shopCategories}
                  toOption={namedOption}
                  value={form.values.categoria_id}
                  onChange={(categoria_id) => form.onChange({ categoria_id })}
                />
              )}
            </>
          )}
          {form.values.tipo_filtro === 'grupo' && (
            <SelectField
              label="Grupo/Marca"
              placeholder="Selecione..."
              clearable
              query={groups}
              toOption={namedOption}
              value={form.values.grupo_id}
              onChange={(grupo_id) => form.onChange({ grupo_id })}
            />
          )}
          {form.values.tipo_filtro === 'faixa_preco' && <RecordFields fields={band} {...form} />}
          <RecordFields fields={foot} {...form} />
        </Stack>
      )}
    </RecordDialog>
  );
}
