/*
 * Lays a proposal out as pages of positioned marks, without drawing anything itself. A single
 * cursor, y, runs down the current page; the helpers write at it, and the steps between them move
 * it. Because they share it, the order of the steps is the layout. Text that would pass the bottom
 * limit goes on at the top of a new page, and the footer is placed last at a fixed height.
 */
import {
  type MeasureText,
  type PdfColour,
  type PdfPage,
  wrapText,
} from '@/orders/backoffice/documents/rules/pdfPages';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { ProposalItem } from './proposal';

export type ProposalDocument = {
  company: string | undefined;
  title: string;
  contact: { name: string | null; email: string | null } | null;
  account: { razao_social: string } | null;
  validUntil: string | null;
  items: readonly ProposalItem[];
  total: number;
  notes: string;
};

const BLUE: PdfColour = [41, 98, 255];
const BLACK: PdfColour = [0, 0, 0];
const GREY: PdfColour = [100, 100, 100];
const PALE: PdfColour = [150, 150, 150];

const WIDTH = 210;
const MARGIN = 20;
const TOP = 20;
const TEXT_WIDTH = WIDTH - 2 * MARGIN;
/** Up to the column of quantities. */
const DESCRIPTION_WIDTH = 96;
/**
 * Checked after an item has moved the cursor on: following one at 268 it is at 276, so the next
 * item opens a new page.
 */
const LAST_ITEM_Y = 270;
/** Above the line that tells when the document was made. */
const BOTTOM = 279;
const LINE = 5;
const TITLE_LINE = 7;

type Style = { size?: number; colour?: PdfColour; align?: 'left' | 'center' | 'right' };

/** An A4 page, and as many further ones as all of the text needs. */
export function proposalPages(proposal: ProposalDocument, measure: MeasureText, now = new Date()): PdfPage[] {
  const pages: PdfPage[] = [[]];
  let y = TOP;
  // Writes on the last page at the present y and leaves y alone, so several texts can share a
  // line.
  const write = (text: string, x: number, { size = 12, colour = BLACK, align = 'left' }: Style = {}) =>
    pages.at(-1)!.push({ kind: 'text', text, x, y, size, bold: false, align, tone: colour });
  const turnPage = () => {
    pages.push([]);
    y = TOP;
  };
  /** Goes to the next page where the coming text would not stand on this one. */
  const keepRoom = (height: number) => {
    if (y + height > BOTTOM) turnPage();
  };
  const wrapped = (text: string, width: number, size = 12) =>
    wrapText(text, width, (line, most) => measure(line, size, false) <= most);
  /** `y` ends at the last line. */
  const paragraph = (text: string, width: number, x: number, style: Style = {}, line = LINE) => {
    // The first line is written without a check, so the caller sees to its room. Each later one
    // may stand at 279 at the lowest.
    for (const [index, part] of wrapped(text, width, style.size).entries()) {
      if (index > 0) {
        y += line;
        keepRoom(0);
      }
      write(part, x, style);
    }
  };

  paragraph(
    proposal.company || 'Proposta Comercial',
    TEXT_WIDTH,
    WIDTH / 2,
    { size: 20, colour: BLUE, align: 'center' },
    TITLE_LINE + 2,
  );
  y += 15;
  paragraph(proposal.title, TEXT_WIDTH, WIDTH / 2, { size: 16, align: 'center' }, TITLE_LINE);
  y += 20;
  write('DESTINATÁRIO', MARGIN, { colour: GREY });
  y += 8;
  for (const line of [proposal.contact?.name, proposal.account?.razao_social, proposal.contact?.email]) {
    if (!line) continue;
    paragraph(line, TEXT_WIDTH, MARGIN);
    y += 6;
  }
  y += 10;
  if (proposal.validUntil) {
    write(`Válida até: ${formatDate(proposal.validUntil)}`, MARGIN, { colour: GREY });
    y += 15;
  }
  write('ITENS', MARGIN, { colour: GREY });
  y += 10;

  for (const [index, { description, quantity, total_price }] of proposal.items.entries()) {
    const lines = wrapped(`${index + 1}. ${description}`, DESCRIPTION_WIDTH).length;
    // A description stays together where a page can hold it.
    if (lines > 1 && y > TOP) keepRoom((lines - 1) * LINE);
    // Quantity and price come before the description, which moves y, so that they stand beside its
    // first line.
    write(`Qtd: ${quantity}`, 120);
    write(formatMoney(total_price), 160);
    paragraph(`${index + 1}. ${description}`, DESCRIPTION_WIDTH, MARGIN);
    y += 8;
    if (y > LAST_ITEM_Y) turnPage();
  }

  // Covers the two steps of 10 below, which keeps the rule and the total on one page.
  keepRoom(20);
  y += 10;
  pages.at(-1)!.push({
    kind: 'rule',
    y,
    from: MARGIN,
    to: WIDTH - MARGIN,
    width: 0.2,
    tone: [200, 200, 200],
  });
  y += 10;
  write(`Total: ${formatMoney(proposal.total)}`, WIDTH - MARGIN, { size: 14, colour: BLUE, align: 'right' });

  if (proposal.notes) {
    y += 20;
    // The heading takes its first line along.
    keepRoom(8);
    write('OBSERVAÇÕES', MARGIN, { colour: GREY });
    y += 8;
    paragraph(proposal.notes, TEXT_WIDTH, MARGIN);
  }
  // Below the limit for other text, so nothing runs into it; only the last page gets it.
  y = 285;
  write(`Gerado em ${formatDate(now)} às ${formatTime(now)}`, WIDTH / 2, {
    size: 10,
    colour: PALE,
    align: 'center',
  });
  return pages;
}
