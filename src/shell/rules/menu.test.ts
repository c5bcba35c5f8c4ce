/*
 * Pins down which menu entries a user is offered, which link is lit, which screens hide the bottom
 * bar, and how a name and its initials are derived. The menu tests begin with one set of facts in
 * which everything is switched on and override some of them, so a missing label can be traced to
 * the overridden facts.
 */
import { expect, test } from 'vitest';
import { initialsOf } from '@/shared/text';
import { displayNameOf } from './identityLook';
import { isBottomNavHidden, isCurrentLink, type MenuFacts, menuTiles, sideNavLinks } from './menu';

/**
 * A tile missing from a result is then missing because of what the test turned off, not because of
 * a fact left out here.
 */
const everything: MenuFacts = {
  isAdmin: true,
  isLeader: true,
  flexEnabled: true,
  isCrmMember: true,
  mixEnabledByCompany: true,
  pendingApprovals: 3,
  modulos: {
    crmPermitido: true,
    biPermitido: true,
    mixComercialPermitido: true,
    salesIntelligencePermitido: true,
    pricingPermitido: true,
    liderancaPermitido: true,
    roteirizacaoPermitido: true,
    vitrineDigitalPermitido: true,
    tradeMarketingPermitido: true,
  },
};
/**
 * Joins both groups into one list, account tiles first, and keeps their order.
 */
const labels = (facts: MenuFacts) =>
  Object.values(menuTiles(facts)).flatMap((tiles) => tiles.map((t) => t.label));

// `isLeader` stays true, so the order approval and leadership tiles survive: their conditions
// accept either role.
test('an administrator who simulates a salesperson keeps the leader tiles and loses the admin ones', () => {
  const all = labels(everything);
  const simulating = labels({ ...everything, isAdmin: false });
  expect(all.filter((label) => !simulating.includes(label))).toEqual([
    'Administração',
    'Exportação ERP',
    'Sales Intelligence',
    'Pricing Engine',
    'Roteirização',
    'Vitrines Digitais',
    'Rezoneamento',
  ]);
});

// `isCrmMember` and `mixEnabledByCompany` stay true here, which proves that neither is enough
// without the module's own permission.
test('a company without modules leaves a salesperson no module tile', () => {
  const modulos = Object.fromEntries(Object.keys(everything.modulos).map((key) => [key, false]));
  const facts = { ...everything, isAdmin: false, isLeader: false, flexEnabled: false, modulos } as MenuFacts;
  expect(menuTiles(facts).modulos).toEqual([]);
  expect(sideNavLinks(false)).toHaveLength(8);
});

// The second case guards against a bare prefix comparison, which would light `/clientes` on
// `/clientes-novos`.
test.each([
  ['/clientes/prospeccao', '/clientes', true],
  ['/clientes-novos', '/clientes', false],
  ['/pedidos', '/', false],
])('on %s the link %s is lit: %s', (pathname, path, lit) => expect(isCurrentLink(path, pathname)).toBe(lit));

// `/roteiro` and `/roteirizacao` share their first letters, yet only the second hides the bar.
test('the map screens have the whole height', () => {
  expect(['/roteirizacao/novo', '/rezoneamento/visual', '/roteiro'].map(isBottomNavHidden)).toEqual([
    true,
    true,
    false,
  ]);
});

// Initials come from the first two words, so three names still give two letters; an address cut at
// the @ is one word and gives one.
test.each([
  [{ loginName: 'Maria Souza Lima', email: 'x@y' }, 'Maria Souza Lima', 'MS'],
  [{ loginName: '', vendedorName: null, email: 'joana.prado@exemplo.com.br' }, 'joana.prado', 'J'],
  [{}, 'Vendedor', 'V'],
])('%o is shown as %s', (names, shown, initials) => {
  expect(displayNameOf(names)).toBe(shown);
  expect(initialsOf(shown)).toBe(initials);
});
