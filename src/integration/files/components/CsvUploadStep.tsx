/*
 * Draws the upload step of the CSV import: file, encoding, destination table and, where there are
 * any, a saved template. It holds no import state of its own; what it shows comes from `csv`, and
 * each choice goes back through one of its methods. A new file or encoding starts a read, and the
 * fields below appear once `parsed` is set. Choosing a table or a template moves the import on to
 * the mapping step.
 */
import { Alert, Text } from '@mantine/core';
import { FilePicker } from '@/kit/fields/FilePicker';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { hasLostLetters } from '@/shared/decodeText';
import { csvImportTables, tableLabel } from '../../rules/tables';
import { useCsvMappingTemplates } from '../data/csvMappingTemplates';
import { csvEncodings, isCsvTable } from '../rules/csvTables';
import type { CsvImportState } from './useCsvImport';

/**
 * Option value for going without a template. A choice that matches no usable template reaches
 * `applyTemplate` as null, which maps the columns by their headers again if a table is chosen.
 */
const NONE = '';

export function CsvUploadStep({ csv }: { csv: CsvImportState }) {
  const { file, parsed } = csv;
  const templates = useCsvMappingTemplates().query;
  // Templates for tables that this import does not take are left out. Until the query has data the
  // list is empty and the template field stays hidden, unless the query failed: then it is drawn
  // all the same, with the query handed to it.
  const usable = templates.data?.filter(({ target_table }) => isCsvTable(target_table)) ?? [];
  return (
    <>
      <FilePicker
        label="Clique para selecionar um arquivo CSV"
        files={file ? [file] : []}
        accept=".csv"
        refusedTypeText="Selecione um arquivo CSV"
        hint="Suporta delimitadores vírgula (,) e ponto-e-vírgula (;)"
        onChange={([chosen]) => void csv.chooseFile(chosen ?? null)}
      />
      <SelectField
        label="Codificação do arquivo"
        placeholder="Selecione a codificação"
        description="Se os caracteres aparecerem incorretos, tente outra codificação"
        options={csvEncodings}
        value={csv.encoding}
        onChange={(encoding) => encoding && void csv.chooseEncoding(encoding)}
      />
      {parsed && (
        <>
          {hasLostLetters([parsed.headers, parsed.preview]) && (
            <Alert color="yellow">Há letras que não puderam ser lidas: escolha outra codificação.</Alert>
          )}
          <div>
            <Text fw={600}>{parsed.count} registros encontrados</Text>
            <p className={parts.quiet}>Colunas: {parsed.headers.join(', ')}</p>
          </div>
          <SelectField
            label="Tabela de destino"
            placeholder="Selecione a tabela de destino"
            options={csvImportTables.map(({ key, label }) => ({ value: key, label }))}
            value={csv.table}
            onChange={(table) => table && isCsvTable(table) && csv.chooseTable(table)}
          />
          {(usable.length > 0 || templates.isError) && (
            <SelectField
              label="Carregar template salvo"
              placeholder="Selecione um template"
              query={templates}
              options={[
                { value: NONE, label: '-- Sem template --' },
                ...usable.map(({ id, name, target_table }) => ({
                  value: id,
                  label: `${name} (${tableLabel(target_table)})`,
                })),
              ]}
              value={csv.templateId}
              onChange={(id) => csv.applyTemplate(usable.find((template) => template.id === id) ?? null)}
            />
          )}
        </>
      )}
    </>
  );
}
