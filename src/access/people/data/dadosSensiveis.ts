import { dataOrThrow, supabase } from '@/backend/client';
import type { VendedorId } from '@/shared/ids';

export type DadosSensiveis = {
  cpf: string | null;
  rg: string | null;
  data_nascimento: string | null;
  comissao_percentual: number | null;
};

/** Read for the open form alone: no cache keeps personal documents or pay. */
export async function fetchDadosSensiveis(id: VendedorId): Promise<DadosSensiveis | null> {
  const rows = dataOrThrow(await supabase.rpc('get_vendedor_dados_sensiveis', { p_vendedor_id: id }));
  return rows[0] ?? null;
}
