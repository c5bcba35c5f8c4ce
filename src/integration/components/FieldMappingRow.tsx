/*
 * Draws one column of a mapping form: a picker for the source field and, for a mapped column whose
 * name ends in _id, a foldable set of fields that describe a lookup. The mapping stays with the
 * parent. Picking a source goes through mapColumn and editing a lookup through changeLookup; both
 * build a new ColumnMapping from the current prop and hand it to onChange, and the row shows the
 * result once it comes back as a prop. The row itself keeps just whether the lookup fields are
 * open.
 */
import { ActionIcon, Badge, Button } from '@mantine/core';
import { IconLink, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { useQuery } from '@/backend/queries';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import type { MappingAccess } from '../data/mappingAccess';
import { type ColumnMapping, changeLookup, defaultFkLookups, mapColumn } from '../rules/mapping';
import styles from './FieldMappingRow.module.css';

/**
 * The mapping holds fields and lookups keyed by column name; a row reads its own entries out of it
 * but passes a complete ColumnMapping to onChange, so the parent can put it in place of the old
 * one.
 */
type Props = {
  column: string;
  mapping: ColumnMapping;
  sources: readonly string[];
  lookupTables: readonly string[];
  access: MappingAccess;
  onChange: (changes: ColumnMapping) => void;
};

/**
 * Value of the first option in the source picker. It reaches mapColumn as it is, while the
 * clearing button sends null, so mapColumn has to take both.
 */
const NONE = '';
const named = (name: string) => ({ value: name, label: name });

/** One column of the own table, where its values come from, and how a code among them becomes an own row. */
export function FieldMappingRow({ column, mapping, sources, lookupTables, access, onChange }: Props) {
  // Survives the clearing of the source: the lookup fields disappear because canLookUp turns
  // false, and stand open again if a source is picked later.
  const [isOpen, setIsOpen] = useState(false);
  const markChanged = useMarkChanged();
  const source = mapping.fields[column];
  const lookup = mapping.lookups[column];
  // Both conditions count: cliente_id with a source offers a lookup, cliente_id without one does
  // not, and neither does nome with a source.
  const canLookUp = !!source && column.endsWith('_id');
  const map = (chosen: string | null) => {
    markChanged();
    onChange(mapColumn(mapping, column, chosen));
  };

  return (
    <div className={styles.row}>
      <div className={styles.fields}>
        <Badge variant={source ? 'filled' : 'outline'} className={styles.name}>
          {column}
        </Badge>
        <SelectField
          label={`Origem de ${column}`}
          hideLabel
          placeholder="Selecione o campo..."
          options={[{ value: NONE, label: '-- Não mapear --' }, ...sources.map(named)]}
          value={source ?? null}
          valueLabel={source}
          onChange={map}
        />
        <span className={styles.deeds}>
          {canLookUp && (
            <ActionIcon
              variant={lookup ? 'filled' : 'subtle'}
              color={lookup ? 'accent' : 'gray'}
              aria-label={`Configurar lookup de FK de ${column}`}
              title="Configurar lookup de FK"
              aria-expanded={isOpen}
              onClick={() => setIsOpen(!isOpen)}
            >
              <IconLink size={16} />
            </ActionIcon>
          )}
          {source && (
            <ActionIcon
              variant="subtle"
              color="gray"
              aria-label={`Não mapear ${column}`}
              onClick={() => map(null)}
            >
              <IconX size={16} />
            </ActionIcon>
          )}
        </span>
      </div>
      {lookup && (
        <Badge variant="light" leftSection={<IconLink size={12} aria-hidden />} className={styles.name}>
          {lookup.lookup_table}.{lookup.match_column}
        </Badge>
      )}
      {canLookUp && isOpen && (
        <LookupFields
          column={column}
          mapping={mapping}
          lookupTables={lookupTables}
          access={access}
          onChange={onChange}
        />
      )}
    </div>
  );
}

/**
 * Works on the same mapping as the row above it. Until a lookup is stored, the match and return
 * pickers show codigo and id, and the button that removes it is disabled.
 */
function LookupFields({ column, mapping, lookupTables, access, onChange }: Omit<Props, 'sources'>) {
  const markChanged = useMarkChanged();
  const lookup = mapping.lookups[column];
  // The stored lookup wins over the default known for this column name. With neither there is no
  // table to ask about, and the query below stays off.
  const table = lookup?.lookup_table ?? defaultFkLookups[column]?.lookup_table ?? '';
  // One query serves both column pickers. The table is part of the key, so choosing another lookup
  // table reads that table's columns instead of reusing the former ones.
  const columns = useQuery({
    queryKey: ['mapping-names', access.scope, 'columns', table],
    reads: [],
    enabled: table !== '',
    queryFn: () => access.localColumns(table),
    meta: { keptOnDevice: false },
  });
  // Takes whatever changeLookup accepts: a part of a lookup, such as a new match_column alone, or
  // null to remove it.
  const change = (changes: Parameters<typeof changeLookup>[2]) =>
    onChange(changeLookup(mapping, column, changes));
  return (
    <fieldset className={styles.lookup}>
      <legend>Resolução de FK — {column}</legend>
      <p className={parts.quiet}>Busca o UUID local a partir do código externo</p>
      <SelectField
        label="Tabela de Lookup"
        placeholder="Selecione..."
        options={lookupTables.map(named)}
        value={lookup?.lookup_table || null}
        onChange={(name) => name && change({ lookup_table: name })}
      />
      <SelectField
        label="Coluna de Match"
        query={columns}
        toOption={named}
        value={lookup?.match_column ?? 'codigo'}
        valueLabel={lookup?.match_column ?? 'codigo'}
        onChange={(name) => name && change({ match_column: name })}
      />
      <SelectField
        label="Coluna Retornada"
        query={columns}
        toOption={named}
        value={lookup?.return_column ?? 'id'}
        valueLabel={lookup?.return_column ?? 'id'}
        onChange={(name) => name && change({ return_column: name })}
      />
      <Button
        variant="subtle"
        color="red"
        disabled={!lookup}
        onClick={() => {
          // The change helper does not mark the form as changed, so the button does it before it
          // removes the lookup.
          markChanged();
          change(null);
        }}
      >
        Remover Lookup
      </Button>
    </fieldset>
  );
}
