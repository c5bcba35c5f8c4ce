/*
 * Renders one template and compares the whole HTML, covering typed tags, escaped values, line
 * breaks and a placeholder without a value.
 */
import { expect, test } from 'vitest';
import { emailValues, renderEmailTemplate } from './emailText';

test('an e-mail keeps its lines and tags, and a name in it is never read as HTML', () => {
  const contact = { name: 'Ana <b> & "Zé"', email: null, phone: '1', cargo: null };
  // Months count from 0, so 2 is March.
  const values = emailValues(contact, undefined, new Date(2026, 2, 9));
  expect(renderEmailTemplate('<i>Oi</i>, {{contato.nome}}\n{{data_atual}} {{empresa.nome}}', values)).toBe(
    '<i>Oi</i>, Ana &lt;b&gt; &amp; &quot;Zé&quot;<br>09/03/2026 {{empresa.nome}}',
  );
});
