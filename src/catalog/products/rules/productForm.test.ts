/*
 * Checks the rules of the product form that are easy to break unseen: how stored values mix with
 * the defaults, which files may be a picture and which addresses may point to one.
 */
import { expect, test } from 'vitest';
import { loadedValues } from '@/shared/recordForm';
import { imageAddressFault, imageFault, productDefaults } from './productForm';

test('a stored 0 or "no" stays, what is missing takes the value of a new product', () => {
  const draft = loadedValues(productDefaults, { desconto_maximo: 0, visivel_b2b: false, unidade: null });
  expect(draft).toMatchObject({ desconto_maximo: 0, visivel_b2b: false, unidade: 'UN' });
});

// The first two rows sit on both sides of the limit: exactly 5 MiB passes, one byte more does not.
test.each([
  { type: 'image/png', size: 5 * 1024 * 1024, title: undefined },
  { type: 'image/png', size: 5 * 1024 * 1024 + 1, title: 'Arquivo muito grande' },
  { type: 'application/pdf', size: 1, title: 'Arquivo inválido' },
  { type: 'image/svg+xml', size: 1, title: 'Arquivo inválido' },
])('a $type of $size bytes: $title', ({ title, ...file }) => expect(imageFault(file)?.title).toBe(title));

// The last address has spaces around it and still passes.
test.each([
  { address: ' ', fault: 'Digite uma URL' },
  { address: 'imagem.jpg', fault: 'URL inválida' },
  { address: 'javascript:alert(1)', fault: 'URL inválida' },
  { address: ' https://exemplo.com.br/a.png ', fault: null },
])('picture address "$address": $fault', ({ address, fault }) =>
  expect(imageAddressFault(address)).toBe(fault),
);
