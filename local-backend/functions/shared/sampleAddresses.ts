/** Believable companies and places in place of the outside services; the same question gets the same answer. */

export const cities = [
  { name: 'Campinas', uf: 'SP', latitude: -22.9056, longitude: -47.0608, cep: '13010' },
  { name: 'Valinhos', uf: 'SP', latitude: -22.9698, longitude: -46.9974, cep: '13270' },
  { name: 'Vinhedo', uf: 'SP', latitude: -23.0297, longitude: -46.9833, cep: '13280' },
  { name: 'Sumaré', uf: 'SP', latitude: -22.8204, longitude: -47.2728, cep: '13170' },
  { name: 'Hortolândia', uf: 'SP', latitude: -22.8529, longitude: -47.2143, cep: '13183' },
  { name: 'Paulínia', uf: 'SP', latitude: -22.7542, longitude: -47.1488, cep: '13140' },
  { name: 'Americana', uf: 'SP', latitude: -22.7374, longitude: -47.3331, cep: '13465' },
  { name: 'Indaiatuba', uf: 'SP', latitude: -23.0816, longitude: -47.2101, cep: '13330' },
  { name: 'Jundiaí', uf: 'SP', latitude: -23.1857, longitude: -46.8978, cep: '13201' },
  { name: 'São Paulo', uf: 'SP', latitude: -23.5505, longitude: -46.6333, cep: '01001' },
  { name: 'Extrema', uf: 'MG', latitude: -22.8547, longitude: -46.3182, cep: '37640' },
];
/**
 * The lists from here on are picked by hash modulo length: adding or removing an entry changes the
 * answers to questions asked before.
 */
const streets = [
  'Rua das Palmeiras',
  'Avenida Brasil',
  'Rua Sete de Setembro',
  'Rua dos Ipês',
  'Rua XV de Novembro',
];
const districts = ['Centro', 'Jardim Europa', 'Vila Nova', 'Vila Industrial'];
const trades = ['Mercearia', 'Padaria', 'Empório', 'Mercado', 'Lanchonete'];
const families = ['Andrade', 'Campos', 'Duarte', 'Farias', 'Guimarães', 'Moura', 'Peixoto', 'Tavares'];

/**
 * `>>> 0` keeps the value a whole number from 0 to 2^32 - 1, so the remainders taken from it are
 * never negative. 'a' gives 7 * 31 + 97 = 314.
 */
function hashOf(text: string): number {
  let hash = 7;
  for (const sign of text) hash = (hash * 31 + sign.charCodeAt(0)) >>> 0;
  return hash;
}
/** `salt` lets one text pick several things that have nothing to do with each other. */
const pick = <T>(items: readonly T[], text: string, salt: string): T =>
  items[hashOf(salt + text) % items.length] as T;

/**
 * NFD splits a letter from its accent, which is then dropped: 'São Paulo' becomes 'sao paulo'.
 */
const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Null for a number that nobody can have. */
export function companyOf(cnpj: string) {
  // Takes bare digits only, without dots or slashes, and refuses one digit repeated fourteen
  // times.
  if (!/^\d{14}$/.test(cnpj) || /^(\d)\1*$/.test(cnpj)) return null;
  const city = pick(cities, cnpj, 'city');
  const [family, trade] = [pick(families, cnpj, 'family'), pick(trades, cnpj, 'trade')];
  // The number lies between 10 and 1909. The last three digits of the cep are padded, so 7 becomes
  // '007' and the cep keeps its eight digits; streetOf then finds the same city by the first five.
  return {
    cnpj,
    razao_social: `${family.toUpperCase()} COMERCIO DE ALIMENTOS LTDA`,
    nome_fantasia: `${trade} ${family}`,
    logradouro: pick(streets, cnpj, 'street'),
    numero: String(10 + (hashOf(cnpj) % 1900)),
    complemento: '',
    bairro: pick(districts, cnpj, 'district'),
    municipio: city.name,
    uf: city.uf,
    cep: `${city.cep}${String(hashOf(cnpj) % 1000).padStart(3, '0')}`,
    telefone: `19${String(32000000 + (hashOf(`tel${cnpj}`) % 7999999))}`,
    email: `CONTATO@${plain(family).toUpperCase()}.EXAMPLE.COM`,
    inscricao_estadual: String(100_000_000_000 + (hashOf(`ie${cnpj}`) % 899_999_999_999)),
  };
}

export function streetOf(cep: string) {
  // The exact five digits win over the region's three. '13188000' matches no city whole, and '131'
  // gives Sumaré, which stands before Hortolândia in the list.
  const city =
    cities.find((known) => cep.startsWith(known.cep)) ??
    cities.find((known) => cep.startsWith(known.cep.slice(0, 3)));
  if (!city) return null;
  // Expects eight bare digits: '13015000' becomes '13015-000'.
  return {
    cep: `${cep.slice(0, 5)}-${cep.slice(5)}`,
    logradouro: pick(streets, cep, 'street'),
    complemento: '',
    bairro: pick(districts, cep, 'district'),
    localidade: city.name,
    uf: city.uf,
  };
}

/** Somewhere within two kilometres of the city's centre. */
export function positionOf(address: string): { lat: number; lon: number } | null {
  const wanted = plain(address);
  // The order of the list decides, not the place in the text: 'Campinas, São Paulo' gives
  // Campinas.
  const city = cities.find(({ name }) => wanted.includes(plain(name)));
  if (!city) return null;
  // From -0.02 to 0.01999 degrees: a remainder of 3000 gives 0.01. The two salts move latitude and
  // longitude independently, and spelling with or without accents or capitals gives the same
  // point.
  const offset = (salt: string) => ((hashOf(salt + wanted) % 4000) - 2000) / 100_000;
  const rounded = (degrees: number) => Number(degrees.toFixed(6));
  return { lat: rounded(city.latitude + offset('lat')), lon: rounded(city.longitude + offset('lon')) };
}
