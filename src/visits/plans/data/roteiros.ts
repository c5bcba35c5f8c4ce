import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import type { DiaRoteiro } from '@/visits/rules/schedule';

const PLAN = '*, vendedor:vendedores!roteiros_vendedor_id_fkey (id, nome)';

async function fetchRoteiros() {
  const [plans, clientes] = await Promise.all([
    supabase.from('roteiros').select(PLAN).order('created_at', { ascending: false }).order('id'),
    supabase.rpc('contar_clientes_por_roteiro'),
  ]);
  const planned = dataOrThrow(clientes) as Record<string, number>;
  return dataOrThrow(plans).map((plan) => ({ ...plan, roteirizados: planned[plan.id] ?? 0 }));
}

export type RoteiroListado = Awaited<ReturnType<typeof fetchRoteiros>>[number];

/** The company's plans, the newest first. */
export const useRoteiros = () =>
  useQuery({
    queryKey: ['roteirizacao'],
    reads: ['roteiros', 'roteiro_itens', 'vendedores', 'contar_clientes_por_roteiro'],
    queryFn: fetchRoteiros,
  });

async function fetchRoteiro(id: string) {
  // Rows inside another one come without pages: what is missing of a long plan would be lost when it is saved.
  const [plan, itens] = await Promise.all([
    supabase.from('roteiros').select(PLAN).eq('id', id).maybeSingle(),
    supabase
      .from('roteiro_itens')
      .select('id, cliente_id, dia_semana, ordem_sequencia')
      .eq('roteiro_id', id)
      .order('ordem_sequencia')
      .order('id'),
  ]);
  const found = dataOrThrow(plan);
  return found ? { ...found, itens: dataOrThrow(itens) } : null;
}

export type RoteiroComItens = NonNullable<Awaited<ReturnType<typeof fetchRoteiro>>>;

/** One plan with its stops; null where it was deleted. */
export const useRoteiro = (id: string | undefined) =>
  useQuery({
    queryKey: ['roteirizacao', id],
    reads: ['roteiros', 'roteiro_itens', 'vendedores'],
    enabled: id !== undefined,
    queryFn: () => fetchRoteiro(id as string),
  });

export type RoteiroToSave = {
  roteiro: {
    id: string;
    nome: string;
    vendedor_id: VendedorId;
    data_inicio: DayKey;
    distancia_total_km: number | null;
    tempo_estimado_minutos: number | null;
  };
  itens: { cliente_id: string; dia_semana: DiaRoteiro }[];
  dias: { cliente_id: string; dias_atendimento: string[] }[];
};

export async function saveRoteiro({ roteiro, itens, dias }: RoteiroToSave) {
  const { error } = await supabase.rpc('salvar_roteiro', {
    p_roteiro: roteiro,
    p_itens: itens,
    p_dias: dias,
  });
  if (error) throw new Error(error.message, { cause: error });
}

export const useSaveRoteiro = () =>
  useWrite({
    write: saveRoteiro,
    success: 'Roteiro salvo com sucesso!',
    failure: 'Erro ao salvar roteiro',
    changes: ['salvar_roteiro'],
  });

export const useDeleteRoteiro = () =>
  useWrite({
    // Its stops go with it.
    write: (id: string) => deleteRow('roteiros', id),
    success: 'Roteiro excluído com sucesso!',
    failure: 'Erro ao excluir roteiro',
    changes: ['roteiros', 'roteiro_itens'],
  });
