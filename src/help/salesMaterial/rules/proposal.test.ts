/*
 * Pins the exact file names for placeholder brackets, repeated spaces, forbidden signs and an
 * overlong client. In the last case 300 two-byte letters are cut to 100, which fill 200 bytes.
 */
import { expect, test } from 'vitest';
import { proposalFileName } from './proposal';

test.each([
  ['[Nome do Cliente]', 'Proposta_Comercial_[Nome_do_Cliente]_2026-03-05.docx'],
  ['Distribuidora  ABC Ltda', 'Proposta_Comercial_Distribuidora_ABC_Ltda_2026-03-05.docx'],
  ['../Sul S/A: "Norte"', 'Proposta_Comercial_..-Sul_S-A-_-Norte-_2026-03-05.docx'],
  ['é'.repeat(300), `Proposta_Comercial_${'é'.repeat(100)}_2026-03-05.docx`],
])('a proposal for %s is a file of its own folder', (client, name) => {
  expect(proposalFileName(client, '2026-03-05')).toBe(name);
});
