/*
 * Renders one mapping as a row: the API field, the kind of target, the target itself and the
 * buttons for lookup, copy and removal. The row never alters the mappings it is given. Each edit
 * calls a rule from apiMapping with the whole map and this row's source, and hands the resulting
 * map to onChange. Only two things live in local state: whether the lookup panel is open, and a
 * source name that is still being typed.
 */
import { ActionIcon, Badge, Button, SimpleGrid, TextInput } from '@mantine/core';
import { IconArrowRight, IconCopy, IconLink, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { useQuery } from '@/backend/queries';
import { tableColumnsQuery } from '@/customers/customFields/data/customFields';
import type { CustomField } from '@/customers/customFields/rules/customField';
import { publicTablesQuery } from '@/integration/data/tables';
import type { SyncFkLookup } from '@/integration/rules/mapping';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import {
  type ApiFieldMappings,
  changeLookup,
  changeTarget,
  duplicateEntry,
  mappingEntry,
  removeEntry,
  renameEntry,
} from '../rules/apiMapping';
import styles from './api.module.css';

type Props = {
  /**
   * The key of this row in mappings. For a copy it isn't the API's field name, which then stands
   * in source_path.
   */
  source: string;
  mappings: ApiFieldMappings;
  onChange: (mappings: ApiFieldMappings) => void;
  /**
   * Empty when the columns aren't known, which turns the target into a free text input.
   */
  columns: readonly string[];
  ownFields: readonly CustomField[];
};

/**
 * The order matters: slice(0, 1) must leave the column kind for tables without custom fields. A
 * row that already points to a custom field keeps both kinds, or its current value would be
 * missing from the options.
 */
const targetKinds = [
  { value: 'base_column', label: 'Coluna fixa' },
  { value: 'custom_field', label: 'Campo custom' },
] as const;

const optionOf = (name: string) => ({ value: name, label: name });

export function ApiMappingRow({ source, mappings, onChange, columns, ownFields }: Props) {
  const [isLookupOpen, setIsLookupOpen] = useState(false);
  // The assertion holds because the editor renders rows only for keys it has just read from the
  // same mappings. Another caller must keep to that.
  const entry = mappingEntry(mappings[source]!);
  const isColumn = entry.target_kind === 'base_column';
  const lookup = entry.transform?.lookup;
  // What the user is shown as the API field. Edits still go by source, because two copies of one
  // field share a path but not a key.
  const path = entry.source_path ?? source;
  // An empty target is allowed and, for a column, is what the user sees as "Ignorar".
  const setTarget = (target_ref: string) => onChange(changeTarget(mappings, source, { target_ref }));

  // Switching the kind empties the target, since a column's name means nothing as a custom field's
  // id. The lookup button and panel need a column target that isn't empty. Emptying the target
  // hides an open panel without closing it, so it reappears as soon as a column is chosen again.
  return (
    <fieldset className={styles.row} aria-label={`Campo ${source}`}>
      <div className={styles.source}>
        {entry.source_path ? (
          <TextInput
            readOnly
            aria-label="Campo da API"
            value={entry.source_path}
            description={
              <>
                <Badge size="xs" variant="light" tt="none" component="span">
                  cópia
                </Badge>{' '}
                origem (API)
              </>
            }
            inputWrapperOrder={['input', 'description']}
            classNames={{ input: styles.code }}
          />
        ) : (
          <SourceField source={source} mappings={mappings} onChange={onChange} />
        )}
      </div>
      <IconArrowRight size={18} className={styles.arrow} aria-hidden />
      <SelectField
        label="Tipo destino"
        hideLabel
        options={ownFields.length > 0 || !isColumn ? targetKinds : targetKinds.slice(0, 1)}
        value={entry.target_kind}
        onChange={(kind) =>
          kind &&
          kind !== entry.target_kind &&
          onChange(
            changeTarget(mappings, source, {
              target_kind: kind as (typeof targetKinds)[number]['value'],
              target_ref: '',
            }),
          )
        }
      />
      <div className={styles.target}>
        {isColumn && columns.length === 0 ? (
          <TextInput
            aria-label={`Destino de ${path}`}
            placeholder="coluna_local"
            value={entry.target_ref}
            onChange={({ currentTarget }) => setTarget(currentTarget.value)}
            classNames={{ input: styles.code }}
          />
        ) : (
          <SelectField
            label={`Destino de ${path}`}
            hideLabel
            placeholder={isColumn ? '— Ignorar —' : 'Selecione o campo'}
            options={
              isColumn
                ? [{ value: '', label: '— Ignorar —' }, ...columns.map(optionOf)]
                : [{ value: '', label: '— Selecione —' }, ...ownFields.map(ownFieldOption)]
            }
            value={entry.target_ref || null}
            onChange={(target) => setTarget(target ?? '')}
          />
        )}
        <span className={styles.caption}>
          {isColumn ? lookup && `🔗 ${lookupText(lookup)}` : ownFieldCaption(ownFields, entry.target_ref)}
          {isColumn ? !lookup && 'campo destino' : null}
        </span>
      </div>
      <div className={styles.deeds}>
        {isColumn && entry.target_ref && (
          <ActionIcon
            aria-label={`Configurar lookup de FK de ${path}`}
            title="Configurar lookup de FK"
            variant={lookup ? 'filled' : 'subtle'}
            aria-expanded={isLookupOpen}
            onClick={() => setIsLookupOpen((isOpen) => !isOpen)}
          >
            <IconLink size={18} aria-hidden />
          </ActionIcon>
        )}
        <ActionIcon
          aria-label={`Duplicar mapeamento de ${path}`}
          title="Duplicar mapeamento"
          onClick={() => onChange(duplicateEntry(mappings, source))}
        >
          <IconCopy size={18} aria-hidden />
        </ActionIcon>
        <ActionIcon
          aria-label={`Remover ${source}`}
          title="Remover"
          onClick={() => onChange(removeEntry(mappings, source))}
        >
          <IconX size={18} aria-hidden />
        </ActionIcon>
      </div>
      {isLookupOpen && isColumn && entry.target_ref && (
        <LookupPanel
          lookup={lookup}
          onChange={(change) => onChange(changeLookup(mappings, source, change))}
        />
      )}
    </fieldset>
  );
}

/**
 * A lookup in clientes that matches codigo and returns id reads "clientes.codigo → id".
 */
const lookupText = ({ lookup_table, match_column, return_column }: SyncFkLookup) =>
  `${lookup_table}.${match_column} → ${return_column}`;

/**
 * The id is what gets stored, so the mapping doesn't depend on the label. A lookup field with key
 * cliente and entity customers reads "cliente (lookup) → customers"; other types end after the
 * bracket.
 */
const ownFieldOption = ({ id, key, data_type, lookup_entity }: CustomField) => ({
  value: id,
  label: `${key} (${data_type})${data_type === 'lookup' && lookup_entity ? ` → ${lookup_entity}` : ''}`,
});

/**
 * The id finds no field when nothing is chosen yet or while the custom fields haven't loaded; the
 * general caption stands in then.
 */
function ownFieldCaption(fields: readonly CustomField[], id: string): string {
  const field = fields.find((known) => known.id === id);
  if (!field) return 'campo destino';
  return field.data_type === 'lookup'
    ? `lookup em ${field.lookup_entity}.${field.lookup_match_field}`
    : field.label;
}

/**
 * Holds the new name as a draft until the input loses focus. Renaming on each keystroke would
 * change the row's key, remount the row and lose the focus, and a half-typed name could collide
 * with another mapping.
 */
function SourceField({ source, mappings, onChange }: Pick<Props, 'source' | 'mappings' | 'onChange'>) {
  // The prop only sets the start value. That is enough, because a renamed source arrives in a
  // newly mounted row.
  const [typed, setTyped] = useState(source);
  function rename() {
    // There are three outcomes: a new map is a rename to pass on, the same map means nothing
    // changed, and no map means the name is taken.
    const renamed = renameEntry(mappings, source, typed);
    if (renamed && renamed !== mappings) return onChange(renamed);
    // Both remaining outcomes put the old name back. The notice below can still quote the refused
    // name, since setting state doesn't alter typed within this call.
    setTyped(source);
    if (!renamed) notice.error(`Já existe um mapeamento de "${typed.trim()}"`);
  }
  return (
    <TextInput
      aria-label="Campo da API"
      placeholder="campo.api"
      description="origem (API)"
      inputWrapperOrder={['input', 'description']}
      classNames={{ input: styles.code }}
      value={typed}
      onChange={({ currentTarget }) => setTyped(currentTarget.value)}
      onBlur={rename}
      onKeyDown={(event) => {
        // Enter would save the source before the new name has arrived.
        if (event.key !== 'Enter') return;
        // Keeps Enter from submitting the surrounding form.
        event.preventDefault();
        // Leaving the field triggers rename through onBlur, so calling it here as well would run
        // it twice.
        event.currentTarget.blur();
      }}
    />
  );
}

type LookupProps = {
  lookup: SyncFkLookup | undefined;
  /**
   * Null removes the lookup; an object changes just the parts it names.
   */
  onChange: (change: Partial<SyncFkLookup> | null) => void;
};

/**
 * Edits the lookup of one column target. It has no draft of its own, so each choice goes straight
 * into the mappings.
 */
function LookupPanel({ lookup, onChange }: LookupProps) {
  const table = lookup?.lookup_table ?? '';
  const tables = useQuery(publicTablesQuery);
  // Lists the columns of the lookup's table, not of the table the records go to.
  const columns = useQuery({ ...tableColumnsQuery(table), enabled: table !== '' });
  // These two names keep the selects usable while the columns load or when they can't be read.
  const names = columns.data?.map(({ column_name }) => column_name) ?? ['codigo', 'id'];
  // The column selects wait for a lookup with a table, because they read their values from it. The
  // first choice of a table therefore sends lookup_table alone and leaves the other parts to
  // changeLookup. Clearing a select is ignored, so the button below is the way to drop the lookup.
  return (
    <div className={styles.lookup}>
      <strong>Lookup de FK</strong>
      <span className={styles.caption}>Resolver código externo → UUID interno</span>
      <SimpleGrid cols={{ base: 1, sm: 3 }}>
        <SelectField
          label="Tabela de Lookup"
          placeholder="Selecione"
          query={tables}
          toOption={optionOf}
          value={table || null}
          onChange={(lookup_table) => lookup_table && onChange({ lookup_table })}
        />
        {lookup && table && (
          <>
            <SelectField
              label="Coluna de Match (código externo)"
              placeholder="Selecione"
              options={names.map(optionOf)}
              value={lookup.match_column}
              onChange={(match_column) => match_column && onChange({ match_column })}
            />
            <SelectField
              label="Coluna Retornada (UUID)"
              placeholder="Selecione"
              options={names.map(optionOf)}
              value={lookup.return_column}
              onChange={(return_column) => return_column && onChange({ return_column })}
            />
          </>
        )}
      </SimpleGrid>
      {lookup && (
        <Button variant="subtle" color="red" size="compact-sm" onClick={() => onChange(null)}>
          Remover lookup
        </Button>
      )}
    </div>
  );
}
