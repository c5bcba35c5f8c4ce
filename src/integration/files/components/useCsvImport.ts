/*
 * Holds the state of one CSV import and the moves between its steps. A chosen file is read through
 * `reader`, its headers are mapped onto the fields of the chosen table, `preview` has the rows
 * checked, and `run` writes them. The full set of rows stays with the reader, which hands them out
 * in batches, so the reader that read and checked a file must also serve its run. `turn` goes up
 * with each read and each reset, which is how late answers are told from current ones.
 */
import { useQueryClient } from '@tanstack/react-query';
import { startTransition, useRef, useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { refreshTables } from '@/backend/queries';
import { explainFailure } from '@/shared/errors';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { csvImportTables } from '../../rules/tables';
import { csvFileReader, type ReadCsv } from '../data/csvFileReader';
import type { CsvMappingTemplate } from '../data/csvMappingTemplates';
import { type CsvImportResult, runCsvImport } from '../data/runCsvImport';
import type { CsvSummary } from '../rules/checkCsv';
import {
  type CsvColumnMapping,
  mapAutomatically,
  mappingFromTemplate,
  unmappedRequired,
} from '../rules/csvMapping';
import { type CsvTable, csvEncodings, isCsvTable } from '../rules/csvTables';
import { outcomeNotice } from '../rules/outcomeNotice';

type State = {
  step: 'upload' | 'mapping' | 'preview' | 'importing';
  file: File | null;
  encoding: string;
  /**
   * Headers, preview rows and the count, not all the rows. It is null while a read is under way
   * and stays null if that read fails.
   */
  parsed: ReadCsv | null;
  table: CsvTable | null;
  mapping: CsvColumnMapping[];
  templateId: string | null;
  /**
   * `run` returns at once while this is null, so a preview has to come first.
   */
  checked: CsvSummary | null;
  skipInvalid: boolean;
  softDelete: boolean;
  postSql: string;
  /**
   * Valid rows gone through, refused ones included: for 250 it goes 100, 200, 250.
   */
  done: number;
  /**
   * A further `run` hands this on, and the writing starts again at its `lostAfter` batch.
   */
  result: CsvImportResult | null;
};

const blank: State = {
  step: 'upload',
  file: null,
  encoding: csvEncodings[0].value,
  parsed: null,
  table: null,
  mapping: [],
  templateId: null,
  checked: null,
  skipInvalid: true,
  softDelete: false,
  postSql: '',
  done: 0,
  result: null,
};

export function useCsvImport() {
  const [state, setState] = useState(blank);
  // Merges into the state as it is by then. Progress from a long `run` would otherwise put back
  // fields as they were when it began.
  const change = (changes: Partial<State>) => setState((before) => ({ ...before, ...changes }));
  // A step has many fields: drawn at once, they would hold the page up.
  const goTo = (step: State['step'], changes: Partial<State> = {}) =>
    startTransition(() => change({ ...changes, step }));
  const { tenantId } = useTenant();
  const queryClient = useQueryClient();
  // What is still on its way for an earlier file must not show up over the next one.
  const turn = useRef(0);
  // The function is passed, not called: React runs it for the first reader, and
  // `setReader(csvFileReader)` in `reset` likewise stores what it returns, a new reader.
  const [reader, setReader] = useState(csvFileReader);

  async function read(file: File | null, encoding: string) {
    turn.current += 1;
    const mine = turn.current;
    change({ file, encoding, parsed: null });
    if (!file) return;
    try {
      const parsed = await reader.read(file, encoding);
      if (mine !== turn.current) return;
      // A table chosen before stays for the new file, but the old mapping names columns of the old
      // one. It is worked out again from the new headers, and the template no longer counts as
      // applied.
      setState((before) => ({
        ...before,
        parsed,
        ...(before.table && { mapping: mapAutomatically(before.table, parsed.headers), templateId: null }),
      }));
      notice.success(`${parsed.count} registros encontrados`);
    } catch (error) {
      if (mine === turn.current) notice.error(explainFailure(error) || 'Erro ao ler arquivo CSV');
    }
  }

  async function preview() {
    const { parsed, table, mapping } = state;
    if (!parsed || !table) return;
    const missing = unmappedRequired(table, mapping);
    if (missing.length > 0) {
      notice.error(`Campos obrigatórios não mapeados: ${missing.join(', ')}`);
      return;
    }
    // The step changes only after the check has answered, in the same update as its summary.
    goTo('preview', { checked: await reader.check(mapping, table) });
  }

  async function run() {
    const { checked, skipInvalid, softDelete, postSql, result: earlier } = state;
    if (!checked) return;
    const mine = turn.current;
    // After a reset or another read, progress and result are no longer shown. The import itself is
    // not stopped by this.
    const show = (changes: Partial<State>) => mine === turn.current && change(changes);
    show({ step: 'importing', result: null });
    beginLongOperation();
    try {
      const result = await runCsvImport(
        { checked, rows: reader, skipInvalid, softDelete, postSql, tenantId },
        (done) => show({ done }),
        earlier ?? undefined,
      );
      show({ result });
      if (result.deactivated > 0) notice.info(`${result.deactivated} registros ausentes foram desativados`);
      const { kind, text } = outcomeNotice(result, checked.invalid.length, skipInvalid);
      notice[kind](text);
    } catch (error) {
      // An unexpected failure also leaves a result, by which `reset` can tell that the import is
      // over and close the reader.
      show({ result: { updated: 0, errors: [explainFailure(error)], deactivated: 0, lostAfter: null } });
      notice.error('Erro na importação');
    } finally {
      endLongOperation();
      // Without a reset in between the reader stays open, since a run that lost its connection
      // needs its rows to go on.
      if (mine !== turn.current) reader.close();
      // The administrator's own SQL may have reached any of them.
      void refreshTables(queryClient, ...csvImportTables.map(({ key }) => key));
    }
  }

  // Without a table or a parsed file only the template is cleared, and the mapping stays as it is.
  const automatic = (table: CsvTable | null) => ({
    templateId: null,
    ...(table && state.parsed && { mapping: mapAutomatically(table, state.parsed.headers) }),
  });

  return {
    ...state,
    change,
    goTo,
    chooseFile: (file: File | null) => read(file, state.encoding),
    chooseEncoding: (encoding: string) => read(state.file, encoding),
    chooseTable: (table: CsvTable) => goTo('mapping', { table, ...automatic(table) }),
    applyTemplate(template: CsvMappingTemplate | null) {
      if (!template) change(automatic(state.table));
      else if (isCsvTable(template.target_table))
        goTo('mapping', {
          templateId: template.id,
          table: template.target_table,
          mapping: mappingFromTemplate(template.target_table, template.field_mappings),
        });
    },
    preview,
    run,
    reset() {
      turn.current += 1;
      // An import that still runs closes its own at the end.
      if (state.step !== 'importing' || state.result) reader.close();
      setReader(csvFileReader);
      setState(blank);
    },
  };
}

export type CsvImportState = ReturnType<typeof useCsvImport>;
