import { supabase } from '@/backend/client';

export type ClienteFound = { id: string; nome_fantasia: string | null; razao_social: string | null };

/**
 * Finds a customer by code or CNPJ for somebody without a login. Null when there is none. Several companies may
 * know the same customer, or use the same code: the typed company's own counts.
 */
export async function lookupCliente(query: string, companyCode: string): Promise<ClienteFound | null> {
  const { data, error } = await supabase.functions.invoke('lookup-cliente-b2b', {
    body: { query: query.trim(), companyCode: companyCode.trim() },
  });
  if (error) throw error;
  const { found, cliente } = (data ?? {}) as { found?: boolean; cliente?: ClienteFound };
  return found === true && cliente ? cliente : null;
}
