/*
 * Reads the active customers page by page, turns them into CSV text and saves that as a file,
 * reporting progress through notices. A failed read or save ends in an error notice and an early
 * return, so the promise resolves either way and callers cannot tell from it.
 */
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { saveFile } from '@/shared/saveFile';
import { countOf } from '@/shared/text';
import { customClientesCsv, type ExportKey, fullClientesCsv } from '../rules/csv';
import type { Cliente } from '../rules/customer';

/**
 * Start, failure and success share this one id, so they count as the same notice.
 */
const NOTICE = { id: 'exportar-clientes' };

/** All active customers that the user may read, whatever the list shows. `full` takes every column. */
export async function exportClientesCsv(full: boolean, keys: readonly ExportKey[] = []): Promise<void> {
  notice.info('Buscando todos os clientes...', NOTICE);
  let rows: Cliente[];
  try {
    // Names can repeat; the id as second order keeps rows from shifting between pages.
    rows = await fetchAllPages((from, to) =>
      supabase
        .from('clientes')
        .select('*')
        .eq('status', 'ativo')
        .order('razao_social')
        .order('id')
        .range(from, to),
    );
  } catch (error) {
    console.error('Erro ao exportar clientes:', error);
    notice.error('Erro ao buscar clientes para exportação', NOTICE);
    return;
  }
  // The chosen keys matter only when full is false.
  const text = full ? fullClientesCsv(rows) : customClientesCsv(rows, keys);
  // The first ten characters of the ISO text are the day, in UTC.
  const date = new Date().toISOString().slice(0, 10);
  const name = `clientes_${full ? 'completo' : 'personalizado'}_${date}.csv`;
  try {
    await saveFile(new Blob([text], { type: 'text/csv;charset=utf-8;' }), name);
  } catch (error) {
    notice.error('O arquivo não foi salvo', { ...NOTICE, description: errorMessageOf(error) });
    return;
  }
  notice.success(countOf(rows.length, 'cliente exportado', 'clientes exportados'), NOTICE);
}
