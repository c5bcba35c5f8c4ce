import { dataOrThrow, supabase } from '@/backend/client';
import { overNewest } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { deleteRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { keepsOwnVersion } from '@/shared/bothChanged';
import { changedColumns } from '@/shared/changedColumns';
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { isSameValue } from '@/shared/mergeChanges';
import { countOf } from '@/shared/text';
import type { DiaRoteiro } from '@/visits/rules/schedule';
import { itemsToSave, selectionsOfItems } from '../rules/selections';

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

type PlanContent = {
  vendedor_id: VendedorId;
  itens: { cliente_id: string; dia_semana: DiaRoteiro }[];
};

export type RoteiroToSave = {
  /** A stored plan as it was when its editor was opened. */
  seen?: PlanContent & { nome: string; data_inicio: DayKey | null };
  roteiro: {
    id: string;
    nome: string;
    vendedor_id: VendedorId;
    data_inicio: DayKey;
    distancia_total_km: number | null;
    tempo_estimado_minutos: number | null;
  };
  itens: PlanContent['itens'];
  dias: { cliente_id: string; dias_atendimento: string[] }[];
};

const fields = [
  { name: 'nome', label: 'Nome do roteiro' },
  { name: 'data_inicio', label: 'Data de início' },
  { name: 'itens', label: 'Clientes do roteiro' },
];

/** Two salespeople's stops can't be mixed: where the plan has changed hands, whose stops it has is one decision. */
async function stopsOverNewest(seen: PlanContent, mine: PlanContent, now: PlanContent): Promise<PlanContent> {
  const isSame = (one: PlanContent, other: PlanContent) =>
    one.vendedor_id === other.vendedor_id && isSameValue(one.itens, other.itens);
  if (isSame(mine, seen)) return now;
  if (isSame(now, seen)) return mine;
  if (seen.vendedor_id === mine.vendedor_id && seen.vendedor_id === now.vendedor_id) {
    const changes = { itens: mine.itens };
    const { itens = now.itens } = await overNewest(changes, { values: seen, fields }, now);
    return { ...now, itens };
  }
  const visits = ({ itens }: PlanContent) => countOf(itens.length, 'visita', 'visitas');
  const question = { label: 'Vendedor e clientes do roteiro', mine: visits(mine), theirs: visits(now) };
  return (await keepsOwnVersion([question])) ? mine : now;
}

/** What a colleague has changed since the editor was opened stays. */
async function planOverNewest({ roteiro, itens, dias, seen }: RoteiroToSave) {
  const stored = seen && (await fetchRoteiro(roteiro.id));
  if (!seen || !stored?.vendedor_id) return { roteiro, itens, dias };
  const now = {
    ...stored,
    vendedor_id: stored.vendedor_id,
    itens: itemsToSave(selectionsOfItems(stored.itens)),
  };
  const plan = await stopsOverNewest(seen, { vendedor_id: roteiro.vendedor_id, itens }, now);
  const { nome, data_inicio } = now;
  const changes = changedColumns(seen, { nome: roteiro.nome, data_inicio: roteiro.data_inicio });
  const isMeasured = isSameValue(plan.itens, itens);
  return {
    roteiro: {
      id: roteiro.id,
      nome,
      data_inicio,
      vendedor_id: plan.vendedor_id,
      ...(await overNewest(changes, { values: seen, fields }, now)),
      distancia_total_km: isMeasured ? roteiro.distancia_total_km : null,
      tempo_estimado_minutos: isMeasured ? roteiro.tempo_estimado_minutos : null,
    },
    itens: plan.itens,
    dias,
  };
}

export async function saveRoteiro(plan: RoteiroToSave) {
  const { roteiro, itens, dias } = await planOverNewest(plan);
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
