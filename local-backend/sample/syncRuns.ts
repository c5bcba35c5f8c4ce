/*
 * Writes an import history for one tenant in four inserts, awaited one after another: past runs,
 * queued jobs, a saved query and a column mapping. The rows of runs and of jobs are each built on
 * a shared base, and a helper turns a day, an hour and a duration into start and end times. Days
 * are counted back from the given calendar, so no date is fixed here.
 */
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import { SAMPLE_API_SOURCE } from './integration';

/** What earlier imports have left behind: their history, their jobs, a query and a mapping that were kept. */
export async function addSyncRuns(db: Writer, calendar: Calendar, tenant_id: string): Promise<void> {
  // Spread first in each row, so that a row names only the counters that differ from zero; a
  // counter written before the spread would be reset.
  const erp = {
    tenant_id,
    source_type: 'database',
    source_name: 'ERP de exemplo',
    records_inserted: 0,
    records_updated: 0,
    records_errors: 0,
    records_total: 0,
  };
  // The end is derived from the start, so the two cannot drift apart: (-1, 6, 14) ends 14 seconds
  // after it began.
  const run = (day: number, hour: number, seconds: number) => {
    const started_at = calendar.at(day, hour);
    return { started_at, finished_at: new Date(Date.parse(started_at) + seconds * 1000).toISOString() };
  };
  // In the first run 118 updated and 2 failed rows make up the total of 120, with one detail for
  // each error.
  await insertRows(db, 'sync_logs', [
    {
      ...erp,
      ...run(-1, 6, 14),
      target_table: 'produtos',
      status: 'success',
      records_updated: 118,
      records_errors: 2,
      records_total: 120,
      error_details: [
        'Registro 5014: preco_base não pode ser negativo',
        'Registro 5077: nome: campo obrigatório vazio',
      ],
    },
    {
      ...erp,
      ...run(-1, 6.1, 9),
      target_table: 'tabelas_preco',
      status: 'success',
      records_inserted: 2,
      records_total: 2,
    },
    {
      ...erp,
      ...run(-2, 6, 31),
      target_table: 'boletos',
      status: 'error',
      records_errors: 1,
      error_details: ['O banco externo não respondeu a tempo'],
    },
  ]);
  const job = {
    tenant_id,
    source_type: 'api',
    source_id: SAMPLE_API_SOURCE,
    source_name: 'Clientes do sistema de exemplo',
  };
  // Each job is created a tenth of an hour, six minutes, before it starts.
  await insertRows(db, 'sync_queue', [
    {
      ...job,
      ...run(-1, 8, 6),
      created_at: calendar.at(-1, 7.9),
      target_table: 'clientes',
      status: 'completed',
    },
    {
      ...job,
      ...run(-3, 8, 30),
      created_at: calendar.at(-3, 7.9),
      target_table: 'clientes',
      status: 'failed',
      error_message: 'A API respondeu 503: em manutenção até as 9h',
    },
  ]);
  await insertRows(db, 'custom_sqls', [
    {
      tenant_id,
      name: 'clientes_ativos',
      sql: "SELECT codigo, razao_social, cidade, uf\nFROM cad_clientes\nWHERE situacao = 'A'",
    },
  ]);
  await insertRows(db, 'csv_mapping_templates', [
    {
      tenant_id,
      name: 'Planilha do fornecedor',
      target_table: 'produtos',
      field_mappings: [
        { csvColumn: 'REF', targetField: 'codigo' },
        { csvColumn: 'DESCRICAO', targetField: 'nome' },
        { csvColumn: 'VALOR', targetField: 'preco_base' },
      ],
    },
  ]);
}
