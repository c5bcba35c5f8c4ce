/*
 * Lays out the reimbursement report as an A4 document and returns it as a blob with a file name. A
 * running y marks the next free height: each expense draws its box, then its receipts in rows, and
 * moves y down, while makeRoom starts a new page when a block would not fit. Receipts are loaded
 * one by one as they are reached, so their order is kept and an unreadable one leaves no gap.
 */
import type { jsPDF } from 'jspdf';
import { readEvidence } from '@/leadership/evidence/data/evidence';
import { formatDate, formatTime, todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { printableText } from '@/shared/printableText';
import { readAsDataUrl } from '@/shared/saveFile';
import { scalePicture } from '@/shared/scalePicture';
import { paymentMethodLabels, sumOf } from '../rules/expense';
import type { ReportExpense, ReportFilters } from '../rules/report';

/* Millimetres on a page of 210 × 297. */
const MARGIN = 20;
const WIDTH = 170;
const RIGHT = MARGIN + WIDTH;
/**
 * No block of expenses may reach below this height; the closing line at 287 lies beneath it and so
 * stays free.
 */
const LOWEST = 277;
/**
 * With x starting at 25 and a step of 45, pictures stand at 25, 70 and 115. A fourth at 160 would
 * end at 200, past RIGHT at 190, so a row holds three. Rows are 35 apart, which leaves 5 between
 * pictures of full height.
 */
const PICTURE = { width: 40, height: 30, step: 45, row: 35, left: 25 };
const PICTURE_PIXELS = 900;

/** The receipt as the document takes it; null when it cannot be read, so that the others still are printed. */
async function loadReceipt(kept: string): Promise<string | null> {
  try {
    const picture = await scalePicture(await readEvidence(kept), PICTURE_PIXELS);
    return await readAsDataUrl(picture, 'Falha ao ler a imagem');
  } catch (error) {
    console.error('Error loading image:', error);
    return null;
  }
}

/** The document that accounting pays back by: each expense with its receipts. */
export async function reimbursementPdf(
  expenses: readonly ReportExpense[],
  { startDate, endDate }: Pick<ReportFilters, 'startDate' | 'endDate'>,
  now = new Date(),
): Promise<{ blob: Blob; name: string }> {
  // Loaded only when a report is made; the import at the top is of the type alone and brings in no
  // code.
  const { jsPDF: Pdf } = await import('jspdf');
  const pdf = new Pdf({ format: 'a4', unit: 'mm', compress: true });
  const write = writerOf(pdf);
  let y = 51;
  // Must be called before drawing, as it may move y. At y = 240 a block of 40 would end at 280,
  // past 277, so it goes to the top of a new page; at 237 it still fits.
  const makeRoom = (height: number) => {
    if (y + height <= LOWEST) return;
    pdf.addPage();
    y = MARGIN;
  };

  write('Relatório de Despesas para Reembolso', 105, 20, { size: 18, bold: true, align: 'center' });
  write(`Período: ${formatDate(startDate)} a ${formatDate(endDate)}`, 105, 30, { size: 11, align: 'center' });
  write(`Gerado em: ${formatDate(now)} às ${formatTime(now)}`, 105, 36, {
    size: 9,
    grey: 100,
    align: 'center',
  });
  pdf.setFillColor(240, 240, 240).roundedRect(MARGIN, y, WIDTH, 20, 3, 3, 'F');
  write(`Total de Despesas: ${expenses.length}`, 30, y + 8, { size: 12, bold: true });
  write(`Valor Total: ${formatMoney(sumOf(expenses))}`, 30, y + 16, { size: 12, bold: true });
  pdf.setDrawColor(200).line(MARGIN, 81, RIGHT, 81);
  y = 91;

  for (const [place, expense] of expenses.entries()) {
    // 40 covers the expense's box with its gap, and another 40 the first row of pictures, so a box
    // is not parted from its first receipts.
    makeRoom(expense.attachments.length > 0 ? 80 : 40);
    writeExpense(pdf, write, expense, place + 1, y);
    y += 40;
    if (expense.attachments.length > 0) {
      let x = PICTURE.left;
      for (const { file_url } of expense.attachments) {
        const picture = await loadReceipt(file_url);
        if (!picture) continue;
        // Checked before drawing, not after, so that a full last row does not open an empty one.
        // Each further row asks for its own room and may go on to a new page.
        if (x + PICTURE.width > RIGHT) {
          y += PICTURE.row;
          x = PICTURE.left;
          makeRoom(40);
        }
        addPicture(pdf, picture, x, y);
        x += PICTURE.step;
      }
      // Leaves the last row of pictures behind. The space is taken even if none of the receipts
      // could be read.
      y += 40;
    }
    if (place < expenses.length - 1) {
      pdf.setDrawColor(230).line(30, y, 180, y);
      y += 8;
    }
  }
  write('Este relatório foi gerado automaticamente pelo sistema de gestão de despesas.', 105, 287, {
    size: 8,
    grey: 150,
    align: 'center',
  });
  // Takes the colon out of the time for the file name: 14:05 becomes 1405.
  const time = formatTime(now).replace(':', '');
  return { blob: pdf.output('blob'), name: `relatorio_despesas_${todayKey(now)}_${time}.pdf` };
}

type Style = { size: number; bold?: boolean; grey?: number; align?: 'left' | 'center' | 'right' };

/**
 * Sets font, size and colour on each call, because jsPDF keeps them from one text to the next;
 * without this a grey line would tint what follows. Text also passes through printableText here,
 * so callers need not think of it.
 */
const writerOf =
  (pdf: jsPDF) =>
  (text: string, x: number, y: number, { size, bold, grey = 0, align = 'left' }: Style) =>
    pdf
      .setFont('helvetica', bold ? 'bold' : 'normal')
      .setFontSize(size)
      .setTextColor(grey)
      .text(printableText(text), x, y, { align });

function writeExpense(
  pdf: jsPDF,
  write: ReturnType<typeof writerOf>,
  expense: ReportExpense,
  number: number,
  y: number,
) {
  const details = { size: 9, grey: 80 };
  // A payment method without a label is printed as stored.
  const payment = paymentMethodLabels[expense.payment_method] ?? expense.payment_method;
  pdf.setFillColor(250, 250, 250).roundedRect(MARGIN, y, WIDTH, 35, 2, 2, 'F');
  write(`${number}. ${expense.category_name}`, 25, y + 8, { size: 11, bold: true });
  write(formatMoney(expense.amount), 185, y + 8, { size: 14, bold: true, align: 'right' });
  write(`Data: ${formatDate(expense.expense_date)} | Pagamento: ${payment}`, 25, y + 16, details);
  write(`Supervisor: ${expense.supervisor_name}`, 25, y + 23, details);
  if (expense.supplier) write(`Fornecedor: ${expense.supplier}`, 25, y + 30, details);
}

/** As large as its place allows, in its own shape: a stretched receipt cannot be read. */
function addPicture(pdf: jsPDF, picture: string, x: number, y: number) {
  const { width, height } = pdf.getImageProperties(picture);
  // The smaller ratio wins, so both sides fit. A picture of 600 × 900 has 40/600 and 30/900, takes
  // 1/30 and is drawn 20 × 30. Smaller pictures are enlarged by the same rule.
  const scale = Math.min(PICTURE.width / width, PICTURE.height / height);
  pdf.addImage(picture, 'JPEG', x, y, width * scale, height * scale);
}
