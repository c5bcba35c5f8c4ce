/*
 * Checks the order document from its sums to the placed texts, and the WhatsApp message with its
 * link. Layout runs on a plain width function instead of a PDF library, so the tests read marks
 * with their positions rather than a drawn file. The builders line and document supply a small
 * valid order, and each test overrides just the fields it is about.
 */
import { expect, test } from 'vitest';
import { layOutOrder, logoSize, type OrderDocument, type PdfLine } from './orderPdf';
import { calcOrderTotalsComImpostos } from './orderTotals';
import type { PdfMark } from './pdfPages';
import { orderMessage, whatsAppLink } from './whatsApp';

const tax = { produto_codigo: 1001, pc_margem_va: 40, pc_aliq_icms_st: 18, pc_ipi: 5, pc_icms_int: 12 };
/**
 * Keyed by the code as text, matching produto.codigo of the lines.
 */
const taxes = new Map([['1001', tax]]);
const line = (fields: Partial<PdfLine> = {}): PdfLine => ({
  quantidade: 10,
  valor_total: 1000,
  is_bonificado: false,
  produto: { codigo: '1001', nome: 'Arroz' },
  unidade: { codigo: 'CX' },
  ...fields,
});
/**
 * Shares the taxed product code with the sold line, so a missing tax on it can come only from its
 * being a gift.
 */
const bonus = line({ is_bonificado: true, valor_total: 50 });

const document = (fields: Partial<OrderDocument> = {}): OrderDocument => ({
  order: {
    id: 'p1',
    numero: 'PED-1',
    data_pedido: '2026-03-10T09:05:00-03:00',
    data_entrega: '2026-03-12',
    status: 'pending',
    origem: 'afv',
    valor_total: 1050,
    observacoes: null,
    ordem_compra: null,
    cliente: null,
    condicao: null,
    forma: null,
    tabela: { nome: 'Varejo', percentual_ajuste: 2.5 },
  },
  company: null,
  logo: null,
  lines: [line(), bonus],
  taxes,
  ...fields,
});

/** Every letter as wide as the widest ones of the real font. */
const measure = (text: string, size: number) => text.length * size * 0.25;
const layOut = (fields: Partial<OrderDocument>) => layOutOrder(document(fields), measure);
/**
 * Flattens the pages into one reading order and notes the page of each text, on which the searches
 * by neighbour below rely.
 */
const textsOf = (pages: PdfMark[][]) =>
  pages.flatMap((page, index) =>
    page.filter((mark) => mark.kind === 'text').map((mark) => ({ ...mark, page: index })),
  );

// IPI is 1000 × 5 % = 50, so the total is 1000 + 132 + 50 = 1182; the gift's 50 is listed but not
// added.
test('gifts and taxes in the totals: only what is sold carries taxes', () => {
  // ST: 1000 × 1.4 × 18 % − 1000 × 12 % = 132
  expect(calcOrderTotalsComImpostos([line(), bonus], taxes)).toEqual({
    totalMercadorias: 1000,
    totalBonificacao: 50,
    totalST: 132,
    totalIPI: 50,
    totalComImpostos: 1182,
  });
  // An order that has gone to the ERP keeps what it went with.
  const sent = line({ valor_st: 100, valor_ipi: 0 });
  // 1000 + 100 + 0: the stored IPI of 0 counts as a value and is not replaced by the 50 that the
  // rates would give.
  expect(calcOrderTotalsComImpostos([sent, bonus], taxes).totalComImpostos).toBe(1100);
});

// The sizes fit a box 40 mm wide and 25 mm high with the proportions kept: the wide logo meets the
// width first, the square and the tall one the height.
test.each([
  [200, 100, 40, 20],
  [100, 100, 25, 25],
  [100, 200, 12.5, 25],
])('a logo of %i × %i pixels is drawn %f × %f mm', (width, height, shownWidth, shownHeight) => {
  expect(logoSize({ width, height })).toEqual({ width: shownWidth, height: shownHeight });
});

test('a short order stands on one page, with its title where the head ends', () => {
  const pages = layOut({});
  const find = (text: string) => textsOf(pages).find((mark) => mark.text.startsWith(text));
  expect(pages).toHaveLength(1);
  expect(find('PEDIDO DE VENDA')?.y).toBe(20);
  expect(find('Tabela de Preço')?.text).toBe('Tabela de Preço: Varejo (+2.5%)');
  expect(find('[BONIFICACAO] Arroz')).toMatchObject({ bold: true });
  expect(find('10 CX')).toBeDefined();
  expect(find('TOTAL:')).toBeDefined();
  const withLogo = layOut({ logo: { width: 2, height: 1 } });
  // The logo pushes the title down from 20 to 55. Layout needs just its proportions, so no picture
  // data is given.
  expect(textsOf(withLogo)[0]).toMatchObject({ text: 'PEDIDO DE VENDA', y: 55 });
});

// The lines add up to 1050 and the order holds 950. For b2b the missing 100 is a discount, 1182 −
// 100 = 1082; for erp the same gap changes nothing.
test.each([
  ['b2b', ['Desconto do portal:', '-R$ 100,00'], 'R$ 1.082,00'],
  ['erp', ['Total Bonificações:', 'R$ 50,00'], 'R$ 1.182,00'],
])("only the portal's discount comes off the lines' sum: %s", (origem, row, total) => {
  const pages = layOut({ order: { ...document().order, origem, valor_total: 950 } });
  const texts = textsOf(pages).map(({ text }) => text.replace(/\s/g, ' '));
  // The first offset steps over the label and its amount, so the slice starts at the row that
  // follows the goods.
  expect(texts.slice(texts.indexOf('Total Mercadorias:') + 2).slice(0, 2)).toEqual(row);
  expect(texts[texts.indexOf('TOTAL:') + 1]).toBe(total);
});

// The note lists R$ 100,00. With 950 the gap to 1050 is 100 and the list stays; with 970 it is 80,
// so the list goes and the customer's own words around it remain.
test.each([
  [950, ['Cedo', 'Descontos aplicados:', 'Combos: Kit (-R$ 100,00) Pela doca']],
  [970, ['Cedo Pela doca']],
])("the portal's list of discounts is left out once an edit has changed them: %i", (valor_total, note) => {
  const observacoes = 'Cedo\n\nDescontos aplicados:\nCombos: Kit (-R$\u00a0100,00) Pela doca';
  const pages = layOut({ order: { ...document().order, origem: 'b2b', valor_total, observacoes } });
  const texts = textsOf(pages).map(({ text }) => text.replace(/\s/g, ' '));
  // The last text is left off because it belongs to the foot of the page, not to the note.
  expect(texts.slice(texts.indexOf('OBSERVAÇÕES:') + 1, -1).filter(Boolean)).toEqual(note);
});

// Every ninth name runs to 60 words and the note to 1500, which forces breaks both among the lines
// and inside the note.
test('however long the order, its names and its note: nothing leaves the page, and nothing is lost', () => {
  const word = 'Palavra ';
  const lines = Array.from({ length: 80 }, (_, index) =>
    line({ produto: { codigo: String(index), nome: index % 9 === 0 ? word.repeat(60) : 'Feijão' } }),
  );
  const order = { ...document().order, observacoes: `${word.repeat(1500)}fim` };
  const pages = layOut({ lines, order });
  const texts = textsOf(pages);
  expect(Math.max(...texts.map(({ y }) => y))).toBeLessThanOrEqual(282);
  for (let index = 0; index < 80; index++) {
    // Column x = 17 holds the product codes; exactly one match each shows that a page break
    // neither drops nor repeats a line.
    expect(texts.filter((mark) => mark.x === 17 && mark.text === String(index))).toHaveLength(1);
  }
  expect(texts.filter(({ text }) => text === 'TOTAL:')).toHaveLength(1);
  expect(texts.at(-2)?.text).toMatch(/fim$/);
  // The foot on the last page is the final mark, at the lowest height allowed, which is why the
  // end of the note is sought one place before it.
  expect(texts.at(-1)).toMatchObject({ page: pages.length - 1, y: 282 });
});

test('signs that the font lacks do not garble a text', () => {
  const note = 'Pão “fresco” – 😀 às 7h\tem ponto';
  const pages = layOut({ order: { ...document().order, observacoes: note } });
  // Curly quotes and the long dash get plain forms, the tab becomes a space and the emoji
  // vanishes, leaving two spaces; Portuguese accents stay.
  expect(textsOf(pages).at(-2)?.text).toBe('Pão "fresco" -  às 7h em ponto');
});

test('the message is plain, and has a line for the condition only when there is one', () => {
  const message = {
    numero: 'PED-1',
    cliente: 'Açaí & Pão 😀',
    data: '2026-03-10T09:05:00-03:00',
    total: 1182.5,
    condicao: '',
    pdfUrl: 'https://x/p.pdf',
  };
  expect(orderMessage(message)).toBe(
    '*Pedido PED-1*\n\nCliente: Acai & Pao \nData: 10/03/2026\nTotal: R$ 1.182,50\n\nPDF do pedido:\nhttps://x/p.pdf\n\nObrigado pela preferencia!',
  );
  // The line breaks on both sides prove that the condition has a line to itself.
  expect(orderMessage({ ...message, condicao: 'À vista' })).toContain('\nCondicao de Pagamento: A vista\n');
});

// Punctuation is dropped and 55 is put in front unless it is there already; an empty phone leaves
// the path without a number.
test.each([
  ['(19) 99876-5432', '/5519998765432?text=a%20b%0Ac'],
  ['+55 19 99876-5432', '/5519998765432?text=a%20b%0Ac'],
  ['', '/?text=a%20b%0Ac'],
])('the chat opens for %j', (phone, end) => {
  expect(whatsAppLink('a b\nc', phone).endsWith(end)).toBe(true);
});
