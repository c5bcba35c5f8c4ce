/*
 * Checks saving and copying the ideal mix against a test backend, including saves that break off
 * halfway. Rows go in through the functions under test and are read back directly through the
 * client, so the expectations rest on what was stored. One backend serves both tests, and within a
 * test each step builds on the rows left by the one before, so the steps cannot be reordered
 * freely.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { copyIdealLines, saveIdealLines, saveIdealProducts } from './idealMixWrites';

// The client wants one to exist as soon as it is loaded; nothing here listens to changes.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

let company: Awaited<ReturnType<typeof openTestBackend>>;
/**
 * The ids are made up front so that the inserts and the expectations can refer to the same rows
 * without reading them back.
 */
const [bakery, bar, line, otherLine, bread, beer] = Array.from({ length: 6 }, () => crypto.randomUUID()) as [
  string,
  string,
  string,
  string,
  string,
  string,
];

// The order matters: the member must exist before signing in, and the inserts follow so that they
// run in the admin's session.
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
  await supabase.from('tipos_cliente').insert([
    { id: bakery, codigo: '1', descricao: 'Padaria' },
    { id: bar, codigo: '2', descricao: 'Bar' },
  ]);
  await supabase.from('linhas_produto').insert([
    { id: line, codigo: '1', nome: 'Básica' },
    { id: otherLine, codigo: '2', nome: 'Premium' },
  ]);
  await supabase.from('produtos').insert([
    { id: bread, codigo: '1', nome: 'Pão' },
    { id: beer, codigo: '2', nome: 'Cerveja' },
  ]);
});
afterAll(() => company.close());

/**
 * The suggested quantity is deliberately 0, while the expectations below ask for 1 in the stored
 * row.
 */
const share = (linha_produto_id: string, percentual_ideal: number) => ({
  linha_produto_id,
  percentual_ideal,
  quantidade_sugerida: 0,
  tipo_item: 'BASE',
});
/**
 * Returns compact triples of line, percentage and quantity in priority order, so one toEqual
 * checks content and order together.
 */
const sharesOf = async (typeId: string) => {
  const { data } = await supabase
    .from('mix_ideal_tipo_cliente')
    .select('linha_produto_id, percentual_ideal, quantidade_sugerida')
    .eq('tipo_cliente_id', typeId)
    .order('prioridade');
  return data!.map((row) => [row.linha_produto_id, row.percentual_ideal, row.quantidade_sugerida]);
};
/**
 * Reads active rows only, so a product that was merely switched off does not count as part of the
 * mix.
 */
const productsOf = async (typeId: string) => {
  const { data } = await supabase
    .from('mix_ideal_produtos')
    .select('produto_id')
    .eq('tipo_cliente_id', typeId)
    .eq('ativo', true)
    .order('prioridade');
  return data!.map(({ produto_id }) => produto_id);
};

/** The first requests of a method arrive, the others are lost on the way. */
async function loseAfter(count: number, method: string, deed: () => Promise<unknown>) {
  // The current fetch is kept so that requests can be let through and the stub undone afterwards.
  const send = globalThis.fetch;
  let sent = 0;
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    // The counter rises only for the watched method, because && stops before ++sent for others.
    // With count 0 the very first such request fails; with count 2 two would pass and the third
    // would fail. The TypeError imitates what fetch throws when the network is gone.
    if (init?.method === method && ++sent > count) throw new TypeError('Failed to fetch');
    return send(input, init);
  });
  // The deed must reject; a save that swallowed the lost request would fail the test here.
  await expect(deed()).rejects.toThrow();
  vi.stubGlobal('fetch', send);
}

test('a line without a share leaves the mix, and a copy takes the place of what was there', async () => {
  await saveIdealLines({ tipoClienteId: bakery, configs: [share(line, 100), share(otherLine, 0)] });
  // The line with 0% is gone, and the one with 100% is stored with quantity 1.
  expect(await sharesOf(bakery)).toEqual([[line, 100, 1]]);
  await saveIdealLines({ tipoClienteId: bar, configs: [share(line, 40), share(otherLine, 60)] });
  await copyIdealLines({ fromTipoClienteId: bakery, toTipoClienteId: bar });
  expect(await sharesOf(bar)).toEqual([[line, 100, 1]]);
  // Leaves the bakery without any share, which sets up the refused copy that follows.
  await saveIdealLines({ tipoClienteId: bakery, configs: [share(line, 0)] });
  await expect(copyIdealLines({ fromTipoClienteId: bakery, toTipoClienteId: bar })).rejects.toThrow(
    /não possui/,
  );
  // The refused copy must not have emptied the target first: the bar still has its earlier mix.
  expect(await sharesOf(bar)).toEqual([[line, 100, 1]]);
});

test('a save that breaks off never leaves a type without its mix, and the next one completes it', async () => {
  await saveIdealLines({ tipoClienteId: bar, configs: [share(line, 40), share(otherLine, 60)] });
  const onlyPremium = { tipoClienteId: bar, configs: [share(otherLine, 100)] };
  // The first DELETE is already lost, so the save stops before old rows are removed.
  await loseAfter(0, 'DELETE', () => saveIdealLines(onlyPremium));
  // Asks only that the new row is present, since old rows may still stand beside it at this point.
  expect(await sharesOf(bar)).toContainEqual([otherLine, 100, 1]);
  // Repeating the same save must end in exactly the wanted mix, with no leftovers and no
  // duplicates.
  await saveIdealLines(onlyPremium);
  expect(await sharesOf(bar)).toEqual([[otherLine, 100, 1]]);

  const entry = (produto_id: string) => ({
    produto_id,
    codigo: '',
    nome: '',
    motivo: ' ',
    tipo_item: 'BASE',
  });
  await saveIdealProducts({ tipoClienteId: bar, produtos: [entry(bread)] });
  const onlyBeer = { tipoClienteId: bar, produtos: [entry(beer)] };
  // For products the lost request is a PATCH, and again the new product must already be there.
  await loseAfter(0, 'PATCH', () => saveIdealProducts(onlyBeer));
  expect(await productsOf(bar)).toContain(beer);
  await saveIdealProducts(onlyBeer);
  expect(await productsOf(bar)).toEqual([beer]);
  // Bread comes back in front of beer, which shows that the order of the list is stored, not the
  // order in which products were first added.
  await saveIdealProducts({ tipoClienteId: bar, produtos: [entry(bread), entry(beer)] });
  expect(await productsOf(bar)).toEqual([bread, beer]);
});
