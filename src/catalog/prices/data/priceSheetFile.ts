import {
  PRICE_SHEET_HEADERS,
  PRICE_SHEET_NAME,
  PRICE_SHEET_WIDTHS,
  type SheetRecord,
  templateFileName,
  templateRows,
} from '../rules/priceSheet';

/** Loaded on first use: few people ever open a spreadsheet here. */
const loadSheets = () => import('@e965/xlsx');

export async function downloadTemplate(tableName: string, products: Parameters<typeof templateRows>[0]) {
  const { utils, writeFile } = await loadSheets();
  const sheet = utils.aoa_to_sheet([[...PRICE_SHEET_HEADERS], ...templateRows(products)]);
  sheet['!cols'] = PRICE_SHEET_WIDTHS.map((wch) => ({ wch }));
  const book = utils.book_new();
  utils.book_append_sheet(book, sheet, PRICE_SHEET_NAME);
  writeFile(book, templateFileName(tableName));
}

/** A code kept as a number has its leading zeros only in what the cell shows; a long one may be shown shortened. */
const codeIn = (value: unknown, shown: unknown) =>
  typeof value === 'number' && Number(shown) === value ? shown : value;

/**
 * The rows of the first sheet of an XLSX or XLS file, by the header texts. Many an XLS file is text or a web page
 * inside: its cells stay text, since read as English numbers "8,88" would be 888.
 */
export async function readSheetFile(file: Blob): Promise<SheetRecord[]> {
  const { read, utils } = await loadSheets();
  const book = read(await file.arrayBuffer(), { raw: true });
  const first = book.Sheets[book.SheetNames[0] ?? ''];
  if (!first) throw new Error('O arquivo não tem nenhuma planilha');
  const shown = utils.sheet_to_json<SheetRecord>(first, { raw: false });
  return utils
    .sheet_to_json<SheetRecord>(first)
    .map((record, row) => ({ ...record, codigo: codeIn(record.codigo, shown[row]?.codigo) }));
}
