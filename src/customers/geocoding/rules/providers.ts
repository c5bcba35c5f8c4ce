/** Services that turn an address into a position; the company chooses one and keeps its key on the server. */
export const geocodingProviders = {
  nominatim: {
    name: 'Nominatim (OpenStreetMap)',
    limit: '1 req/seg, gratuito',
    needsKey: false,
    delayMs: 1100,
  },
  locationiq: {
    name: 'LocationIQ',
    limit: '2 req/seg, 5.000/dia (gratuito)',
    needsKey: true,
    delayMs: 500,
  },
  google: { name: 'Google Maps', limit: '50 req/seg, $200/mês grátis', needsKey: true, delayMs: 100 },
  here: { name: 'HERE', limit: '5 req/seg, 250.000/mês (gratuito)', needsKey: true, delayMs: 200 },
  opencage: { name: 'OpenCage', limit: '1 req/seg, 2.500/dia (gratuito)', needsKey: true, delayMs: 1100 },
} as const;

export type GeocodingProvider = keyof typeof geocodingProviders;

const isProvider = (name: string): name is GeocodingProvider => Object.hasOwn(geocodingProviders, name);

/** The pause before each request that keeps within the service's limit. */
export const getGeocodingDelay = (provider: string | null | undefined) =>
  geocodingProviders[provider && isProvider(provider) ? provider : 'nominatim'].delayMs;

export type AddressRow = {
  endereco: string | null;
  numero: string | null;
  bairro: string | null;
  cidade: string | null;
  uf: string | null;
  cep: string | null;
};

/** Null when a single part is all there is to look for. */
export function addressLineOf({ endereco, numero, bairro, cidade, uf, cep }: AddressRow): string | null {
  const parts = [endereco, numero, bairro, cidade, uf, cep].filter(Boolean);
  return parts.length < 2 ? null : [...parts, 'Brasil'].join(', ');
}
