/*
 * Turns report items into a file to save, either a workbook or a PDF. The workbook gets its rows
 * ready-made from the report rules, while the PDF is placed line by line with a cursor that starts
 * new pages as needed. Both libraries are loaded only when an export is asked for.
 */
import type { jsPDF } from 'jspdf';
import { type DayKey, formatDate, todayKey } from '@/shared/dates';
import { printableText } from '@/shared/printableText';
import { saveFile } from '@/shared/saveFile';
import {
  answerRows,
  answerTextOf,
  percentTextOf,
  type QuestionnaireReportItem,
  scoreTextOf,
  summaryRows,
} from '../rules/report';

/**
 * Takes the day of the export, not the period of the report.
 */
const fileNameOf = (type: string) => `relatorio-questionarios-${todayKey()}.${type}`;
const XLSX_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

export async function saveReportWorkbook(items: readonly QuestionnaireReportItem[]) {
  const { utils, write } = await import('@e965/xlsx');
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.json_to_sheet(summaryRows(items)), 'Resumo');
  const answers = answerRows(items);
  // The second sheet is added only when there are answer rows, so the workbook never contains an
  // empty one.
  if (answers.length > 0) utils.book_append_sheet(book, utils.json_to_sheet(answers), 'Respostas Detalhadas');
  const content = write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer;
  return saveFile(new Blob([content], { type: XLSX_TYPE }), fileNameOf('xlsx'));
}

/* Millimetres on an A4 page. */
const TOP = 20;
const LINE = 5;
const LOWEST_LINE = 285;

export async function saveReportPdf(
  items: readonly QuestionnaireReportItem[],
  { from, to }: { from: DayKey; to: DayKey },
) {
  // Renamed because `jsPDF` is already the imported type, which is erased and cannot be
  // constructed.
  const { jsPDF: Pdf } = await import('jspdf');
  const pdf = new Pdf({ format: 'a4', unit: 'mm', compress: true });
  const width = pdf.internal.pageSize.getWidth();
  // The baseline of the next text, starting below the title at 20 and the period at 30. The
  // helpers below share it and move it.
  let y = 45;
  // `lowest` is the last position still accepted: with 250, a cursor at 250 stays and one at 251
  // moves to the top of a new page.
  const makeRoom = (lowest: number) => {
    if (y <= lowest) return;
    pdf.addPage();
    y = TOP;
  };
  // Does not look at the page's end, so the caller must have made room.
  const writeLine = (text: string, x: number) => pdf.text(printableText(text), x, y);
  /** Further lines move what follows, onto the next page where this one ends; the last is for the caller to leave. */
  const writeWrapped = (text: string, x: number, room: number) => {
    // `room` is the width to leave free: on a page 210 wide, 35 leaves 175 for the text. The split
    // measures with the current font, which must therefore be set first.
    const lines = pdf.splitTextToSize(printableText(text), width - room) as string[];
    for (const [place, line] of lines.entries()) {
      // Three lines starting at 100 go to 100, 105 and 110, and the cursor stays at 110.
      if (place > 0) y += LINE;
      makeRoom(LOWEST_LINE);
      pdf.text(line, x, y);
    }
  };

  pdf.setFontSize(16).text('Relatório de Questionários', width / 2, 20, { align: 'center' });
  const period = `Período: ${formatDate(from) || '-'} a ${formatDate(to) || '-'}`;
  pdf.setFontSize(10).text(period, width / 2, 30, { align: 'center' });

  for (const [place, item] of items.entries()) {
    // Keeps an appointment's heading on one page. Starting at 250, the title is followed by the
    // date at 256 and up to three lines ending at 271, still above the lowest line.
    makeRoom(250);
    setFont(pdf, 'bold', 12);
    writeLine(`${place + 1}. ${item.tipo_compromisso.descricao || 'Compromisso'}`, 10);
    setFont(pdf, 'normal', 9);
    y += 6;
    writeLine(`Data: ${formatDate(item.data_programada)}`, 15);
    const score = `Score: ${scoreTextOf(item)} (${percentTextOf(item)})`;
    // A missing seller or customer leaves a null or undefined entry, which the loop skips without
    // using up a line. The band's name is added only if one was reached.
    for (const text of [
      item.vendedor && `Vendedor: ${item.vendedor.nome}`,
      item.cliente && `Cliente: ${item.cliente.razao_social ?? ''}`,
      item.faixaAtingida ? `${score} - ${item.faixaAtingida.nome}` : score,
    ]) {
      if (!text) continue;
      y += LINE;
      writeLine(text, 15);
    }
    y += 8;
    for (const question of item.perguntas) {
      // Leaves space for the question and the start of its answer together; longer texts break
      // pages by themselves in `writeWrapped`.
      makeRoom(270);
      setFont(pdf, 'bold', 9);
      writeWrapped(`• ${question.texto}`, 20, 35);
      y += LINE;
      setFont(pdf, 'normal', 9);
      writeWrapped(`  R: ${answerTextOf(item, question)}`, 25, 40);
      y += 6;
    }
    y += LINE;
  }
  return saveFile(pdf.output('blob'), fileNameOf('pdf'));
}

/**
 * Sets weight and size together, since headings and answers change both.
 */
const setFont = (pdf: jsPDF, weight: 'bold' | 'normal', size: number) =>
  pdf.setFont('helvetica', weight).setFontSize(size);
