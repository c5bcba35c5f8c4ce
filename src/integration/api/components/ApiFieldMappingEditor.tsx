/*
 * Edits how an API's records land in a table: the target table, the key columns that recognise a
 * row, the policy for failed lookups and one row per mapped field. The form above owns all values.
 * Edits from the selects, the buttons and each ApiMappingRow meet in one change function, which
 * marks the dialog as changed and passes the edit up. The columns and custom fields of the chosen
 * table are queried here and handed down to the rows as their choices.
 */
import { Alert, Badge, Button, Group, Pill, SimpleGrid, TextInput } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useQuery } from '@/backend/queries';
import { tableColumnsQuery, useCustomFieldsAll } from '@/customers/customFields/data/customFields';
import { customFieldEntities } from '@/customers/customFields/rules/customField';
import { publicTablesQuery } from '@/integration/data/tables';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { useTold } from '@/kit/lists/toldFailures';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import {
  type ApiFieldMappings,
  addKeyColumn,
  addManualEntry,
  apiKeyColumns,
  forgetTargets,
  isAdvanced,
  lookupOf,
  removeKeyColumn,
  toAdvanced,
} from '../rules/apiMapping';
import { type ApiSourceForm, missingLookupPolicies } from '../rules/apiSource';
import { ApiMappingRow } from './ApiMappingRow';
import styles from './api.module.css';

/**
 * Only these four fields can be read or changed here, so the editor can't touch the address or the
 * credentials.
 */
type Mapped = Pick<ApiSourceForm, 'target_table' | 'upsert_key' | 'on_missing_lookup' | 'field_mappings'>;
type Props = { form: Mapped; onChange: (changes: Partial<Mapped>) => void };

const optionOf = (name: string) => ({ value: name, label: name });

/** Which table takes the records, what recognises a row, and where each field goes. */
export function ApiFieldMappingEditor({ form, onChange }: Props) {
  const { target_table: table, field_mappings: mappings } = form;
  const markChanged = useMarkChanged();
  const tables = useQuery(publicTablesQuery);
  // Waits for a table, as there are no columns to ask for while the name is empty.
  const columns = useQuery({ ...tableColumnsQuery(table), enabled: table !== '' });
  // A table outside customFieldEntities has no entity, so the hook gets undefined for it.
  const ownFields = useCustomFieldsAll(customFieldEntities.find((known) => known.table === table)?.entity);
  // Both queries have an alert of their own further down.
  useTold([columns, ownFields]);
  // Empty before a table is chosen, while its columns load and after a failure. KeyField and the
  // rows take an empty list as the sign to offer free typing, so the form stays usable without the
  // columns.
  const names = columns.data?.map(({ column_name }) => column_name) ?? [];
  const entries = Object.entries(mappings);
  // The policy matters only where a lookup can occur: the table has custom fields, or some mapping
  // already carries a lookup.
  const hasLookups = (ownFields.data ?? []).length > 0 || entries.some(([, value]) => lookupOf(value));
  // Edits must go through here and not straight to onChange, or the dialog wouldn't learn that
  // something changed.
  const change = (changes: Partial<Mapped>) => {
    markChanged();
    onChange(changes);
  };
  // Takes the complete new mappings, not a patch: a removed or renamed key couldn't be expressed
  // by merging.
  const changeMappings = (field_mappings: ApiFieldMappings) => change({ field_mappings });

  // A new target table and the mappings cleared by forgetTargets travel in one change, so no
  // render pairs the new table with the old table's targets. Clearing the select or picking the
  // same table does nothing. Rows are keyed by their source name, so a rename mounts a fresh row
  // with fresh local state.
  return (
    <>
      <SimpleGrid cols={{ base: 1, sm: 2 }}>
        <SelectField
          label="Tabela Destino"
          placeholder="Selecione a tabela"
          query={tables}
          toOption={optionOf}
          value={table || null}
          onChange={(target_table) =>
            target_table &&
            target_table !== table &&
            change({ target_table, field_mappings: forgetTargets(mappings) })
          }
        />
        <KeyField columns={names} value={form.upsert_key} onChange={(upsert_key) => change({ upsert_key })} />
      </SimpleGrid>
      {hasLookups && (
        <SelectField
          label="Política para Lookup não encontrado"
          description="Comportamento quando um campo de lookup não encontra correspondência"
          options={missingLookupPolicies}
          value={form.on_missing_lookup}
          onChange={(policy) => change({ on_missing_lookup: policy ?? 'warn' })}
        />
      )}
      <section className={styles.mappings} aria-label="Mapeamento de Campos">
        <Group justify="space-between">
          <h3 className={styles.heading}>
            Mapeamento de Campos (API → Destino)
            {entries.length > 0 && (
              <Badge variant="light" tt="none">
                {entries.length} campos
              </Badge>
            )}
          </h3>
          <Group gap="xs">
            {entries.length > 0 && !isAdvanced(mappings) && (
              <Button variant="subtle" size="compact-sm" onClick={() => changeMappings(toAdvanced(mappings))}>
                Modo avançado
              </Button>
            )}
            <Button
              variant="default"
              size="compact-sm"
              leftSection={<IconPlus size={16} aria-hidden />}
              onClick={() => changeMappings(addManualEntry(mappings))}
            >
              Campo manual
            </Button>
          </Group>
        </Group>
        {columns.isError && (
          <Alert color="yellow">
            Não foi possível listar as colunas de {table}. Digite os nomes ou feche e tente novamente.
          </Alert>
        )}
        {ownFields.isError && (
          <Alert color="yellow">Não foi possível listar os campos personalizados agora.</Alert>
        )}
        {entries.length === 0 && (
          <p className={styles.none}>
            Teste a API primeiro para detectar os campos automaticamente,
            <br />
            ou adicione campos manualmente.
          </p>
        )}
        {entries.map(([source]) => (
          <ApiMappingRow
            key={source}
            source={source}
            mappings={mappings}
            onChange={changeMappings}
            columns={names}
            ownFields={ownFields.data ?? []}
          />
        ))}
      </section>
    </>
  );
}

/**
 * The value is the comma-separated text itself, not a list of names.
 */
type KeyProps = { columns: readonly string[]; value: string; onChange: (value: string) => void };

/**
 * Edits the key as free text or as pills, depending on whether columns are known. Both forms read
 * and write the same text, so what was typed before the columns arrived shows up as pills
 * afterwards.
 */
function KeyField({ columns, value, onChange }: KeyProps) {
  const hint = 'Campos separados por vírgula para chave composta (ex: codigo,tenant_id)';
  if (columns.length === 0)
    return (
      <TextInput
        label="Campo Chave (Upsert)"
        description={hint}
        placeholder="codigo,tenant_id"
        value={value}
        onChange={({ currentTarget }) => onChange(currentTarget.value)}
      />
    );
  // With 'codigo,tenant_id' there are two pills, and the select offers the remaining columns. A
  // pill needs no matching column, so a name the table lacks can still be seen and removed.
  const chosen = apiKeyColumns(value);
  // The select's value stays null because it only adds: each pick becomes a pill and leaves the
  // select ready for the next. Mantine hides a pill's remove button from screen readers and the
  // tab order, so its props bring it back for both and give it a label.
  return (
    <div className={styles.keys}>
      <SelectField
        label="Campo Chave (Upsert)"
        placeholder="Adicionar campo..."
        options={columns.filter((name) => !chosen.includes(name)).map(optionOf)}
        value={null}
        onChange={(name) => name && onChange(addKeyColumn(value, name))}
      />
      <div className={parts.toolbar}>
        {chosen.map((name) => (
          <Pill
            key={name}
            withRemoveButton
            onRemove={() => onChange(removeKeyColumn(value, name))}
            removeButtonProps={{
              'aria-label': `Remover ${name} da chave`,
              'aria-hidden': false,
              tabIndex: 0,
            }}
          >
            {name}
          </Pill>
        ))}
      </div>
      <p className={parts.quiet}>{hint}</p>
    </div>
  );
}
