/*
 * Checks the rules around an order: the notes with their discounts, the delivery day, the price of
 * a product and buying again. Days are passed in as fixed values, so no result depends on when the
 * tests run. Products are built through `portalProduct`, which lets the reorder test cover the
 * price rule as well.
 */
import { expect, test } from 'vitest';
import { formatDayOfYear } from '@/shared/dates';
import { brazilianToday } from '@/shared/validity';
import { type B2BOrderItem, itemAmount, reorder, reorderedText } from './history';
import { deliveryDay, orderNotes } from './order';
import { type PortalRow, portalProduct, typedUnits } from './product';

test('the discounts stand behind what the customer typed', () => {
  const combo = (comboNome: string) => ({ comboId: comboNome, comboNome, discount: 3.5 });
  const policy = { itemName: 'Arroz', politicaNome: 'Atacado', percentual: 2.5, discount: 1234.5 };
  const applied = { appliedCombos: [combo('Kit'), combo('Dupla')], appliedPolicies: [policy, policy] };
  const volume = 'Arroz - Atacado 2.5% (-R$\u00a01.234,50)';
  expect(orderNotes('Cedo', applied)).toBe(
    `Cedo\n\nDescontos aplicados:\nCombos: Kit (-R$\u00a03,50), Dupla (-R$\u00a03,50)\nDescontos por volume: ${volume}, ${volume}`,
  );
  expect(orderNotes('', { appliedCombos: [], appliedPolicies: [] })).toBe('');
});

test('days are those of Brazil, and goods arrive tomorrow unless the company says otherwise', () => {
  // 01:30 in UTC is still 22:30 of the day before in Brazil.
  expect(brazilianToday(new Date('2026-05-02T01:30:00Z'))).toBe('2026-05-01');
  // Zero and null both fall back to one day. Three days from 27 February 2026 pass the month's end
  // on the 28th and land on 2 March.
  expect([0, null, 3].map((days) => deliveryDay(days, '2026-02-27'))).toEqual([
    '2026-02-28',
    '2026-02-28',
    '2026-03-02',
  ]);
  expect(formatDayOfYear('2025-03-05')).toBe('05 de março de 2025');
});

const row = (id: string, changes: Partial<PortalRow> = {}): PortalRow => ({
  ...{ id, codigo: id, nome: id, preco_base: 10, unidade: null, estoque_disponivel: null, grupo_id: null },
  ...{ imagem_url: null, em_promocao: true, descricao_promocao: null, data_inicio_promocao: null },
  data_fim_promocao: '2026-05-01',
  ...changes,
});

test("a price of the customer's table counts, zero included, and an offer ends with its last day", () => {
  // A null in the table is no price: 'b' falls back to the base price of 10, while the zero of 'a'
  // stands.
  const prices = new Map([
    ['a', 0],
    ['b', null],
  ]);
  const [a, b] = [
    portalProduct(row('a'), prices, '2026-05-01'),
    portalProduct(row('b'), prices, '2026-05-02'),
  ];
  expect([a.preco, a.emPromocao]).toEqual([0, true]);
  expect([b.preco, b.emPromocao, b.unidade]).toEqual([10, false, 'UN']);
  // Parsing stops at the comma, so '2,9' gives 2; zero, negative numbers and text that is no
  // number end at 1.
  expect(['0', '-3', 'x', '2,9', '12'].map(typedUnits)).toEqual([1, 1, 1, 2, 12]);
});

test('an order is bought again in units and at the price of today, without gifts and what is gone', () => {
  const line = (produto_id: string, changes: Partial<B2BOrderItem> = {}): B2BOrderItem => ({
    ...{ id: `${produto_id} ${changes.quantidade}`, produto_id, produto_codigo: '1', quantidade: 1 },
    ...{ preco_unitario: 60, valor_total: 60, fator_conversao: 1, is_bonificado: false, campanha_id: null },
    produto: null,
    ...changes,
  });
  // Two boxes of 6 are 12 units, and the single unit on the next line makes 13. The price of 60
  // belongs to the box and isn't taken over.
  const box = line('a', { quantidade: 2, fator_conversao: 6 });
  const items = [box, line('a', { quantidade: 1 }), line('gone'), line('gift', { is_bonificado: true })];
  const products = ['a', 'gift'].map((id) => portalProduct(row(id), new Map(), '2026-05-01'));
  const added = reorder(items, products);
  expect(added).toMatchObject([{ produtoId: 'a', quantidade: 13, precoUnitario: 10 }]);
  // Three different products were ordered and one was added, so two stayed out: the one no longer
  // sold and the gift.
  expect(reorderedText(added.length, items)).toBe(
    '1 produtos foram adicionados. 2 ficaram de fora: brindes ou já não estão à venda.',
  );
  expect(itemAmount(box)).toBe('2 emb. de 6 UN × R$\u00a060,00');
});
