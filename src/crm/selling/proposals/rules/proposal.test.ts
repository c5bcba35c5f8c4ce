/*
 * Pins down the arithmetic of a line, the columns an edit writes, and the layout of the printed
 * document. The layout tests run proposalPages with a simple text measure and read positions back
 * from the marks, so they need no PDF library. Their expected numbers follow from the spacings in
 * proposalPages and change with them.
 */
import { describe, expect, test } from 'vitest';
import type { MeasureText } from '@/orders/backoffice/documents/rules/pdfPages';
import { editedProposalColumns, emptyProposal, lineTotal, type ProposalItem } from './proposal';
import { type ProposalDocument, proposalPages } from './proposalPdf';

/**
 * With a quantity of 1 and no discount the total equals the unit price, so the total can be read
 * off the price given.
 */
const item = (description = 'Arroz', unit_price = 10): ProposalItem => ({
  id: description,
  description,
  quantity: 1,
  unit_price,
  discount_percent: 0,
  total_price: unit_price,
});

test('a discount lowers the line, which is not rounded', () =>
  expect(lineTotal({ quantity: 3, unit_price: 1.99, discount_percent: 10 })).toBeCloseTo(5.373, 6));

describe('an edited proposal', () => {
  const stored = { ...emptyProposal, title: 'Mix', items: [item()] };
  test('keeps its state while the offer is the same, and what nobody touched', () =>
    expect(Object.keys(editedProposalColumns({ ...stored, title: 'Mix novo' }, stored, 10))).toEqual([
      'title',
    ]));
  test('is a draft again at another price', () =>
    expect(editedProposalColumns({ ...stored, items: [item('Arroz', 11)] }, stored, 10)).toMatchObject({
      status: 'draft',
      accepted_at: null,
      total_value: 11,
    }));
});

describe('the printed proposal', () => {
  // Width grows evenly with length: at size 12 a character takes 2.16, so 44 fit into a
  // description 96 wide and 78 into the full 170.
  const measure: MeasureText = (text, size) => text.length * size * 0.18;
  const full: ProposalDocument = {
    company: 'Serra Azul',
    title: 'Proposta',
    contact: { name: 'Ana', email: 'ana@loja.com.br' },
    account: { razao_social: 'Loja Ltda' },
    validUntil: '2026-03-10',
    items: [],
    total: 0,
    notes: '',
  };
  const draw = (changes: Partial<ProposalDocument>) =>
    proposalPages({ ...full, ...changes }, measure).map((page) =>
      page.flatMap((mark) => (mark.kind === 'text' ? [{ y: mark.y, text: mark.text }] : [])),
    );
  // Gives pairs of page, counted from 1, and height. Pass patterns without the g flag, as test()
  // would otherwise remember its position from one text to the next.
  const places = (changes: Partial<ProposalDocument>, word: RegExp) =>
    draw(changes).flatMap((page, index) =>
      page.filter(({ text }) => word.test(text)).map(({ y }) => [index + 1, y]),
    );

  test('holds twenty lines on its first page and 32 on each further one', () => {
    // The first item stands at 116 and each takes 8, so the twentieth is at 116 + 19 * 8 = 268. A
    // further page starts at 20 and reaches 268 with its 32nd.
    const found = places({ items: Array.from({ length: 53 }, () => item()) }, /^Qtd/);
    expect(found[0]).toEqual([1, 116]);
    expect(found[19]).toEqual([1, 268]);
    expect(found[20]).toEqual([2, 20]);
    expect(found[51]).toEqual([2, 268]);
    expect(found[52]).toEqual([3, 20]);
  });

  test('moves up without a recipient and a date', () =>
    expect(places({ contact: null, account: null, validUntil: null }, /^(DESTINATÁRIO|ITENS)/)).toEqual([
      [1, 55],
      [1, 73],
    ]));

  test('shows all of a long description and of long notes, above the foot', () => {
    const words = (count: number, word: string) => Array.from({ length: count }, () => word).join(' ');
    const pages = draw({ items: [item(words(60, 'caixa'))], notes: words(2000, 'prazo') });
    const texts = pages.flat().map(({ text }) => text);
    expect(texts.join(' ').match(/caixa/g)).toHaveLength(60);
    expect(texts.join(' ').match(/prazo/g)).toHaveLength(2000);
    // The footer stands at 285 on purpose, so it is left out of the check.
    const written = pages.flat().filter(({ text }) => !text.startsWith('Gerado'));
    expect(Math.max(...written.map(({ y }) => y))).toBeLessThan(282);
  });
});
