/*
 * Assigns a CSV column to each field of the chosen table and sets two options of the import:
 * marking absent records as inactive, and SQL to run afterwards. No choice is kept here. Each
 * input writes through `change` into the shared import state, so it is still there when the user
 * returns from the preview. The rows follow the `mapping` list, in which a field without a column
 * has an entry too.
 */
import { Badge, Checkbox, Text, Textarea } from '@mantine/core';
import { IconArrowRight, IconCircleCheckFilled } from '@tabler/icons-react';
import { useMemo } from 'react';
import parts from '@/kit/look/parts.module.css';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { SelectField } from '@/kit/pickers/SelectField';
import type { CsvColumnMapping } from '../rules/csvMapping';
import { csvRequiredFields } from '../rules/csvTables';
import styles from './CsvMappingStep.module.css';
import { CsvTemplates } from './CsvTemplates';
import type { CsvImportState } from './useCsvImport';

const NOT_MAPPED = '';

export function CsvMappingStep({ csv }: { csv: CsvImportState }) {
  const { table, parsed, mapping, change } = csv;
  // A repeated header is offered once, since options need distinct values, and blank headers are
  // dropped: Id, Nome, Nome and a blank give Id and Nome. The first option is put in outside that
  // filter. Before a file is parsed the Set is empty and only this option remains.
  const columns = useMemo(
    () => [
      { value: NOT_MAPPED, label: '-- Não mapear --' },
      ...[...new Set(parsed?.headers)].filter(Boolean).map((header) => ({ value: header, label: header })),
    ],
    [parsed],
  );
  // Has to stay below `useMemo`, because hooks must run on every render. From here on `table` is
  // known to be set, as the lookup of required fields needs.
  if (!table) return null;
  // Builds a new list with one entry replaced, keeping the order and the other entries. Nothing
  // stops two fields from taking the same column, so one column can fill several fields.
  const map = (targetField: string, csvColumn: string) =>
    change({
      mapping: mapping.map((entry) => (entry.targetField === targetField ? { ...entry, csvColumn } : entry)),
    });
  return (
    <>
      <div className={parts.toolbar} data-spread>
        <Text fw={600}>Mapeie as colunas do CSV para os campos da tabela</Text>
        <Badge variant="light">
          {mapping.filter(({ csvColumn }) => csvColumn).length} de {mapping.length} mapeados
        </Badge>
      </div>
      <CsvTemplates csv={csv} table={table} />
      <ul className={styles.fields}>
        {mapping.map((entry) => (
          <CsvMappingRow
            key={entry.targetField}
            entry={entry}
            columns={columns}
            isRequired={csvRequiredFields[table].includes(entry.targetField)}
            onChange={map}
          />
        ))}
      </ul>
      <Checkbox
        label="Desativar registros que não estão no arquivo"
        description="Registros existentes no banco local que não estiverem no CSV serão marcados como inativos."
        checked={csv.softDelete}
        onChange={({ currentTarget }) => change({ softDelete: currentTarget.checked })}
      />
      <Textarea
        label="SQL Pós-Importação (opcional)"
        description="SQL executado automaticamente após a importação para normalizar ou ajustar os dados. Apenas DML."
        placeholder={
          "UPDATE clientes SET status = 'ativo' WHERE status IS NULL;\n-- Executado após a importação"
        }
        rows={3}
        styles={{ input: { fontFamily: 'var(--mantine-font-family-monospace)' } }}
        value={csv.postSql}
        onChange={({ currentTarget }) => change({ postSql: currentTarget.value })}
      />
    </>
  );
}

type RowProps = {
  entry: CsvColumnMapping;
  columns: readonly PickerOption[];
  /**
   * Only adds a badge. A required field without a column does not block this step; lines with
   * empty required fields are reported in the preview.
   */
  isRequired: boolean;
  /**
   * Takes the field's name as well, so that one handler serves all the rows.
   */
  onChange: (targetField: string, csvColumn: string) => void;
};

/**
 * A cleared picker hands over null, which becomes `NOT_MAPPED`, so that `csvColumn` stays a
 * string.
 */
function CsvMappingRow({ entry: { targetField, csvColumn }, columns, isRequired, onChange }: RowProps) {
  return (
    <li>
      <SelectField
        label={`Coluna para ${targetField}`}
        hideLabel
        placeholder="Selecione coluna CSV"
        options={columns}
        value={csvColumn}
        onChange={(column) => onChange(targetField, column ?? NOT_MAPPED)}
      />
      <IconArrowRight size={18} aria-hidden className={styles.arrow} />
      <div className={parts.toolbar}>
        <span className={styles.field}>{targetField}</span>
        {isRequired && (
          <Badge color="red" variant="light">
            Obrigatório
          </Badge>
        )}
        {csvColumn && <IconCircleCheckFilled size={18} color="var(--success)" aria-label="Mapeado" />}
      </div>
    </li>
  );
}
