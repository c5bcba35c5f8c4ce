/*
 * Holds the fixed lists of entities, data types and lookup targets, and the pure functions that
 * carry values between a record and a form. Reading goes from key to id and coerces each value to
 * its field's type; saving goes from id back to key and yields only a patch. In both directions a
 * missing entry stays missing, which is how an untouched field is told from an emptied one. The
 * entity types are derived from the list, so an entry added there widens them too.
 */
import type { Json, Row } from '@/backend/types';
import { normalizeText } from '@/shared/text';

/**
 * Companies add fields of their own to ten kinds of records. A record keeps its values in `campos_custom`, under
 * the field's key; a form holds them under the field's id until they are saved.
 */
export const customFieldEntities = [
  { entity: 'cliente', label: 'Clientes', table: 'clientes' },
  { entity: 'produto', label: 'Produtos', table: 'produtos' },
  { entity: 'pedido', label: 'Pedidos', table: 'pedidos' },
  { entity: 'vendedor', label: 'Vendedores', table: 'vendedores' },
  { entity: 'forma_pagamento', label: 'Formas de Pagamento', table: 'formas_pagamento' },
  { entity: 'condicao_pagamento', label: 'Condições de Pagamento', table: 'condicoes_pagamento' },
  { entity: 'tabela_preco', label: 'Tabelas de Preço', table: 'tabelas_preco' },
  { entity: 'tipo_cliente', label: 'Tipos de Cliente', table: 'tipos_cliente' },
  { entity: 'unidade_medida', label: 'Unidades de Medida', table: 'unidades_medida' },
  { entity: 'grupo_produto', label: 'Grupos de Produtos', table: 'grupos_produtos' },
] as const;

/**
 * Works because the list is declared `as const`; without that, `entity` and `table` would be plain
 * strings and a misspelt name would compile.
 */
type CustomFieldEntity = (typeof customFieldEntities)[number];
export type EntityType = CustomFieldEntity['entity'];

/** What the editor offers, with the short name for lists. */
export const customFieldDataTypes = [
  { type: 'text', label: 'Texto livre', short: 'Texto' },
  { type: 'int', label: 'Número inteiro', short: 'Inteiro' },
  { type: 'decimal', label: 'Número decimal', short: 'Decimal' },
  { type: 'bool', label: 'Verdadeiro / Falso', short: 'Booleano' },
  { type: 'date', label: 'Data', short: 'Data' },
  { type: 'datetime', label: 'Data e Hora', short: 'Data/Hora' },
  { type: 'select', label: 'Seleção única', short: 'Seleção única' },
  { type: 'multiselect', label: 'Seleção múltipla', short: 'Seleção múltipla' },
  { type: 'lookup', label: 'Lookup (referência)', short: 'Lookup' },
  { type: 'json', label: 'JSON livre', short: 'JSON' },
] as const;

/**
 * An unknown type is shown under its raw name instead of being left blank.
 */
export const customFieldTypeLabel = (type: string) =>
  customFieldDataTypes.find((known) => known.type === type)?.short ?? type;

export const hasOptions = (type: string) => type === 'select' || type === 'multiselect';

/** The columns that choosing a target fills in. */
export const customFieldLookupTargets = [
  { target: 'vendedores', label: 'Vendedores', match: 'codigo', display: 'nome' },
  { target: 'clientes', label: 'Clientes', match: 'codigo', display: 'razao_social' },
  { target: 'produtos', label: 'Produtos', match: 'codigo', display: 'nome' },
] as const;

type CustomFieldOption = Row<'custom_field_options'>;
/**
 * `options` is no column of the table; the query embeds it from the options table.
 */
export type CustomField = Row<'custom_fields'> & { options: CustomFieldOption[] };

/** By field id. */
export type CustomFieldValues = Record<string, unknown>;
type Stored = Record<string, Json | undefined>;

/**
 * Text that does not parse is kept as it is, so a broken value can still be shown and corrected.
 */
function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/**
 * Stored values may have another type than their field now has, so each is brought to the type the
 * control expects. Null and undefined pass unchanged, otherwise the default case would make them
 * the texts "null" and "undefined".
 */
export function coerceCustomFieldValue(value: unknown, type: string): unknown {
  if (value === null || value === undefined) return value;
  switch (type) {
    case 'int':
      // Parsing stops at the first character that does not fit: "12,5" gives 12. Text without a
      // leading number gives NaN, which the input shows as empty.
      return typeof value === 'number' ? value : Number.parseInt(String(value), 10);
    case 'decimal':
      return typeof value === 'number' ? value : Number.parseFloat(String(value));
    case 'bool':
      // Of the values that are not booleans only the text "true" and the number 1 count as true;
      // "1" and "TRUE" do not.
      return typeof value === 'boolean' ? value : value === 'true' || value === 1;
    case 'multiselect':
    case 'json':
      // Arrays and objects pass through; only text is parsed, so '["a","b"]' becomes a list of
      // two.
      return typeof value === 'string' ? parsedJson(value) : value;
    default:
      return String(value);
  }
}

/**
 * Arrays, texts, numbers and null all give null. Spreading that null in `mergeCamposCustom` adds
 * nothing, so the merge then starts from the patch alone.
 */
export const storedObject = (value: Json | undefined): Stored | null =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? value : null;

/**
 * Goes by the fields, so stored keys without a field are ignored. A key stored as null still gets
 * an entry, while an absent key gets none.
 */
export function camposToCustomFieldValues(
  fields: readonly CustomField[],
  stored: Stored | null,
): CustomFieldValues {
  if (!stored) return {};
  return Object.fromEntries(
    fields
      .filter(({ key }) => key in stored)
      .map(({ id, key, data_type }) => [id, coerceCustomFieldValue(stored[key], data_type)]),
  );
}

/** Only what the form holds: fields that nobody touched keep what is stored. */
export const customFieldValuesToCampos = (
  fields: readonly CustomField[],
  values: CustomFieldValues,
): Record<string, Json> =>
  Object.fromEntries(
    fields
      .filter(({ id }) => id in values)
      .map(({ id, key }) => [key, values[id] === '' ? null : ((values[id] ?? null) as Json)]),
  );

/** "Região/Área" → "regiao_area" */
export const slugifyCustomFieldKey = (label: string) =>
  normalizeText(label)
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '');
