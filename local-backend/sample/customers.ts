/*
 * Builds the customers of both teams and stores them with their types, their links to salespeople
 * and three prospects. One generator, makeCustomers, serves both teams and is told the random
 * source, the count, the first code, the weighted cities and the sellers. Types are made first
 * because customers carry their ids, and the links are taken from the finished customers. Values
 * depend on the order of the draws, so a draw added in the middle changes those that follow from
 * the same source.
 */
import type { VendedorId } from '@/shared/ids';
import type { Catalog } from './catalog';
import { insertRows, type Writer } from './insertRows';
import type { People, Salesperson } from './people';
import { createRandom, type Random } from './random';

/** City, state, latitude, longitude, share of the customers. */
const cities = [
  ['Campinas', 'SP', -22.9056, -47.0608, 9],
  ['Valinhos', 'SP', -22.9698, -46.9974, 3],
  ['Vinhedo', 'SP', -23.0297, -46.9833, 2],
  ['Sumaré', 'SP', -22.8204, -47.2728, 3],
  ['Hortolândia', 'SP', -22.8529, -47.2143, 3],
  ['Paulínia', 'SP', -22.7542, -47.1488, 2],
  ['Americana', 'SP', -22.7374, -47.3331, 3],
  ['Indaiatuba', 'SP', -23.0816, -47.2101, 3],
  ['Jundiaí', 'SP', -23.1857, -46.8978, 3],
  ['Extrema', 'MG', -22.8547, -46.3182, 1],
] as const;
const secondTeamCities = [
  ['Sorocaba', 'SP', -23.5015, -47.4526, 5],
  ['Votorantim', 'SP', -23.5446, -47.4388, 1],
  ['Itu', 'SP', -23.2642, -47.2992, 2],
] as const;

/**
 * `table` is a position in catalog.tables, not an id, so the catalog needs at least four price
 * tables. The order here also fixes the order of `types` below, which lets one index serve both.
 */
const kinds = [
  { codigo: '1', descricao: 'Supermercado', names: ['Supermercado', 'Mercado', 'Mercadinho'], table: 1 },
  { codigo: '2', descricao: 'Padaria', names: ['Padaria', 'Panificadora'], table: 0 },
  { codigo: '3', descricao: 'Bar e Restaurante', names: ['Restaurante', 'Lanchonete', 'Bar'], table: 2 },
  { codigo: '4', descricao: 'Conveniência', names: ['Conveniência', 'Empório', 'Adega'], table: 3 },
];
const surnames =
  'Almeida Barbosa Cardoso Castro Dias Fernandes Ferreira Gomes Lopes Machado Martins Moreira Nogueira Oliveira Pires Ramos Ribeiro Rocha Santana Teixeira Vieira'.split(
    ' ',
  );
const epithets =
  'Bela Vista,Boa Esperança,Central,da Esquina,da Praça,das Flores,do Bairro,do Ponto,Dois Irmãos,Estrela,Horizonte,Ideal,Nova Era,Pinheiros,Primavera,Santa Clara,São Jorge,Sol Nascente,União,Vila Nova'.split(
    ',',
  );
const streets =
  'Rua das Acácias,Rua XV de Novembro,Avenida Brasil,Rua Sete de Setembro,Rua Tiradentes,Avenida Independência,Rua dos Ipês,Rua Marechal Deodoro,Avenida São Paulo,Rua Santos Dumont'.split(
    ',',
  );
const districts = 'Centro,Jardim Primavera,Vila Industrial,Parque das Águas,Jardim Europa,Vila Nova'.split(
  ',',
);
const workdays = ['seg', 'ter', 'qua', 'qui', 'sex'];
const COUNT = 300;
const SECOND_TEAM_COUNT = 40;

/** Customers around Campinas with their type, terms and salesperson; a few have nobody, some may not buy. */
export async function addCustomers(
  db: Writer,
  random: Random,
  { tenantId, salespeople, secondTeam }: People,
  catalog: Catalog,
) {
  const types = kinds.map(({ codigo, descricao }) => ({
    id: random.id(),
    tenant_id: tenantId,
    codigo,
    descricao,
  }));
  await insertRows(db, 'tipos_cliente', types);
  // Shared by both runs of makeCustomers, so the second team also avoids the names of the first.
  const usedNames = new Set<string>();
  const makeCustomers = (
    random: Random,
    {
      count,
      firstCode,
      cities: around,
      sellers,
    }: {
      count: number;
      firstCode: number;
      cities: readonly (readonly [string, string, number, number, number])[];
      sellers: readonly Salesperson[];
    },
  ) => {
    // Repeats each city by its share, so that an even pick becomes a weighted one. The shares of
    // the first list add up to 32, which gives Campinas 9 chances in 32 and Extrema 1.
    const places = around.flatMap((city) => Array.from({ length: city[4] }, () => city));
    return Array.from({ length: count }, (_, index) => {
      const kindIndex = random.whole(0, kinds.length - 1);
      const kind = kinds[kindIndex]!;
      const [cidade, uf, latitude, longitude] = random.pick(places);
      const surname = random.pick(surnames);
      let name: string;
      // Draws again while the name is taken, but only until 150 names are in use. A bakery has
      // just 2 × 41 = 82 possible names, so insisting without a bound could go on for ever.
      do
        name = `${random.pick(kind.names)} ${random.chance(0.4) ? random.pick(surnames) : random.pick(epithets)}`;
      while (usedNames.has(name) && usedNames.size < 150);
      // A repeated name gets its city added and is not checked again, so nome_fantasia is no key;
      // codigo is, as it counts up.
      if (usedNames.has(name)) name = `${name} ${cidade}`;
      usedNames.add(name);
      const isBlocked = random.chance(0.03);
      const frequency = random.pick(['semanal', 'semanal', 'quinzenal', 'mensal']);
      // The index drives what must be regular: places 24, 49 and so on have no salesperson, and
      // the rest go round the sellers in turn. The address number is the code less 2000, so code
      // 2001 writes from compras1. The 5% chance of 'inativo' is drawn just for customers who are
      // not blocked. Only a fortnightly customer has a starting half of the month, the others keep
      // null.
      return {
        id: random.id(),
        tenant_id: tenantId,
        codigo: String(firstCode + index),
        razao_social: `${surname} & ${random.pick(surnames)} Comércio de Alimentos Ltda`,
        nome_fantasia: name,
        cnpj_cpf: random.cnpj(),
        inscricao_estadual: String(random.whole(100_000_000, 999_999_999)),
        endereco: random.pick(streets),
        numero: String(random.whole(10, 2400)),
        bairro: random.pick(districts),
        cidade,
        uf,
        cep: `13${String(random.whole(10, 99))}${random.whole(0, 9)}-${String(random.whole(100, 999))}`,
        telefone: random.phone(),
        email: `compras${firstCode + index - 2000}@exemplo.com.br`,
        status: isBlocked ? 'bloqueado' : random.chance(0.05) ? 'inativo' : 'ativo',
        tabela_preco_id: catalog.tables[kind.table]!.id,
        condicao_pagamento_id: random.pick(catalog.terms.slice(0, 5)).id,
        forma_pagamento_id: random.pick(catalog.methods.slice(0, 2)).id,
        tipo_cliente_id: types[kindIndex]!.id,
        calcula_st: random.chance(0.2) ? 'N' : 'S',
        vendedor_id: (index % 25 === 24 ? null : sellers[index % sellers.length]!.id) as VendedorId | null,
        latitude: latitude + random.between(-0.03, 0.03),
        longitude: longitude + random.between(-0.03, 0.03),
        limite_credito: random.whole(2, 40) * 500,
        frequencia_atendimento: frequency,
        quinzena_inicio: frequency === 'quinzenal' ? random.pick(['primeira', 'segunda']) : null,
        dias_atendimento: [random.pick(workdays)],
      };
    });
  };
  // Takes the codes 2001 to 2300; the second team goes on from 2301 to 2340, so the two never
  // meet.
  const customers = makeCustomers(random, { count: COUNT, firstCode: 2001, cities, sellers: salespeople });
  // By a chance of its own, as its people: see there.
  const secondTeamCustomers = makeCustomers(createRandom(20_260_109), {
    count: SECOND_TEAM_COUNT,
    firstCode: 2001 + COUNT,
    cities: secondTeamCities,
    sellers: secondTeam.salespeople,
  });
  // The order matters: positions in this joined list decide below who lacks coordinates.
  const everybody = [...customers, ...secondTeamCustomers];
  // Nobody has looked up yet where some of them are.
  const isLost = (index: number) => index % 40 === 39;
  // Places 39, 79 and so on up to 319 are stored without coordinates, so the last of them belongs
  // to the second team. The change is made on copies: the customers returned at the end still hold
  // latitude and longitude.
  await insertRows(
    db,
    'clientes',
    everybody.map((customer, index) =>
      isLost(index) ? { ...customer, latitude: null, longitude: null } : customer,
    ),
  );
  // Repeats the vendedor_id of each customer as a link row. Customers without a salesperson are
  // left out, which is what makes the `!` hold.
  await insertRows(
    db,
    'clientes_vendedores',
    everybody
      .filter(({ vendedor_id }) => vendedor_id !== null)
      .map(({ id, vendedor_id }) => ({ tenant_id: tenantId, cliente_id: id, vendedor_id: vendedor_id! })),
  );
  // All three belong to the first salesperson. The third is the one approved, and its export flag
  // is set along with that.
  await insertRows(
    db,
    'clientes_prospeccao',
    ['Mercearia Três Marias', 'Bar do Alemão Novo', 'Empório Girassol'].map((nome, index) => ({
      tenant_id: tenantId,
      vendedor_id: salespeople[0]!.id,
      nome,
      nome_fantasia: nome,
      cnpj: random.cnpj(),
      cidade: 'Campinas',
      estado: 'SP',
      telefone: random.phone(),
      contato: random.pick(surnames),
      status: index === 2 ? 'aprovado' : 'pendente',
      exportado: index === 2,
    })),
  );
  return { customers, secondTeamCustomers, types };
}

/**
 * Derived from the return value, so a field added to the generated customers reaches the code that
 * uses this type without another edit.
 */
export type Customers = Awaited<ReturnType<typeof addCustomers>>;
