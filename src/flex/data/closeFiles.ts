/*
 * Turns the month's closings into files to save: a CSV with the whole list and a one-page PDF with
 * the summary and the first rows. Both take the closings in the order given and derive the
 * adjustments through adjustmentsOf, so the two agree. The CSV keeps transfers in and out apart,
 * where the PDF shows their difference.
 */
import { csvText } from '@/shared/csv';
import { formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { printableText } from '@/shared/printableText';
import { saveFile } from '@/shared/saveFile';
import { monthNameOf } from '../rules/months';
import { adjustmentsOf, type FlexClose, type FlexMonthSummary } from './monthClose';

const fileNameOf = (month: string, type: string) => `fechamento-flex-usuarios-${month}.${type}`;

const CSV_HEADER = [
  'Vendedor',
  'Código',
  'Saldo Inicial',
  'Créditos',
  'Transf. Entrada',
  'Transf. Saída',
  'Ajustes',
  'Saldo Final',
];

/**
 * The cells must follow the order of CSV_HEADER. Amounts are written as bare numbers with a point
 * and two decimals, 1234.5 as 1234.50, without currency or thousands marks.
 */
export const closesAsCsv = (closes: readonly FlexClose[]) =>
  csvText(
    CSV_HEADER,
    closes.map((close) => [
      close.vendedor?.nome ?? '-',
      close.vendedor?.codigo ?? '-',
      ...[
        close.opening_balance,
        close.total_credits,
        close.total_transfers_in,
        close.total_transfers_out,
        adjustmentsOf(close),
        close.closing_balance,
      ].map((amount) => Number(amount).toFixed(2)),
    ]),
  );

export const saveCloseCsv = (month: string, closes: readonly FlexClose[]) =>
  saveFile(new Blob([closesAsCsv(closes)], { type: 'text/csv;charset=utf-8;' }), fileNameOf(month, 'csv'));

/** One page holds them, highest balance first; the whole list is in the table file. */
const MOST_ROWS = 30;
/**
 * Left edges in millimetres, one for each of the six cells of a row; a seventh cell would have no
 * place.
 */
const COLUMNS = [14, 72, 98, 122, 146, 170];

export async function saveClosePdf(month: string, closes: readonly FlexClose[], summary: FlexMonthSummary) {
  // Loaded on demand, so the library costs nothing until somebody asks for a PDF.
  const { jsPDF } = await import('jspdf');
  const pdf = new jsPDF({ format: 'a4', unit: 'mm' });
  const centre = pdf.internal.pageSize.getWidth() / 2;
  // Each text passes through printableText here, so write through this rather than straight to the
  // PDF. The size is set anew on each call, and 10 applies where none is given.
  const write = (text: string, x: number, y: number, size = 10, align: 'left' | 'center' = 'left') =>
    pdf.setFontSize(size).text(printableText(text), x, y, { align });

  pdf.setFont('helvetica', 'normal');
  write(`Relatório FLEX Usuários - ${monthNameOf(month)}/${month.slice(0, 4)}`, centre, 20, 18, 'center');
  write(`Gerado em: ${formatDateTime(new Date())}`, centre, 28, 10, 'center');
  write('Resumo do Período', 14, 40, 12);
  write(`Total de Créditos: ${formatMoney(summary.totalCredits)}`, 14, 48);
  write(`Transferências Entrada: ${formatMoney(summary.totalTransfersIn)}`, 14, 54);
  write(`Transferências Saída: ${formatMoney(summary.totalTransfersOut)}`, 14, 60);
  write(`Saldo Líquido: ${formatMoney(summary.netBalance)}`, 14, 66);

  const writeRow = (cells: readonly string[], y: number) =>
    cells.forEach((cell, place) => {
      write(cell, COLUMNS[place]!, y);
    });
  // The font stays set until changed, hence the switch back to normal after the heading row.
  pdf.setFont('helvetica', 'bold');
  writeRow(['Vendedor', 'Saldo Inicial', 'Créditos', 'Transf.', 'Ajustes', 'Saldo Final'], 80);
  pdf.setFont('helvetica', 'normal');
  // Takes the first rows as they come, so it is the caller's order that puts the highest balances
  // on the page.
  closes.slice(0, MOST_ROWS).forEach((close, row) => {
    // Transfers share one column: 120 in and 50 out show as 70.
    const amounts = [
      close.opening_balance,
      close.total_credits,
      close.total_transfers_in - close.total_transfers_out,
      adjustmentsOf(close),
      close.closing_balance,
    ];
    // Names are cut at 25 characters to keep them out of the next column. Rows are 6 mm apart from
    // 88, so the thirtieth stands at 88 + 29 * 6 = 262, still on an A4 page of 297.
    writeRow([(close.vendedor?.nome ?? '-').slice(0, 25), ...amounts.map(formatMoney)], 88 + row * 6);
  });
  return saveFile(pdf.output('blob'), fileNameOf(month, 'pdf'));
}
