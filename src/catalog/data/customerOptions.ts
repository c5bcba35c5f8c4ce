import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';

const MOST_OPTIONS = 100;

export type CustomerOption = { id: string; codigo: string | null; nome: string; uf: string | null };

/** Active customers for a picker: the first hundred by name that fit the text. */
export async function findCustomers(text: string): Promise<CustomerOption[]> {
  const rows = supabase
    .from('clientes')
    .select('id, codigo, razao_social, nome_fantasia, uf')
    .eq('status', 'ativo')
    .order('razao_social')
    .order('id')
    .limit(MOST_OPTIONS);
  const found = dataOrThrow(await matchingSearch(rows, text));
  return found.map(({ id, codigo, razao_social, nome_fantasia, uf }) => ({
    id,
    codigo,
    uf,
    nome: razao_social || nome_fantasia || '',
  }));
}
