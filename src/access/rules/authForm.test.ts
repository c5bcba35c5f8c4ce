/*
 * Pins which fields each form mode reports, where a return address may lead, and how a CNPJ is
 * told apart and masked.
 */
import { expect, test } from 'vitest';
import { formatCnpj } from '@/shared/documents';
import { type AuthMode, type AuthValues, isTypedAsCnpj, safeReturnUrl, validateAuth } from './authForm';

const complete: AuthValues = {
  nome: 'Ana Lima',
  codigoEmpresa: 'empresa-modelo',
  clienteCodigo: 'C0001',
  email: 'ana@exemplo.com.br',
  password: 'segredo',
  confirmPassword: 'segredo',
};
/**
 * Some values miss narrowly: the password has 5 characters against the 6 required, and the email
 * stops before its domain.
 */
const nothing: AuthValues = {
  nome: '',
  codigoEmpresa: ' ',
  clienteCodigo: '',
  email: 'ana@',
  password: '12345',
  confirmPassword: '1',
};

test.each<[string, AuthMode, boolean, AuthValues, string[]]>([
  ['sign-in looks at e-mail and password only', 'login', false, nothing, ['email', 'password']],
  ['a missing company code is told alone', 'signup', false, nothing, ['codigoEmpresa']],
  ['an invitation needs no code', 'signup', true, nothing, ['confirmPassword', 'email', 'nome', 'password']],
  [
    'a customer needs everything',
    'b2b',
    false,
    nothing,
    ['clienteCodigo', 'confirmPassword', 'email', 'nome', 'password'],
  ],
  ['complete sign-up', 'signup', false, complete, []],
  ['complete customer request', 'b2b', false, complete, []],
])('%s', (_name, mode, hasInvite, values, fields) => {
  // Sorted because the errors arise in the order of the checks, while the expected lists are
  // alphabetical.
  expect(Object.keys(validateAuth(mode, values, hasInvite)).sort()).toEqual(fields);
});

// A leading slash is not enough: URL parsing takes a backslash for a slash and drops a tab, so
// those two rows would lead to another host and fall back to '/'.
test.each([
  ['/pedidos?novo=1&cliente=2', '/pedidos?novo=1&cliente=2'],
  [null, '/'],
  ['', '/'],
  ['pedidos', '/'],
  ['https://outro.exemplo/entrar', '/'],
  ['//outro.exemplo', '/'],
  ['/\\outro.exemplo', '/'],
  ['/\t/outro.exemplo', '/'],
  ['javascript:alert(1)', '/'],
])('after the sign-in %j leads to %s', (returnUrl, expected) =>
  expect(safeReturnUrl(returnUrl)).toBe(expected),
);

// The mask grows with the digits typed; the last row has 16 digits, and the two beyond 14 are
// dropped.
test.each([
  ['12', '12'],
  ['123', '12.3'],
  ['12345678', '12.345.678'],
  ['123456780', '12.345.678/0'],
  ['12.345.678/0001-9055', '12.345.678/0001-90'],
])('CNPJ typed as %s reads %s', (typed, shown) => expect(formatCnpj(typed)).toBe(shown));

test('a customer code with a letter is left as typed', () => {
  expect(isTypedAsCnpj('C0001')).toBe(false);
  expect(isTypedAsCnpj('12.345.6')).toBe(true);
});
