import { defaultFkLookups, keyColumns, type SyncFkLookup } from '@/integration/rules/mapping';

export type ApiFieldMapping = {
  target_kind: 'base_column' | 'custom_field';
  /** A column's name or an own field's id; without one the source field is left out. */
  target_ref: string;
  active?: boolean;
  /** Only where a source field is mapped more than once, since a key stands for one target. */
  source_path?: string;
  transform?: { lookup?: SyncFkLookup };
};

/** By source field, in the order of the screen. Older sources hold a column's name alone. */
export type ApiFieldMappings = { readonly [source: string]: string | ApiFieldMapping };

const apiDefaultFkLookups: { readonly [column: string]: SyncFkLookup | undefined } = {
  ...defaultFkLookups,
  politica_comercial_id: {
    lookup_table: 'politicas_comerciais',
    match_column: 'codigo',
    return_column: 'id',
  },
};

const unmapped: ApiFieldMapping = { target_kind: 'base_column', target_ref: '', active: true };

export const mappingEntry = (value: string | ApiFieldMapping): ApiFieldMapping =>
  typeof value === 'string' ? { target_kind: 'base_column', target_ref: value } : value;

export const isAdvanced = (mappings: ApiFieldMappings) =>
  Object.values(mappings).some((value) => typeof value === 'object');

export const lookupOf = (value: string | ApiFieldMapping) => mappingEntry(value).transform?.lookup;

/** The entries become what a test has found, in its order; a field that was mapped keeps its target. */
export const adoptDetectedFields = (
  mappings: ApiFieldMappings,
  fields: readonly string[],
): ApiFieldMappings =>
  fields.length === 0
    ? mappings
    : Object.fromEntries(fields.map((field) => [field, mappings[field] ?? unmapped]));

const replace = (mappings: ApiFieldMappings, source: string, entry: ApiFieldMapping): ApiFieldMappings => ({
  ...mappings,
  [source]: entry,
});

/** Columns that refer to other rows get their usual lookup, unless they have one. */
export function changeTarget(
  mappings: ApiFieldMappings,
  source: string,
  change: Partial<Pick<ApiFieldMapping, 'target_kind' | 'target_ref'>>,
): ApiFieldMappings {
  const entry = { ...mappingEntry(mappings[source] ?? unmapped), ...change };
  const usual = apiDefaultFkLookups[entry.target_ref];
  const isLookedUp = change.target_ref && entry.target_kind === 'base_column' && usual && !lookupOf(entry);
  return replace(
    mappings,
    source,
    isLookedUp ? { ...entry, transform: { ...entry.transform, lookup: { ...usual } } } : entry,
  );
}

export function changeLookup(
  mappings: ApiFieldMappings,
  source: string,
  change: Partial<SyncFkLookup> | null,
): ApiFieldMappings {
  const { transform, ...entry } = mappingEntry(mappings[source] ?? unmapped);
  const { lookup, ...others } = transform ?? {};
  if (change) {
    const usual = { lookup_table: '', match_column: 'codigo', return_column: 'id' };
    return replace(mappings, source, {
      ...entry,
      transform: { ...others, lookup: { ...usual, ...lookup, ...change } },
    });
  }
  return replace(mappings, source, {
    ...entry,
    ...(Object.keys(others).length > 0 && { transform: others }),
  });
}

const firstFree = (mappings: ApiFieldMappings, start: string, from: number): string => {
  let number = from;
  while (Object.hasOwn(mappings, `${start}${number}`)) number += 1;
  return `${start}${number}`;
};

export function duplicateEntry(mappings: ApiFieldMappings, source: string): ApiFieldMappings {
  const path = mappingEntry(mappings[source] ?? unmapped).source_path ?? source;
  return { ...mappings, [firstFree(mappings, `${path}__`, 2)]: { ...unmapped, source_path: path } };
}

export const addManualEntry = (mappings: ApiFieldMappings): ApiFieldMappings => ({
  ...mappings,
  [firstFree(mappings, 'campo_', Object.keys(mappings).length + 1)]: unmapped,
});

/** Null where another entry has that name already: one of the two would be lost. */
export function renameEntry(
  mappings: ApiFieldMappings,
  source: string,
  typed: string,
): ApiFieldMappings | null {
  const name = typed.trim();
  if (!name || name === source) return mappings;
  if (Object.hasOwn(mappings, name)) return null;
  return Object.fromEntries(
    Object.entries(mappings).map(([key, value]) => [key === source ? name : key, value]),
  );
}

export const removeEntry = (mappings: ApiFieldMappings, source: string): ApiFieldMappings =>
  Object.fromEntries(Object.entries(mappings).filter(([key]) => key !== source));

export const toAdvanced = (mappings: ApiFieldMappings): ApiFieldMappings =>
  Object.fromEntries(
    Object.entries(mappings).map(([source, value]) => [
      source,
      typeof value === 'string' ? { ...mappingEntry(value), active: true } : value,
    ]),
  );

/** Another table has other columns. */
export const forgetTargets = (mappings: ApiFieldMappings): ApiFieldMappings =>
  Object.fromEntries(
    Object.entries(mappings).map(([source, value]) => [
      source,
      typeof value === 'string' ? '' : { ...value, target_ref: '' },
    ]),
  );

const USUAL_KEY = 'codigo';

export const apiKeyColumns = (upsertKey: string | null | undefined): string[] => {
  const columns = keyColumns(upsertKey);
  return columns.length > 0 ? columns : [USUAL_KEY];
};

export const addKeyColumn = (upsertKey: string | null | undefined, column: string): string =>
  [...new Set([...apiKeyColumns(upsertKey), column])].join(',');

export const removeKeyColumn = (upsertKey: string | null | undefined, column: string): string =>
  apiKeyColumns(upsertKey)
    .filter((name) => name !== column)
    .join(',') || USUAL_KEY;
