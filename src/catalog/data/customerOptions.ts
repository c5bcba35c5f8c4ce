import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { fetchInChunks } from '@/shared/chunks';

const MOST_OPTIONS = 100;

export type CustomerOption = {
  id: string;
  codigo: string | null;
  nome: string;
  /** What it is called at its door, unless that is its name already, and where that is. */
  place: string;
  uf: string | null;
};

/** Names of customers by id, whatever their status: what was chosen once is told even when nobody finds it now. */
export async function fetchCustomerNames(ids: readonly string[]): Promise<Record<string, string>> {
  const rows = await fetchInChunks(ids, async (part) =>
    dataOrThrow(await supabase.from('clientes').select('id, razao_social, nome_fantasia').in('id', part)),
  );
  return Object.fromEntries(rows.map((row) => [row.id, row.razao_social || row.nome_fantasia || '']));
}

/** Active customers for a picker: the first hundred by name that fit the text. */
export async function findCustomers(text: string): Promise<CustomerOption[]> {
  const rows = supabase
    .from('clientes')
    .select('id, codigo, razao_social, nome_fantasia, cidade, uf')
    .eq('status', 'ativo')
    .order('razao_social')
    .order('id')
    .limit(MOST_OPTIONS);
  const found = dataOrThrow(await matchingSearch(rows, text));
  return found.map(({ id, codigo, razao_social, nome_fantasia, cidade, uf }) => ({
    id,
    codigo,
    uf,
    nome: razao_social || nome_fantasia || '',
    place: [razao_social && nome_fantasia, [cidade, uf].filter(Boolean).join('/')]
      .filter(Boolean)
      .join(' • '),
  }));
}
