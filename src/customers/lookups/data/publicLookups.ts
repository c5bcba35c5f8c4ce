import { digitsOf, formatCnpj } from '@/shared/documents';

/**
 * Services that anybody may ask. A lookup never throws: it gives a result or none, and the form goes on by hand.
 * Each address is a setting of the build, for a service of one's own.
 */
const { VITE_CNPJ_LOOKUP_URL, VITE_CEP_LOOKUP_URL, VITE_GEOCODER_URL } = import.meta.env;

const companyRegistry = VITE_CNPJ_LOOKUP_URL || 'https://brasilapi.com.br';
const postalCodes = VITE_CEP_LOOKUP_URL || 'https://viacep.com.br';
const geocoder = VITE_GEOCODER_URL || 'https://nominatim.openstreetmap.org';

async function getJson<T>(address: string, notFound: string, headers?: HeadersInit): Promise<T> {
  const answer = await fetch(address, { headers });
  if (!answer.ok) throw new Error(notFound);
  return answer.json();
}

const COMPANY_FIELDS = [
  'razao_social',
  'nome_fantasia',
  'logradouro',
  'numero',
  'complemento',
  'bairro',
  'municipio',
  'uf',
  'cep',
  'email',
] as const;

/** Every field is a text, empty where the registry knows nothing. */
export type Company = Record<(typeof COMPANY_FIELDS)[number] | 'cnpj' | 'telefone', string>;

export async function lookupCnpjBrasilApi(cnpj: string): Promise<Company | null> {
  const digits = digitsOf(cnpj);
  if (digits.length !== 14) return null;
  try {
    const found = await getJson<Record<string, string | null>>(
      `${companyRegistry}/api/cnpj/v1/${digits}`,
      'CNPJ não encontrado',
    );
    const fields = Object.fromEntries(COMPANY_FIELDS.map((field) => [field, String(found[field] ?? '')]));
    return {
      ...(fields as Company),
      cnpj: formatCnpj(digits),
      cep: digitsOf(found.cep),
      telefone: found.ddd_telefone_1 ?? '',
    };
  } catch (error) {
    console.error('Erro ao consultar CNPJ:', error);
    return null;
  }
}

export type PostalAddress = {
  logradouro?: string;
  complemento?: string;
  bairro?: string;
  localidade?: string;
  uf?: string;
};

export async function lookupCepViaCep(cep: string): Promise<PostalAddress | null> {
  const digits = digitsOf(cep);
  if (digits.length !== 8) return null;
  const notFound = 'CEP não encontrado';
  try {
    const found = await getJson<PostalAddress & { erro?: unknown }>(
      `${postalCodes}/ws/${digits}/json/`,
      notFound,
    );
    if (found.erro) throw new Error(notFound);
    return found;
  } catch (error) {
    console.error('Erro ao consultar CEP:', error);
    return null;
  }
}

/** The service wants to know who asks. */
const CALLER = { 'User-Agent': 'KorvAlo/1.0' };

export async function geocodeNominatim(address: string): Promise<{ lat: string; lon: string } | null> {
  const url = `${geocoder}/search?format=json&q=${encodeURIComponent(address)}&limit=1`;
  const search = (headers?: HeadersInit) =>
    getJson<{ lat: string; lon: string }[]>(url, 'Erro na geocodificação', headers);
  try {
    // Some browsers ask the service first whether it allows this header; a refusal shows as a lost connection.
    const hits = await search(CALLER).catch((error) => {
      if (error instanceof TypeError) return search();
      throw error;
    });
    return hits[0] ? { lat: hits[0].lat, lon: hits[0].lon } : null;
  } catch (error) {
    console.error('Erro ao buscar coordenadas:', error);
    return null;
  }
}
