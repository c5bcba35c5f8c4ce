/*
 * Turns one order, with its company, lines and taxes, into pages of marks: texts, rules, bands and
 * a logo, each with its place in millimetres. It measures through a function given by the caller,
 * so line breaks and shrunken texts depend on that. One sheet goes through a fixed row of drawing
 * steps, and they share its `y`: each step goes on where the one before stopped, so the order of
 * the calls is the order on paper. Marks go to the last page begun, and amounts come from the same
 * tax functions for the single lines and for the totals.
 */
import { addressOf } from '@/customers/rules/addressOf';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { storedPortalDiscount } from '@/orders/entry/rules/formulas/storedPortalDiscount';
import { formatDate, formatDateTime, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { parseNumber } from '@/shared/numbers';
import { joinFilled } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';
import { calcOrderTotalsComImpostos, type TaxedLine, type TaxMap, taxedLine } from './orderTotals';
import { type MeasureText, type PdfPage, printable, type TextStyle, wrapText } from './pdfPages';

type Address = {
  endereco: string | null;
  numero: string | null;
  bairro: string | null;
  cidade: string | null;
  uf: string | null;
};
export type PdfCompany = Address & {
  logo_url: string | null;
  nome_fantasia: string | null;
  razao_social: string | null;
  cnpj: string | null;
  telefone: string | null;
  email: string | null;
};
export type PdfOrder = {
  id: string;
  numero: string;
  data_pedido: string;
  data_entrega: string | null;
  status: string | null;
  origem: string | null;
  valor_total: number | null;
  observacoes: string | null;
  ordem_compra: string | null;
  cliente:
    | (Address & {
        codigo: string | null;
        razao_social: string | null;
        nome_fantasia: string | null;
        cnpj_cpf: string | null;
        telefone: string | null;
        calcula_st?: string | null;
      })
    | null;
  condicao: { descricao: string | null } | null;
  forma: { descricao: string | null } | null;
  tabela: { nome: string | null; percentual_ajuste: number | null } | null;
};
export type PdfLine = TaxedLine & {
  quantidade: number;
  produto: { nome: string | null; codigo: string | null } | null;
  unidade: { codigo: string | null } | null;
};
/**
 * For the picture that comes in only the proportion counts, so any unit will do; what `logoSize`
 * gives back is in millimetres.
 */
export type ImageSize = { width: number; height: number };
/**
 * Without a company the head shows at most the logo, and without a logo the company's texts start
 * at the left edge.
 */
export type OrderDocument = {
  order: PdfOrder;
  company: PdfCompany | null;
  logo: ImageSize | null;
  lines: readonly PdfLine[];
  taxes: TaxMap;
};

/** The other statuses are printed as they are stored. */
export const pdfStatusLabels: Record<string, string> = {
  pending: 'Aguardando',
  approved: 'Aprovado',
  shipped: 'Em trânsito',
  delivered: 'Entregue',
  cancelled: 'Cancelado',
};

/**
 * The edges leave 180 mm for rules, bands, facts and the note.
 */
const LEFT = 15;
const RIGHT = 195;
const CENTRE = 105;
const PAGE_WIDTH = 210;
const TOP_OF_NEXT_PAGE = 20;
/**
 * An item may begin no lower than this, which leaves room for its four rows of figures above the
 * foot.
 */
const LAST_ITEM_START = 250;
/** What stands lower would run into the foot of the page. */
const LOWEST = 278;
/**
 * Stands 4 mm below the lowest line allowed to the note, so the two never share a line.
 */
const FOOT = 282;
const LOGO_WIDTH = 40;
const LOGO_HEIGHT = 25;

/**
 * Fills the 40 mm width unless that makes the logo taller than 25 mm, which happens below a ratio
 * of 1.6. A square logo becomes 25 x 25, one of 400 x 100 becomes 40 x 10.
 */
export function logoSize({ width, height }: ImageSize): ImageSize {
  const ratio = width / height;
  return LOGO_WIDTH / ratio > LOGO_HEIGHT
    ? { width: LOGO_HEIGHT * ratio, height: LOGO_HEIGHT }
    : { width: LOGO_WIDTH, height: LOGO_WIDTH / ratio };
}

/**
 * One point is 0.3528 mm, and a fifth is added as space between lines: 9 points give about 3.81
 * mm.
 */
const lineHeightOf = (size: number) => size * 0.3528 * 1.2;

/** The sales document of one order, laid out page by page. */
export function layOutOrder(document: OrderDocument, measure: MeasureText, now = new Date()): PdfPage[] {
  const sheet = new Sheet(measure);
  drawCompany(sheet, document);
  drawTitle(sheet, document.order);
  drawCustomer(sheet, document.order);
  drawOrderData(sheet, document.order);
  drawItems(sheet, document);
  drawTotals(sheet, document);
  drawNote(sheet, currentNote(document));
  // Drawn after everything else, so it lands on the last page only.
  sheet.text(`Gerado em ${formatDate(now)} às ${formatTime(now)}`, CENTRE, FOOT, {
    size: 8,
    align: 'center',
    tone: 'quiet',
  });
  return sheet.pages;
}

/** Pages that are written from top to bottom; `y` is where the last line stands. */
class Sheet {
  readonly pages: PdfPage[] = [[]];
  y = 15;

  constructor(private readonly measure: MeasureText) {}

  /**
   * There is at least one page from the start and none is ever taken away, so the last one exists.
   */
  private get page() {
    return this.pages.at(-1)!;
  }

  /**
   * Leaves `y` as it is; callers move it themselves. Since every text passes through here, no sign
   * the font lacks reaches a page.
   */
  text(text: string, x: number, y = this.y, style: TextStyle = {}) {
    const { size = 10, bold = false, align = 'left', tone = 'ink' } = style;
    this.page.push({ kind: 'text', text: printable(text), x, y, size, bold, align, tone });
  }

  /**
   * Cleans the text before measuring, so that the width measured is that of the letters drawn.
   * Size and boldness must be the ones used for drawing afterwards, or lines come out too long or
   * too short.
   */
  wrap(text: string, width: number, { size = 10, bold = false }: TextStyle = {}): string[] {
    return wrapText(printable(text), width, (line, room) => this.measure(line, size, bold) <= room);
  }

  /** One line, in smaller letters when it would not fit. */
  fitted(text: string, x: number, width: number, style: TextStyle & { size: number }) {
    // Width grows in step with the size, so the size is scaled by the share that fits: a text of
    // 20 mm at 8 points in a room of 16 mm is drawn at 6.4 points. Shorter texts are never
    // enlarged.
    const taken = this.measure(printable(text), style.size, style.bold ?? false);
    this.text(text, x, this.y, { ...style, size: style.size * Math.min(1, width / (taken || 1)) });
  }

  rule(width = 0.5, tone: 'ink' | 'line' = 'ink', y = this.y) {
    this.page.push({ kind: 'rule', y, from: LEFT, to: RIGHT, width, tone });
  }

  band(y: number, height: number) {
    this.page.push({ kind: 'band', x: LEFT, y, width: RIGHT - LEFT, height });
  }

  logo(size: ImageSize) {
    this.page.push({ kind: 'logo', x: LEFT, y: 15, ...size });
  }

  nextPage() {
    this.pages.push([]);
    this.y = TOP_OF_NEXT_PAGE;
  }

  /** Keeps what belongs together on one page. */
  keepTogether(height: number) {
    // Only makes sure of the room and reserves nothing: the caller still has to move `y` by the
    // same steps it added up here.
    if (this.y + height > LOWEST) this.nextPage();
  }

  heading(text: string, gap: number) {
    this.y += gap;
    this.text(text, LEFT, this.y, { size: 11, bold: true, tone: 'accent' });
  }

  /** A line of the head; long values go on below. */
  fact(text: string, gap = 5) {
    for (const [index, line] of this.wrap(text, RIGHT - LEFT).entries()) {
      // The gap sets the first line apart from what stands above; continued lines follow at 5 mm
      // whatever the gap.
      this.y += index === 0 ? gap : 5;
      this.text(line, LEFT);
    }
  }
}

function drawCompany(sheet: Sheet, { company, logo }: OrderDocument) {
  const size = logo && logoSize(logo);
  if (size) sheet.logo(size);
  const name = company?.nome_fantasia || company?.razao_social;
  if (!company || !name) {
    // The logo starts at 15 and is at most 25 mm high, so 50 is clear of it. With neither logo nor
    // name, `y` stays at the top and the title moves up.
    if (size) sheet.y = 50;
    return;
  }
  // A logo 40 mm wide puts the texts at 60 and leaves them 130 mm.
  const x = size ? LEFT + size.width + 5 : LEFT;
  const width = PAGE_WIDTH - x - 20;
  sheet.y = 20;
  sheet.fitted(name, x, width, { size: 14, bold: true });
  if (company.cnpj) sheet.text(`CNPJ: ${company.cnpj}`, x, 27, { size: 9, tone: 'quiet' });
  const address = sheet.wrap(addressOf(company), width, { size: 9 });
  // Three lines at most, at 33, 36.8 and 40.6, since the contact stands at 43. Without a street
  // the whole address is left out.
  const addressLines = company.endereco ? address.slice(0, 3) : [];
  for (const [index, line] of addressLines.entries()) {
    sheet.text(line, x, 33 + index * lineHeightOf(9), { size: 9, tone: 'quiet' });
  }
  const contact = joinFilled([company.telefone, company.email], ' | ');
  sheet.y = 43;
  if (contact) sheet.fitted(contact, x, width, { size: 9, tone: 'quiet' });
  // Set whether or not there was a contact, so that the title stands at the same height below any
  // named company.
  sheet.y = 50;
}

function drawTitle(sheet: Sheet, order: PdfOrder) {
  // An order with an empty status is printed as a waiting one.
  const status = order.status || 'pending';
  sheet.y += 5;
  sheet.text('PEDIDO DE VENDA', CENTRE, sheet.y, { size: 16, bold: true, align: 'center', tone: 'accent' });
  sheet.y += 8;
  sheet.text(`Nº ${order.numero}`, CENTRE, sheet.y, { size: 12, align: 'center' });
  sheet.y += 6;
  sheet.text(`Status: ${pdfStatusLabels[status] ?? status}`, CENTRE, sheet.y, {
    align: 'center',
    tone: 'quiet',
  });
  sheet.y += 8;
  sheet.rule();
}

function drawCustomer(sheet: Sheet, { cliente }: PdfOrder) {
  sheet.heading('DADOS DO CLIENTE', 10);
  sheet.fact(`Cliente: ${joinFilled([cliente?.codigo, customerNameOf(cliente)], ' - ')}`, 7);
  if (!cliente) return;
  if (cliente.cnpj_cpf) sheet.fact(`CNPJ/CPF: ${cliente.cnpj_cpf}`);
  const address = addressOf(cliente);
  if (address) sheet.fact(`Endereço: ${address}`);
  if (cliente.telefone) sheet.fact(`Telefone: ${cliente.telefone}`);
}

function tableText({ nome, percentual_ajuste }: NonNullable<PdfOrder['tabela']>): string {
  // An adjustment of 5 gives "(+5%)" and one of -3 gives "(-3%)", as the minus comes with the
  // number; 0 leaves the bare name.
  const adjustment = toNumber(percentual_ajuste);
  return adjustment === 0 ? `${nome}` : `${nome} (${adjustment > 0 ? '+' : ''}${adjustment}%)`;
}

function drawOrderData(sheet: Sheet, order: PdfOrder) {
  const { condicao, forma, tabela, ordem_compra } = order;
  sheet.heading('DADOS DO PEDIDO', 12);
  sheet.fact(`Data do Pedido: ${formatDateTime(order.data_pedido)}`, 7);
  sheet.fact(`Data de Entrega: ${formatDate(order.data_entrega) || 'não informada'}`);
  if (condicao?.descricao) sheet.fact(`Condição de Pagamento: ${condicao.descricao}`);
  if (forma?.descricao) sheet.fact(`Forma de Pagamento: ${forma.descricao}`);
  if (tabela?.nome) sheet.fact(`Tabela de Preço: ${tableText(tabela)}`);
  if (ordem_compra) sheet.fact(`Ordem de Compra: ${ordem_compra}`);
}

function drawItems(sheet: Sheet, { lines, taxes }: OrderDocument) {
  sheet.heading('ITENS DO PEDIDO', 12);
  sheet.y += 8;
  // `y` is the line on which the letters stand, so the band starts above it to enclose them.
  sheet.band(sheet.y - 4, 7);
  const title = { size: 8, bold: true } as const;
  sheet.text('Código', 17, sheet.y, title);
  sheet.text('Produto', 35, sheet.y, title);
  sheet.text('Qtd', 100, sheet.y, title);
  sheet.text('Unitário', 155, sheet.y, { ...title, align: 'right' });
  sheet.text('Total', 193, sheet.y, { ...title, align: 'right' });
  sheet.y += 7;
  // The column titles are drawn once, before the first item; pages that follow go straight on with
  // items.
  for (const [index, line] of lines.entries()) drawItem(sheet, line, taxes, index === 0);
}

function drawItem(sheet: Sheet, line: PdfLine, taxes: TaxMap, isFirst: boolean) {
  const isBonus = line.is_bonificado === true;
  const { value, st, ipi } = taxedLine(line, taxes);
  const quantity = toNumber(line.quantidade);
  const name = `${isBonus ? '[BONIFICACAO] ' : ''}${line.produto?.nome || 'Produto'}`;
  // Measured in bold when the name is drawn in bold, because bold letters are wider. The 60 mm end
  // at 95, short of the quantity at 100.
  const nameLines = sheet.wrap(name, 60, { size: 8, bold: isBonus });
  // The figures take four rows, so an item is at least 20 mm high; a name of five lines makes it
  // 24.
  const height = 4 + 4 * Math.max(4, nameLines.length);

  // For names of up to seven lines the first limit decides; from eight lines on, 36 mm high, the
  // second one breaks the page earlier. The thin rule separates an item from the one above, so the
  // first item and one that opens a page go without.
  if (sheet.y > LAST_ITEM_START || sheet.y + height > LOWEST + 4) sheet.nextPage();
  else if (!isFirst) sheet.rule(0.15, 'line', sheet.y - 4.6);

  sheet.fitted(line.produto?.codigo || '-', 17, 16, { size: 8, tone: 'quiet' });
  for (const [row, text] of nameLines.entries()) {
    sheet.text(text, 35, sheet.y + row * 4, { size: 8, bold: isBonus });
  }
  sheet.fitted(joinFilled([String(quantity), line.unidade?.codigo], ' '), 100, 14, { size: 8 });

  // A bonus line has no taxes, so its two tax rows stay empty and the total keeps its place in row
  // 3.
  const figures: [row: number, label: string, value: number][] = isBonus
    ? [
        [0, 'Preço:', value],
        [3, 'Total:', value],
      ]
    : [
        [0, 'Preço:', value],
        [1, 'Vl.ST:', st],
        [2, 'Vl.IPI:', ipi],
        [3, 'Total:', value + st + ipi],
      ];
  for (const [row, label, amount] of figures) {
    const style: TextStyle = { size: 8, bold: row === 3 };
    const y = sheet.y + row * 4;
    sheet.text(label, 115, y, { ...style, tone: row === 3 ? 'ink' : 'quiet' });
    // The figure per unit is worked out from the line's amount: value 100, ST 12 and IPI 5 for 10
    // pieces give 10.00, 1.20, 0.50 and a total of 11.70. A quantity of zero prints 0 instead of
    // dividing by it.
    sheet.text(formatMoney(quantity === 0 ? 0 : amount / quantity), 155, y, { ...style, align: 'right' });
    sheet.text(formatMoney(amount), 193, y, { ...style, align: 'right' });
  }
  sheet.y += height;
}

function drawTotals(sheet: Sheet, { order, lines, taxes }: OrderDocument) {
  const totals = calcOrderTotalsComImpostos(lines, taxes);
  const discount = storedPortalDiscount(order, lines);
  // Rows without an amount are dropped. A discount of 0 turns into -0 here, which still equals 0
  // and goes too.
  const extras = (
    [
      ['Desconto do portal:', -discount],
      ['Total Bonificações:', totals.totalBonificacao],
      ['Total ST:', totals.totalST],
      ['Total IPI:', totals.totalIPI],
    ] as const
  ).filter(([, amount]) => amount !== 0);
  // The same steps as below, added up beforehand: with two extra rows the block needs 33 mm and
  // moves to a new page as a whole when `y` is beyond 245.
  sheet.keepTogether(5 + 8 + 6 * extras.length + 8);

  sheet.y += 5;
  sheet.rule();
  sheet.y += 8;
  const row = (label: string, amount: number) => {
    sheet.text(label, 125);
    sheet.text(formatMoney(amount), RIGHT, sheet.y, { align: 'right' });
  };
  row('Total Mercadorias:', totals.totalMercadorias);
  for (const [label, amount] of extras) {
    sheet.y += 6;
    row(label, amount);
  }
  sheet.y += 8;
  // Bonus goods are shown above but not charged. Goods of 1000, a discount of 50, ST of 30 and IPI
  // of 20 give 1000, whatever the bonus amounts to. `totalComImpostos` would not do, as it knows
  // no discount.
  const total = totals.totalMercadorias - discount + totals.totalST + totals.totalIPI;
  sheet.text('TOTAL:', 140, sheet.y, { size: 12, bold: true });
  sheet.text(formatMoney(total), RIGHT, sheet.y, { size: 12, bold: true, align: 'right', tone: 'accent' });
}

/** Up to its last amount: behind that a salesperson may have typed on. */
const PORTAL_LIST = /\n*Descontos aplicados:(\n(Combos|Descontos por volume): .*\(-R\$[^)]*\))+/;

/** The portal lists its discounts in the note. After an edit they are others: the totals name them. */
function currentNote({ order, lines }: OrderDocument): string {
  const note = order.observacoes ?? '';
  // Without a list this is the empty text, so nothing is added up and the removal below finds
  // nothing to take out.
  const [list = ''] = note.match(PORTAL_LIST) ?? [];
  const amounts = [...list.matchAll(/\(-(R\$.*?)\)/g)].map(([, amount]) => parseNumber(amount!) ?? 0);
  const listed = amounts.reduce((sum, amount) => sum + amount, 0);
  // Each is rounded by itself.
  const isCurrent = Math.abs(listed - storedPortalDiscount(order, lines)) < 0.01 * (1 + amounts.length);
  return isCurrent ? note : note.replace(PORTAL_LIST, '');
}

function drawNote(sheet: Sheet, note: string) {
  if (!note) return;
  // Keeps the heading with its first line; the lines after that may run over to further pages.
  sheet.keepTogether(12 + 6 + lineHeightOf(9));
  sheet.y += 12;
  sheet.text('OBSERVAÇÕES:', LEFT, sheet.y, { bold: true });
  sheet.y += 6;
  for (const [index, line] of sheet.wrap(note, RIGHT - LEFT, { size: 9 }).entries()) {
    if (index > 0) sheet.y += lineHeightOf(9);
    if (sheet.y > LOWEST) sheet.nextPage();
    sheet.text(line, LEFT, sheet.y, { size: 9 });
  }
}
