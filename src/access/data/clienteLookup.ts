import { callFunction } from '@/backend/callFunction';

export type ClienteFound = { id: string; nome_fantasia: string | null; razao_social: string | null };

/**
 * Finds a customer by code or CNPJ for somebody without a login. Null when there is none. Several companies may
 * know the same customer, or use the same code: the typed company's own counts.
 */
export async function lookupCliente(query: string, companyCode: string): Promise<ClienteFound | null> {
  const answer = await callFunction<{ found?: boolean; cliente?: ClienteFound } | null>(
    'lookup-cliente-b2b',
    {
      query: query.trim(),
      companyCode: companyCode.trim(),
    },
  );
  const { found, cliente } = answer ?? {};
  return found === true && cliente ? cliente : null;
}
