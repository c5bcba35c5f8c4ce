/*
 * Lets the user map columns of an external table, or of a saved SQL query, to the columns of one
 * local table, with the rules for duplicates, follow-up SQL and schedule. All edits gather in one
 * form object, which is also handed to the mapping rows, and their changes are merged back into
 * it. The names of tables and columns come from queries that run only while the dialog is open,
 * and the source's columns are read again as the typed table or chosen query changes. Saving turns
 * the form into a mapping, passes it to onSave with the one the dialog began with, and closes
 * afterwards.
 */
import {
  Alert,
  Autocomplete,
  Badge,
  Button,
  Checkbox,
  Code,
  Input,
  Radio,
  SegmentedControl,
} from '@mantine/core';
import { useDebouncedValue } from '@mantine/hooks';
import { IconRefresh, IconWand } from '@tabler/icons-react';
import { keepPreviousData } from '@tanstack/react-query';
import { useState } from 'react';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SkeletonRows } from '@/kit/lists/QueryState';
import { useTold } from '@/kit/lists/toldFailures';
import parts from '@/kit/look/parts.module.css';
import { MultiSelectField } from '@/kit/pickers/MultiSelectField';
import { SelectField } from '@/kit/pickers/SelectField';
import { explainFailure } from '@/shared/errors';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { type MappingAccess, ownMappingAccess } from '../data/mappingAccess';
import {
  autoMapColumns,
  type ColumnMapping,
  type DedupStrategy,
  isUuid,
  keyColumns,
  neverMappedColumns,
  type SyncFieldMapping,
  syncTableColumns,
} from '../rules/mapping';
import { computeNextSyncRun, type SyncScheduleSettings, scheduleOf } from '../rules/schedule';
import { physicalTable, tableLabel } from '../rules/tables';
import { FieldMappingRow } from './FieldMappingRow';
import { SyncScheduleEditor } from './SyncScheduleEditor';

type Props = DialogState & {
  /** The own table that is filled. */
  table: string;
  /**
   * Without one the form starts empty and proposes the local table's own name as the source.
   */
  currentMapping?: SyncFieldMapping | null;
  /** `begun` is the mapping as the dialog began with it. The dialog closes when it is done; what it throws is shown in it. */
  onSave: (mapping: SyncFieldMapping, begun: SyncFieldMapping | null) => unknown;
  /**
   * With an empty list the choice of SQL mode is disabled.
   */
  customSqls?: readonly Pick<Row<'custom_sqls'>, 'id' | 'name' | 'sql'>[];
  /**
   * Its scope is part of each query key, so names read through one access are not shown for
   * another.
   */
  access?: MappingAccess;
  /** Where schedules are kept elsewhere. */
  hideSchedule?: boolean;
  /** How the source's table is named, for the hint below it. */
  sourceDeed?: string;
};

/**
 * Includes the fields and lookups of ColumnMapping at the top level, so the form itself can serve
 * as a row's mapping and a row's change can be merged straight into it.
 */
type Form = ColumnMapping & {
  mode: 'table' | 'sql';
  sourceTable: string;
  /**
   * Kept when the mode goes back to table, so returning to SQL finds the same query selected.
   */
  customSql: string | null;
  /**
   * A list here but one comma-separated string in the mapping: ['codigo', 'uf'] is saved as
   * "codigo,uf".
   */
  upsertKey: string[];
  dedupStrategy: DedupStrategy;
  postImportSql: string;
  softDeleteEnabled: boolean;
  schedule: SyncScheduleSettings;
};

function formOf(table: string, mapping: SyncFieldMapping | null | undefined): Form {
  // A mapping may name its query in customSql or only by a UUID in sourceTable, and both forms
  // must open in SQL mode.
  const customSql =
    mapping?.customSql ?? (mapping && isUuid(mapping.sourceTable) ? mapping.sourceTable : null);
  // In SQL mode sourceTable is the local table's name and not the query's id. A mapping for
  // clientes whose sourceTable is a UUID opens with that UUID as customSql and "clientes" as the
  // proposal, should the user switch to table mode.
  return {
    mode: customSql ? 'sql' : 'table',
    sourceTable: customSql ? table : (mapping?.sourceTable ?? table),
    customSql,
    fields: mapping?.fields ?? {},
    lookups: mapping?.lookupConfig ?? {},
    upsertKey: keyColumns(mapping?.upsertKey),
    dedupStrategy: mapping?.dedupStrategy ?? 'upsert',
    postImportSql: mapping?.postImportSql ?? '',
    softDeleteEnabled: mapping?.softDeleteEnabled ?? false,
    schedule: scheduleOf(mapping),
  };
}

/**
 * How long the typed table name must rest before its columns are read, so that not each keystroke
 * starts a query.
 */
const TYPING_PAUSE_MS = 400;

/** Names that the dialog asks for: kept for as long as it is open, and never on the device. */
const useNames = (
  access: MappingAccess,
  key: readonly unknown[],
  read: () => Promise<string[]>,
  enabled: boolean,
) =>
  useQuery({
    queryKey: ['mapping-names', access.scope, ...key],
    reads: [],
    enabled,
    queryFn: read,
    placeholderData: keepPreviousData,
    retry: false,
    staleTime: 60_000,
    meta: { keptOnDevice: false },
  });

/** Which column of an outside source fills which column of one own table, and what is done with the records. */
export function FieldMappingDialog({
  open,
  onOpenChange,
  table,
  currentMapping,
  onSave,
  customSqls = [],
  access = ownMappingAccess,
  hideSchedule = false,
  sourceDeed = 'Insira o nome da tabela de origem',
}: Props) {
  const [form, setForm] = useState(() => formOf(table, currentMapping));
  // Held apart from the prop, which may change while the dialog is open. onSave thus gets the
  // mapping these edits really started from.
  const [begun, setBegun] = useState(currentMapping ?? null);
  // The initial values of useState count only for the first mount, so each opening has to set both
  // again from the current props.
  useOnOpen(open, () => {
    setForm(formOf(table, currentMapping));
    setBegun(currentMapping ?? null);
  });
  // Works from the latest state, so two changes in one event both take effect. The merge is
  // shallow: whoever passes fields or lookups replaces the whole object.
  const change = (changes: Partial<Form>) => setForm((before) => ({ ...before, ...changes }));

  const isTable = form.mode === 'table';
  // Undefined when no query is chosen or the saved id is no longer in the list. No columns are
  // read then, and SQL mode cannot be saved.
  const query = customSqls.find(({ id }) => id === form.customSql);
  const [typedTable] = useDebouncedValue(form.sourceTable.trim(), TYPING_PAUSE_MS);
  // Used only to read the columns. The title, the saved targetTable and the fallback list go by
  // `table`.
  const physical = physicalTable(table);
  const local = useNames(access, ['columns', physical], () => access.localColumns(physical), open);
  const lookupTables = useNames(access, ['tables'], access.localTables, open);
  // Serves twice: as suggestions for the source's name and as the check in mayExist. While it
  // loads, no columns are read; once it is there, the typed name must be in it whatever the case,
  // so "clientes" fits "Clientes". If it could not be read, the name is tried anyway.
  const externalTables = useNames(access, ['external-tables'], access.externalTables, open);
  // The name of the own table is only a proposal: where the outside has none of that name, nothing has failed.
  const mayExist =
    typedTable !== '' &&
    !isUuid(typedTable) &&
    !externalTables.isLoading &&
    (externalTables.data?.some((name) => name.toLowerCase() === typedTable.toLowerCase()) ?? true);
  // The SQL text is in the key beside the id, so a query that was edited has its columns read anew
  // instead of taken from the cache. In SQL mode the read waits for a chosen query.
  const source = useNames(
    access,
    isTable ? ['external-columns', typedTable] : ['query-columns', query?.id, query?.sql],
    () => (isTable ? access.externalColumns(typedTable) : access.queryColumns(query?.sql ?? '')),
    open && (isTable ? mayExist : !!query),
  );

  // The answer to another text or query is no longer wanted.
  const isOutdated = source.isPlaceholderData || (isTable && typedTable !== form.sourceTable.trim());
  useTold([source]);
  // Columns of an earlier source must not be offered for the new one, and after an error none are
  // offered at all. The choices in form.fields are untouched by this, so they show again once the
  // columns arrive.
  const sources = isOutdated || source.isError ? [] : (source.data ?? []);
  // Placeholder data may be the columns of the table shown before, so it counts as no answer.
  const answered = local.isPlaceholderData ? undefined : local.data;
  // Without an answer, or with an empty one, the built-in list for this table steps in; a table
  // missing there too has no columns to map. Columns that must not be mapped are removed from
  // either list.
  const columns = (answered?.length ? answered : (syncTableColumns[table] ?? [])).filter(
    (name) => !neverMappedColumns.includes(name),
  );
  // Counts only the columns listed here that have a source, so an entry for any other column adds
  // nothing. At zero the mapping cannot be saved.
  const mapped = columns.filter((name) => form.fields[name]).length;
  // The skeleton stands in only when there is nothing to show; reading again with columns on
  // screen leaves the rows in place.
  const isLoading = source.isFetching && sources.length === 0;

  async function save() {
    // Table mode ignores a query still held in the form; otherwise its id would be saved as the
    // source.
    const customSql = isTable ? undefined : form.customSql;
    // A query's id is written to both sourceTable and customSql, the two places where formOf
    // looks. Empty lookups and blank SQL are left out altogether. The next run comes after the
    // spread of the schedule, so the newly computed time replaces any that the schedule carried.
    const mapping = {
      sourceTable: customSql ?? form.sourceTable.trim(),
      targetTable: table,
      fields: form.fields,
      ...(Object.keys(form.lookups).length > 0 && { lookupConfig: form.lookups }),
      upsertKey: form.upsertKey.join(','),
      dedupStrategy: form.dedupStrategy,
      ...(form.postImportSql.trim() && { postImportSql: form.postImportSql }),
      softDeleteEnabled: form.softDeleteEnabled,
      ...form.schedule,
      schedule_next_run_at: computeNextSyncRun(form.schedule),
      ...(customSql && { customSql }),
    };
    // Must be awaited before closing: if onSave throws, the next line is not reached and the
    // dialog stays open with the edits.
    await onSave(mapping, begun);
    onOpenChange(false);
  }

  // Switching the mode empties the fields, as their column names belong to the other kind of
  // source, while the lookups stay. Typing another table or choosing another query keeps the
  // fields. The settings for duplicates and the mapping rows appear only once source columns are
  // there, whereas deactivation, follow-up SQL and the schedule can be edited without them.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={`Mapeamento de Campos - ${tableLabel(table)}`}
      size="xl"
      submitLabel="Salvar Mapeamento"
      submitDisabled={mapped === 0 || (isTable ? !form.sourceTable.trim() : !query)}
      onSubmit={save}
    >
      <SegmentedControl
        fullWidth
        aria-label="Origem dos dados"
        data={[
          { value: 'table', label: 'Tabela' },
          { value: 'sql', label: 'SQL Customizado', disabled: customSqls.length === 0 },
        ]}
        value={form.mode}
        onChange={(mode) => change({ mode: mode as Form['mode'], fields: {} })}
      />
      {isTable ? (
        <div className={parts.toolbar} style={{ alignItems: 'end' }}>
          <Autocomplete
            style={{ flex: '1 1 14rem' }}
            label="Tabela de Origem (Banco Externo)"
            placeholder="Nome da tabela no banco externo"
            openOnFocus={false}
            data={externalTables.data ?? []}
            value={form.sourceTable}
            onChange={(sourceTable) => change({ sourceTable })}
          />
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={source.isFetching}
            disabled={!form.sourceTable.trim()}
            onClick={() => source.refetch()}
          >
            Carregar
          </Button>
        </div>
      ) : (
        <>
          <SelectField
            label="Consulta SQL Customizada"
            placeholder="Selecione uma consulta SQL..."
            emptyText="Nenhuma consulta SQL customizada disponível."
            options={customSqls.map(({ id, name }) => ({ value: id, label: name }))}
            value={form.customSql}
            onChange={(customSql) => change({ customSql })}
          />
          {query && (
            <Code block style={{ whiteSpace: 'pre-wrap' }}>
              {query.sql}
            </Code>
          )}
        </>
      )}

      {source.isError && !source.isFetching && (
        <Alert color="red" title={isTable ? 'Não foi possível ler as colunas:' : 'Erro ao executar SQL:'}>
          <Code>{explainFailure(source.error)}</Code>
        </Alert>
      )}
      {isLoading && <SkeletonRows />}
      {!isLoading && !source.isError && sources.length === 0 && (
        <p className={parts.quiet}>
          {isTable
            ? `${sourceDeed} e clique em "Carregar" para ver os campos disponíveis`
            : 'Selecione uma consulta SQL para ver os campos disponíveis'}
        </p>
      )}

      {sources.length > 0 && (
        <>
          <Input.Wrapper label="Deduplicação" labelElement="div">
            <MultiSelectField
              label="Chave de Upsert"
              placeholder="Selecione coluna(s)"
              description="Campo(s) da tabela destino para identificar duplicados."
              options={columns.map((name) => ({ value: name, label: name }))}
              value={form.upsertKey}
              onChange={(upsertKey) => change({ upsertKey })}
            />
            <Radio.Group
              mt="sm"
              label="Estratégia"
              description={
                form.dedupStrategy === 'upsert'
                  ? 'Atualiza registros existentes com novos dados'
                  : 'Pula registros que já existem no banco'
              }
              value={form.dedupStrategy}
              onChange={(dedupStrategy) => change({ dedupStrategy: dedupStrategy as DedupStrategy })}
            >
              <div className={parts.toolbar}>
                <Radio value="upsert" label="Atualizar" />
                <Radio value="ignore" label="Ignorar" />
              </div>
            </Radio.Group>
          </Input.Wrapper>
          <div className={parts.toolbar}>
            <Button
              variant="default"
              leftSection={<IconWand size={18} aria-hidden />}
              onClick={() => change({ fields: autoMapColumns(columns, sources) })}
            >
              Auto-mapear
            </Button>
            <Button variant="subtle" color="gray" onClick={() => change({ fields: {}, lookups: {} })}>
              Limpar tudo
            </Button>
            <Badge variant="light">
              {mapped}/{columns.length} mapeados
            </Badge>
          </div>
          <div>
            {columns.map((column) => (
              <FieldMappingRow
                key={column}
                column={column}
                mapping={form}
                sources={sources}
                lookupTables={lookupTables.data ?? []}
                access={access}
                onChange={change}
              />
            ))}
          </div>
        </>
      )}

      <Checkbox
        label="Desativar registros que não vieram na sincronização"
        description="Registros existentes no banco local que não forem atualizados nesta sincronização serão marcados como inativos automaticamente."
        checked={form.softDeleteEnabled}
        onChange={({ currentTarget }) => change({ softDeleteEnabled: currentTarget.checked })}
      />
      <SqlEditor
        label="SQL Pós-Importação (opcional)"
        description="SQL executado automaticamente após a importação para normalizar ou ajustar os dados importados."
        placeholder={
          "UPDATE clientes SET status = 'ativo' WHERE status IS NULL;\n-- Executado após a importação"
        }
        minHeight={96}
        value={form.postImportSql}
        onChange={(postImportSql) => change({ postImportSql })}
      />
      {!hideSchedule && (
        <SyncScheduleEditor value={form.schedule} onChange={(schedule) => change({ schedule })} />
      )}
    </FormDialog>
  );
}
