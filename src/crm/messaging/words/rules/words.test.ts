/*
 * Checks the filling of templates, the grouping by category and the making of shortcuts. The table
 * of texts shows that an inserted value is not scanned again, that 0 is filled in while an empty
 * text keeps its placeholder, and that inherited names stay untouched.
 */
import { expect, test } from 'vitest';
import { fillTemplateVariables } from './templateVariables';
import { byCategory, replyCategories, shortcutOf } from './words';

const values = { nome: 'Ana', contato: { nome: 'Ana {{nome}}', email: '', pedidos: 0 } };
test.each([
  ['Oi {{nome}}, {{nome}}!', 'Oi Ana, Ana!'],
  ['{{contato.nome}}', 'Ana {{nome}}'],
  ['{{contato.email}} {{contato.pedidos}}', '{{contato.email}} 0'],
  ['{{ nome }} {{a.b.c}} {{lead.motivo}} {{toString}}', '{{ nome }} {{a.b.c}} {{lead.motivo}} {{toString}}'],
])('%s is filled as %s', (text, filled) => expect(fillTemplateVariables(text, values)).toBe(filled));

test('groups follow their codes, and what has no category comes last', () => {
  // minha is no listed code, so it becomes its own label.
  const rows = [null, 'vendas', 'despedida', 'minha'].map((category) => ({ category }));
  expect(byCategory(rows, replyCategories).map(({ label }) => label)).toEqual([
    'Despedida',
    'minha',
    'Vendas',
    'Sem categoria',
  ]);
  expect(shortcutOf('Boas Vindas')).toBe('boasvindas');
});
